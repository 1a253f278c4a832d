#pragma once

#include <array>

#include "framework/foundation/session_types.h"

// How the framework reads and rewrites statements before they go to the database.

enum TQueryType { qtSelect, qtInsert, qtUpdate, qtDelete };

struct TQueryResult {
    int Index = -1;  // position of the part in the statement, from 1; -1 if it is missing
    QString Query;
};
// Returns the text between a keyword of the statement and the next one. The parts of a select are 1 columns, 2 tables,
// 3 condition. The table is part 2 of an insert or delete, and part 1 of an update.
TQueryResult QueryParse(const QString& statement, TQueryType type, int part);

// On SQL Server, a NOLOCK hint behind the tables of a select lets it read without waiting for other users' locks.
QString GetNoLockHint();
QString SQLWithNoLock(const QString& statement);

// On SQL Server, limits how long a statement of the approval workflow waits for a lock.
QString AddWorkplaceSQLPrefix(bool isWorkPlace, TDataBaseType database, const QString& statement);

// Replaces $0 to $9 by the parameters as quoted literals, and #0 to #9 by the unchanged parameters. Markers inside
// quotes, or inside the text of a parameter, are not replaced.
using TZelParams = std::array<QString, 66>;
QString SubstituteParams(const QString& statement, const TZelParams& params);

// Replace the currency table DOVIZ by YTLDOVIZ for companies that keep their books in the new lira.
QString RedirectCurrencyTable(const QString& statement, TDataBaseType database);
QString RedirectCurrencyTableName(const QString& table);

// Makes the last changes to a statement before it is sent.
QString PrepareSQLText(bool isWorkPlace, TDataBaseType database, const QString& statement);
// The suite's databases on SQL Server store six Turkish letters as other letters, for example Ş as Þ.
QString MapTurkishLetters(const QString& statement);
