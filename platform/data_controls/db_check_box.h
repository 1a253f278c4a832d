#pragma once

#include "platform/controls/check_box.h"
#include "platform/data_controls/data_bound.h"

// A check box over a Boolean field, or a field that holds one of some texts.
class TDBCheckBox : public TCheckBox, public DataBound {
    Q_OBJECT
    Q_PROPERTY(TDataSource* DataSource READ DataSource WRITE SetDataSource)
    Q_PROPERTY(QString DataField READ DataField WRITE SetDataField)
    Q_PROPERTY(bool ReadOnly READ ReadOnly WRITE SetReadOnly)
    Q_PROPERTY(QString ValueChecked MEMBER ValueChecked)
    Q_PROPERTY(QString ValueUnchecked MEMBER ValueUnchecked)

public:
    explicit TDBCheckBox(TComponent* owner = nullptr);

    bool ReadOnly() const { return link_->ReadOnly(); }
    void SetReadOnly(bool readOnly) { link_->SetReadOnly(readOnly); }

    // The texts of a state, parted by ";", in any case; the first is what is written. "H;" is for H and for an
    // empty field. A text that is in neither list shows gray.
    QString ValueChecked = u"True"_s;
    QString ValueUnchecked = u"False"_s;

protected:
    void Exit() override;
    void Click() override;
    bool HandleWidgetEvent(QEvent& event) override;

private:
    TCheckBoxState FieldState() const;
    void WriteField();

    bool isShowingField_ = false;
};
