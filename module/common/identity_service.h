#pragma once

#include <functional>

#include "platform/runtime/date_time.h"

// What the population registry is asked about a person.
struct IdentityQuestion {
    bool isForeigner = false;  // known by his whole date of birth; a citizen by its year
    qint64 number = 0;
    QString name, surname;  // in capitals
    DateParts birth{};
};

enum class IdentityAnswer { Matches, Differs, Unreachable };

// The registry's client stands with the online services, and enters itself here. It raises what the service answers as
// an error. While there is none, the registry counts as unreachable.
extern std::function<IdentityAnswer(const IdentityQuestion&)> IdentityService;
