#pragma once

#include "module/sgk_online/premium/declaration_data.h"

// The days that a printed document is for: underground, with notional service, of research, or all others.
enum class WorkKind { Underground, Notional, Research, Other };

// What the clerk chose for one run of the monthly premium and service document.
struct PremiumOptions {
    YearMonth month;
    bool isDifference = false;  // the difference payroll of that month
    DocumentNature nature = DocumentNature::Original;
    bool cumulates = false;        // all companies in one document
    QString companyWithTaxNumber;  // only the companies with this one's tax number
    int sorting = 0;               // as the selection form numbers it

    // One document is printed at a time; an e-declaration has all of the month.
    bool prints = false;
    QString KanunNo;       // empty in an e-declaration
    QString documentKind;  // empty for any
    WorkKind work = WorkKind::Other;
    int employerKind = 0;  // employer, subcontractor, one who takes insured persons over
    QString ownerIdentityNumber;
    bool printsIdentityNumbers = true;

    bool isXml = true;
    // The difference payrolls whose taxes are declared with the month.
    bool addsDifferenceTaxes = false;
    YearMonth firstDifference, lastDifference;
};
