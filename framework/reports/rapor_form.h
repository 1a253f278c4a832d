#pragma once

#include "framework/controls/form_link.h"
#include "framework/reports/basis_rapor_form.h"
#include "framework/reports/rapor_form.form.h"

class TXQuery;

// The window of every report. The report's thread writes the cells. The window adds the headings, subtotals and counts
// of the groups that the user asked for, and finally prints or saves the report as he chose. Use it in the window
// thread only, except for const functions that only read the selection.
class TRaporForm : public TBasisRaporForm, public TRaporFormComponents {
    Q_OBJECT

public:
    using TBasisRaporForm::TBasisRaporForm;

    // --- The user's restrictions, sorting and groups ---

    int SelectCount = 0;
    int OrderCount = 0;
    int OrderSahaSay = 0;               // number of group levels
    int BaslikSaha = -1;                // heading field of the outermost groups, instead of their sort field
    bool Kumule = false;                // shows only groups, without their rows
    bool KirKaySay = false;             // shows how many records each group has
    bool BreakInfoFieldByName = false;  // reads the group fields by name, not by their position in the query
    QString GetSahaBaslik(int field) const { return GetColumnNames_Log(field); }
    void SetWhereClause(TXQuery& query) const;
    void SetOrderByClause(TXQuery& query) const;
    // The same for another selection, such as that of a selection form.
    static void SetWhereClausePrm(TXQuery& query, const ReportSelection& selection);
    static void SetOrderByClausePrm(TXQuery& query, const ReportSelection& selection);

    // --- Writing ---

    static constexpr int SumCount = 20;
    static constexpr int InTotalsOnly = SumCount + 1;
    enum Reserved { NormalCell = 0, NotCounted = 254, InCurrentSheet = 255 };
    enum FieldKind { TextField = 0, NumberField = 1 };

    struct Cell {
        Variant value;  // a text, a number, or nothing
        int col = 1;
        int sumPos = 0;  // 0: not added up; otherwise included in column totals, and up to SumCount in Agg_Genel
        TZDSType kind = zdstNone;  // zdstNone: the kind of the column
        Reserved reserved = NormalCell;
        bool isAlreadyScaled = false;  // already divided by its scale, as totals are
        bool roundsAmount = false;     // to the shown decimals, so that a total matches the rows above it
    };
    // The group to which a record belongs.
    struct Group {
        std::array<QString, SortLevelCount> values;
        QString heading;
        bool isKnown = false;  // false: the record stays in the group of the previous one
    };
    Group GroupOf(const TXQuery& query) const;  // of the query's current record
    // Writes a cell. If `group` is a new group, first writes the rows that end the old one and begin the new one, and
    // moves `row` below them.
    void Write(const Cell& cell, int& row, const Group* group = nullptr);

    // The same, but a number in `FieldVal` is written as the user writes it. Without `StQuery` the cell belongs to no
    // group and no column total.
    void RaporBas(int Reserved, const QString& FieldVal, int FieldType, int& Row, int Col, int SumPos,
                  const TXQuery* StQuery = nullptr, TZDSType ZDSType = zdstNone,
                  std::unique_ptr<TZelFormLink> link = {});
    // Moves `Row` to the next row, which is on a new sheet if this one is full. In a cumulative report the first
    // function stays in the same row, because records have none.
    void NewSheetControl(int& Row);
    void NewSheetControl(int& Row, bool Kontrollu);
    int MaxRow() const { return RaporBook->MaxRow(); }
    void RenkAyari(int Row1, int Col1, int Row2, int Col2, TColor Color);
    void KirilimSatiriYap(int Row) { KirilimSatiriHucresiYap(Row, 1); }
    void KirilimSatiriHucresiYap(int Row, int Col);

    void UseWholeNumbers();  // formats all cells of the sheet without decimals; single cells can be changed later

    bool HeaderWriting = false;  // while set, the row stays the same and no group begins
    std::function<void()> OnModifyColumns;
    std::function<void(int& row)> OnNewSheet;  // called after OnModifyColumns

    std::array<double, SumCount + 1> Agg_Genel{};  // sums by Cell::sumPos, not divided by a scale
    double GetToplam_Genel(int col) const { return size_t(col) < totals_.size() ? totals_[size_t(col)] : 0; }
    bool HasGrandTotal() const;  // whether the end of the report writes one
    // Writes the last subtotals and the grand total here instead of at the very end, for a report that continues below
    // its rows. Further rows begin a new list with totals of its own.
    void EndList(int& row);

    // --- Finishing ---

    void RapFormat();
    void RapFormat_Duzenlemesiz();  // without fitting the column widths
    // Ends the groups and fits the column widths to one rectangle, while the report continues. A column stays wide
    // enough for tables of numbers that were fitted before.
    void RapFormat_Kisitli(int bas_sut, int bas_sat, int bit_sut, int bit_sat);
    void DigerDosyalariSakla();
    bool YaziciyaGonder();  // false if the user cancelled or was shown an error
    void DownloadReportFile(bool AshowPreview);
    QString WriteSpreadsheet(const QString& fileName);  // returns the name of the written file

    void FormShow(TObject* Sender);
    void FormClose(TObject* Sender, TCloseAction& Action);
    void mnKaydetClick(TObject* Sender);
    void mnYazClick(TObject* Sender);
    void mnOnIzleClick(TObject* Sender);
    void mnPrinterSettingsClick(TObject* Sender);
    void mnSayfaDuzeniClick(TObject* Sender);
    void mnHucreBicClick(TObject* Sender);
    void mnYakinClick(TObject* Sender);
    void mnDegistirClick(TObject* Sender);
    void mnBulClick(TObject* Sender);
    void mnDondurClick(TObject* Sender);
    void mnGenislikClick(TObject* Sender);
    void mnDizinlerClick(TObject* Sender);
    void mnKapatClick(TObject*) { Close(); }
    void tbSendToExcelClick(TObject* Sender);

    void BeforeDestruction() override;

protected:
    void PrintAction() override;

private:
    struct Level {
        QString value;
        int count = 0;
        bool showsSubtotal = false;
        std::vector<double> totals;  // by column
    };

    // Implemented in rapor_form_writing.cpp.
    bool IsGrouped() const { return OrderSahaSay > 1 || (OrderSahaSay == 1 && GetOrderSum(0)); }
    QString ValueOf(const TXQuery& query, int field) const;
    void MoveToGroup(const Group& group, int& row);
    void OpenGroups(const Group& group, int from, int& row);
    void CloseGroups(int from, int& row);
    void WriteSums(const std::vector<double>& sums, int row, TColor color);
    void WriteCount(int level, int row);
    void WriteClosingTotals();
    void AddSheet();
    bool RoundsSums();

    // Implemented in rapor_form_output.cpp.
    void Finish(const std::function<void()>& layOut);
    QStringList WriteFile(const QString& fileName, IRaporBook::FileType type);
    QStringList txtKaydet(const QString& fileName);
    bool HasNumbers(int row1, int col1, int row2, int col2) const;
    int PageCount();
    void LogPrint(const QString& printer);

    std::vector<Level> levels_;  // empty until the first group begins
    int countedRow_ = 0;
    std::vector<double> totals_;
    std::map<std::pair<int, int>, int> tableWidths_;  // by sheet and column
    std::optional<bool> roundsSums_;
};
