#pragma once

#include "module/sgk_online/premium/insured_month.h"

// The taxes of an employee's month, for the rows of an e-declaration.
class MonthTaxes {
public:
    MonthTaxes(const DeclaredCompany& company, const QString& employee, const puantaj_record& PJ);

    QString ExemptionFlag() const { return isExempt_ ? u"1"_s : u"2"_s; }
    // One for each row. Together they are the month's: nothing is declared twice, and nothing left out.
    std::vector<WithheldTaxes> ShareOut(const std::vector<InsuredLine>& rows);

private:
    WithheldTaxes TaxesClaimedBy(const InsuredLine& row);
    bool YieldsToLaterRow(const InsuredLine& row);
    bool HasResearchShare(const InsuredLine& row) const;
    WithheldTaxes ShareOfBase(double base) const;

    const puantaj_record& PJ;
    const bool isPaidInParts_;
    WithheldTaxes month_;
    double researchBase_, specialDays_, actualDays_;
    bool isExempt_ = false;
    // An earlier row was of that group of laws.
    bool GVBilgiYazildi5510 = false, GVBilgiYazildi6111 = false, GVBilgiYazildi7103 = false, GVBilgiYazildi = false;
};

int DisabilityRate(int degree);
