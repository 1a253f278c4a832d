/*
 * Converts numbers to text and back with the separators of a FormatSettings. For output, Decimal
 * supplies the rounded digits of the absolute value, and the sign is added last. FloatToText lays
 * out these digits itself, while FloatToFixedText and FormatFloat use WriteFixedDigits;
 * FormatFloat first splits its mask into sections and picks one by the sign and the rounded value.
 * For input, ParseFloat and ParseInt return nothing for invalid text, which the strict versions
 * turn into an EConvertError.
 */
#include "platform/runtime/number_text.h"

#include <charconv>
#include <cmath>
#include <vector>

#include "platform/runtime/decimal.h"
#include "platform/runtime/exceptions.h"

const FormatSettings& FormatSettings::Invariant() {
    static const FormatSettings settings{u'.', QChar(), u'-', u':', u"yyyy-mm-dd"_s, u"hh:nn"_s, u"hh:nn:ss"_s, 50};
    return settings;
}

// Created on first use and shared by the whole process, so a change made through this reference
// also shows in ProcessFormat.
FormatSettings& MutableProcessFormat() {
    static FormatSettings settings;
    return settings;
}

const FormatSettings& ProcessFormat() { return MutableProcessFormat(); }

namespace {

QString NotFiniteText(double value) { return std::isnan(value) ? u"NAN"_s : value < 0 ? u"-INF"_s : u"INF"_s; }

// Numbers from this size on are written by FloatToText, with an exponent, even where fixed decimals were asked for.
constexpr double FixedNotationLimit = 1e18;

// Writes a positive number with exactly `decimals` decimals, separated by a point.
QByteArray WriteFixedDigits(double positive, int decimals) {
    const Decimal rounded = Decimal(positive).RoundedTo(decimals);
    const int point = decimals > 0;
    // 1234.5 with two decimals has the digits 12345 and the exponent -1: count is 1 + 5 = 6, the
    // text starts as seven zeros, the point goes to index 4 and the 5 to index 5, which gives
    // 1234.50.
    int count = rounded.Exponent() + decimals;
    for (quint64 rest = rounded.Digits(); rest > 0; rest /= 10) ++count;
    QByteArray text(std::max(count, decimals + 1) + point, '0');
    if (point) text[text.size() - 1 - decimals] = '.';
    int place = rounded.Exponent() + decimals;  // position from the right, not counting the point
    for (quint64 rest = rounded.Digits(); rest > 0; rest /= 10, ++place)
        text[text.size() - 1 - place - (place >= decimals ? point : 0)] = char('0' + rest % 10);
    return text;
}

}  // namespace

QString FloatToText(double value, const FormatSettings& format, int significantDigits) {
    if (!std::isfinite(value)) return NotFiniteText(value);
    if (value == 0) return u"0"_s;
    const Decimal decimal(std::fabs(value), significantDigits);
    QString digits = QString::number(decimal.Digits());
    const int point = int(digits.size()) + decimal.Exponent();  // number of digits before the point

    // 0.00012 has point -3 and is written in full; 0.000012 has point -4 and becomes 1.2E-5.
    const bool withExponent = point > significantDigits || point < -3;
    if (withExponent) {
        if (digits.size() > 1) digits.insert(1, format.decimalSeparator);
        digits += u'E' + QString::number(point - 1);
    } else if (point <= 0) {
        digits = u'0' + QString(format.decimalSeparator) + QString(-point, u'0') + digits;
    } else if (point >= digits.size()) {
        digits += QString(decimal.Exponent(), u'0');
    } else {
        digits.insert(point, format.decimalSeparator);
    }
    return value < 0 ? u'-' + digits : digits;
}

