#pragma once

#include "module/common/months.h"
#include "module/common/payroll_items.h"
#include "module/engine/calculation/puantaj_record.h"

// What a payslip says, whichever way it is printed. A summary is the sum of payslips, and the same thing.

struct PayslipItem {
    int number = 0;
    QString name;
    double quantity = 0, amount = 0, net = 0;
    int employeeCount = 0;  // who got an amount

    // Provisions stand in the payroll for the books' sake; the employee sees nothing of them.
    bool IsHidden() const;
};

struct PayslipCompany {
    QString code, title, headquarters, web, taxOffice, taxNumber, tradeNumber, mersisNumber;
    QString sskNumber, sskCheckDigits;
    bool exemptsIncomeTax = false, exemptsStampTax = false;  // of the minimum wage, in the printed month
};

struct PayslipEmployee {
    QString number, firstName, lastName, title, identityNumber, sskNumber, wageCode, group, code1;
    QString groupName, law;
    QString address, password;      // of the mail
    TDateTime entry = 0, exit = 0;  // no exit while it lies after the month
    char wageKind = 'A';
    bool isNetPaid = false;  // and shown so
    QStringList accounts;    // bank, branch and account of the first three, for the footer

    QString Name() const { return firstName + u' ' + lastName; }
};

struct Payslip {
    // Without the unemployment premium.
    struct Premiums {
        double days = 0, leaveDays = 0, base = 0, worker = 0, employer = 0;
        double Total() const { return worker + employer; }
    };
    struct Research {
        double days = 0, remoteDays = 0, remoteResearchDays = 0, otherTaxBase = 0, tax = 0, exemptTax = 0;
    };
    // Between the headings of a summary.
    struct GroupField {
        QString caption, value, description;
    };

    PayslipCompany company;
    YearMonth period;
    YearMonth paidIn;  // another one for a difference payroll
    PayslipEmployee employee;
    bool isSummary = false;
    int personel = 0;
    std::vector<GroupField> groupedBy, restrictions;

    puantaj_record tpj;
    std::array<std::vector<PayslipItem>, Exemption + 1> items;  // by kind and number
    Premiums ordinaryPremiums, retireePremiums;                 // the second pay the support premium
    Research research;
    double Ucreti = 0, monthlyWage = 0, workedDays = 0;
    double tersBakiye = 0, issizlikmat = 0, odenecekSSK = 0;
    double kumGvMat = 0, kumGv = 0, kumAsgUcrMat = 0;
    double negativeNets = 0, currencyNet = 0;
    bool hasCurrencyWage = false;
    bool showsSupport = false, showsKhk687 = false;
    double supportDays = 0, supportAmount = 0;  // towards the minimum wage

    double Total(ItemKind kind) const;
    double PaidAdvance(int deduction) const;  // without such a deduction, -1, the net pay
    double Refund() const { return tpj.vi_mat - tpj.vidvtut; }
    void AddEmployeeToGroupTotals(const Payslip& slip);
};
