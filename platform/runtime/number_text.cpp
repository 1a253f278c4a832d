#include "platform/runtime/number_text.h"

#include <QStringList>
#include <charconv>
#include <cmath>

#include "platform/runtime/exceptions.h"
#include "platform/runtime/rounding.h"

const FormatSettings& FormatSettings::Invariant() {
    static const FormatSettings settings{u'.', QChar(), u'-', u':', u"yyyy-mm-dd"_s, u"hh:nn"_s, u"hh:nn:ss"_s, 50};
    return settings;
}

FormatSettings& ProcessFormat() {
    static FormatSettings settings;
    return settings;
}

namespace {

// The significant digits of a positive number without zeros at the end, and the place of its decimal point.
struct Digits {
    QByteArray text;
    int point = 0;  // digits before the point; may be negative
};

Digits DigitsOf(double positive, int count) {
    if (positive == 0) return {};
    char buffer[64];
    const auto end = std::to_chars(buffer, buffer + sizeof buffer, positive, std::chars_format::scientific, count - 1);
    const char* sign = end.ptr;
    while (*sign != 'e') --sign;
    int exponent = 0;
    std::from_chars(sign[1] == '+' ? sign + 2 : sign + 1, end.ptr, exponent);
    Digits digits;
    for (const char* c = buffer; c != sign; ++c)
        if (*c != '.') digits.text.append(*c);
    while (digits.text.endsWith('0')) digits.text.chop(1);
    digits.point = exponent + 1;
    return digits;
}

QString NotFinite(double value) { return std::isnan(value) ? u"NAN"_s : value < 0 ? u"-INF"_s : u"INF"_s; }

// A positive number with exactly these decimals and a point.
QByteArray FixedDigits(double positive, int decimals) {
    char buffer[400];
    const auto end = std::to_chars(buffer, buffer + sizeof buffer, RoundHalfAway(positive, decimals),
                                   std::chars_format::fixed, decimals);
    return QByteArray(buffer, end.ptr - buffer);
}

QString Grouped(QByteArrayView whole, QChar separator) {
    QString text;
    for (qsizetype i = 0; i < whole.size(); ++i) {
        if (i > 0 && (whole.size() - i) % 3 == 0 && !separator.isNull()) text.append(separator);
        text.append(QLatin1Char(whole[i]));
    }
    return text;
}

}  // namespace

QString FloatToText(double value, const FormatSettings& format, int count) {
    if (!std::isfinite(value)) return NotFinite(value);
    if (value == 0) return u"0"_s;
    const Digits digits = DigitsOf(std::fabs(value), count);
    const int length = int(digits.text.size());
    QString text = value < 0 ? u"-"_s : QString();
    const auto append = [&](int from, int to) { text += QLatin1StringView(digits.text.constData() + from, to - from); };

    if (digits.point > count || digits.point < -4) {
        append(0, 1);
        if (length > 1) text += format.decimalSeparator, append(1, length);
        return text + u'E' + QString::number(digits.point - 1);
    }
    if (digits.point <= 0) {
        text += u'0';
        text += format.decimalSeparator;
        text += QString(-digits.point, u'0');
        append(0, length);
    } else if (length <= digits.point) {
        append(0, length);
        text += QString(digits.point - length, u'0');
    } else {
        append(0, digits.point);
        text += format.decimalSeparator;
        append(digits.point, length);
    }
    return text;
}

QString FloatToFixedText(double value, int decimals, bool grouping, const FormatSettings& format) {
    if (!std::isfinite(value)) return NotFinite(value);
    const QByteArray digits = FixedDigits(std::fabs(value), std::max(decimals, 0));
    const qsizetype point = digits.indexOf('.');
    const QByteArrayView whole = QByteArrayView(digits).first(point < 0 ? digits.size() : point);
    QString text = grouping ? Grouped(whole, format.thousandSeparator) : QString::fromLatin1(whole);
    if (point >= 0) text += format.decimalSeparator + QString::fromLatin1(digits.mid(point + 1));
    const bool isZero = digits.count('0') + (point >= 0) == digits.size();
    return value < 0 && !isZero ? u'-' + text : text;
}

namespace {

QStringList Sections(const QString& mask) {
    QStringList sections{QString()};
    QChar quote;
    for (const QChar c : mask) {
        if (!quote.isNull()) {
            if (c == quote) quote = QChar();
        } else if (c == u'"' || c == u'\'') {
            quote = c;
        } else if (c == u';') {
            sections.append(QString());
            continue;
        }
        sections.last().append(c);
    }
    return sections;
}

struct Mask {
    int wholeZeros = 0;     // digits that always stand before the point
    int decimals = 0;       // most decimals
    int decimalZeros = 0;   // decimals that always stand
    int places = 0;         // digit places before the point
    bool grouping = false;
    bool hasDigits = false;
};

template <class Literal, class Place>
void Walk(const QString& section, Literal literal, Place place) {
    QChar quote;
    for (const QChar c : section) {
        if (!quote.isNull()) {
            if (c == quote)
                quote = QChar();
            else
                literal(c);
        } else if (c == u'"' || c == u'\'') {
            quote = c;
        } else if (c == u'0' || c == u'#' || c == u'.' || c == u',') {
            place(c);
        } else {
            literal(c);
        }
    }
}

Mask Analyse(const QString& section) {
    Mask mask;
    bool behindPoint = false;
    bool zeroSeen = false;
    Walk(section, [](QChar) {}, [&](QChar c) {
        if (c == u',') {
            mask.grouping = true;
        } else if (c == u'.') {
            behindPoint = true;
        } else if (behindPoint) {
            mask.hasDigits = true;
            ++mask.decimals;
            if (c == u'0') mask.decimalZeros = mask.decimals;
        } else {
            mask.hasDigits = true;
            ++mask.places;
            zeroSeen |= c == u'0';
            if (zeroSeen) ++mask.wholeZeros;
        }
    });
    return mask;
}

}  // namespace

