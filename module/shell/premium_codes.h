#pragma once

#include "framework/foundation/lookups.h"

// What the codes stand for under which the institution files an employee's premiums.

// "01 - Hizmet Akdi İle Tüm Sigorta Kollarına Tabi Çalışanlar" and the others.
QStringList PremiumDocumentKinds();
QString PremiumDocumentKind(const QString& code);

// The laws that lessen the premium; a card may hold their number without the leading zero.
QString PremiumLaw(const QString& code);
TLookup PremiumLawLookup();
