#pragma once

#include "platform/runtime/text.h"

// The query for user columns is stored with a template and runs for everybody who uses that template. So it must be a
// single SELECT from the key table, and may read only what each of them may see: views that are limited to the user's
// own companies, tables of codes, and tables that the site has added. It can't read passwords.

inline const QString KeyTable = u"TBLANAHTARSAHALAR"_s;
// Returns the name of a column in the key table, such as "#SATIRNO" on SQL Server and "XSATIRNO" on other databases.
QString KeyColumn(const QString& name);

// Tables of codes, which contain no data about any company.
constexpr QStringView CodeListTables =
    u"BANKA_SUBE CALCIKNEDEN CASABIT CIKNEDEN DETACIK DOVIZ EKSIKKOD IL ILCE KUR KYKM_AD MESLEK MUHAREF MUPLAN PERGRUP "
    "PERKOD1 PERKOD2 PERKOD3 PERKOD4 PERKOD5 PROJE SEHIRSABIT SENDIKA STSABIT TAKVIMTRA ULKELER YTLDOVIZ";

// Returns the reason why a query may not run, or an empty text if it may.
QString ObjectionTo(const QString& query);
bool IsSecretColumn(const QString& name);

// Returns the query with sheet and row as its first columns, limited to the keys of `sessionId`. Raises a warning if
// the query may not run.
QString BuildKeyedSelect(const QString& query, const QString& sessionId);
