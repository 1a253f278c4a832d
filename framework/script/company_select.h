#pragma once

#include <algorithm>

#include "framework/data/xquery.h"

// A formula that one clerk has stored runs with the rights of the clerk who calculates the payroll. So its queries may
// only read. They see only the rows of the calculated company, and code lists that reveal nothing about any company.

// Returns the select limited to the rows of `company`, even for a head office, whose views show all companies. Raises
// an error for everything that is not known to be harmless.
QString SelectWithinCompany(const QString& select, const QString& company);

// A query that limits every select by SelectWithinCompany. It stops when the time limit of the running script is
// reached.
class CompanyQuery : public TXQuery {
public:
    explicit CompanyQuery(QString company) : TXQuery(nullptr), company_(std::move(company)) {}

protected:
    void InternalOpen() override;

private:
    const QString company_;
};

// Whether `names`, a list separated by blanks, contains `name`.
inline bool IsInNameList(QStringView names, QStringView name) {
    return std::ranges::any_of(names.split(u' '), [name](QStringView each) { return SameName(each, name); });
}
