#pragma once

#include <QStringList>
#include <algorithm>

#include "platform/runtime/text.h"

// Of the numbers of employees, which are texts: 10 follows 9 and 9-1, and what begins with a letter follows them all.
inline bool EmployeeNumberComesBefore(const QString& one, const QString& other) {
    const auto digitsOf = [](const QString& number) {
        return std::ranges::find_if_not(number, [](QChar letter) { return letter.isDigit(); }) - number.begin();
    };
    const auto digits = digitsOf(one), others = digitsOf(other);
    if ((digits > 0) != (others > 0)) return digits > 0 || one.isEmpty();
    return digits != others ? digits < others : CompareAsDatabase(one, other) < 0;
}

// By their numbers, as many as a message has room for.
inline QString EmployeeListText(const QStringList& numbers) {
    constexpr qsizetype most = 10;
    return numbers.mid(0, most).join(u", "_s) +
           (numbers.size() > most ? u" ve %1 kişi daha"_s.arg(numbers.size() - most) : QString());
}
