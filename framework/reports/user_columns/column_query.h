#pragma once

#include "platform/runtime/text.h"

// The query of a user's columns is stored with a template and runs for whoever uses that. So it must be one select of
// the key table, which only reads, and reads only what its runner may see: the suite's views that show his own
// companies, its lists of codes, and tables that the site has added. Passwords are out of reach.

inline const QString KeyTable = u"TBLANAHTARSAHALAR"_s;
// "#SATIRNO"; where a name cannot begin so, "XSATIRNO".
QString KeyColumn(const QString& name);

// Tables that tell nothing about any company.
constexpr QStringView CodeListTables =
    u"BANKA_SUBE CALCIKNEDEN CASABIT CIKNEDEN DETACIK DOVIZ EKSIKKOD IL ILCE KUR KYKM_AD MESLEK MUHAREF MUPLAN PERGRUP "
    "PERKOD1 PERKOD2 PERKOD3 PERKOD4 PERKOD5 PROJE SEHIRSABIT SENDIKA STSABIT TAKVIMTRA ULKELER YTLDOVIZ";

// Why it may not run; empty when it may.
QString ObjectionTo(const QString& query);
bool IsSecretColumn(const QString& name);

// With sheet and row before its own columns, for the keys of that run. Raises a warning with the objection.
QString BuildKeyedSelect(const QString& query, const QString& sessionId);
