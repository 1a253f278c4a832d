#include "framework/foundation/number_words.h"

#include <array>
#include <cmath>

#include "framework/foundation/amounts.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/thread_session.h"
#include "platform/runtime/exceptions.h"
#include "platform/runtime/number_text.h"

namespace {

struct Language {
    using Words = std::array<QStringView, 10>;
    Words ones;
    Words tens;
    Words teens;  // indexed by their last digit
    QStringView hundred;
    std::array<QStringView, 5> groups;  // names of the three-digit groups, from the right
    bool writesOneBeforeHundred;
    bool writesOneBeforeThousand;
};

constexpr Language turkish{
    .ones = {u"SIFIR", u"BİR", u"İKİ", u"ÜÇ", u"DÖRT", u"BEŞ", u"ALTI", u"YEDİ", u"SEKİZ", u"DOKUZ"},
    .tens = {u"", u"ON", u"YİRMİ", u"OTUZ", u"KIRK", u"ELLİ", u"ALTMIŞ", u"YETMİŞ", u"SEKSEN", u"DOKSAN"},
    .teens = {u"", u"ONBİR", u"ONİKİ", u"ONÜÇ", u"ONDÖRT", u"ONBEŞ", u"ONALTI", u"ONYEDİ", u"ONSEKİZ", u"ONDOKUZ"},
    .hundred = u"YÜZ",
    .groups = {u"", u"BİN", u"MİLYON", u"MİLYAR", u"TRİLYON"},
    .writesOneBeforeHundred = false,
    .writesOneBeforeThousand = false,
};

// "®" stands for the letter "Ə", which the suite's code page lacks. Azerbaijani printers print it correctly.
constexpr Language azerbaijani{
    .ones = {u"", u"BİR", u"İKİ", u"ÜÇ", u"DÖRD", u"BEŞ", u"ALTI", u"YEDDİ", u"S®KKİZ", u"DOQQUZ"},
    .tens = {u"", u"ON ", u"İYİRMİ ", u"OTUZ ", u"QIRX ", u"®LLİ ", u"ALTMIŞ ", u"YETMİŞ ", u"S®KS®N ", u"DOXSAN "},
    .teens = {u"", u"ON BİR", u"ON İKİ", u"ON ÜÇ", u"ONDÖRD", u"ONBEŞ", u"ON ALTI", u"ON YEDDİ", u"ON S®KKİZ",
              u"ON DOQQUZ"},
    .hundred = u" YÜZ ",
    .groups = {u"", u" MİN ", u" MİLYON ", u" MİLYARD ", u" TRİLLİON "},
    .writesOneBeforeHundred = true,
    .writesOneBeforeThousand = true,
};

constexpr Language english{
    .ones = {u"Zero", u"One", u"Two", u"Three", u"Four", u"Five", u"Six", u"Seven", u"Eight", u"Nine"},
    .tens = {u"", u"Ten", u"Twenty", u"Thirty", u"Forty", u"Fifty", u"Sixty", u"Seventy", u"Eighty", u"Ninety"},
    .teens = {u"", u"Eleven", u"Twelve", u"Thirteen", u"Fourteen", u"Fifteen", u"Sixteen", u"Seventeen", u"Eighteen",
              u"Nineteen"},
    .hundred = u"Hundred",
    .groups = {u"", u"Thousand", u"Million", u"Billion", u"Trillion"},
    .writesOneBeforeHundred = false,
    .writesOneBeforeThousand = true,
};

// Writes a number from 1 to 999 in words. 0 gives an empty text.
QString WordsOfGroup(const Language& language, int group) {
    const int hundreds = group / 100, tens = group / 10 % 10, ones = group % 10;
    QString text;
    if (hundreds > 1 || (hundreds == 1 && language.writesOneBeforeHundred)) text += language.ones[size_t(hundreds)];
    if (hundreds > 0) text += language.hundred;
    if (tens == 1 && ones > 0) return text += language.teens[size_t(ones)];
    text += language.tens[size_t(tens)];
    if (ones > 0) text += language.ones[size_t(ones)];
    return text;
}

QString WordsOfWholeNumber(const Language& language, double value) {
    constexpr double limit = 1E15;
    if (!(value < limit))
        throw EConvertError(u"%1 sayısı çok büyük olduğu için yazıya çevrilemedi."_s.arg(FloatToText(value)));
    const qint64 number = qint64(value);
    if (number == 0) return language.ones[0].toString();
    QString text;
    qint64 unit = 1'000'000'000'000;
    for (size_t level = language.groups.size(); level-- > 0; unit /= 1000) {
        const int group = int(number / unit % 1000);
        if (group == 0) continue;
        if (level != 1 || group > 1 || language.writesOneBeforeThousand) text += WordsOfGroup(language, group);
        text += language.groups[level];
    }
    return text;
}

struct Parts {
    double whole = 0;
    double fraction = 0;  // as a whole number: 5 for 12.05
    bool hasFraction = false;
};

// Rounds a number to `decimals` and splits it. When it rounds up to the next whole number, no fraction is left.
Parts SplitAtDecimal(double value, int decimals) {
    constexpr int mostDecimals = 8;
    const double whole = std::trunc(value);
    if (decimals <= 0 || value == whole) return {RoundDecimal(value, 0)};
    const int digits = std::min(decimals, mostDecimals);
    const double rounded = RoundDecimal(value, digits);
    if (std::trunc(rounded) > whole) return {rounded};
    return {whole, RoundDecimal((rounded - whole) * std::pow(10.0, digits), 0), true};
}

}  // namespace

