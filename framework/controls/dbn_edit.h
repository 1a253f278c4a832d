#pragma once

#include "framework/controls/entry_control.h"
#include "framework/controls/quick_view.h"
#include "framework/controls/typed_number.h"
#include "platform/data_controls/db_edit.h"

// The framework's edit for a database field. Numbers have thousand separators only while the edit has no focus. A
// partly typed date is completed.
class TDBNEdit : public TDBEdit, public TQuickViewTarget {
    Q_OBJECT
    Q_PROPERTY(int Letters MEMBER Letters)
    Q_PROPERTY(QString EditMask READ EditMask WRITE SetEditMask)
    Q_PROPERTY(TZDSType ZDSType MEMBER ZDSType)
    Q_PROPERTY(QString QTables MEMBER QTables)
    Q_PROPERTY(QString QFields MEMBER QFields)
    Q_PROPERTY(QString QSuppState MEMBER QSuppState)
    Q_PROPERTY(QString QDBName MEMBER QDBName)
    Q_PROPERTY(QString QDBUserName MEMBER QDBUserName)
    Q_PROPERTY(QString QDBPassword MEMBER QDBPassword)
    Q_PROPERTY(TDataBaseType QDBType MEMBER QDBType)
    Q_PROPERTY(QString Text READ Text WRITE SetText)
    Q_PROPERTY(bool IsKVKKAnonim READ IsKVKKAnonim WRITE SetIsKVKKAnonim)

public:
    explicit TDBNEdit(TComponent* owner = nullptr);

    // The format in which a number is shown, such as "#,##0". The mask for typing comes from the field.
    const QString& EditMask() const { return numberMask_; }
    void SetEditMask(const QString& mask) { numberMask_ = mask; }
    TZDSType ZDSType = zdstNone;

    // Whether the field holds anonymised personal data. The edit then stays disabled.
    bool IsKVKKAnonim() const { return anonymised_; }
    void SetIsKVKKAnonim(bool anonymised);

    // Enters the text that the user left here last and moves to the next control.
    void SonDegerYaz();

    void PasteFromClipboard() override;
    int Letters = 0;  // width in letters; 0 for the width that the field's length needs

protected:
    // Called at the beginning of Exit, and at its end if the value was accepted.
    virtual void DoBeforeExitHook() {}
    virtual void DoAfterExitHook() {}

    int VisibleLetters() const override { return Letters > 0 ? Letters : VisibleDigits(IsNumber(), MaxLength()); }
    void Loaded() override;
    void Enter() override;
    void Exit() override;
    void Change() override;
    void KeyDown(quint16& key, TShiftState shift) override;
    void KeyPress(QChar& key) override;
    void EnabledChanged() override;

private:
    bool IsNumber() const;
    bool IsGregorianDate() const;
    void LimitLength();
    void EnterText(const QString& text);
    void CompleteDate();
    void ConfirmCentury();
    QString FormatNumber(double value) const;
    void GroupShownNumber();

    QString numberMask_;
    bool anonymised_ = false;
    bool focused_ = false;
    bool hidesZeroDecimals_ = false;
    TZDSVal decimals_{};
    TLastValue lastValue_;
};
