#include "module/common/unchanged_payroll.h"

thread_local UnchangedPayroll::Values* UnchangedPayroll::kept_ = nullptr;

UnchangedPayroll::UnchangedPayroll() : isOutermost_(!kept_) {
    if (isOutermost_) kept_ = &values_;
}

UnchangedPayroll::~UnchangedPayroll() {
    if (isOutermost_) kept_ = nullptr;
}
