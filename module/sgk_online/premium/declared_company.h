#pragma once

#include <QSet>

#include "module/common/bordro_global_queries.h"
#include "module/common/employments.h"
#include "module/engine/results/merged_difference.h"
#include "module/sgk_online/premium/premium_options.h"

// What was calculated for an employee outside the month's own lines.
struct StoredTaxes {
    double base = 0, allowance = 0, tax = 0, exemptTax = 0, exemptStamp = 0, stamp = 0;
    double researchBase = 0, specialDays = 0, actualDays = 0;
};

// What the premium document needs of a company in its month, read once for all its employees.
class DeclaredCompany {
public:
    DeclaredCompany(const QString& code, const PremiumOptions& options);

    const CompanyMonth Month;
    const TBordroGlobalQueries Queries;
    const TDataSet& Row() const { return row_; }
    const TISYERIData& Workplace() const { return workplace_; }
    int PartsOfMonth() const;
    // Paid leave counts among the days of a remission.
    bool CountsActualLeave() const { return countsActualLeave_; }

    Employments EmploymentsOf(const QString& employee) const { return employments_.value(DatabaseKey(employee)); }
    bool HasUnpaidLeave(const QString& employee) const { return withUnpaidLeave_.contains(employee); }
    StoredTaxes TaxesOfEarlierParts(const QString& employee) const { return earlierParts_.value(employee); }
    // What was withheld when the difference was merged.
    void RestoreMerged(const QString& employee, puantaj_record& Pj) const {
        if (merged_) merged_->Restore(employee, Pj);
    }
    StoredTaxes TaxesOfDifferences(const QString& employee) const { return differences_.value(employee); }

private:
    TXQuery row_{nullptr};
    TISYERIData workplace_;
    bool countsActualLeave_;
    const QHash<QString, Employments> employments_;
    QSet<QString> withUnpaidLeave_;
    QHash<QString, StoredTaxes> earlierParts_, differences_;
    std::optional<DifferenceAsMerged> merged_;
};
