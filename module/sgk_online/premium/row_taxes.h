#pragma once

#include "module/sgk_online/premium/insured_month.h"

// Divides the taxes of an employee's month among his rows of an e-declaration.
class MonthTaxes {
public:
    MonthTaxes(const DeclaredCompany& company, const QString& employee, const puantaj_record& PJ);

    QString ExemptionFlag() const { return isExempt_ ? u"1"_s : u"2"_s; }
    // Returns the taxes of each row. Their sum is exactly the taxes of the month.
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
    // Whether an earlier row was declared under a law of the group that the name ends with. The last flag is for other
    // laws.
    bool GVBilgiYazildi5510 = false, GVBilgiYazildi6111 = false, GVBilgiYazildi7103 = false, GVBilgiYazildi = false;
};

int DisabilityRate(int degree);
