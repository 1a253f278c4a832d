#include <xlsxwriter.h>

#include <QFile>
#include <QSaveFile>

#include "platform/grids/cx_grid.h"
#include "platform/runtime/exceptions.h"
#include "platform/runtime/number_text.h"

namespace {

constexpr TDateTime FirstSheetDate = 61;  // before 1 March 1900 spreadsheets count their days otherwise
constexpr int LetterWidth = 7;            // pixels of a column for each letter in a spreadsheet

struct ExportedColumns {
    explicit ExportedColumns(const TcxGridTableView& view) {
        for (const TcxGridColumn* column : view.Columns())
            if (column->Visible() && !column->Caption().isEmpty()) list.push_back(column);
    }
    std::vector<const TcxGridColumn*> list;
};

bool IsAmount(const Variant& value) { return value.IsNumber() && value.VarType() != Variant::Type::Boolean; }

// Of the column's mask: "#,###,0.00" has 2.
int DecimalsOf(const TcxGridColumn& column) {
    const QString mask = column.DisplayFormat.section(u';', 0, 0);
    return mask.contains(u'.') ? int(mask.section(u'.', -1).count(u'0')) : 0;
}

[[noreturn]] void RaiseNotWritten(const QString& fileName, const QString& reason) {
    throw EStreamError(u"%1: %2"_s.arg(fileName, reason));
}

class Workbook {
public:
    explicit Workbook(const QString& fileName) : fileName_(fileName) {
        lxw_workbook_options options = {.constant_memory = LXW_TRUE, .tmpdir = nullptr, .use_zip64 = LXW_FALSE};
        book_ = workbook_new_opt(QFile::encodeName(fileName).constData(), &options);
        if (!book_) RaiseNotWritten(fileName, u"out of memory"_s);
        sheet_ = workbook_add_worksheet(book_, nullptr);
        title_ = workbook_add_format(book_);
        format_set_bold(title_);
        date_ = NumberFormat("dd.mm.yyyy");
        dateTime_ = NumberFormat("dd.mm.yyyy hh:mm");
    }
    ~Workbook() {
        if (book_) lxw_workbook_free(book_);
    }
    Workbook(const Workbook&) = delete;
    Workbook& operator=(const Workbook&) = delete;

    lxw_format* NumberFormat(const QByteArray& mask) {
        lxw_format* const format = workbook_add_format(book_);
        format_set_num_format(format, mask.constData());
        return format;
    }
    void SetWidth(int column, int pixels) {
        worksheet_set_column(sheet_, lxw_col_t(column), lxw_col_t(column), double(pixels) / LetterWidth, nullptr);
    }
    void WriteTitle(int row, int column, const QString& text) { WriteText(row, column, text, title_); }
    void WriteText(int row, int column, const QString& text, lxw_format* format = nullptr) {
        if (!text.isEmpty())
            Check(worksheet_write_string(sheet_, lxw_row_t(row), lxw_col_t(column), text.toUtf8().constData(), format));
    }
    void WriteNumber(int row, int column, double value, lxw_format* format) {
        Check(worksheet_write_number(sheet_, lxw_row_t(row), lxw_col_t(column), value, format));
    }
    void WriteDate(int row, int column, TDateTime value) {
        WriteNumber(row, column, value, value == double(qint64(value)) ? date_ : dateTime_);
    }
    void Close() { Check(workbook_close(std::exchange(book_, nullptr))); }

private:
    void Check(lxw_error error) const {
        if (error != LXW_NO_ERROR) RaiseNotWritten(fileName_, QString::fromUtf8(lxw_strerror(error)));
    }

    QString fileName_;
    lxw_workbook* book_ = nullptr;
    lxw_worksheet* sheet_ = nullptr;
    lxw_format* title_ = nullptr;
    lxw_format* date_ = nullptr;
    lxw_format* dateTime_ = nullptr;
};

// Written whole or not at all.
void WriteUtf8(const QString& fileName, const QString& text) {
    QSaveFile file(fileName);
    const QByteArray bytes = text.toUtf8();
    if (!file.open(QIODevice::WriteOnly) || file.write(bytes) != bytes.size() || !file.commit())
        RaiseNotWritten(fileName, file.errorString());
}

}  // namespace

