#pragma once

#include <functional>
#include <optional>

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
inline std::function<IdentityAnswer(const IdentityQuestion&)> IdentityService;

// What is registered under an identity number.
struct IdentityRecord {
    QString Adi, SoyAdi;
    int DogumYili = 0;
};

// The maker's own service, which tells that; nothing for a number that it doesn't know. It is asked from a report's
// thread, and raises as the other does. Empty until its client enters itself.
inline std::function<std::optional<IdentityRecord>(const QString& customer, qint64 number)> IdentityRecordService;
