#pragma once

#include <QStringList>

#include "platform/runtime/text.h"

// By their numbers, as many as a message has room for.
inline QString ListedEmployees(const QStringList& numbers) {
    constexpr qsizetype most = 10;
    return numbers.mid(0, most).join(u", "_s) +
           (numbers.size() > most ? u" ve %1 kişi daha"_s.arg(numbers.size() - most) : QString());
}
