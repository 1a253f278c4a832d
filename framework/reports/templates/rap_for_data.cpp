/*
 * Moves one blob between the shared table and memory. RapForDataBlob opens its own connection from
 * the caller's login and runs one SELECT or one UPDATE there; condition and field become SQL text
 * unchanged, so callers must pass finished SQL.
 */
#include "framework/reports/templates/rap_for_data.h"

#include "framework/data/connection_helpers.h"
#include "framework/data/sql.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/sql_dialect.h"
#include "framework/foundation/thread_session.h"

QString RapForDataTable() { return GetCrossDBTableName(u"ZELVAR"_s, u"RAPFORDATA"_s); }

QString GetRapForDataCompany() {
    return UpperAscii(IsSqlServer() ? Session().DataBaseName() : Session().DB_UserName());
}

void RapForDataBlob(const QString& condition, const QString& field, TXQuery& login, bool clearsYtl4, QByteArray* prefix,
                    bool writes, QByteArray& data) {
    const auto connection = login.CreateNewBlobConnection(true);
    if (!writes) {
        const auto row = CreateADOQuery(connection.get());
        // A row with a NULL field empties data, unlike a missing row.
        if (RecADOSQL(*row, Sql(u"SELECT %1 FROM %2 WHERE %3", Raw(field), Raw(RapForDataTable()), Raw(condition))))
            data = row->Field(0)->IsNull() ? QByteArray() : row->Field(0)->Value().ToBytes();
        return;
    }
    const QString update = Sql(u"UPDATE %1 SET %2 = ?, YTL4=%3 WHERE %4", Raw(RapForDataTable()), Raw(field),
                               Raw(clearsYtl4 ? u"NULL"_s : u"'E'"_s), Raw(condition.trimmed()));
    RefuseWhenReadOnly(update);
    // Both buffers are emptied before the statement runs, so they are lost to the caller even if
    // it fails.
    const Variant content[] = {
        QByteArray((prefix ? std::exchange(*prefix, {}) : QByteArray()) + std::exchange(data, {}))};
    connection->Execute(update, content);
}
