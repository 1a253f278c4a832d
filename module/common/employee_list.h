#pragma once

#include <QStringList>
#include <algorithm>

#include "platform/runtime/text.h"

// Compares employee numbers, which are texts: 10 comes after 9 and 9-1, and numbers that begin with a letter come last.
inline bool EmployeeNumberComesBefore(const QString& one, const QString& other) {
    const auto digitsOf = [](const QString& number) {
        return std::ranges::find_if_not(number, [](QChar letter) { return letter.isDigit(); }) - number.begin();
    };
    const auto digits = digitsOf(one), others = digitsOf(other);
    if ((digits > 0) != (others > 0)) return digits > 0 || one.isEmpty();
    return digits != others ? digits < others : CompareAsDatabase(one, other) < 0;
}

// The numbers as a text for a message: the first ten, and how many more there are.
inline QString EmployeeListText(const QStringList& numbers) {
    constexpr qsizetype most = 10;
    return numbers.mid(0, most).join(u", "_s) +
           (numbers.size() > most ? u" ve %1 kişi daha"_s.arg(numbers.size() - most) : QString());
}
