/*
 * Checks the thousand separators of a number against the process format: the first group must have
 * one to three characters and not start with 0, and the others exactly three.
 */
#include "platform/runtime/grouped_number.h"

#include <algorithm>

#include "platform/runtime/number_text.h"

bool IsGroupedByThousands(QStringView number) {
    const FormatSettings& format = ProcessFormat();
    const qsizetype separators = number.count(format.thousandSeparator);
    if (separators == 0) return true;
    QStringView whole = number.trimmed().split(format.decimalSeparator).front();
    if (whole.startsWith(u'-') || whole.startsWith(u'+')) whole = whole.sliced(1);
    const QList<QStringView> groups = whole.split(format.thousandSeparator);
    const QStringView first = groups.front();
    // A separator behind the decimal separator isn't in `groups`, so the counts differ and the
    // number is refused.
    return groups.size() == separators + 1 && !first.isEmpty() && first.size() <= 3 && first.front() != u'0' &&
           std::all_of(groups.begin() + 1, groups.end(), [](QStringView group) { return group.size() == 3; });
}
