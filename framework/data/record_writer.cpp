/*
 * Opens a select that finds no row, which gives the query the columns' types and sizes, and then
 * posts each new row through that same query.
 */
#include "framework/data/record_writer.h"

#include "framework/foundation/sql_text.h"
#include "platform/runtime/string_list.h"

RecordWriter::RecordWriter(const QString& table, const QString& sequence) {
    query_.TableName = table;
    query_.SequenceName = sequence;
    query_.GetLastRecordId = true;
    query_.RightChecking = false;
    query_.AfterInsertOpr = aiNone;
    query_.SQL()->SetText(Sql(u"SELECT * FROM %1 WHERE 1=2", Raw(table)));
    query_.Open();
}

int RecordWriter::Insert(const Values& values) {
    query_.Insert();
    for (const auto& [name, value] : values) {
        TField& field = *query_.FieldByName(name);
        // Numbers, blobs and columns without a size pass unchanged. With Size 5, the text
        // "ABCDEFG" is stored as "ABCDE".
        const bool mayBeTooLong = value.IsText() && !field.IsBlob() && field.Size > 0;
        field.SetValue(mayBeTooLong ? Variant(value.ToText().left(field.Size)) : value);
    }
    query_.Post();
    return query_.LastRecordId;
}
