#pragma once

#include <functional>
#include <optional>

#include "platform/runtime/date_time.h"

// The data of a person that the population registry is to check.
struct IdentityQuestion {
    bool isForeigner = false;  // checked by the full date of birth; a citizen by the year only
    qint64 number = 0;
    QString name, surname;  // in capitals
    DateParts birth{};
};

enum class IdentityAnswer { Matches, Differs, Unreachable };

// The online services register their client for the population registry here. It raises an exception when the service
// reports an error. Without a client the registry counts as unreachable.
inline std::function<IdentityAnswer(const IdentityQuestion&)> IdentityService;

// The person who is registered under an identity number.
struct IdentityRecord {
    QString Adi, SoyAdi;
    int DogumYili = 0;
};

// Reads an IdentityRecord from a service of this program's maker; nothing for an unknown number. A report's thread
// calls it, and it raises errors like IdentityService. It is empty until the online services register a client.
inline std::function<std::optional<IdentityRecord>(const QString& customer, qint64 number)> IdentityRecordService;
