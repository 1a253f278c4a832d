/*
 * Turns texts, amounts and payee codes into fields of a given width. Texts pass through AtMost and
 * are then padded, so they are cut silently. Numbers raise ERangeError instead, and payee codes
 * raise EPaymentNotWritable unless dropping leading zeros makes them fit. The functions keep no
 * state, so layouts can call them in any order.
 */
#include "module/banks/formats/layout_fields.h"

#include <cmath>

#include "framework/foundation/basis_class.h"
#include "framework/foundation/text_routines.h"
#include "framework/foundation/thread_session.h"
#include "module/common/file_text.h"
#include "platform/runtime/rounding.h"

namespace LayoutFields {

namespace {

// Amounts from here on are refused, since a double may lose their cents.
constexpr double AmountLimit = 1e13;

[[noreturn]] void RaiseDoesNotFit(double number) {
    throw ERangeError(
        u"Dosya oluşturulmadı: %1 sayısı bu bankanın dosyasına yazılamaz, çünkü eksi ya da çok büyük. "
        "Ödemeleri kontrol ediniz."_s.arg(FormatFloatText(number, -1)));
}

}  // namespace

QString Record(std::initializer_list<QString> fields) {
    QString record;
    for (const QString& field : fields) record += field;
    return record;
}

// Each remaining character must become exactly one byte of the file, so that the fields keep their widths.
QString AtMost(const QString& text, int width) {
    // Composing comes before cutting, so that a letter followed by a combining mark, such as s and
    // a cedilla, counts as one character and isn't separated from its mark.
    QString field = text.normalized(QString::NormalizationForm_C).left(width);
    for (QChar& c : field) {
        if (c.category() == QChar::Other_Control) c = u' ';
        // A character outside the basic plane consists of two surrogates and becomes two question
        // marks, or one if the cut fell between them.
        if (c.isSurrogate()) c = u'?';
    }
    return field;
}

QString Left(const QString& text, int width) { return PadRightOrCut(AtMost(text, width), width, u' '); }
QString Right(const QString& text, int width) { return PadLeft(AtMost(text, width), width, u' '); }
QString ZeroFilled(const QString& text, int width) { return PadLeft(AtMost(text, width), width, u'0'); }

QString Amount(double amount, int wholeDigits, const QString& point) {
    // Below the limit an amount has at most 13 whole digits and two decimals, and a double can
    // hold 15 significant digits.
    if (amount < 0 || amount >= AmountLimit) RaiseDoesNotFit(amount);
    QString field = FormatBankAmount(wholeDigits, false, amount);
    // The separator is inserted only after this check: 1234.5 with 7 whole digits is first
    // 000123450, then 0001234.50. An empty separator leaves the digits together.
    if (field.size() > wholeDigits + 2) RaiseDoesNotFit(amount);
    return field.insert(wholeDigits, point);
}

QString ZeroFilledNumber(double number, int width) {
    const QString text = FloatToText(number);
    // A text with an exponent might fit the width, but would not be plain digits.
    if (number < 0 || text.size() > width || text.contains(u'E')) RaiseDoesNotFit(number);
    return PadLeft(text, width, u'0');
}

double ToKurus(double amount) {
    // Since the limit applies before the multiplication, the result stays below about 1e15, where
    // a double still holds whole numbers exactly. A half goes to the even neighbour: 0.125 gives
    // 12.
    if (amount >= AmountLimit) RaiseDoesNotFit(amount);
    return double(RoundHalfEven(amount * 100));
}

QString WithoutSpareZeros(const QString& code, int width) {
    // With a width of 4, 00123 becomes 0123, while 12345 stays too long, so callers must still
    // check or cut the result.
    QStringView rest(code);
    while (rest.size() > width && rest.front() == u'0') rest = rest.sliced(1);
    return rest.toString();
}

QString CodeThatFits(const QString& code, int width, const QString& codeName) {
    const QString fitted = WithoutSpareZeros(code, width);
    if (fitted.size() > width)
        throw EPaymentNotWritable(u"%1 bu banka için uzun; en çok %2 hane olabilir"_s.arg(codeName).arg(width));
    return fitted;
}

QString Branch(const BankPayment& payment, int width) {
    // An empty branch passes and yields an empty text, whereas Account refuses an empty number.
    return CodeThatFits(payment.Account().branch, width, u"şube kodu"_s);
}

QString Account(const BankPayment& payment, int width) {
    if (payment.Account().number.isEmpty())
        throw EPaymentNotWritable(u"banka hesap numarası girilmemiş (75 numaralı program)"_s);
    return CodeThatFits(payment.Account().number, width, u"hesap numarası"_s);
}

QString BranchBesideIban(const BankPayment& payment, int width) {
    const BankAccount& account = payment.Account();
    // The result can be longer than the width when there is an IBAN, so the caller has to cut it.
    return account.iban.isEmpty() ? Branch(payment, width) : WithoutSpareZeros(account.branch, width);
}

QString AccountBesideIban(const BankPayment& payment, int width) {
    const BankAccount& account = payment.Account();
    return account.iban.isEmpty() ? Account(payment, width) : WithoutSpareZeros(account.number, width);
}

QString RequiredIban(const BankPayment& payment) {
    if (payment.Account().iban.isEmpty()) throw EPaymentNotWritable(u"IBAN'ı girilmemiş (75 numaralı program)"_s);
    return Iban(payment.Account().iban);
}

QString MainCurrency() { return Session().TamSayiParaBr(); }

}  // namespace LayoutFields
