/*
 * Turns the rows of a grid view into an Excel workbook, an HTML page or tab-separated text. Each
 * export builds a Table, which picks the columns and lays out the rows, and gives ForEachLine a
 * callback that receives one Line at a time: the titles first, then the rows from top to bottom,
 * then the footer of the whole view. A Cell carries the shown text and, where there is one, the
 * number behind it with its format. The workbook and the page prefer the number, while the text
 * file uses the text alone.
 */
#include "platform/grids/cx_grid_export.h"

#include <cmath>

#include "platform/grids/cx_grid_table_view.h"
#include "platform/runtime/number_text.h"
#include "platform/services/whole_file.h"
#include "platform/services/xlsx_draft.h"

namespace {

// TDateTime counts from 30 December 1899, so 1 January 1900 is 2, 1 February is 33 and 1 March is
// 61. Excel counts a 29 February 1900 that never existed, so the two agree only from 61 on.
constexpr TDateTime FirstSheetDate = 61;  // before 1 March 1900, spreadsheets number the days differently
constexpr int LetterWidth = 7;            // pixels of a column for each letter in a spreadsheet

// Without a number the cell is written as text, whatever it looks like, so a code such as 007
// keeps its zeros.
struct Cell {
    QString text;
    std::optional<double> number;  // or date
    QString mask;                  // number format as spreadsheets write it; empty for the general one
};

// A line of the file.
struct Line {
    enum Kind { Titles, Record, GroupTitle, Footer };
    Kind kind;
    std::vector<Cell> cells;
};

// "#,###,0.00;-#,###,0.00" becomes "#,##0.00".
QString SheetMask(const QString& displayFormat) {
    // Only the section before the first semicolon is read, and of its decimals only 0 and # are
    // kept: "0.00 TL" gives "0.00". Without decimals the point is left out too.
    if (displayFormat.isEmpty()) return {};
    const QString positive = displayFormat.section(u';', 0, 0);
    QString decimals = positive.section(u'.', 1);
    decimals.removeIf([](QChar c) { return c != u'0' && c != u'#'; });
    return (positive.contains(u',') ? u"#,##0"_s : u"0"_s) + (decimals.isEmpty() ? QString() : u'.' + decimals);
}

Cell CellOf(const Variant& value, const QString& text, const QString& numberMask) {
    // A Boolean is held back here and leaves by the next line as its text.
    if (value.IsNumber() && value.VarType() != Variant::Type::Boolean) return {text, value.ToDouble(), numberMask};
    if (value.VarType() != Variant::Type::Date) return {text};
    const TDateTime date = value.Number();
    // A value between 0 and 1 is a time without a day: 0.75 becomes 18:00. Exactly 0 is not caught
    // here and goes out as text, like other dates before FirstSheetDate.
    if (date > 0 && date < 1) return {text, date, u"hh:mm"_s};
    if (date < FirstSheetDate) return {text};
    // 45000 is written as 15.03.2023, and 45000.5 as 15.03.2023 12:00.
    return {text, date, date == std::trunc(date) ? u"dd.mm.yyyy"_s : u"dd.mm.yyyy hh:mm"_s};
}

// The lines of a view that are exported, the same for every kind of file.
class Table {
public:
    Table(const TcxGridTableView& view) : view_(view), rows_(view.Rows()) {
        // This opens the groups in the table's own rows_, so groups that are closed in the view
        // are exported in full while the view, which is const here, stays as it is.
        rows_.OpenAll();
        rows_.Build(view);
        for (const TcxGridColumn* column : view.Columns()) {
            if (!column->Visible() || column->IsMargin) continue;
            // columns_ and masks_ grow together, so the same index means the same column in both.
            columns_.push_back(column);
            masks_.push_back(SheetMask(column->DisplayFormat));
        }
    }

    const std::vector<const TcxGridColumn*>& Columns() const { return columns_; }