QString FloatToFixedText(double value, int decimals, bool grouping, const FormatSettings& format) {
    // The comparison is negated so that NaN, which is not less than anything, goes to FloatToText
    // as infinity does.
    if (!(std::fabs(value) < FixedNotationLimit)) return FloatToText(value, format);
    decimals = std::max(decimals, 0);
    const QByteArray digits = WriteFixedDigits(std::fabs(value), decimals);
    const qsizetype point = decimals > 0 ? digits.size() - decimals - 1 : digits.size();
    QString text = QString::fromLatin1(digits);
    if (decimals > 0) text[point] = format.decimalSeparator;
    // Runs from right to left, so an insertion doesn't shift the places still to come: 1234567
    // gets separators at 4 and then at 1.
    if (grouping && !format.thousandSeparator.isNull())
        for (qsizetype place = point - 3; place > 0; place -= 3) text.insert(place, format.thousandSeparator);
    // -0.004 with two decimals shows as zero and gets no minus sign.
    const bool isZero = std::ranges::none_of(digits, [](char c) { return c > '0'; });
    return value < 0 && !isZero ? u'-' + text : text;
}

namespace {

// One section of a mask: literal characters, and placeholders for digits.
class MaskSection {
public:
    void AddLiteral(QChar c) { characters_.push_back({c, true}); }
    void AddPlaceholder(QChar c);

    bool IsEmpty() const { return characters_.empty(); }
    bool RoundsToZero(double positive) const;
    QString Write(double positive, const FormatSettings& format) const;

private:
    struct Character {
        QChar character;
        bool isLiteral;
    };
    std::vector<Character> characters_;
    int wholePlaceholders_ = 0;
    int minWholeDigits_ = 0;  // shorter numbers get zeros in front
    int decimals_ = 0;
    int minDecimals_ = 0;  // written even when they are zeros
    bool hasPoint_ = false;
    bool grouping_ = false;
};

// The last 0 behind the point sets the minimum of decimals, and the first 0 before the point that
// of whole digits: #,##0.0# has four whole places with at least one digit written, and two
// decimals with at least one written.
void MaskSection::AddPlaceholder(QChar c) {
    characters_.push_back({c, false});
    if (c == u',') {
        grouping_ = true;
    } else if (c == u'.') {
        hasPoint_ = true;
    } else if (hasPoint_) {
        ++decimals_;
        if (c == u'0') minDecimals_ = decimals_;
    } else {
        ++wholePlaceholders_;
        if (c == u'0' || minWholeDigits_ > 0) ++minWholeDigits_;
    }
}

// Whether the section has placeholders for digits and would show the number as 0.
bool MaskSection::RoundsToZero(double positive) const {
    return wholePlaceholders_ + decimals_ > 0 && Decimal(positive).RoundedTo(decimals_).Digits() == 0;
}

QString MaskSection::Write(double positive, const FormatSettings& format) const {
    const QByteArray digits = WriteFixedDigits(positive, decimals_);
    QByteArray whole = decimals_ > 0 ? digits.chopped(decimals_ + 1) : digits;
    QByteArray decimals = digits.last(decimals_);
    // A lone 0 is dropped and comes back only if the mask asks for it: 0.5 is written as .5 by
    // #.## and as 0.50 by 0.00.
    if (whole == "0") whole.clear();
    whole = whole.rightJustified(minWholeDigits_, '0');
    while (decimals.size() > minDecimals_ && decimals.endsWith('0')) decimals.chop(1);

    QString text;
    qsizetype wholeLeft = whole.size();
    const auto writeWholeDownTo = [&](qsizetype left) {
        while (wholeLeft > left) {
            text += QLatin1Char(whole[whole.size() - wholeLeft--]);
            if (grouping_ && wholeLeft > 0 && wholeLeft % 3 == 0 && !format.thousandSeparator.isNull())
                text += format.thousandSeparator;
        }
    };
    // The number of whole digits left for the placeholders still to come. With the mask #-## and
    // 12345, the first # writes down to 2 and gives 123; then follow the hyphen, 4 and 5.
    int placesLeft = wholePlaceholders_;
    bool behindPoint = false;
    qsizetype nextDecimal = 0;
    for (const auto [c, isLiteral] : characters_) {
        if (isLiteral) {
            text += c;
        } else if (c == u'.' && !behindPoint) {
            // Needed for a mask such as .00 without a placeholder before the point: 12.5 still
            // becomes 12.50.
            writeWholeDownTo(0);
            behindPoint = true;
            if (!decimals.isEmpty()) text += format.decimalSeparator;
        } else if (c == u'0' || c == u'#') {
            if (!behindPoint)
                writeWholeDownTo(--placesLeft);  // the first placeholder also writes all digits before it
            else if (nextDecimal < decimals.size())
                text += QLatin1Char(decimals[nextDecimal++]);
        }
    }
    return text;
}

// Splits at semicolons outside quotes. The quotes are dropped and make the text between them
// literal, even the other kind of quote. There is at least one section, which FormatFloat relies
// on.
std::vector<MaskSection> SplitIntoSections(const QString& mask) {
    std::vector<MaskSection> sections(1);
    QChar quote;
    for (const QChar c : mask) {
        if (c == quote)
            quote = QChar();
        else if (!quote.isNull())
            sections.back().AddLiteral(c);
        else if (c == u'"' || c == u'\'')
            quote = c;
        else if (c == u';')
            sections.emplace_back();
        else if (u"0#.,"_s.contains(c))
            sections.back().AddPlaceholder(c);
        else
            sections.back().AddLiteral(c);
    }
    return sections;
}

}  // namespace

