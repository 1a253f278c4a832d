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
    TZDSType kind;  // zdstNone for a text; all numbers are summed
    Variant (*value)(const RegisterEmployee& e, const struct puantaj_record& pj);
};

std::span<const RegisterColumn> RegisterColumns();  // indexed by TYatayBrdAlanTip
TYatayBrdAlanTip AlanTipOfTextId(int textId);       // the first column if the text is unknown
