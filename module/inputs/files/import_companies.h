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
    std::optional<CompanyMonth> Find(const QString& code) const;  // with the month that it works in

private:
    CompanyMonth own_;
    QHash<QString, CompanyMonth> months_;
};

inline const QString UnknownCompanyText = u"kodlu işyeri tanımlı değil. Aktarım yapılamadı."_s;
QString OtherCompanyText(const QString& code);
QString OtherMonthText(const QString& code);
