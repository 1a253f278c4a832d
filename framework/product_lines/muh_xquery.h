#pragma once

#include <optional>

#include "framework/data/xquery.h"

class IZelRS;
class TZSPCall;

// The login of an accounting database.
struct Connect_Rec {
    TDataBaseType Db_Type = dtMsSQL;
    QString Db_Name;
    QString Db_UserName;
    QString Db_Password;
};
using PConnect_Rec = std::optional<Connect_Rec>;  // none: the session's database

// Whether the login is missing or names the session's own database. Queries then use the session's connection, because
// a second connection would wait for it.
bool IsSessionsDatabase(const PConnect_Rec& login);
void SetCallLogin(TZSPCall& call, const PConnect_Rec& login);

// A query on the accounting database. All queries of one thread and login share a connection, and so a transaction.
// Statements must name the tables themselves (TBLMUHFIS), not the views MUHFIS and MUHMAS. These show only the branch
// of a session, and modules of other product lines have no branch there.
class TMuhXQuery : public TXQuery {
public:
    explicit TMuhXQuery(const PConnect_Rec& ConnectInfo);

    bool Find(const QString& select) { return RecSQL(SQLWithNoLock(select)); }
    QString TextOf(QStringView column) const { return FieldByName(column)->AsString(); }
    QChar LetterOf(QStringView column) const;  // a null character for an empty text
    int NumberOf(QStringView column) const { return int(FieldByName(column)->AsInteger()); }
    double AmountOf(QStringView column) const { return FieldByName(column)->AsFloat(); }
    TDateTime DateOf(QStringView column) const { return FieldByName(column)->AsDateTime(); }
};

// Returns a query on the accounting database that has the interface of the automation server, so that callers can use
// either.
std::unique_ptr<IZelRS> CreateRecordSet(const PConnect_Rec& login);

// Returns the comparison for the column ENTEGREFKEY: "= 'key'" or "LIKE 'key'". Keys of other product lines have
// wildcards on purpose. In the payroll's keys an underscore is part of a company's or wage code, and must not match
// another voucher.
QString RefKeyComparison(const QString& key);
