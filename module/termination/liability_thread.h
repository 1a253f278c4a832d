#pragma once

#include "framework/reports/list_report_thread.h"
#include "module/termination/company_severance.h"

class TZuvuOnSorguForm;

struct LiabilityOptions {
    TDateTime date = 0;
    bool usesStoredAmounts = false;
    bool joinsCompanies = false;
};

// If `date` is before the open month, makes the report also select employees who have left since then.
void IncludeLeaversSince(TZuvuOnSorguForm& form, TDateTime date);

// Lists what the selected employees would be owed if they left on one day, with the totals of each company.
class TLiabilityThread : public TListReportThread {
public:
    TLiabilityThread(TRaporForm& form, const LiabilityOptions& options) : TListReportThread(form), options_(options) {}

protected:
    struct Liability {
        const TDataSet& employee;  // a row of SICILAYOTR
        const TDataSet& Kidem;     // the row that KidemOf selects
        TDateTime exit;
        Severance pay;
    };
    // The first eleven columns are for the values of ValuesOfPerson, the others for those of ValuesOfPay.
    virtual std::vector<ReportColumn> Columns() const = 0;
    virtual Values ValuesOfPay(const Liability& liability) const = 0;

    void BuildReport() override;
    void FinishReport() override;

    QString totalLabel_ = u"TOPLAM"_s, grandTotalLabel_ = u"GENEL TOPLAM"_s;
    bool repeatsTotal_ = false;  // writes the grand total even if only the last company has rows

private:
    static Values ValuesOfPerson(const Liability& liability);

    const LiabilityOptions options_;
};
