#pragma once

#include <map>

#include "framework/foundation/session_types.h"
#include "module/common/months.h"
#include "module/common/payroll_items.h"

// A figure that a report can list for each month of an employee, for example from his ledger card or from a wage item.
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
    int kind = 0;  // up to LastCardFigure, the number at the start of `text`
    TZDSType ZDS = zdstTutar;
    ItemKey item;
    bool Tutar = false;  // true for the item's amount, false for its quantity
};

// Lists the figures that a report offers: those of the ledger card, then `reportFigures`, then the wage items.
std::vector<CardInformation> ListCardInformation(std::initializer_list<CardInformation> reportFigures);

// A figure by month, without the months that have no rows.
using MonthFigures = std::map<YearMonth, double>;

// An employee and the years to read. His cards come from `cardTable`. His payroll lines and totals can only be read if
// the session may see his company.
struct EmployeeYears {
    QString company;
    QString employee;
    int first = 0;
    int last = 0;
    QString cardTable = u"KARTX"_s;
};
MonthFigures ReadFigures(const CardInformation& information, const EmployeeYears& years);
// The remissions that the yearly card subtracts from the employer's cost.
MonthFigures ReadRemissions(const EmployeeYears& years);
// The open month has no card yet, so a card's figure is calculated from the totals of the last analysis.
double ReadOpenMonthFigure(int kind, const EmployeeMonth& month);
