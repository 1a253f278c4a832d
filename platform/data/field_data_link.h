#pragma once

#include "platform/data/data_source.h"

// Connects a control with one field of a data source. The control sets the event handlers.
class TFieldDataLink : public TDataLink {
public:
    const QString& FieldName() const { return fieldName_; }
    void SetFieldName(const QString& name);
    TField* Field() const;  // null while the data set is closed or has no such field

    bool CanModify() const;
    bool Editing() const { return TDataLink::Editing() && CanModify(); }
    // Call this before a key changes the control. Returns false when the field can't be edited.
    bool Edit() { return CanModify() && TDataLink::Edit() && Editing(); }
    void Modify() { modified_ = true; }  // the text in the control now differs from the field
    bool Modified() const { return modified_; }
    // Writes the typed text into the field. An error that the field raises reaches the caller.
    void UpdateRecord();
    void Reset();  // discards typed text and shows the field's value

    Event<> OnDataChange;     // the control must show the field's value
    Event<> OnEditingChange;  // the control must accept keys, or stop accepting them
    Event<> OnUpdateData;     // the control must write its text into the field

protected:
    void ActiveChanged() override { Reset(); }
    void EditingChanged() override { OnEditingChange(); }
    void DataChanged(TField* field) override;
    void UpdateData() override { UpdateRecord(); }

private:
    QString fieldName_;
    bool modified_ = false;
    bool updating_ = false;
};
