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
using PConnect_Rec = std::optional<Connect_Rec>;  // nothing: the books lie in the session's database

// Also when the login names it. The session's connection is used then: a second one would wait for the first.
bool IsSessionsDatabase(const PConnect_Rec& login);
void SetCallLogin(TZSPCall& call, const PConnect_Rec& login);

// A query of the books. All of one thread and login share a connection, and so a transaction.
//
// The plain names of vouchers (MUHFIS, MUHMAS) show the branch of a session, and a module of another product line has
// none there: statements name the tables themselves.
class TMuhXQuery : public TXQuery {
public:
    explicit TMuhXQuery(const PConnect_Rec& ConnectInfo);

    bool Find(const QString& select) { return RecSQL(SQLWithNoLock(select)); }
    QString TextOf(QStringView column) const { return FieldByName(column)->AsString(); }
    QChar LetterOf(QStringView column) const;  // none for an empty one
    int NumberOf(QStringView column) const { return int(FieldByName(column)->AsInteger()); }
    double AmountOf(QStringView column) const { return FieldByName(column)->AsFloat(); }
    TDateTime DateOf(QStringView column) const { return FieldByName(column)->AsDateTime(); }
};

// The same behind the automation server's interface, for who reads by either road.
std::unique_ptr<IZelRS> CreateRecordSet(const PConnect_Rec& login);

// The comparison for ENTEGREFKEY: "= 'key'" or "LIKE 'key'". Keys of the other lines hold wildcards on purpose; in the
// payroll's an underscore is a letter of a company's or a wage code, and must not find a neighbour's voucher.
QString RefKeyComparison(const QString& key);
