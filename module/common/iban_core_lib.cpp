/*
 * Checks IBANs and connects the checks to an entry control. CheckIBANBeforeExit turns the text
 * into capitals and passes a Turkish one to IsAcceptableIBAN, which tests the country code, the
 * letters and then the check digits. TellIBANParts hands the parts of an entered IBAN to the
 * control's events.
 */
#include "module/common/iban_core_lib.h"

#include <algorithm>

#include "framework/foundation/messages.h"

namespace {

constexpr int BankTexts = 37;

bool IsDigit(QChar letter) { return letter >= u'0' && letter <= u'9'; }
bool IsCapital(QChar letter) { return letter >= u'A' && letter <= u'Z'; }

}  // namespace

// The order matters: IsValidIBAN takes whatever is no digit for a capital, so CheckIBANChars has
// to come first. A wrong country code is refused without a message.
bool IsAcceptableIBAN(const QString& text) {
    const QString iban = text.trimmed();
    return iban.isEmpty() || (IsIBANCountryCode(iban.left(2)) && CheckIBANChars(iban) && IsValidIBAN(iban));
}

bool IsIBANCountryCode(QStringView text) {
    return std::ranges::all_of(text, [](QChar c) { return IsCapital(c) || (c >= u'a' && c <= u'z'); });
}

// Names only the first wrong letter. A blank is wrong too, so text grouped by FormatIBAN needs
// RemoveBlanks before.
bool CheckIBANChars(QStringView text) {
    constexpr int wrongLetter = 772;
    const auto wrong = std::ranges::find_if(text, [](QChar c) { return !IsDigit(c) && !IsCapital(c); });
    if (wrong == text.end()) return true;
    ShowMessageBox(GetTextById(wrongLetter, BankTexts) + u'"' + *wrong + u'"', InformationMessage);
    return false;
}

// The remainder is calculated letter by letter, since the whole number doesn't fit into an integer.
bool IsValidIBAN(const QString& text) {
    constexpr int wrongNumber = 2263;
    // The first four letters go to the end, and a capital counts as a two-digit number from A = 10
    // to Z = 35, hence the factor 100. With a rest of 5, "T" gives 529 % 97 = 44. A correct IBAN
    // ends with 1.
    int rest = 0;
    for (const QChar letter : QString(text.mid(4) + text.left(4)))
        rest = (IsDigit(letter) ? rest * 10 + letter.unicode() - '0' : rest * 100 + letter.unicode() - 'A' + 10) % 97;
    if (rest != 1) ShowMessageBox(GetTextById(wrongNumber, BankTexts), InformationMessage);
    return rest == 1;
}

QString FormatIBAN(QStringView text) {
    QString grouped;
    for (qsizetype i = 0; i < text.size(); ++i) {
        grouped += text[i];
        // A text whose length is a multiple of four ends with a blank; the 26 letters of a Turkish
        // IBAN don't.
        if (i % 4 == 3) grouped += u' ';
    }
    return grouped;
}

QString RemoveBlanks(QString text) { return text.remove(u' ').trimmed(); }

// IBANs of other countries are only checked for their length.
void IIBANControl::CheckIBANBeforeExit() {
    const QString text = UpperAscii(IBANText());
    if (text != IBANText()) SetIBANText(text);
    const bool isTurkish = text.trimmed().startsWith(u"TR");
    // The length includes blanks at either end, since only the test for "TR" trims the text.
    if (text.size() <= LongestIBAN && (!isTurkish || IsAcceptableIBAN(text))) return;
    FocusIBAN();
    Abort();
}

// An empty control raises no event. The parts are cut at fixed positions, so the text must not be
// grouped by blanks.
void IIBANControl::TellIBANParts(TObject* Sender) {
    if (IBANText().trimmed().isEmpty()) return;
    OnBankPart(Sender, IBANBnkCode());
    OnBranchPart(Sender, QString());
    OnAccountPart(Sender, IBANAccountNo());
}
