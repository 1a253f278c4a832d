#pragma once

#include "framework/controls/entry_control.h"
#include "platform/controls/date_time_picker.h"
#include "platform/data_controls/data_bound.h"

// A date or time picker for a database field. An empty field is shown as day 0 or time 0.
class TDBDateTime : public TDateTimePicker, public DataBound {
    Q_OBJECT
    Q_PROPERTY(TDataSource* DataSource READ DataSource WRITE SetDataSource)
    Q_PROPERTY(QString DataField READ DataField WRITE SetDataField)
    Q_PROPERTY(bool ReadOnly READ ReadOnly WRITE SetReadOnly)

public:
    explicit TDBDateTime(TComponent* owner = nullptr);

    using DataBound::Field;
    bool ReadOnly() const { return link_->ReadOnly(); }
    void SetReadOnly(bool readOnly) { link_->SetReadOnly(readOnly); }

protected:
    void Change() override;
    void Exit() override;
    void KeyDown(quint16& key, TShiftState shift) override;
    void KeyPress(QChar& key) override;
    void EnabledChanged() override;

private:
    void ShowField();

    TLastValue lastValue_;
};