QString NumberToTurkishWords(int decimals, double value) {
    constexpr int azerbaijaniNo = 4;
    const Language& language = ThreadSession && ThreadSession->Zelvar_Dil() == azerbaijaniNo ? azerbaijani : turkish;
    const Parts parts = SplitAtDecimal(std::abs(value), decimals);
    QString text = value < 0 ? u"EKSİ"_s : QString();
    text += WordsOfWholeNumber(language, parts.whole);
    if (parts.hasFraction) text += ProcessFormat().decimalSeparator + WordsOfWholeNumber(language, parts.fraction);
    return text;
}

QString NumberToEnglishWords(bool decimalWords, int decimals, double value) {
    if (value == 0) return {};
    const double number = std::abs(value);
    if (decimalWords && decimals < 1 && number != std::trunc(number)) {
        const QChar separator = ProcessFormat().decimalSeparator;
        QString text = WordsOfWholeNumber(english, std::trunc(number)) + separator;
        for (const QChar digit : FloatToText(number).section(separator, 1))
            if (digit.isDigit()) text += english.ones[size_t(digit.digitValue())];
        return text;
    }
    const Parts parts = SplitAtDecimal(number, decimalWords ? decimals : 0);
    QString text = WordsOfWholeNumber(english, parts.whole);
    if (parts.hasFraction) text += ProcessFormat().decimalSeparator;
    if (parts.fraction > 0) text += WordsOfWholeNumber(english, parts.fraction);
    return text;
}

QString AmountToTurkishWords(double value) {
    const double amount = RoundDecimal(value, 2);
    const double whole = std::trunc(amount);
    QString text = NumberToTurkishWords(0, whole) + u' ' + Session().TamSayiParaBr() + u' ';
    if (amount != whole) text += NumberToTurkishWords(0, (amount - whole) * 100) + u' ' + Session().OndalikParaBr();
    return text;
}

QString FormatWithDecimals(int decimals, bool showZero, bool zeroPad, double value) {
    constexpr int mostDecimals = 15;
    if (decimals == -1) return FormatFloat(u"#,##0.#########"_s, value);
    if (decimals <= 0) return FormatFloat(showZero && decimals == 0 ? u"#,##0"_s : u"#,##"_s, value);
    return FormatFloat(u"#,##0."_s + QString(std::min(decimals, mostDecimals), zeroPad ? u'0' : u'#'), value);
}
