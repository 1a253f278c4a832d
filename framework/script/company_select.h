#pragma once

#include <algorithm>

#include "framework/data/xquery.h"

// A formula that one clerk has stored runs with the rights of whoever calculates the payroll. So its queries only read,
// and only rows of the company that is calculated and lists that tell nothing about any company.

// The select as it may be sent: cut to the company also for a head office, whose views show all. Raises an error for
// whatever is not known to be harmless.
QString SelectWithinCompany(const QString& select, const QString& company);

// Whatever this query opens goes through that, and ends when the time of the script that runs is up.
class CompanyQuery : public TXQuery {
public:
    explicit CompanyQuery(QString company) : TXQuery(nullptr), company_(std::move(company)) {}

protected:
    void InternalOpen() override;

private:
    const QString company_;
};

// Whether a name stands in a list of names with blanks between.
inline bool IsInNameList(QStringView names, QStringView name) {
    return std::ranges::any_of(names.split(u' '), [name](QStringView each) { return SameName(each, name); });
}
