/*
 * Carries text between a control and one field, and tracks whether the control holds text that is
 * not yet written. Reset drops such text and shows the field again. UpdateRecord writes it, and
 * clears the mark only when that succeeds.
 */
#include "platform/data/field_data_link.h"

#include "platform/runtime/exceptions.h"

#include <QScopedValueRollback>

void TFieldDataLink::SetFieldName(const QString& name) {
    if (name == fieldName_) return;
    fieldName_ = name;
    OnEditingChange();
    Reset();
}

TField* TFieldDataLink::Field() const { return Active() && DataSet() ? DataSet()->FindField(fieldName_) : nullptr; }

bool TFieldDataLink::CanModify() const {
    const TField* field = ReadOnly() ? nullptr : Field();
    return field && field->CanModify();
}

void TFieldDataLink::UpdateRecord() {
    if (!modified_ || updating_) return;
    // A DataChanged that arrives during the write is ignored, or it would reset the control
    // halfway. After an exception the flag is cleared too, but modified_ stays true.
    const QScopedValueRollback updating(updating_, true);
    try {
        if (Field()) OnUpdateData();
    } catch (const EDatabaseError& error) {
        // The error is shown while the user is in this field, so the column's name would tell him nothing.
        const QString column = Field() ? Field()->DisplayLabel() + u": "_s : QString();
        if (column.isEmpty() || !error.Message().startsWith(column)) throw;
        throw EDatabaseError(error.Message().sliced(column.size()));
    }
    modified_ = false;
}

void TFieldDataLink::Reset() {
    OnDataChange();
    modified_ = false;
}

void TFieldDataLink::DataChanged(TField* field) {
    if (!updating_ && (!field || field == Field())) Reset();
}
