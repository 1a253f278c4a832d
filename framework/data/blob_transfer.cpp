/*
 * Copies blobs between a stream and one database field, and converts texts to and from the form
 * that a blob column holds. TransferBlobField reads the row on a connection of its own and leaves
 * the copying to Transfer, which for a write derives an UPDATE from the same select. How texts are
 * converted depends on UsesServer.
 */
#include "framework/data/blob_transfer.h"

#include <QIODevice>
#include <QRegularExpression>

#include "framework/data/connection_helpers.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/sql_dialect.h"
#include "framework/foundation/sql_text.h"
#include "framework/foundation/thread_session.h"
#include "platform/runtime/code_page.h"

namespace {

// Returns the UPDATE that writes `field` in the row that `select` reads.
QString UpdateStatementFor(const QString& select, const QString& field) {
    // The WHERE must directly follow the table name, and it is required because an UPDATE without
    // it would change all rows. For a field ICERIK, "SELECT * FROM RAPORTASLAK WHERE INCKEYNO = 5"
    // becomes "UPDATE RAPORTASLAK SET ICERIK = ? WHERE INCKEYNO = 5".
    static const QRegularExpression oneTable(uR"(^\s*SELECT\s.*?\sFROM\s+([\w.\[\]]+)\s+(WHERE\s.*)$)"_s,
                                             QRegularExpression::CaseInsensitiveOption |
                                                 QRegularExpression::DotMatchesEverythingOption |
                                                 QRegularExpression::UseUnicodePropertiesOption);
    const QRegularExpressionMatch match = oneTable.match(select);
    if (!match.hasMatch())
        throw EZelvarDataBaseException(
            u"Bilgi kaydedilemedi. Sistem yöneticinize başvurunuz (tek tablodan okunmayan alan)."_s);
    return Sql(u"UPDATE %1 SET %2 = ? %3", Raw(match.captured(1)), Raw(field), Raw(match.captured(2)));
}

void Transfer(TADOConnection& connection, const QString& select, const TField& field, QIODevice& stream,
              BlobDirection direction) {
    stream.seek(0);
    if (direction == BlobDirection::Read) {
        stream.write(field.Value().ToBytes());
    } else {
        const Variant content[] = {stream.readAll()};
        RefuseWhenReadOnly(UpdateStatementFor(select, field.FieldName));
        connection.Execute(UpdateStatementFor(select, field.FieldName), content);
    }
    stream.seek(0);
}

// Only SQL Server without a host name counts as no server.
bool UsesServer() { return !IsSqlServer() || !Session().DB_HostName().isEmpty(); }

}  // namespace

Variant TextToBlob(const QString& text) {
    const bool isBlank = text.trimmed().isEmpty();
    if (!UsesServer()) return isBlank ? Variant::Null() : Variant(text);
    if (isBlank) return QByteArray();  // a null with the type of a blob
    if (!IsSqlServer()) return Encode(text);
    // Stores the UTF-16 units as they lie in memory, two bytes each.
    return QByteArray(reinterpret_cast<const char*>(text.utf16()), text.size() * 2);
}

QString BlobToText(const Variant& value) {
    if (value.VarType() != Variant::Type::Bytes || !UsesServer()) return value.ToText();
    const QByteArray bytes = value.ToBytes();
    // A zero byte is taken as the sign of UTF-16, where "A" is the bytes 41 and 00.
    return bytes.contains('\0') ? QString::fromUtf16(reinterpret_cast<const char16_t*>(bytes.data()), bytes.size() / 2)
                                : Decode(bytes);
}

bool TransferBlobField(const QString& select, const QString& field, QIODevice* stream, BlobDirection direction) {
    if (select.isEmpty() || field.isEmpty()) return false;
    const auto connection = CreateDBXConnection(true, ConnParamFromSession());
    const auto row = CreateADOQuery(connection.get());
    if (!RecADOSQL(*row, select)) return false;
    try {
        // Without a stream the call only tells whether the row exists.
        if (stream) Transfer(*connection, select, *row->FieldByName(field), *stream, direction);
        return true;
    } catch (const Exception&) {
        return false;
    }
}
