#pragma once

#include <QStringList>

#include "platform/runtime/text.h"

// Of the numbers of employees, which are texts: 10 follows 9, and what begins with a letter follows them all.
inline bool ComesBefore(const QString& one, const QString& other) {
    const auto isDigits = [](const QString& number) { return !number.isEmpty() && number[0].isDigit(); };
    if (isDigits(one) != isDigits(other)) return isDigits(one) || one.isEmpty();
    if (isDigits(one) && one.size() != other.size()) return one.size() < other.size();
    return CompareAsDatabase(one, other) < 0;
}

// By their numbers, as many as a message has room for.
inline QString ListedEmployees(const QStringList& numbers) {
    constexpr qsizetype most = 10;
    return numbers.mid(0, most).join(u", "_s) +
           (numbers.size() > most ? u" ve %1 kişi daha"_s.arg(numbers.size() - most) : QString());
}
