#pragma once

#include "platform/runtime/event.h"
#include "platform/runtime/text.h"

class TObject;

// Whether the text is empty or a correct IBAN. Wrong letters and wrong check digits are shown to the user.
bool IsAcceptableIBAN(const QString& text);
bool IsIBANCountryCode(QStringView text);
bool CheckIBANChars(QStringView text);
bool IsValidIBAN(const QString& text);  // for a text of digits and capitals only

QString FormatIBAN(QStringView text);  // in groups of four
QString RemoveBlanks(QString text);

using TOnIBANPart = Event<TObject*, const QString& /*PartData*/>;

// A control in which an IBAN is entered.
class IIBANControl {
public:
    virtual ~IIBANControl() = default;

    TOnIBANPart OnBankPart, OnBranchPart, OnAccountPart;

    virtual QString IBANText() const = 0;
    virtual void SetIBANText(const QString& text) = 0;
    // Parts of a Turkish IBAN. It contains no branch.
    QString IBANBnkCode() const { return IBANText().mid(4, 5); }
    QString IBANAccountNo() const { return IBANText().mid(10, 16); }
    virtual void FocusIBAN() = 0;
    void CheckIBANBeforeExit();  // converts it to capitals; aborts when it is wrong

protected:
    void TellIBANParts(TObject* Sender);
};

constexpr int LongestIBAN = 30;
