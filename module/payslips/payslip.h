#pragma once

#include "module/common/months.h"
#include "module/common/payroll_items.h"
#include "module/engine/calculation/puantaj_record.h"

// The contents of a payslip, in whatever format it is printed. A summary has the same structure, with the sums of
// several payslips.

struct PayslipItem {
    int number = 0;
    QString name;
    double quantity = 0, amount = 0, net = 0;
    int employeeCount = 0;  // number of employees who got an amount

    // Whether the item is a provision. Provisions are in the payroll only for accounting, so the employee doesn't see
    // them.
    bool IsHidden() const;
};

struct PayslipCompany {
    QString code, title, headquarters, web, taxOffice, taxNumber, tradeNumber, mersisNumber;
    QString sskNumber, sskCheckDigits;
    bool exemptsIncomeTax = false, exemptsStampTax = false;  // for the minimum wage, in the printed month
};

struct PayslipEmployee {
    QString number, firstName, lastName, title, identityNumber, sskNumber, wageCode, group, code1;
    QString groupName, law;
    QString address, password;      // for the e-mail
    TDateTime entry = 0, exit = 0;  // no exit if it is after the month
    char wageKind = 'A';
    bool isNetPaid = false;  // shows the agreed net wage
    QStringList accounts;    // bank, branch and number of the first three accounts, for the footer

    QString Name() const { return firstName + u' ' + lastName; }
};

struct Payslip {
    // SGK premiums without the unemployment premium.
    struct Premiums {
        double days = 0, leaveDays = 0, base = 0, worker = 0, employer = 0;
        double Total() const { return worker + employer; }
    };
    struct Research {
        double days = 0, remoteDays = 0, remoteResearchDays = 0, otherTaxBase = 0, tax = 0, exemptTax = 0;
    };
    // A code by which the employees of a summary are grouped or selected.
    struct GroupField {
        QString caption, value, description;
    };

    PayslipCompany company;
    YearMonth period;
    YearMonth paidIn;  // a difference payroll is paid in a later month
    PayslipEmployee employee;
    bool isSummary = false;
    int personel = 0;
    std::vector<GroupField> groupedBy, restrictions;

    puantaj_record tpj;
    std::array<std::vector<PayslipItem>, Exemption + 1> items;  // indexed by kind, sorted by number
    Premiums ordinaryPremiums, retireePremiums;                 // working retirees pay a support premium
    Research research;
    double Ucreti = 0, monthlyWage = 0, workedDays = 0;
    double tersBakiye = 0, issizlikmat = 0, odenecekSSK = 0;
    double kumGvMat = 0, kumGv = 0, kumAsgUcrMat = 0;
    double negativeNets = 0, currencyNet = 0;
    bool hasCurrencyWage = false;
    bool showsSupport = false, showsKhk687 = false;
    double supportDays = 0, supportAmount = 0;  // the state's minimum wage support

    double Total(ItemKind kind) const;
    double PaidAdvance(int deduction) const;  // for -1, the whole net pay
    double Refund() const { return tpj.vi_mat - tpj.vidvtut; }
    void AddEmployeeToGroupTotals(const Payslip& slip);
};
