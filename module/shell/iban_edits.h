#pragma once

#include "framework/controls/dbn_edit.h"
#include "module/common/iban_core_lib.h"

// An edit for an IBAN. It can't be left while it holds an invalid Turkish IBAN, and it accepts an IBAN that was copied
// with blanks.
class TDBIBANEdit : public TDBNEdit, public IIBANControl {
    Q_OBJECT
    Q_PROPERTY(TOnIBANPart OnBankPart MEMBER OnBankPart)
    Q_PROPERTY(TOnIBANPart OnBranchPart MEMBER OnBranchPart)
    Q_PROPERTY(TOnIBANPart OnAccountPart MEMBER OnAccountPart)
    Q_PROPERTY(QString IBANBnkCode READ IBANBnkCode)
    Q_PROPERTY(QString IBANAccountNo READ IBANAccountNo)

public:
    explicit TDBIBANEdit(TComponent* owner = nullptr);

    QString IBANText() const override { return Text(); }
    void SetIBANText(const QString& text) override { Field() ? Field()->SetAsString(text) : SetText(text); }
    void FocusIBAN() override;
    void PasteFromClipboard() override;

protected:
    void DoBeforeExitHook() override { CheckIBANBeforeExit(); }
    void DoAfterExitHook() override { TellIBANParts(this); }
};