void ExportGridToXlsx(const TcxGridTableView& view, const QString& fileName) {
    const ExportedColumns columns(view);
    Workbook book(fileName);
    std::vector<lxw_format*> formats;
    for (int i = 0; i < int(columns.list.size()); ++i) {
        const TcxGridColumn& column = *columns.list[size_t(i)];
        const int decimals = DecimalsOf(column);
        const QByteArray mask = "#,##0" + (decimals > 0 ? '.' + QByteArray(decimals, '0') : QByteArray());
        formats.push_back(column.DisplayFormat.isEmpty() ? nullptr : book.NumberFormat(mask));
        book.SetWidth(i, column.Width());
        book.WriteTitle(0, i, column.Caption());
    }
    CxRows rows;
    rows.Build(view, true);
    for (int row = 0; row < rows.Count(); ++row) {
        const int record = rows.RecordAt(row);
        if (record < 0) {
            book.WriteTitle(row + 1, 0, rows.GroupAt(row)->text);
            continue;
        }
        for (int i = 0; i < int(columns.list.size()); ++i) {
            const Variant value = view.ValueOf(record, *columns.list[size_t(i)]);
            if (IsAmount(value))
                book.WriteNumber(row + 1, i, value.ToDouble(), formats[size_t(i)]);
            else if (value.VarType() == Variant::Type::Date && value.Number() >= FirstSheetDate)
                book.WriteDate(row + 1, i, value.Number());
            else
                book.WriteText(row + 1, i, view.DataText(record, *columns.list[size_t(i)]));
        }
    }
    book.Close();
}

void ExportGridToHtml(const TcxGridTableView& view, const QString& fileName) {
    const ExportedColumns columns(view);
    QString html =
        u"<!DOCTYPE html>\n<html lang=\"tr\"><head><meta charset=\"utf-8\">"
        u"<style>table{border-collapse:collapse}td,th{border:1px solid #C9D1D9;padding:2px 6px}"
        u"td[sdval]{text-align:right}</style></head><body><table>\n<tr>"_s;
    for (const TcxGridColumn* column : columns.list) html += u"<th>"_s + column->Caption().toHtmlEscaped() + u"</th>"_s;
    html += u"</tr>\n"_s;
    CxRows rows;
    rows.Build(view, true);
    for (int row = 0; row < rows.Count(); ++row) {
        const int record = rows.RecordAt(row);
        html += u"<tr>"_s;
        if (record < 0)
            html +=
                u"<th colspan=\"%1\">%2</th>"_s.arg(columns.list.size()).arg(rows.GroupAt(row)->text.toHtmlEscaped());
        for (size_t i = 0; record >= 0 && i < columns.list.size(); ++i) {
            const Variant value = view.ValueOf(record, *columns.list[i]);
            // Spreadsheets read the number from here, whatever its text looks like.
            const QString number =
                IsAmount(value) ? u" sdval=\"%1\""_s.arg(FloatToText(value.ToDouble(), FormatSettings::Invariant()))
                                : QString();
            html += u"<td"_s + number + u'>' + view.DataText(record, *columns.list[i]).toHtmlEscaped() + u"</td>"_s;
        }
        html += u"</tr>\n"_s;
    }
    WriteUtf8(fileName, html + u"</table></body></html>\n"_s);
}

void ExportGridToText(const TcxGridTableView& view, const QString& fileName) {
    const ExportedColumns columns(view);
    QString text(QChar(QChar::ByteOrderMark));  // so that other programs know the letters
    const auto addLine = [&text](const QStringList& cells) { text += cells.join(u'\t') + u"\r\n"_s; };
    QStringList cells;
    for (const TcxGridColumn* column : columns.list) cells.append(column->Caption());
    addLine(cells);
    CxRows rows;
    rows.Build(view, true);
    for (int row = 0; row < rows.Count(); ++row) {
        cells.clear();
        const int record = rows.RecordAt(row);
        if (record < 0) cells.append(rows.GroupAt(row)->text);
        for (size_t i = 0; record >= 0 && i < columns.list.size(); ++i)
            cells.append(view.DataText(record, *columns.list[i]).replace(u'\t', u' ').simplified());
        addLine(cells);
    }
    WriteUtf8(fileName, text);
}