QString FormatFloat(const QString& maskText, double value, const FormatSettings& format) {
    if (!std::isfinite(value)) return NotFinite(value);
    const QStringList sections = Sections(maskText);
    QString section = sections[0];
    bool sign = value < 0;
    const auto choose = [&](int index) {
        if (index >= sections.size() || sections[index].isEmpty()) return false;
        section = sections[index];
        return true;
    };
    if (value < 0 && choose(1)) sign = false;
    if (value == 0) choose(2);
    if (section.isEmpty()) return FloatToText(value, format);

    Mask mask = Analyse(section);
    double positive = std::fabs(value);
    if (mask.hasDigits && value != 0 && RoundHalfAway(positive, mask.decimals) == 0) {
        // What rounds to nothing is shown as zero, without a sign.
        sign = false;
        positive = 0;
        section = sections[0];
        choose(2);
        mask = Analyse(section);
    }

    QByteArray digits = FixedDigits(positive, mask.decimals);
    const qsizetype point = digits.indexOf('.');
    QByteArray whole = point < 0 ? digits : digits.first(point);
    QByteArray decimals = point < 0 ? QByteArray() : digits.mid(point + 1);
    if (whole == "0") whole.clear();
    while (whole.size() < mask.wholeZeros) whole.prepend('0');
    while (decimals.size() > mask.decimalZeros && decimals.endsWith('0')) decimals.chop(1);

    // Each place takes its own digit; the first one takes all that go before.
    QString text = sign ? u"-"_s : QString();
    int placesLeft = mask.places;
    bool behindPoint = false;
    bool first = true;
    qsizetype nextDecimal = 0;
    const auto putWhole = [&](qsizetype from, qsizetype to) {
        for (qsizetype i = from; i < to; ++i) {
            text += QLatin1Char(whole[i]);
            const qsizetype behind = whole.size() - i - 1;
            if (mask.grouping && behind > 0 && behind % 3 == 0 && !format.thousandSeparator.isNull())
                text += format.thousandSeparator;
        }
    };
    Walk(section, [&](QChar c) { text += c; }, [&](QChar c) {
        if (c == u',') return;
        if (c == u'.') {
            if (behindPoint) return;
            if (first) putWhole(0, whole.size()), first = false;
            behindPoint = true;
            if (!decimals.isEmpty()) text += format.decimalSeparator;
        } else if (behindPoint) {
            if (nextDecimal < decimals.size()) text += QLatin1Char(decimals[nextDecimal++]);
        } else {
            const qsizetype from = first ? 0 : whole.size() - placesLeft;
            const qsizetype to = whole.size() - placesLeft + 1;
            first = false;
            --placesLeft;
            if (to > 0) putWhole(std::max<qsizetype>(from, 0), to);
        }
    });
    return text;
}

std::optional<double> ParseFloat(QStringView text, const FormatSettings& format) {
    text = text.trimmed();
    QByteArray plain;
    plain.reserve(text.size());
    for (const QChar c : text) {
        if (c == format.decimalSeparator)
            plain.append('.');
        else if ((c >= u'0' && c <= u'9') || c == u'+' || c == u'-' || c == u'e' || c == u'E')
            plain.append(char(c.unicode()));
        else
            return std::nullopt;
    }
    const char* begin = plain.constData();
    if (*begin == '+') ++begin;
    if (*begin == '+' || plain.isEmpty()) return std::nullopt;
    double value = 0;
    const char* const end = plain.constData() + plain.size();
    const auto result = std::from_chars(begin, end, value);
    if (result.ec != std::errc() || result.ptr != end) return std::nullopt;
    return value;
}

std::optional<qint64> ParseInt(QStringView text) {
    text = text.trimmed();
    const bool hexadecimal = text.startsWith(u'$');
    if (hexadecimal) text = text.sliced(1);
    if (text.isEmpty() || (hexadecimal && !text[0].isLetterOrNumber())) return std::nullopt;
    for (const QChar c : text)
        if (c.unicode() >= 0x80 || c.isSpace()) return std::nullopt;
    bool ok = false;
    const qint64 value = text.toLongLong(&ok, hexadecimal ? 16 : 10);
    return ok ? std::optional(value) : std::nullopt;
}

double TextToFloatStrict(QStringView text, const FormatSettings& format) {
    if (const auto value = ParseFloat(text, format)) return *value;
    throw EConvertError(u"'%1' is not a valid floating point value"_s.arg(text));
}

qint64 TextToIntStrict(QStringView text) {
    if (const auto value = ParseInt(text)) return *value;
    throw EConvertError(u"'%1' is not a valid integer value"_s.arg(text));
}
