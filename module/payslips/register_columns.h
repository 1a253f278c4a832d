#pragma once

#include <span>

#include "framework/reports/list_report_thread.h"

struct RegisterEmployee;

enum TYatayBrdAlanTip : quint8 {
#define COLUMN(kind, ...) kind,
#include "module/payslips/register_columns.inc"
#undef COLUMN
};

// A column that the payroll register offers.
struct RegisterColumn {
    TYatayBrdAlanTip AlanTip;
    int textId;
    bool isTickedByDefault;
    TZDSType kind;  // none for a text; all numbers are summed
    Variant (*value)(const RegisterEmployee& e, const struct puantaj_record& pj);
};

std::span<const RegisterColumn> RegisterColumns();  // by kind
TYatayBrdAlanTip AlanTipOfTextId(int textId);       // the first kind for an unknown one
