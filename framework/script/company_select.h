#pragma once

#include <algorithm>

#include "platform/runtime/text.h"

class TXQuery;

// A formula that one clerk has stored runs with the rights of whoever calculates the payroll. So its queries only read,
// and only rows of the company that is calculated and lists that tell nothing about any company.

// The select as it may be sent: cut to the company also for a head office, whose views show all. Raises an error for
// whatever is not known to be harmless.
QString SelectWithinCompany(const QString& select, const QString& company);
// Whatever the query opens from now on goes through that.
void KeepWithinCompany(TXQuery& query, const QString& company);

// Whether a name stands in a list of names with blanks between.
inline bool IsAmong(QStringView names, QStringView name) {
    return std::ranges::any_of(names.split(u' '), [name](QStringView each) { return SameName(each, name); });
}
