#pragma once

#include "module/sgk_online/premium/declaration_data.h"

// The kind of work whose days a printed document contains: underground, notional service, research, or all other work.
enum class WorkKind { Underground, Notional, Research, Other };

// What the clerk chose for one run of the monthly premium and service document.
struct PremiumOptions {
    YearMonth month;
    bool isDifference = false;  // declares the difference payroll of that month
    DocumentNature nature = DocumentNature::Original;
    bool cumulates = false;        // joins all companies in one document
    QString companyWithTaxNumber;  // if set: only companies with the same tax number
    int sorting = 0;               // index of the sorting chosen in the selection form

    // Options for printing, where one document is printed at a time. An e-declaration contains all documents of the
    // month.
    bool prints = false;
    QString KanunNo;       // empty in an e-declaration
    QString documentKind;  // empty for all kinds
    WorkKind work = WorkKind::Other;
    int employerKind = 0;  // 0 employer, 1 subcontractor, 2 employer who takes over insured persons
    QString ownerIdentityNumber;
    bool printsIdentityNumbers = true;

    bool isXml = true;
    // Whether taxes of earlier difference payrolls are declared with the month, and of which months.
    bool addsDifferenceTaxes = false;
    YearMonth firstDifference, lastDifference;
};
