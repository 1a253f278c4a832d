#pragma once

#include "framework/controls/entry_control.h"
#include "framework/foundation/session_types.h"
#include "platform/controls/mask_edit.h"
#include "platform/data_controls/data_bound.h"

// An edit for a numeric field, such as an amount, a rate or a quantity. It shows thousand separators, also while the
// user types.
class TDBNumber : public TCustomMaskEdit, public DataBound {
    Q_OBJECT
    Q_PROPERTY(TDataSource* DataSource READ DataSource WRITE SetDataSource)
    Q_PROPERTY(QString DataField READ DataField WRITE SetDataField)
    Q_PROPERTY(bool ReadOnly READ ReadOnly WRITE SetReadOnly)
    Q_PROPERTY(quint8 Decimal MEMBER Decimal)
    Q_PROPERTY(TZDSType ZDSType MEMBER ZDSType)
    Q_PROPERTY(int MaxLength READ MaxLength WRITE SetMaxLength)
    Q_PROPERTY(TBorderStyle BorderStyle READ BorderStyle WRITE SetBorderStyle)
    Q_PROPERTY(bool AutoSelect MEMBER AutoSelect)
    Q_PROPERTY(TNotifyEvent OnChange MEMBER OnChange)

public:
    explicit TDBNumber(TComponent* owner = nullptr);

    void SetDataField(const QString& name);
    bool ReadOnly() const override { return link_->ReadOnly(); }
    void SetReadOnly(bool readOnly) override { link_->SetReadOnly(readOnly); }
    quint8 Decimal = 0;  // decimal places; 0 allows any number of them, or none if ZDSType is set
    TZDSType ZDSType = zdstNone;

    double AsFloat() const;  // 0 if the text is no number
    int AsInteger() const;   // the number without its decimals

    void PasteFromClipboard() override;
    void CutToClipboard() override;

protected:
    bool HandleWidgetEvent(QEvent& event) override;
    void Loaded() override;
    void Enter() override;
    void Exit() override;
    void DoExit() override;
    void Change() override;
    void KeyDown(quint16& key, TShiftState shift) override;
    void KeyPress(QChar& key) override;
    void EnabledChanged() override;

private:
    int Decimals() const;
    void ShowField();
    void ShowFieldAgain();
    void Format();
    void EnterText(const QString& text);
    void RemoveLengthLimit();

    bool focused_ = false;
    bool hidesZeroDecimals_ = false;
    QString shown_;  // the field's text as it was last shown
    TLastValue lastValue_;
};
