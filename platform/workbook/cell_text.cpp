/*
 * Converts between what cells store and what people read or type. For output, a value passes
 * through its number format or, for line printer texts, a change of letters. For input, EnterText
 * tries the possible readings in a fixed order and takes the first that matches, with plain text
 * as the last resort. EntryText uses the same tests to write something that EnterText reads back,
 * so the two must change together.
 */
#include "platform/workbook/cell_text.h"

#include <cmath>

#include "platform/printing/frame_characters.h"
#include "platform/runtime/grouped_number.h"
#include "platform/runtime/date_time.h"
#include "platform/runtime/decimal.h"
#include "platform/workbook/number_format.h"

namespace {

constexpr QChar TextMark = u'\'';

// A lone "=" is an ordinary text.
bool IsFormula(const QString& text) { return text.size() > 1 && text.startsWith(u'='); }

// Thousands separators are accepted only between groups of three digits, so "1.5" isn't read as fifteen.
std::optional<double> ParseTypedNumber(QStringView text) {
    const FormatSettings& format = ProcessFormat();
    QStringView whole = text.split(format.decimalSeparator).front();
    if (whole.startsWith(u'-')) whole = whole.sliced(1);
    // These look like codes, even where they could be read as numbers: "12E5", "+90" or "0123",
    // also after a minus. A single zero before the decimal separator is fine.
    const bool isCode = text.contains(u'E', Qt::CaseInsensitive) || whole.startsWith(u'+') ||
                        (whole.size() > 1 && whole.startsWith(u'0'));
    if (isCode || !IsGroupedByThousands(text)) return std::nullopt;
    // Separators don't count as digits here.
    if (whole.size() - whole.count(format.thousandSeparator) > Decimal::MaxDigits) return std::nullopt;
    return ParseFloat(text.toString().remove(format.thousandSeparator));
}

std::optional<TDateTime> ParseTypedDate(QStringView text) {
    // Two separators are required, so a day and month without a year isn't taken for a date.
    return text.count(ProcessFormat().dateSeparator) >= 2 ? ParseDate(text) : std::nullopt;
}

}  // namespace

QString ShownText(const CellValue& value, const CellStyle& style) {
    return value.IsNumber() ? NumberFormat(style.numberFormat).Write(*value.AsNumber()) : value.AsText();
}

QString ReadableText(const CellValue& value, const CellStyle& style) {
    const bool isOem = value.IsText() && style.font.charSet == CellFont::OemCharSet;
    return isOem ? FromOem(value.AsText()) : ShownText(value, style);
}

QString EntryText(const Worksheet& sheet, CellPosition at) {
    const SheetCell* const cell = sheet.Find(at);
    if (!cell) return {};
    if (cell->Formula()) return cell->Formula()->Text(Notation::Local);
    const CellValue value = cell->Constant();
    const QString& code = sheet.StyleOf(*cell).numberFormat;
    const QString text = value.AsText();
    if (const double number = value.AsNumber().value_or(0); value.IsNumber() && NumberFormat(code).IsDate(number)) {
        const FormatSettings& format = ProcessFormat();
        // The fraction of a date is its time of day: 45000.25 is shown with 06:00, while 45000
        // gets no time.
        const QString time = number == std::floor(number) ? QString() : u' ' + format.longTimeFormat;
        // The session's time format writes minutes as "n", but a number format expects "m". The
        // replacement works on a copy because `time` is const.
        return NumberFormat(format.shortDateFormat + QString(time).replace(u'n', u'm')).Write(number);
    }
    if (!value.IsText() || NumberFormat::IsForTexts(code)) return text;
    // The mark is added where EnterText would read something other than this text. A text that
    // begins with the mark gets a second one, since EnterText removes one.
    const bool needsTextMark = IsFormula(text) || text.startsWith(TextMark) || ParseTypedNumber(text.trimmed()) ||
                               ParseTypedDate(text.trimmed());
    return needsTextMark ? TextMark + text : text;
}

void EnterText(Worksheet& sheet, CellPosition at, const QString& text) {
    const QString code = sheet.Style(at).numberFormat;
    if (text.isEmpty()) return sheet.ClearValues(CellArea::Of(at));
    // This comes before the other readings, so that even "=A1" or "'a" is stored unchanged in a
    // text cell.
    if (NumberFormat::IsForTexts(code)) return sheet.SetValue(at, text);
    if (text.startsWith(TextMark)) return sheet.SetValue(at, text.sliced(1));
    // Parse runs before SetFormula, so an invalid formula raises its exception while the cell is
    // still unchanged.
    if (IsFormula(text)) return sheet.SetFormula(at, CellFormula::Parse(text, Notation::Local, sheet.Book()));
    if (const auto number = ParseTypedNumber(text.trimmed())) return sheet.SetValue(at, *number);
    if (const auto date = ParseTypedDate(text.trimmed()))
        return sheet.SetNumber(at, *date, NumberFormat(code).IsDate(*date) ? code : ProcessFormat().shortDateFormat);
    sheet.SetValue(at, text);
}

void EnterTextLeniently(Worksheet& sheet, CellPosition at, const QString& text) {
    try {
        EnterText(sheet, at, text);
    } catch (const EInvalidFormula&) {
        sheet.SetValue(at, text);
    }
}
