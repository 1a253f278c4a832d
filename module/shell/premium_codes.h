#pragma once

#include "framework/foundation/lookups.h"

// The meanings of the codes under which SGK files an employee's premiums.

// All kinds of premium documents, such as "01 - Hizmet Akdi İle Tüm Sigorta Kollarına Tabi Çalışanlar".
QStringList PremiumDocumentKinds();
QString PremiumDocumentKind(const QString& code);

// Returns the name of a law that lowers the premium. A card may hold the law's number without its leading zero.
QString PremiumLaw(const QString& code);
TLookup PremiumLawLookup();
