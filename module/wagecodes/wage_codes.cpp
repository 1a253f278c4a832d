#include "module/wagecodes/wage_codes.h"

#include "framework/data/conn_transactions.h"
#include "framework/data/xquery.h"
#include "framework/foundation/lookups.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/sql_dialect.h"
#include "module/common/parameter_row.h"
#include "module/common/payroll_settings.h"

namespace {

// A copy of the table's rows under another code, with every column that this database has.
QString CopyUnder(const QString& quotedCode, const QString& table, const QString& which) {
    TXQuery query(nullptr);
    query.ColumnSchemaSupport = true;
    query.RecSQL(u"SELECT * FROM %1 WHERE 1 = 2"_s.arg(table));
    QStringList columns;
    for (const TField* field : query.Fields())
        if (!SameName(field->FieldName, u"HESAPKODU") && !query.IsAutoInc(field)) columns.append(field->FieldName);
    return u"INSERT INTO %1 (HESAPKODU, %2) SELECT %3, %2 FROM %1"_s.arg(table, columns.join(u", "_s), quotedCode) +
           which;
}

}  // namespace

WageCodeMonth::WageCodeMonth(const TDataSet& Sirket)
    : year(Count(Sirket, u"SIMDIKIYIL")), month(Count(Sirket, u"SIMDIKIAY")) {}

QString WageCodeMonth::Filter() const {
    return BuildWorkplaceFilter() + u" and yil = %1 and ay = %2 and ayici = 0"_s.arg(year).arg(month);
}

QString WageCodeMonth::FilterOf(const QString& code) const {
    return u"HESAPKODU = "_s + QuotedSQLStr(code) + u" and "_s + Filter();
}

QString PickWageCode(const WageCodeMonth& Month) {
    ThreadLastValue.clear();
    ShowLookup({.key = u"HESAP"_s,
                .table = u"HESAP"_s,
                .columns = {{u"HESAPKODU"_s, GetIdText(285)}, {u"HESAPACIK"_s, GetIdText(388)}},
                .title = GetIdText(286),
                .restriction = Month.Filter()});
    return ThreadLastValue;
}

void RenameWageCode(const TDataSet& Sirket, const QString& OldCode, const QString& NewCode,
                    const std::function<void(const QString&)>& Progress) {
    const WageCodeMonth month(Sirket);
    const QString company = BuildWorkplaceFilter();
    const QString fresh = QuotedSQLStr(NewCode);
    const QString ofOldCode = u" Where HESAPKODU = "_s + QuotedSQLStr(OldCode);
    const QString everyMonth = ofOldCode + u" and "_s + company;
    const QString thisMonth = ofOldCode + u" and "_s + month.Filter();
    const auto setDefault = [&](const QString& code) {
        return u"Update SIRKET Set DEFHESAP = "_s + QuotedSQLStr(code) + u" Where "_s + company;
    };
    TXQuery query(nullptr);
    // As it is stored now: another clerk may have chosen another since the company's row was read.
    query.RecSQL(u"Select DEFHESAP From SIRKET Where "_s + company);
    const QString usual = Text(query, u"DEFHESAP");
    const auto move = [&fresh](const QString& table, const QString& which) {
        return u"Update %1 Set HESAPKODU = "_s.arg(table) + fresh + which;
    };

    const std::pair<QString, QString> steps[] = {
        {u"SIRKET UPDATE"_s, setDefault(OldCode)},
        {u"HESAP INSERT"_s, CopyUnder(fresh, u"HESAP"_s, thisMonth)},
        {u"KIDHESAP INSERT"_s, CopyUnder(fresh, u"KIDHESAP"_s, everyMonth)},
        {u"KIDEMDET UPDATE"_s, move(u"KIDEMDET"_s, everyMonth)},
        {u"HESAPDET DELETE"_s, u"Delete From HESAPDET Where "_s + month.FilterOf(NewCode)},
        {u"HESAPDET UPDATE"_s, move(u"HESAPDET"_s, thisMonth)},
        {u"HESAPCALSURE UPDATE"_s, move(u"HESAPCALSURE"_s, thisMonth)},
        {u"SICILAY UPDATE"_s, move(u"SICILAY"_s, thisMonth)},
        {u"HESAP DELETE"_s, u"Delete From HESAP"_s + thisMonth},
        {u"KIDHESAP DELETE"_s, u"Delete From KIDHESAP"_s + everyMonth},
        {u"SIRKET UPDATE"_s, setDefault(CompareAsDatabase(usual, OldCode) == 0 ? NewCode : usual)},
    };
    ConnTransaction transaction;
    for (const auto& [name, statement] : steps) {
        Progress(u"ÇALIŞIYOR !... %1 ... "_s.arg(name));
        query.Execute(statement);
    }
    transaction.Commit();
}
