/*
 * Copies the result of a SELECT into memory and indexes its rows by key, so that Find needs no
 * further query.
 */
#include "module/inputs/files/held_rows.h"

#include "framework/data/sql.h"
#include "module/common/parameter_row.h"

namespace {

QString JoinKey(const QStringList& key) {
    QString joined;
    // The line break ends each part, so the keys "1", "23" and "12", "3" stay different.
    for (const QString& part : key) joined += DatabaseKey(part) + u'\n';
    return joined;
}

}  // namespace

HeldRows::HeldRows(const QString& select, const QStringList& keyColumns) : rows_(std::make_unique<TClientDataSet>()) {
    TXQuery source(nullptr);
    source.RecSQL(select);
    const int columns = source.GetFieldCount();
    for (int i = 0; i < columns; ++i)
        rows_->FieldDefs.push_back({source.Field(i)->FieldName, source.Field(i)->DataType, source.Field(i)->Size});
    rows_->Open();
    for (const TXQuery& row : Rows(source)) {
        QStringList key;
        for (const QString& column : keyColumns) key.append(Text(row, column));
        // Places count from 1, which leaves 0 for "not found". If two rows have the same key, the
        // later one replaces the earlier.
        places_.insert(JoinKey(key), rows_->RecordCount() + 1);
        rows_->Append();
        for (int i = 0; i < columns; ++i) rows_->Field(i)->SetValue(row.Field(i)->Value());
        rows_->Post();
    }
}

const TDataSet* HeldRows::Find(const QStringList& key) const {
    const int place = places_.value(JoinKey(key));
    if (place == 0) return nullptr;
    // MoveBy takes a distance, so the current position is subtracted.
    if (place != rows_->RecNo()) rows_->MoveBy(place - rows_->RecNo());
    return rows_.get();
}
