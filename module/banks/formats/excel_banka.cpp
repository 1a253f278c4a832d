/*
 * Fills an Excel sheet through the same header and detail steps that text layouts use, but these
 * return empty text because their output goes to the sheet. ExcelOlustur must come first, since it
 * creates the writer, and SaveExcel last, since it gives the writer up. Derived layouts decide on
 * the content and look, and the helpers here place their cells.
 */
#include "module/banks/formats/excel_banka.h"

#include "module/common/file_text.h"

namespace {
// Row 3 and column 2 give "B3".
QString CellName(int row, int column) { return GetExcelColumnName(column) + QString::number(row); }
}  // namespace

void TExcelBanka::ExcelOlustur() {
    EW = std::make_unique<TExcelWriter>(false);
    // Set before the columns and the header are prepared, so that their cells get their look too.
    EW->OnWritingToCell = [this](int row, int column, ExcelRange& cell) {
        const Look look = OnWritingToCell(row, column);
        cell.SetFont(look.font);
        cell.SetHorizontalAlignment(look.alignment);
        cell.SetVerticalAlignment(xlCenter);
    };
    activeRow = PAGE_DETAIL_ROW_START;
    EW->ChangeActiveSheet(1);
    PrepareColumns();
    PrepareHeader();
}

QString TExcelBanka::GetHeaderLine() {
    PrintHeaderInfo();
    return {};
}

QString TExcelBanka::GetDetailLine(const BankPayment& payment) {
    PrintDetailInfo(payment);
    // Moves on only after printing, so PrintDetailInfo finds its own row in activeRow.
    ++activeRow;
    return {};
}

void TExcelBanka::SaveExcel() {
    // Taking the writer out of the member releases it even if saving fails. Another file needs
    // ExcelOlustur again.
    const std::unique_ptr<TExcelWriter> writer = std::move(EW);
    if (!writer->SaveAs(Info.DosyaAdi))
        throw EStreamError(u"Dosya yazılamadı. Başka bir programda açıksa kapatıp yeniden deneyiniz: "_s +
                           Info.DosyaAdi);
}

TExcelBanka::Cell TExcelBanka::NumberCell(double number) { return {Cell::Number, FloatToText(number)}; }

TExcelBanka::Cell TExcelBanka::DateCell(TDateTime date) {
    // A date of 0 means none and gives an empty text cell.
    return date > 0 ? Cell(Cell::Date, DateToText(date)) : Cell(QString());
}

void TExcelBanka::SetWidths(std::initializer_list<int> letters) {
    int column = A;
    for (const int width : letters) EW->SetColumnWidth(column++, width);
}

void TExcelBanka::Put(int row, int column, const Cell& cell) {
    const auto format = [&](const QString& code) {
        const QString name = CellName(row, column);
        EW->SetCellDataType(name, name, code);
    };
    switch (cell.kind) {
        // The text format must be set before the value is written, or Excel could turn a code such
        // as 00123 into 123.
        case Cell::Code: format(u"@"_s); [[fallthrough]];
        case Cell::Text: return EW->WriteToCell(row, column, cell.text);
        case Cell::Date: return EW->WriteToCellAsDate(row, column, cell.text);
        case Cell::Number: format(u"#.##0,00"_s); return EW->WriteToCellAsNumber(row, column, cell.text);
    }
}

void TExcelBanka::PutAcross(int row, std::initializer_list<Cell> cells) {
    int column = A;
    for (const Cell& cell : cells) Put(row, column++, cell);
}

void TExcelBanka::PutDown(int firstRow, int column, std::initializer_list<Cell> cells) {
    for (const Cell& cell : cells) Put(firstRow++, column, cell);
}

void TExcelBanka::Merge(std::initializer_list<QString> areas) {
    // "B1:E1" is split into its corners B1 and E1.
    for (const QString& area : areas) EW->MergeCells(area.section(u':', 0, 0), area.section(u':', 1));
}

void TExcelBanka::Frame(int firstRow, int lastRow, int lastColumn) {
    EW->DrawBorder(CellName(firstRow, A), CellName(lastRow, lastColumn));
}
