#pragma once

#include "platform/controls/group_box.h"
#include "platform/data_controls/data_bound.h"

// Radio buttons for a field. The field stores the text of the chosen item, or the line at its position in Values.
class TDBRadioGroup : public TCustomRadioGroup, public DataBound {
    Q_OBJECT
    Q_PROPERTY(QString Caption READ Caption WRITE SetCaption)
    Q_PROPERTY(TDataSource* DataSource READ DataSource WRITE SetDataSource)
    Q_PROPERTY(QString DataField READ DataField WRITE SetDataField)
    Q_PROPERTY(bool ReadOnly READ ReadOnly WRITE SetReadOnly)
    Q_PROPERTY(TStrings* Items READ Items WRITE SetItems)
    Q_PROPERTY(TStrings* Values READ Values WRITE SetValues)
    Q_PROPERTY(int Columns READ Columns WRITE SetColumns)
    Q_PROPERTY(TNotifyEvent OnChange MEMBER OnChange)

public:
    explicit TDBRadioGroup(TComponent* owner = nullptr);

    bool ReadOnly() const { return link_->ReadOnly(); }
    void SetReadOnly(bool readOnly) { link_->SetReadOnly(readOnly); }

    TStrings* Values() const { return values_.get(); }
    void SetValues(TStrings* values) { values_->Assign(values); }
    QString Value() const { return value_; }  // "" while nothing is chosen

    TNotifyEvent OnChange;  // called when the user or another record changes the value

protected:
    void Exit() override;
    void Click() override;

private:
    QString ValueOf(int index) const;
    void ShowField();
    void SetValue(const QString& value);

    std::unique_ptr<TStrings> values_;
    QString value_;
    bool isShowingField_ = false;
};
