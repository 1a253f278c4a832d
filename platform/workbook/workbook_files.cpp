/*
 * Writes sheets as separated text or HTML, and reads workbooks of either Excel format. Both
 * writers take the displayed texts from ShownTexts, collect the whole output in memory and pass it
 * to WriteWholeFile at once. In HTML, the head defines a CSS class for each style, and HtmlTable
 * refers to these classes by their number. ReadWorkbook chooses a reader by the first bytes and
 * fills a separate workbook, whose sheets move to the caller's book only after success.
 */
#include "platform/workbook/workbook_files.h"

#include <QFile>

#include "platform/runtime/code_page.h"
#include "platform/services/folders.h"
#include "platform/services/whole_file.h"
#include "platform/workbook/cell_look.h"
#include "platform/workbook/cell_metrics.h"
#include "platform/workbook/cell_text.h"
#include "platform/workbook/number_format.h"
#include "platform/workbook/workbook_readers.h"

namespace {

// Returns the texts that cells display. Each format code is parsed only once, not for each of a million numbers.
class ShownTexts {
public:
    explicit ShownTexts(const WriteOptions& options) : showsZeros_(options.showsZeros) {}

    QString Of(const CellValue& value, const CellStyle& style) {
        if (!value.IsNumber()) return ReadableText(value, style);
        if (!showsZeros_ && value.AsNumber() == 0) return {};
        // try_emplace creates the NumberFormat only if this style has none yet.
        return formats_.try_emplace(&style, style.numberFormat).first->second.Write(*value.AsNumber());
    }

private:
    bool showsZeros_;
    // The key is the address of the style, so the styles must neither move nor change while this
    // object is in use.
    std::unordered_map<const CellStyle*, NumberFormat> formats_;
};

// Frame characters are replaced, since code page 1254 doesn't have them.
QString QuoteIfNeeded(QString text, QChar separator) {
    for (QChar& c : text)
        if (c >= u'─' && c <= u'┼') c = c == u'─' ? u'-' : c == u'│' ? u'|' : u'+';
    // A quote inside a text needs no quoting, only one at its start does: 5" stays as it is, while
    // "a" becomes """a""".
    const auto endsField = [=](QChar c) { return c == separator || c == u'\r' || c == u'\n'; };
    if (!text.startsWith(u'"') && std::ranges::none_of(text, endsField)) return text;
    return u'"' + text.replace(u'"', u"\"\""_s) + u'"';
}

// Padded with zeros to the six digits that CSS expects: 0xFF becomes #0000ff.
QString CssColor(TColor color) { return u"#%1"_s.arg(ColorToRgb(color) & 0xFFFFFF, 6, 16, QChar(u'0')); }

QString CssOf(const CellStyle& style) {
    const CellFont& font = style.font;
    // The name may come from an untrusted file, and must not be able to end the CSS rule.
    QString name = font.name;
    // The name "</style><script>" becomes "stylescript".
    name.removeIf([](QChar c) { return !c.isLetterOrNumber() && c != u' ' && c != u'-'; });
    QString css = u"font:%1%2%3pt '%4';color:%5;"_s.arg(font.italic ? u"italic "_s : QString(),
                                                        font.bold ? u"bold "_s : QString(), QString::number(font.size),
                                                        name, CssColor(font.color));
    if (font.underline || font.strikeOut)
        css += u"text-decoration:%1 %2;"_s.arg(font.underline ? u"underline" : u"",
                                               font.strikeOut ? u"line-through" : u"");
    if (style.Fill() != clNone) css += u"background:%1;"_s.arg(CssColor(style.Fill()));
    // Replaces the white-space:pre that WriteHtml sets for td, since a class outranks an element
    // name in CSS.
    if (Wraps(style)) css += u"white-space:pre-wrap;"_s;
    // Both arrays are indexed by the values of CellSide and LineStyle, so their order must follow
    // those enumerations.
    constexpr const char16_t* sides[] = {u"left", u"right", u"top", u"bottom"};
    constexpr const char16_t* lines[] = {u"",           u"1px solid", u"2px solid",  u"1px dashed",
                                         u"1px dotted", u"3px solid", u"3px double", u"1px solid"};
    for (const CellSide side : CellSides)
        if (const CellBorder& border = style.borders[side]; border.style != LineStyle::None)
            css += u"border-%1:%2 %3;"_s.arg(QStringView(sides[side]), QStringView(lines[int(border.style)]),
                                             CssColor(border.color));
    return css;
}

class HtmlTable {
public:
    HtmlTable(const Worksheet& sheet, const WriteOptions& options) : sheet_(sheet), texts_(options) {}

    void WriteTo(QByteArray& output) {
        output.append("<table>\n");
        for (int row = 0; row < sheet_.Count(Axis::Rows); ++row)
            if (!sheet_.Line(Axis::Rows, row).hidden) output.append(RowOf(row).toUtf8());
        output.append("</table>\n");
    }

private:
    // Spans must count only the lines that are written. A merged area over three columns, one of
    // them hidden, needs colspan 2, or it would push the following cells aside.
    int CountShownLines(Axis axis, const CellArea& area) const {
        int count = 0;
        for (int line = area.first[axis]; line <= area.last[axis]; ++line) count += !sheet_.Line(axis, line).hidden;
        return count;
    }