    // The line passed to the callback lives only during the call. A writer that wants to keep it
    // has to copy it.
    void ForEachLine(const std::function<void(const Line&)>& write) const {
        Line titles{Line::Titles};
        for (const TcxGridColumn* column : columns_) titles.cells.push_back({column->Caption().trimmed()});
        write(titles);
        for (int row = 0; row < rows_.Count(); ++row) {
            // Group footers belong to a group as well, so IsFooter has to be asked before a row is
            // taken for a group title.
            const CxRows::Group* const group = rows_.GroupAt(row);
            write(!group                ? RecordLine(rows_.RecordAt(row))
                  : rows_.IsFooter(row) ? FooterLine(group)
                                        : Line{Line::GroupTitle, {{group->text}}});
        }
        if (view_.Footer()) write(FooterLine(nullptr));
    }

private:
    Line RecordLine(int record) const {
        Line line{Line::Record};
        line.cells.reserve(columns_.size());
        for (size_t i = 0; i < columns_.size(); ++i) {
            const TcxGridColumn& column = *columns_[i];
            const QString text = view_.DataText(record, column);
            // Columns with a check box or a list of items are written as the text they show, even
            // when the value behind it is a number.
            const bool isWrittenAsText = column.Editor() == TcxGridColumn::edCheckBox || !column.Items.empty();
            line.cells.push_back(isWrittenAsText ? Cell{text} : CellOf(view_.ValueOf(record, column), text, masks_[i]));
        }
        return line;
    }

    Line FooterLine(const CxRows::Group* group) const {
        Line line{Line::Footer};
        for (size_t i = 0; i < columns_.size(); ++i) {
            const TcxGridColumn& column = *columns_[i];
            const Variant value = rows_.Summary(column, group);
            // A count is not a value of the column's kind. In a column shown as 0.00, a count of 3
            // stays 3 instead of becoming 3.00, unless SummaryFormat says otherwise.
            const bool isLikeValues = column.SummaryFormat.isEmpty() && column.SummaryKind() != TcxGridColumn::skCount;
            line.cells.push_back(
                CellOf(value, column.TextOfSummary(value), isLikeValues ? masks_[i] : SheetMask(column.SummaryFormat)));
        }
        return line;
    }

    // The table refers to the view and points to its columns, so the view must outlive it and keep
    // its columns meanwhile.
    const TcxGridTableView& view_;
    CxRows rows_;
    std::vector<const TcxGridColumn*> columns_;
    std::vector<QString> masks_;
};

class Workbook {
public:
    explicit Workbook(const QString& fileName) : file_(fileName, XlsxDraft::Streamed) {
        sheet_ = workbook_add_worksheet(file_.Book(), nullptr);
        // A missing worksheet brings no error code of its own, so Check is given one. The calls
        // below need a sheet.
        if (!sheet_) file_.Check(LXW_ERROR_CREATING_TMPFILE);
        // Keeps the title line in sight while the records scroll.
        worksheet_freeze_panes(sheet_, 1, 0);
    }

    void SetWidth(int column, int pixels) {
        // Column widths are counted in letters here: 140 pixels become 20.
        worksheet_set_column(sheet_, lxw_col_t(column), lxw_col_t(column), double(pixels) / LetterWidth, nullptr);
    }
    void Write(const Line& line) {
        for (lxw_col_t column = 0; column < line.cells.size(); ++column) {
            const Cell& cell = line.cells[column];
            lxw_format* const format = FormatOf(cell.mask, line.kind != Line::Record);
            // A cell with neither number nor text is skipped, but the column still advances, so
            // the cells after it stay under their titles.
            if (cell.number)
                file_.Check(worksheet_write_number(sheet_, row_, column, *cell.number, format));
            else if (!cell.text.isEmpty())
                file_.Check(worksheet_write_string(sheet_, row_, column, cell.text.toUtf8().constData(), format));
        }
        ++row_;
    }
    void Save() { file_.Save(); }

private:
    // Each pair of mask and bold gets one format, made on first use and then shared by the cells
    // that need it. The workbook owns the formats, so they aren't freed here. Null stands for the
    // default format.
    lxw_format* FormatOf(const QString& mask, bool bold) {
        if (mask.isEmpty() && !bold) return nullptr;
        lxw_format*& format = formats_[{mask, bold}];
        if (format) return format;
        format = workbook_add_format(file_.Book());
        if (!mask.isEmpty()) format_set_num_format(format, mask.toUtf8().constData());
        if (bold) format_set_bold(format);
        return format;
    }

