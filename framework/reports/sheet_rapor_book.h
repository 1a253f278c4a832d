#pragma once

#include <QPointer>

#include "framework/reports/rapor_book.h"
#include "platform/controls/win_control.h"
#include "platform/workbook/cell_area.h"

class SheetPages;
class TdxSpreadSheetTableView;
class TZelvarSpreadSheet;
class Worksheet;
struct CellStyle;
struct PageSetup;
struct WriteOptions;
enum class Notation;

// The common part of the two report books. Each book adds a spreadsheet named "RaporBook" to its owner. The books
// differ in how they count and in the functions that they leave out.
class TSheetRaporBook : public TWinControl, public IRaporBook {
    Q_OBJECT

public:
    ~TSheetRaporBook() override;

    TWinControl* Control() const override;
    qint32 Handle() const override;
    void Refresh() override;

    bool IsNumberRC(int row, int col) const override;
    int GetLastColOfRow(int row) const override;
    void SetLastColOfRow(int row, int col) override;
    int LastRow() const override { return LineCount(Axis::Rows); }
    int LastCol() const override { return LineCount(Axis::Columns); }
    int MaxRow() const override { return maxRow_; }
    void SetMaxRow(int row) override { maxRow_ = row; }
    int MaxCol() const override { return maxCol_; }
    void SetMaxCol(int col) override { maxCol_ = col; }

    int NumSheets() const override;
    int Sheet() const override;
    QString GetSheetName(int sheet) const override;
    bool GetSheetSelected(int sheet) const override { return sheet == Sheet(); }
    void SetSheetSelected(int sheet, bool selected) override;
    qint16 ViewScale() const override;
    void SetViewScale(qint16 percent) override;
    int Row() const override;  // 0 if no cell is active
    int Col() const override;

    void EditCut() override;
    void EditCopy() override;
    void EditPaste() override;
    void ClearClipboard() override;
    void FindDlg() override;
    void ReplaceDlg() override;
    void FormatCellsDlg(qint32) override;

    bool AllowDelete() const override { return allows_.deleting; }
    void SetAllowDelete(bool allows) override { Allow(allows_.deleting, allows); }
    bool AllowDesigner() const override { return allows_.designer; }
    void SetAllowDesigner(bool allows) override { Allow(allows_.designer, allows); }
    bool AllowEditHeaders() const override { return allows_.editHeaders; }
    void SetAllowEditHeaders(bool allows) override { Allow(allows_.editHeaders, allows); }
    bool AllowFormulas() const override { return allows_.formulas; }
    void SetAllowFormulas(bool allows) override { Allow(allows_.formulas, allows); }
    bool AllowInCellEditing() const override { return allows_.editing; }
    void SetAllowInCellEditing(bool allows) override { Allow(allows_.editing, allows); }

    QString PrintFooter() const override;
    void SetPrintFooter(const QString& codes) override;
    bool PrintGridLines() const override;
    void SetPrintGridLines(bool prints) override;
    bool PrintLandscape() const override;
    void SetPrintLandscape(bool landscape) override;
    double PrintLeftMargin() const override;
    void SetPrintLeftMargin(double inches) override;
    bool PrintScaleFitToPage() const override;
    void SetPrintScaleFitToPage(bool fits) override;
    int PrintScaleFitHPages() const override;
    void SetPrintScaleFitHPages(int pages) override;
    int PrintScaleFitVPages() const override;
    void SetPrintScaleFitVPages(int pages) override;
    QString PrintTitles() const override;
    void SetPrintTitles(const QString& range) override;
    QString PdfPassWord() const override { return pdfPassword_; }
    void SetPdfPassWord(const QString& password) override { pdfPassword_ = password; }
    bool BaslikBas() const override { return baslikBas_; }
    void SetBaslikBas(bool repeats) override { baslikBas_ = repeats; }

    int PageCount() override;
    bool FilePrintEx(bool showsDialog, bool wholeBook) override;
    void FilePrintPreview(bool) override;  // shows all sheets, and is always modal
    void FilePrintSetupDlg() override;
    void SaveToFile(const QString& fileName) override;
    void LoadFromFile(const QString& fileName) override;
    QString ExportToWebNavigatorData() override;
    QString ExportToWebNavigatorTemplate() override;

    TOnRaporBookDblClick OnRaporBookDblClick() const override { return onDblClick_; }
    void SetOnRaporBookDblClick(TOnRaporBookDblClick handler) override { onDblClick_ = std::move(handler); }
    TOnSetCellValue OnSetCellValue() const override { return onSetCellValue_; }
    void SetOnSetCellValue(TOnSetCellValue handler) override { onSetCellValue_ = std::move(handler); }
    TOnGetNavigatorColumnsInfo OnGetNavigatorColumnsInfo() const override { return onGetColumns_; }
    void SetOnGetNavigatorColumnsInfo(TOnGetNavigatorColumnsInfo handler) override {
        onGetColumns_ = std::move(handler);
    }
    TMouseMoveEvent OnMouseMoveEvent() const override;
    void SetOnMouseMoveEvent(TMouseMoveEvent handler) override;

protected:
    struct Permissions {
        bool deleting = false;
        bool designer = false;
        bool editHeaders = false;
        bool formulas = false;
        bool editing = false;
    };
    static constexpr int TwipsPerPixel = 15;

    explicit TSheetRaporBook(TComponent* owner);
    void AdoptControl(std::unique_ptr<TZelvarSpreadSheet> control);

    TZelvarSpreadSheet& SpreadSheet() const;
    TdxSpreadSheetTableView& ActiveSheet() const;
    Worksheet& Cells() const;
    int LineCount(Axis axis) const;

    // Remembers the last column of the row and raises OnSetCellValue.
    void HandleWrittenText(CellPosition at, const QString& text);
    void HandleWrittenNumber(CellPosition at, double number);

    // The page set-up that the functions with "Print" in their names read and change.
    virtual PageSetup& Setup() const = 0;
    // Called before anything is printed or saved. A book that keeps one page set-up for all sheets copies it to them
    // here.
    virtual void PrepareOutput() {}
    virtual void HandleLoadedSheets() {}
    QString OutputTitle() const;  // title of the print job or document: the book's own, or the caption of its form
    std::unique_ptr<SheetPages> Pages(bool wholeBook);
    WriteOptions PrepareFileOptions();
    void WriteOwnFormat(const QString& fileName);

    // Convert between alignments and the numbers that IRaporBook uses for them. An invalid number, such as 0, changes
    // nothing.
    template <class Alignment>
    static qint16 AlignmentCodeOf(Alignment alignment) {
        return qint16(int(alignment) + 1);
    }
    template <class Alignment>
    static void SetAlignmentByCode(Alignment& alignment, int code) {
        if (code >= 1 && code <= AlignmentCodeOf(Alignment::Distributed)) alignment = Alignment(code - 1);
    }

    Permissions allows_;
    int maxRow_ = 0;
    int maxCol_ = 0;

private:
    void Allow(bool& permission, bool allows);
    void SpreadSheetDblClick(TObject*);
    nlohmann::ordered_json NavigatorColumns(bool isTemplate);

    QPointer<TZelvarSpreadSheet> book_;           // belongs to the owner, which may free it first
    std::vector<std::vector<int>> lastColOfRow_;  // by sheet and row
    QString pdfPassword_;
    bool baslikBas_ = false;
    TOnRaporBookDblClick onDblClick_;
    TOnSetCellValue onSetCellValue_;
    TOnGetNavigatorColumnsInfo onGetColumns_;
};