    QString RowOf(int row) {
        // Only the areas that cross this row are kept, so that the search for each cell below
        // stays short.
        std::vector<CellArea> merged;
        for (const CellArea& area : sheet_.MergedAreas())
            if (area.first.row <= row && row <= area.last.row) merged.push_back(sheet_.UsedPartOf(area));
        QString html = u"<tr>"_s;
        for (CellPosition at{row, 0}; at.column < sheet_.Count(Axis::Columns); ++at.column) {
            const auto area = std::ranges::find_if(merged, [&](const CellArea& each) { return each.Contains(at); });
            // A merged area is written once, at its first cell. HTML leaves no place for the cells
            // it covers, so writing them too would shift the rest of the row.
            if (sheet_.Line(Axis::Columns, at.column).hidden || (area != merged.end() && area->first != at)) continue;
            const SheetCell* const cell = sheet_.Find(at);
            const CellValue value = sheet_.Value(at);
            const CellStyle& style = sheet_.Style(at);
            const int flags = value.IsBlank() ? 0 : AlignmentOf(style, value);
            // A position without a cell of its own can still have a style, which comes from
            // Blanks().
            html += u"<td class=\"s%1%2\""_s.arg(QString::number(cell ? cell->style : sheet_.Blanks().At(at)),
                                                 flags & Qt::AlignRight     ? u" r"
                                                 : flags & Qt::AlignHCenter ? u" c"
                                                                            : u"");
            if (area != merged.end())
                html += u" rowspan=\"%1\" colspan=\"%2\""_s.arg(CountShownLines(Axis::Rows, *area))
                            .arg(CountShownLines(Axis::Columns, *area));
            html += u'>' + texts_.Of(value, style).toHtmlEscaped() + u"</td>"_s;
        }
        return html + u"</tr>\n"_s;
    }

    const Worksheet& sheet_;
    ShownTexts texts_;
};

}  // namespace

void WriteSeparatedText(const Worksheet& sheet, const QString& fileName, QChar separator, const WriteOptions& options) {
    QByteArray output;
    ShownTexts texts(options);
    for (int row = 0; row < sheet.Count(Axis::Rows); ++row) {
        QString line;
        int column = 0;
        // Only existing cells are visited, in rising order of columns, and the gaps are filled
        // with separators. In a sheet of three columns, cells in 0 and 2 give two separators
        // between them and 3 - 1 - 2 = 0 at the end. Cells in 0 and 1 give one between them and
        // one at the end.
        for (const SheetCell& cell : sheet.CellsOfRow(row)) {
            line += QString(cell.column - column, separator) +
                    QuoteIfNeeded(texts.Of(sheet.ValueOf(cell), sheet.StyleOf(cell)), separator);
            column = cell.column;
        }
        output.append(Encode(line + QString(sheet.Count(Axis::Columns) - 1 - column, separator) + u"\r\n"_s));
    }
    WriteWholeFile(fileName, output);
}

void WriteHtml(const Workbook& book, const QString& fileName, const QString& title, const WriteOptions& options) {
    QString head =
        u"<!DOCTYPE html>\n<html lang=\"tr\"><head><meta charset=\"utf-8\"><title>"_s + title.toHtmlEscaped() +
        u"</title><style>\ntable{border-collapse:collapse;margin-bottom:1em}td{padding:0 4px;white-space:pre}"
        ".r{text-align:right}.c{text-align:center}\n"_s;
    // The id in the class name is the number that RowOf writes into each cell, so the two must
    // stay alike.
    for (StyleId id = 0; id < book.Styles().Count(); ++id)
        head += u".s%1{%2}\n"_s.arg(QString::number(id), CssOf(book.Styles()[id]));
    QByteArray output;
    output.append(head.toUtf8() + "</style></head><body>\n");
    for (int i = 0; i < book.SheetCount(); ++i) HtmlTable(book.Sheet(i), options).WriteTo(output);
    output.append("</body></html>\n");
    WriteWholeFile(fileName, output);
}

QString XlsxNameOf(const QString& fileName) {
    if (!fileName.endsWith(u".xls", Qt::CaseInsensitive)) return fileName;
    // The added letter follows the case of the ending: RAPOR.XLS becomes RAPOR.XLSX.
    return fileName + (fileName.back().isUpper() ? u'X' : u'x');
}

Worksheet& AddSheetNamed(Workbook& book, const QString& name) {
    // Stays outside the try block, so that too many sheets still raise an error.
    Worksheet& sheet = book.AddSheet(u"Sayfa"_s);
    try {
        sheet.SetName(name);
    } catch (const ESpreadSheetError&) {
        // The sheet keeps its automatic name, since its cells are more important.
    }
    return sheet;
}

void ReadWorkbook(const QString& fileName, Workbook& book) {
    QFile file(NativePath(fileName));
    if (!file.open(QIODevice::ReadOnly)) throw EStreamError(u"Dosya açılamadı: "_s + fileName);
    // A shorter file gives fewer bytes, which match neither mark.
    const QByteArray mark = file.read(4);
    Workbook read;
    try {
        if (mark == "PK\x03\x04")
            ReadXlsx(file.fileName(), read);
        else if (mark == "\xD0\xCF\x11\xE0")
            ReadXls(file.fileName(), read);
        // Also reached when no mark matched, since `read` is then still empty.
        if (read.SheetCount() == 0) throw Exception(u"Bu bir Excel dosyası değil."_s);
    } catch (const Exception& error) {
        // The readers' different errors become one type here. A file that can't be opened has
        // already raised a plain EStreamError above.
        throw EInvalidWorkbook(u"Dosya okunamadı: "_s + fileName + u"\r\n"_s + error.Message());
    }
    // Destroys the previous sheets of `book`, so references to them must not be used afterwards.
    book.MoveSheetsFrom(read);
}
