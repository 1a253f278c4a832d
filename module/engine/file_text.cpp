/*
 * Builds fields of fixed width: text padded on the right, and amounts aligned to the right with
 * blanks or zeros.
 */
#include "module/engine/file_text.h"

#include "framework/foundation/amounts.h"
#include "framework/foundation/text_routines.h"
#include "platform/runtime/number_text.h"
#include "platform/runtime/rounding.h"

QString PadRightBlanks(const QString& text, int width) { return (text + QString(214, u' ')).left(width); }

QString FormatAmountField(int width, int decimals, bool force, double value) {
    if (value == 0 && !force) return QString(width, u' ');
    QString text = FormatFloatText(value, decimals);
    // The separators go first, because the cut in the next line would otherwise drop the last
    // digits.
    if (text.size() > width) text.remove(ProcessFormat().thousandSeparator);
    return PadLeft(text, width, u' ').left(width);
}

QString FormatBankAmount(int width, bool withPoint, double value) {
    const QString text = FloatToText(value);
    const qsizetype point = text.indexOf(ProcessFormat().decimalSeparator);
    // 1234.5 has the fraction "5", which becomes "50" below. A whole number has no separator and
    // gets "00".
    const QString fraction = point < 0 ? QString() : text.mid(point + 1, 2);
    return PadLeft(FloatToText(double(Truncate(value))), width, u'0') + (withPoint ? u"."_s : QString()) +
           fraction.leftJustified(2, u'0');
}
