#pragma once

#include "framework/reports/excel_writer.h"
#include "module/banks/formats/banka.h"

// A layout that writes an Excel sheet: a block about the firm, a row of titles, and a row for each payment.
class TExcelBanka : public TBanka {
public:
    TBankFileType GetBankFileType() const override { return bftExcel; }

    void ExcelOlustur();
    QString GetHeaderLine() override;
    QString GetDetailLine(const BankPayment& payment) override;
    void SaveExcel();  // writes the file Info.DosyaAdi; raises EStreamError if that fails

protected:
    TExcelBanka(int headerRow, int firstRow) : PAGE_DETAIL_HEADER_ROW(headerRow), PAGE_DETAIL_ROW_START(firstRow) {}

    struct Cell {
        enum Kind { Text, Code, Number, Date };  // a Code stays text when somebody edits it in Excel

        Cell(QString text) : text(std::move(text)) {}
        Cell(Kind kind, QString text) : kind(kind), text(std::move(text)) {}
        Kind kind = Text;
        QString text;
    };
    static Cell NumberCell(double number);
    static Cell DateCell(TDateTime date);
    static Cell CodeCell(QString code) { return {Cell::Code, std::move(code)}; }

    struct Look {
        CellFont font{.name = u"Calibri"_s, .size = 11};
        int alignment = xlCenter;
    };
    enum Column { A = 1, B, C, D, E, F, G, H, I, J };

    virtual void PrepareColumns() = 0;
    virtual void PrepareHeader() = 0;
    virtual void PrintHeaderInfo() = 0;
    virtual void PrintDetailInfo(const BankPayment& payment) = 0;
    virtual Look OnWritingToCell(int row, int col) const = 0;

    void SetWidths(std::initializer_list<int> widths);
    void Put(int row, int column, const Cell& cell);
    void PutAcross(int row, std::initializer_list<Cell> cells);
    void PutDown(int firstRow, int column, std::initializer_list<Cell> cells);
    void Merge(std::initializer_list<QString> areas);  // such as "B1:E1"
    void DrawFrame(int firstRow, int lastRow, int lastColumn);

    const int PAGE_DETAIL_HEADER_ROW;
    const int PAGE_DETAIL_ROW_START;
    int activeRow = 0;

private:
    std::unique_ptr<TExcelWriter> EW;
};
