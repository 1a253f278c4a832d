#pragma once

#include "platform/data/field_data_link.h"

class TCustomEdit;

// What controls that show one field are besides being controls.
class DataBound {
public:
    virtual ~DataBound() = default;

    TFieldDataLink& DataLink() const { return *link_; }
    TDataSource* DataSource() const { return link_->DataSource(); }
    void SetDataSource(TDataSource* source) { link_->SetDataSource(source); }
    QString DataField() const { return link_->FieldName(); }
    void SetDataField(const QString& name) { link_->SetFieldName(name); }
    TField* Field() const { return link_->Field(); }

protected:
    // For edits, on every change of their text: the user's first one, by keys or by mouse, puts the record into
    // editing. False when it must not be, and the field is shown again.
    bool AcceptChange(TCustomEdit& edit);

    const std::unique_ptr<TFieldDataLink> link_ = std::make_unique<TFieldDataLink>();
};

// Of any control; none when it shows no field.
TFieldDataLink* DataLinkOf(TComponent* control);
