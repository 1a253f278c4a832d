#pragma once

#include <QStringList>

#include "framework/controls/entry_control.h"
#include "framework/controls/typed_number.h"
#include "framework/foundation/session_types.h"
#include "platform/controls/mask_edit.h"

// The framework's edit for codes, names and numbers. It can group numbers while they are typed. Code reads numbers
// through AsFloat and AsInteger; Text is the text that the user sees.
class TZelEdit : public TCustomMaskEdit {
    Q_OBJECT
    Q_PROPERTY(TTypeOfField TypeOfField MEMBER TypeOfField)
    Q_PROPERTY(bool Comma MEMBER Comma)
    Q_PROPERTY(quint8 Decimal MEMBER Decimal)
    Q_PROPERTY(TZDSType ZDSType MEMBER ZDSType)
    Q_PROPERTY(bool ReadOnly READ ReadOnly WRITE SetReadOnly)
    Q_PROPERTY(QString EditMask READ EditMask WRITE SetEditMask)
    Q_PROPERTY(int MaxLength READ MaxLength WRITE SetMaxLength)
    Q_PROPERTY(TAlignment Alignment READ Alignment WRITE SetAlignment)
    Q_PROPERTY(QString TextHint READ TextHint WRITE SetTextHint)
    Q_PROPERTY(TEditCharCase CharCase READ CharCase WRITE SetCharCase)
    Q_PROPERTY(QString PasswordChar READ PasswordChar WRITE SetPasswordChar)
    Q_PROPERTY(TBorderStyle BorderStyle READ BorderStyle WRITE SetBorderStyle)
    Q_PROPERTY(bool AutoSelect MEMBER AutoSelect)
    Q_PROPERTY(bool CapsLockBaloonShow MEMBER CapsLockBaloonShow)
    Q_PROPERTY(QString Text READ Text WRITE SetText)
    Q_PROPERTY(TNotifyEvent OnChange MEMBER OnChange)

public:
    enum TTypeOfField { taByte, taChar, taDouble, taInteger, taString };
    Q_ENUM(TTypeOfField)

    explicit TZelEdit(TComponent* owner = nullptr) : TCustomMaskEdit(owner) {}

    TTypeOfField TypeOfField = taString;
    bool Comma = false;              // numbers have thousand separators
    quint8 Decimal = 0;              // decimals of a taDouble; 0 allows any number of them, or none if ZDSType is set
    TZDSType ZDSType = zdstNone;     // sets Decimal to the user's setting for this kind of number
    bool DoNotReCreate = false;      // has no effect; kept for code that sets it
    bool CapsLockBaloonShow = true;  // has no effect either: nothing warns of Caps Lock

    QString Text() const override;
    void SetText(const QString& text) override;
    double AsFloat() const;  // 0 if the text is no number
    int AsInteger() const;   // the number without its decimals

    void PasteFromClipboard() override;
    void CutToClipboard() override;
    void Undo() override;

protected:
    // Called at the beginning of Exit, and at its end if the value was accepted.
    virtual void DoBeforeExitHook() {}
    virtual void DoAfterExitHook() {}

    int VisibleLetters() const override { return VisibleDigits(TypeOfField == taDouble, MaxLength()); }
    bool HandleWidgetEvent(QEvent& event) override;
    void Loaded() override;
    void Enter() override;
    void Exit() override;
    void KeyDown(quint16& key, TShiftState shift) override;
    void KeyPress(QChar& key) override;
    void EnabledChanged() override;

private:
    bool IsNumber() const { return TypeOfField == taByte || TypeOfField == taDouble || TypeOfField == taInteger; }
    bool IsGrouped() const { return IsNumber() && Comma; }
    int Decimals() const;
    bool RefusesInNumber(QChar key) const;
    void Format();
    void FormatIfGrouped();
    void RememberForUndo();

    bool focused_ = false;
    bool hidesZeroDecimals_ = false;
    TLastValue lastValue_;
    QStringList before_;  // a number's texts before each change since the edit got the focus
};
