#pragma once

#include <array>

#include "framework/foundation/session_types.h"

// How the framework reads and rewrites statements before they go to the database.

enum TQueryType { qtSelect, qtInsert, qtUpdate, qtDelete };

struct TQueryResult {
    int Index = -1;  // of the part in the statement, from 1; -1 when there is none
    QString Query;
};
// The text behind one of a statement's keywords, up to the next one. Of a select: 1 columns, 2 tables, 3 condition;
// of an insert and a delete the table is part 2, of an update part 1.
TQueryResult QueryParse(const QString& statement, TQueryType type, int part);

// Reads shall not wait for others' locks: a hint behind the tables on SQL Server.
QString GetNoLockHint();
QString SQLWithNoLock(const QString& statement);

// Statements of workplaces wait for a lock, but not for ever.
QString AddWorkplaceSQLPrefix(bool isWorkPlace, TDataBaseType database, const QString& statement);

// $0 to $9 become quoted literals, #0 to #9 are inserted as they are. Markers in quotes stay, and so do those that a
// parameter brings along.
using TZelParams = std::array<QString, 66>;
QString SubstituteParams(const QString& statement, const TZelParams& params);

// The currency table of companies that keep their books in the new lira.
QString RedirectCurrencyTable(const QString& statement, TDataBaseType database);
QString RedirectCurrencyTableName(const QString& table);

// The last step before a statement is sent.
QString PrepareSQLText(bool isWorkPlace, TDataBaseType database, const QString& statement);
// SQL Server of these databases keeps six Turkish letters at the places of others.
QString MapTurkishLetters(const QString& statement);