    XlsxDraft file_;
    lxw_worksheet* sheet_ = nullptr;
    lxw_row_t row_ = 0;
    std::map<std::pair<QString, bool>, lxw_format*> formats_;
};

// Converts a number format to Turkish. Cells of an HTML page name the language of their format: 1033 is English and
// 1055 Turkish.
QString TurkishMask(QString mask) {
    // SheetMask puts a 0 into every format it builds and the date formats of CellOf contain none,
    // so the 0 tells them apart.
    if (!mask.contains(u'0')) return mask;  // date formats stay
    // Both signs are exchanged in one pass: "#,##0.00" becomes "#.##0,00". Two replacements in a
    // row would turn both into the same sign.
    for (QChar& c : mask) c = c == u',' ? u'.' : c == u'.' ? u',' : c;
    return mask;
}

// Spreadsheets read the value and its type from the attributes. So neither the text of the cell nor the language of the
// spreadsheet matters.
QString HtmlCell(const Cell& cell) {
    // Escaping comes first, or it would escape the line break tags as well.
    const QString text = cell.text.toHtmlEscaped().replace(u'\n', u"<br>"_s);
    if (!cell.number) return uR"(<td class="t" sdnum="1033;1033;@">%1</td>)"_s.arg(text);
    const QString value = FloatToText(*cell.number, FormatSettings::Invariant());
    if (cell.mask.isEmpty()) return uR"(<td sdval="%1" sdnum="1033;">%2</td>)"_s.arg(value, text);
    return uR"(<td sdval="%1" sdnum="1033;1055;%2">%3</td>)"_s.arg(value, TurkishMask(cell.mask), text);
}

QString HtmlLine(const Line& line, size_t columns) {
    QString html = line.kind == Line::Footer ? uR"(<tr class="f">)"_s : u"<tr>"_s;
    for (const Cell& cell : line.cells) {
        // A group title has a single cell, which is stretched over all columns of the table.
        if (line.kind == Line::GroupTitle)
            html += uR"(<th colspan="%1">%2</th>)"_s.arg(QString::number(columns), cell.text.toHtmlEscaped());
        else
            html += line.kind == Line::Titles ? u"<th>%1</th>"_s.arg(cell.text.toHtmlEscaped()) : HtmlCell(cell);
    }
    return html + u"</tr>\n"_s;
}

// Removes tabs and line breaks, which would split the cell. A text that begins with a quote is quoted itself, or it
// would swallow the cells after it.
QString TextCell(QString text) {
    // The pair is replaced first, so that a Windows line break leaves one space and not two.
    text.replace(u"\r\n"_s, u" "_s).replace(u'\n', u' ').replace(u'\r', u' ').replace(u'\t', u' ');
    // "A" type becomes """A"" type", while 5" pipe stays as it is because the quote isn't at its
    // start.
    return text.startsWith(u'"') ? u'"' + text.replace(u'"', u"\"\""_s) + u'"' : text;
}

}  // namespace

void ExportGridToXlsx(const TcxGridTableView& view, const QString& fileName) {
    const Table table(view);
    Workbook book(fileName);
    // The widths follow the order of Columns, which is also the order of the cells in a line.
    for (int i = 0; const TcxGridColumn* column : table.Columns()) book.SetWidth(i++, column->Width());
    table.ForEachLine([&](const Line& line) { book.Write(line); });
    book.Save();
}

void ExportGridToHtml(const TcxGridTableView& view, const QString& fileName) {
    const Table table(view);
    StreamWholeFile(fileName, [&](QIODevice& file) {
        file.write(
            R"(<!DOCTYPE html>
<html lang="tr"><head><meta http-equiv="Content-Type" content="text/html; charset=utf-8"><style>
table{border-collapse:collapse} td,th{border:1px solid silver;padding:2px 6px} th{text-align:left}
td[sdval]{text-align:right} .t{mso-number-format:"\@"} .f{font-weight:bold}
</style></head><body><table>
)");
        table.ForEachLine([&](const Line& line) { file.write(HtmlLine(line, table.Columns().size()).toUtf8()); });
        file.write("</table></body></html>\n");
    });
}

void ExportGridToText(const TcxGridTableView& view, const QString& fileName) {
    const Table table(view);
    StreamWholeFile(fileName, [&](QIODevice& file) {
        file.write("\xEF\xBB\xBF");  // so that other programs recognize UTF-8
        table.ForEachLine([&](const Line& line) {
            QStringList cells;
            for (const Cell& cell : line.cells) cells.append(TextCell(cell.text));
            file.write((cells.join(u'\t') + u"\r\n"_s).toUtf8());
        });
    });
}
