#pragma once

#include "platform/data/field_data_link.h"

class TCustomEdit;

// Connects a control to one field of a data source. A data control derives from this and from its control class.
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
    // Edits call this whenever their text changes. The user's first change, by keyboard or mouse, puts the record into
    // edit mode. If the record can't be edited, this returns false and the edit shows the field again.
    bool AcceptChange(TCustomEdit& edit);

    const std::unique_ptr<TFieldDataLink> link_ = std::make_unique<TFieldDataLink>();
};

// Returns the link of a data control to its field, or null for any other control.
TFieldDataLink* DataLinkOf(TComponent* control);
