/*
 * Builds the text pieces that fixed-width export files need: padded texts, amounts with blanks or
 * zeros in front, plain ASCII letters and column names for spreadsheets. The functions share no
 * state and can be called in any order. Amounts are first turned into text and then taken apart at
 * the process-wide decimal separator, so a change of that format changes how they are split.
 */
#include "module/common/file_text.h"

#include "framework/foundation/amounts.h"
#include "framework/foundation/text_routines.h"
#include "platform/runtime/number_text.h"
#include "platform/runtime/rounding.h"

// The result has exactly `width` letters only while `width` is at most the text's length plus 214.
QString PadRightBlanks(const QString& text, int width) { return (text + QString(214, u' ')).left(width); }

QString FormatAmountField(int width, int decimals, bool force, double value) {
    if (value == 0 && !force) return QString(width, u' ');
    QString text = FormatFloatText(value, decimals);
    // For a width of 10, "1.234.567,89" has 12 letters and becomes "1234567,89", which just fits.
    if (text.size() > width) text.remove(ProcessFormat().thousandSeparator);
    return PadLeft(text, width, u' ').left(width);
}

// `width` counts only the digits before the point, so the field is two or three letters longer.
// The fraction is taken from the text and not rounded: 1234.567 with width 6 gives "001234.56".
QString FormatBankAmount(int width, bool withPoint, double value) {
    const QString text = FloatToText(value);
    const qsizetype point = text.indexOf(ProcessFormat().decimalSeparator);
    const QString fraction = point < 0 ? QString() : text.mid(point + 1, 2);
    return PadLeft(FloatToText(double(Truncate(value))), width, u'0') + (withPoint ? u"."_s : QString()) +
           fraction.leftJustified(2, u'0');
}

// The check covers negative widths, for which Qt's left() returns the whole text uncut.
QString PadRightOrCut(const QString& text, int width, QChar fill) {
    return width <= 0 ? QString() : text.leftJustified(width, fill, true);
}

// Here too `width` covers the whole digits alone: 1234.5 with width 10 and 2 decimals gives
// "0000001234.50". Without decimals the separator is dropped as well.
QString FormatAmountZeroPadded(int width, int decimals, QChar separator, double amount) {
    const QString text = PadLeft(QString::number(Truncate(amount)), width, u'0');
    if (decimals <= 0) return text;
    const QString general = FloatToText(amount);
    const qsizetype point = general.indexOf(ProcessFormat().decimalSeparator);
    return text + separator + (point < 0 ? QString() : general.mid(point + 1, decimals)).leftJustified(decimals, u'0');
}

QString ToAsciiText(QString text) {
    // The second row has the Turkish letters of the DOS code page as they look when they are read as Windows text.
    static constexpr std::u16string_view letters =
        u"ÇçĞğİıÖöŞşÜü"
        u"\u0081\u008D\u009E\u00A6\u00A7\u0161\u0178\u02DC\u2021\u20AC";
    // Each letter here replaces the one at the same position in `letters`, so both texts need the
    // same 22 positions in the same order.
    static constexpr std::string_view plain = "CcGgIiOoSsUuuiSGgUsIcC";
    for (QChar& c : text)
        if (const size_t at = letters.find(c.unicode()); at != std::u16string_view::npos) c = QLatin1Char(plain[at]);
    return text;
}

// Has two letters at most, so 702 is the last column it can name. For 28, `first` is 27 / 26 = 1,
// which gives "A", and 27 % 26 = 1 gives "B".
QString GetExcelColumnName(int column) {
    if (column < 1) return {};
    const auto letter = [](int n) { return QString(QChar(u'A' + n)); };
    const int first = (column - 1) / 26;
    return (first > 0 ? letter(first - 1) : QString()) + letter((column - 1) % 26);
}