QString FormatFloat(const QString& mask, double value, const FormatSettings& format) {
    if (!(std::fabs(value) < FixedNotationLimit)) return FloatToText(value, format);
    const std::vector<MaskSection> sections = SplitIntoSections(mask);
    const auto section = [&](size_t index) -> const MaskSection& {
        // The sections are for positive numbers, negative numbers and zero, in this order; the
        // first replaces a missing or empty one.
        return index < sections.size() && !sections[index].IsEmpty() ? sections[index] : sections[0];
    };
    const double positive = std::fabs(value);
    const MaskSection& sectionBySign = section(value < 0 ? 1 : 0);
    // -0.001 counts as zero under the mask 0.00, so it doesn't appear as -0.00.
    const bool isZero = value == 0 || sectionBySign.RoundsToZero(positive);
    const MaskSection& chosen = isZero ? section(2) : sectionBySign;
    if (chosen.IsEmpty()) return FloatToText(value, format);
    // A separate negative section has to show the sign itself: -5 becomes (5.00) with 0.00;(0.00),
    // but -5.00 with 0.00 alone.
    const bool needsSign = value < 0 && !isZero && &chosen == &sections[0];
    return (needsSign ? u"-"_s : QString()) + chosen.Write(isZero ? 0 : positive, format);
}

namespace {

// Reads a number. Returns nothing unless the whole text is one.
template <class Number, class Form>
std::optional<Number> ReadNumber(const QByteArray& text, Form form) {
    const char* begin = text.constData();
    const char* const end = begin + text.size();
    // The plus stays when a minus follows, so that +-5 is refused.
    if (*begin == '+' && begin[1] != '-') ++begin;  // from_chars knows no plus sign
    Number value{};
    const auto result = std::from_chars(begin, end, value, form);
    // Trailing characters and numbers out of range give nothing, and so does an empty text.
    return result.ec == std::errc() && result.ptr == end ? std::optional(value) : std::nullopt;
}

}  // namespace

// Letters other than e and E are refused, which keeps out the inf and nan that from_chars would
// accept.
std::optional<double> ParseFloat(QStringView text, const FormatSettings& format) {
    QByteArray plain;
    for (const QChar c : text.trimmed()) {
        if (c == format.decimalSeparator)
            plain.append('.');
        else if (u"0123456789+-eE"_s.contains(c))
            plain.append(char(c.unicode()));
        else
            return std::nullopt;
    }
    return ReadNumber<double>(plain, std::chars_format::general);
}

std::optional<qint64> ParseInt(QStringView text) {
    const QByteArray plain = text.trimmed().toLatin1();
    // A leading $ marks a hexadecimal number: $1F gives 31.
    if (plain.startsWith('$')) return ReadNumber<qint64>(plain.sliced(1), 16);
    return ReadNumber<qint64>(plain, 10);
}

// The message quotes the text as given, including outer blanks that ParseFloat ignores.
double TextToFloatStrict(QStringView text, const FormatSettings& format) {
    if (const auto value = ParseFloat(text, format)) return *value;
    throw EConvertError(u"'%1' geçerli bir sayı değil"_s.arg(text));
}

qint64 TextToIntStrict(QStringView text) {
    if (const auto value = ParseInt(text)) return *value;
    throw EConvertError(u"'%1' geçerli bir tam sayı değil"_s.arg(text));
}
