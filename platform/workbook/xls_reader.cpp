#include <freexl.h>

#include <QDateTime>
#include <QFile>
#include <QScopeGuard>

#include "platform/runtime/number_text.h"
#include "platform/workbook/workbook_readers.h"

namespace {

void Check(int result) {
    if (result != FREEXL_OK) throw EStreamError(u"Dosya bozuk."_s);
}

// The library writes dates and times out as texts.
void SetMoment(Worksheet& sheet, CellPosition at, const QString& text) {
    constexpr double millisecondsPerDay = 86'400'000;
    const QDate date = QDate::fromString(text.left(10), Qt::ISODate);
    const QTime time = QTime::fromString(text.right(8), Qt::ISODate);
    if (!date.isValid() && !time.isValid()) return sheet.SetValue(at, text);
    QStringList format;
    if (date.isValid()) format += ProcessFormat().shortDateFormat;
    if (time.isValid()) format += u"hh:mm:ss"_s;
    sheet.SetNumber(at, double(QDate(1899, 12, 30).daysTo(date)) + time.msecsSinceStartOfDay() / millisecondsPerDay,
                    format.join(u' '));
}

void Take(Worksheet& sheet, CellPosition at, const FreeXL_CellValue& cell) {
    switch (cell.type) {
        case FREEXL_CELL_INT: return sheet.SetValue(at, double(cell.value.int_value));
        case FREEXL_CELL_DOUBLE: return sheet.SetValue(at, cell.value.double_value);
        case FREEXL_CELL_TEXT:
        case FREEXL_CELL_SST_TEXT: return sheet.SetValue(at, QString::fromUtf8(cell.value.text_value));
        case FREEXL_CELL_DATE:
        case FREEXL_CELL_DATETIME:
        case FREEXL_CELL_TIME: return SetMoment(sheet, at, QString::fromUtf8(cell.value.text_value));
    }
}

}  // namespace

void ReadXls(const QString& fileName, Workbook& book) {
    const void* file = nullptr;
    const int opened = freexl_open(QFile::encodeName(fileName).constData(), &file);
    const auto close = qScopeGuard([&] {
        if (file) freexl_close(file);
    });
    Check(opened);
    unsigned protection = 0, sheets = 0;
    Check(freexl_get_info(file, FREEXL_BIFF_PASSWORD, &protection));
    if (protection == FREEXL_BIFF_OBFUSCATED) throw EStreamError(u"Dosya parola ile korunuyor."_s);
    Check(freexl_get_info(file, FREEXL_BIFF_SHEET_COUNT, &sheets));
    qint64 room = MostCellsOfAFile;
    for (unsigned short index = 0; index < sheets; ++index) {
        const char* name = nullptr;
        unsigned rows = 0;
        unsigned short columns = 0;
        Check(freexl_get_worksheet_name(file, index, &name));
        Check(freexl_select_active_worksheet(file, index));
        Check(freexl_worksheet_dimensions(file, &rows, &columns));
        if ((room -= qint64(rows) * std::max<int>(columns, 1)) < 0) throw EStreamError(u"Dosya çok büyük."_s);
        Worksheet& sheet = AddSheetNamed(book, QString::fromUtf8(name));
        for (unsigned row = 0; row < rows; ++row) {
            for (unsigned short column = 0; column < columns; ++column) {
                FreeXL_CellValue cell;
                Check(freexl_get_cell_value(file, row, column, &cell));
                Take(sheet, {int(row), column}, cell);
            }
        }
    }
}
