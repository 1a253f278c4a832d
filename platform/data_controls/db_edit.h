#pragma once

#include "platform/controls/mask_edit.h"
#include "platform/data_controls/data_bound.h"

// An edit for a field, with the mask, length and alignment of the field. The typed text is written to the field when
// the edit loses the focus. If the field refuses the text, the edit keeps the focus.
class TDBEdit : public TCustomMaskEdit, public DataBound {
    Q_OBJECT
    Q_PROPERTY(TDataSource* DataSource READ DataSource WRITE SetDataSource)
    Q_PROPERTY(QString DataField READ DataField WRITE SetDataField)
    Q_PROPERTY(bool ReadOnly READ ReadOnly WRITE SetReadOnly)
    Q_PROPERTY(int MaxLength READ MaxLength WRITE SetMaxLength)
    Q_PROPERTY(TEditCharCase CharCase READ CharCase WRITE SetCharCase)
    Q_PROPERTY(QString PasswordChar READ PasswordChar WRITE SetPasswordChar)
    Q_PROPERTY(bool AutoSelect MEMBER AutoSelect)
    Q_PROPERTY(TNotifyEvent OnChange MEMBER OnChange)

public:
    explicit TDBEdit(TComponent* owner = nullptr);

    bool ReadOnly() const override { return link_->ReadOnly(); }
    void SetReadOnly(bool readOnly) override;

protected:
    void Enter() override;
    void Exit() override;
    void Change() override;
    void KeyPress(QChar& key) override;

private:
    void ShowField();
    void WriteField();

    bool entered_ = false;
};
