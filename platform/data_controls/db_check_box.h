#pragma once

#include "platform/controls/check_box.h"
#include "platform/data_controls/data_bound.h"

// A check box for a Boolean field, or for a text field whose values mean checked or unchecked.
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

    // The texts of the field that mean checked or unchecked, separated by ";". Case doesn't matter, and the first text
    // is the one that is written. "H;" means H or an empty field. For any other text the box is gray.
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
