#pragma once

#include <QHash>
#include <optional>

#include "module/common/batch_run.h"
#include "module/common/months.h"

// The companies that the lines of a file may name.
class ImportCompanies {
public:
    explicit ImportCompanies(BatchRun& run);

    const CompanyMonth& OwnMonth() const { return own_; }
    bool IsOwn(const QString& code) const;
    // Returns the company with its current month. Raises a warning if the user may not run the import there.
    std::optional<CompanyMonth> Find(const QString& code) const;

private:
    BatchRun& run_;
    CompanyMonth own_;
    QHash<QString, CompanyMonth> months_;
};

inline const QString UnknownCompanyText = u"kodlu işyeri tanımlı değil. Aktarım yapılamadı."_s;
QString OtherCompanyText(const QString& code);
QString OtherMonthText(const QString& code);
