#include "platform/data/field_data_link.h"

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
    const QScopedValueRollback updating(updating_, true);
    if (Field()) OnUpdateData();
    modified_ = false;
}

void TFieldDataLink::Reset() {
    OnDataChange();
    modified_ = false;
}

void TFieldDataLink::DataChanged(TField* field) {
    if (!updating_ && (!field || field == Field())) Reset();
}
