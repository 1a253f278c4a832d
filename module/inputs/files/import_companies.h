#pragma once

#include <QHash>
#include <optional>

#include "module/common/months.h"

// The companies that the lines of a file may name.
class ImportCompanies {
public:
    ImportCompanies();

    const CompanyMonth& Own() const { return own_; }
    bool IsOwn(const QString& code) const;
    // With the month that it works in. A warning where the user may not work.
    std::optional<CompanyMonth> Find(const QString& code) const;

private:
    CompanyMonth own_;
    QHash<QString, CompanyMonth> months_;
    QSet<QString> closed_;  // to this user
};

inline const QString UnknownCompanyText = u"kodlu işyeri tanımlı değil. Aktarım yapılamadı."_s;
QString OtherCompanyText(const QString& code);
QString OtherMonthText(const QString& code);
