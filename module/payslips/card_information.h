#pragma once

#include <map>

#include "framework/foundation/session_types.h"
#include "module/common/months.h"
#include "module/common/payroll_items.h"

// One figure of an employee-month that a report lays out month by month: of his ledger card, or of a wage item.
struct CardInformation {
    enum Kind {
        MonthlyWage = 10,
        CumulativeTaxBase = 14,
        EmployerCost = 16,
        LastCardFigure = 18,
        LivingAllowance,
        PremiumDays,
        NetWithAllowance,
        Item,
    };

    QString text;
    int kind = 0;  // up to LastCardFigure the number in its text
    TZDSType ZDS = zdstTutar;
    ItemKey item;
    bool Tutar = false;  // the item's amount, not its value
};

// The figures of the card, those of the report, and the wage items.
std::vector<CardInformation> ListCardInformation(std::initializer_list<CardInformation> reportFigures);

// Months that have nothing are left out.
using MonthFigures = std::map<YearMonth, double>;

// An employee's years. Cards are those of that table; lines and totals must be of a company that the session sees.
struct EmployeeYears {
    QString company;
    QString employee;
    int first = 0;
    int last = 0;
    QString cardTable = u"KARTX"_s;
};
MonthFigures ReadFigures(const CardInformation& information, const EmployeeYears& years);
// What the state bore of the employer's cost.
MonthFigures ReadRemissions(const EmployeeYears& years);
// The month that is worked on has no card yet: a card's figure by the totals of its last analysis.
double ReadOpenMonthFigure(int kind, const EmployeeMonth& month);
