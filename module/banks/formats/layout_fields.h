#pragma once

#include "framework/foundation/amounts.h"
#include "framework/foundation/messages.h"
#include "module/banks/formats/banka.h"

template <class Layout>
std::unique_ptr<TBanka> CreateLayout() {
    return std::make_unique<Layout>();
}

// Functions that create the fields of a bank's records. Fields of text are padded or cut to their width, and line
// breaks in them become blanks.
namespace LayoutFields {

// Joins the fields of a record.
QString Record(std::initializer_list<QString> fields);
inline const QString NextRecord = u"\r\n"_s;

// --- Texts, cut where they are too long ---

QString Left(const QString& text, int width);        // "AB   "
QString Right(const QString& text, int width);       // "   AB"
QString ZeroFilled(const QString& text, int width);  // "000AB"
QString AtMost(const QString& text, int width);      // cut, but not padded
inline QString Blanks(int width) { return QString(width, u' '); }
inline QString Iban(const QString& iban) { return Right(iban.left(26).trimmed(), 26); }
inline QString Date(const char16_t* pattern, TDateTime date) {
    return FormatDateTime(QString::fromUtf16(pattern), date, FormatSettings::Invariant());
}

// --- Numbers, which raise ERangeError when they don't fit ---

QString Amount(double amount, int wholeDigits, const QString& point = u"."_s);  // "0001234.50"
QString ZeroFilledNumber(double number, int width);                             // "0001234,5"
double ToKurus(double amount);

// --- The payee's codes. A cut one could be somebody else's, so these functions raise EPaymentNotWritable ---

// Removes leading zeros as long as the code is longer than `width`.
QString WithoutSpareZeros(const QString& code, int width);
QString CodeThatFits(const QString& code, int width, const QString& codeName);
QString Branch(const BankPayment& payment, int width);
QString Account(const BankPayment& payment, int width);
// For records that also contain the IBAN. If the account has one, the bank uses that, so a branch or number that is too
// long raises no exception.
QString BranchBesideIban(const BankPayment& payment, int width);
QString AccountBesideIban(const BankPayment& payment, int width);
QString RequiredIban(const BankPayment& payment);

QString MainCurrency();

// --- Inputs of the window ---

constexpr auto FirmaKodu = &TAccessibilityOfForm::FirmaKoduEnabled;
constexpr auto OdemeTuru = &TAccessibilityOfForm::OdemeTuruEnabled;
constexpr auto UygulamaAdi = &TAccessibilityOfForm::UygulamaAdiEnabled;
constexpr auto FirmaSubeKodu = &TAccessibilityOfForm::FirmaSubeKoduEnabled;
constexpr auto FirmaHesapKodu = &TAccessibilityOfForm::FirmaHesapKoduEnabled;
constexpr auto FirmaEkHesapKodu = &TAccessibilityOfForm::FirmaEkHesapKoduEnabled;
constexpr auto FirmaIBAN = &TAccessibilityOfForm::FirmaIBANEnabled;
constexpr auto BankaSifresi = &TAccessibilityOfForm::BankaSifresiEnabled;
constexpr auto BordroNo = &TAccessibilityOfForm::BordroNoEnabled;
constexpr auto Referans = &TAccessibilityOfForm::ReferansEnabled;
constexpr auto BAciklama = &TAccessibilityOfForm::BAciklamaEnabled;
constexpr auto GondermeTar = &TAccessibilityOfForm::GondermeTarEnabled;
constexpr auto OdemeTar = &TAccessibilityOfForm::OdemeTarEnabled;
constexpr auto BankaKodu = &TAccessibilityOfForm::BankaKoduEnabled;
constexpr auto OdemeSaat = &TAccessibilityOfForm::OdemeSaatEnabled;
constexpr auto TextIsmi = &TAccessibilityOfForm::TextIsmiEnabled;
constexpr auto Button1 = &TAccessibilityOfForm::Button1Enabled;
constexpr auto AdGizle = &TAccessibilityOfForm::AdGizleEnabled;

}  // namespace LayoutFields
