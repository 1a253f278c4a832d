#pragma once

#include "framework/reports/list_report_thread.h"
#include "module/termination/company_severance.h"

struct LiabilityOptions {
    TDateTime date = 0;
    bool usesStoredAmounts = false;
    bool joinsCompanies = false;
};

// What the selected employees would be owed if they left on one day: a row each, and the totals of each company.
class TLiabilityThread : public TListReportThread {
public:
    TLiabilityThread(TRaporForm& form, const LiabilityOptions& options) : TListReportThread(form), options_(options) {}

protected:
    struct Liability {
        const TDataSet& employee;  // of SICILAYOTR
        const TDataSet& Kidem;     // as KidemOf gives it
        TDateTime exit;
        Severance pay;
    };
    // The first eleven are those of ValuesOfPerson.
    virtual std::vector<ReportColumn> Columns() const = 0;
    virtual Values ValuesOfPay(const Liability& liability) const = 0;

    void BuildReport() override;
    void FinishReport() override;

    QString totalLabel_ = u"TOPLAM"_s, grandTotalLabel_ = u"GENEL TOPLAM"_s;
    bool repeatsTotal_ = false;  // as the grand total, also where only the last company has any

private:
    static Values ValuesOfPerson(const Liability& liability);

    const LiabilityOptions options_;
};
