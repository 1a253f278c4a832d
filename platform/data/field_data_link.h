#pragma once

#include "platform/data/data_source.h"

// What a control that shows one field of a data source has for it. The control fills in the events.
class TFieldDataLink : public TDataLink {
public:
    const QString& FieldName() const { return fieldName_; }
    void SetFieldName(const QString& name);
    TField* Field() const;  // none while the set is closed or has no such field

    bool CanModify() const;
    bool Editing() const { return TDataLink::Editing() && CanModify(); }
    // Before a key changes the control; false when it must not.
    bool Edit() { return CanModify() && TDataLink::Edit() && Editing(); }
    void Modify() { modified_ = true; }  // what the control shows differs from the field
    bool Modified() const { return modified_; }
    // Writes what was typed to the field; what the field refuses is raised.
    void UpdateRecord();
    void Reset();  // shows the field again

    Event<> OnDataChange;     // show the field
    Event<> OnEditingChange;  // let keys in, or no longer
    Event<> OnUpdateData;     // write to the field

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
