#pragma once

#include "framework/controls/form_link.h"
#include "framework/reports/basis_rapor_form.h"
#include "framework/reports/rapor_form.form.h"

class TXQuery;

// The window of every report. Its thread writes into it cell by cell; it adds the headings, subtotals and counts of the
// groups that the user asked for, and at the end sends the report where he wanted it.
//
// For the window thread, but for what only reads the selection: that is const.
class TRaporForm : public TBasisRaporForm, public TRaporFormComponents {
    Q_OBJECT

public:
    using TBasisRaporForm::TBasisRaporForm;

    // --- What the user chose ---

    int SelectCount = 0;
    int OrderCount = 0;
    int OrderSahaSay = 0;               // levels of groups
    int BaslikSaha = -1;                // the field that heads an outermost group, in the place of its own
    bool Kumule = false;                // groups without their rows
    bool KirKaySay = false;             // with the number of their records
    bool BreakInfoFieldByName = false;  // the report's query need not have the fields in the order of the field query
    QString GetSahaBaslik(int field) const { return GetColumnNames_Log(field); }
    void SetWhereClause(TXQuery& query) const;
    void SetOrderByClause(TXQuery& query) const;
    // By a selection that is not a report's own, such as a pre-query form.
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
        int sumPos = 0;            // not 0: in the totals of its column; up to SumCount: in Agg_Genel as well
        TZDSType kind = zdstNone;  // or that of its column
        Reserved reserved = NormalCell;
        bool isAlreadyScaled = false;  // as a total is
        bool roundsAmount =
            false;  // to the decimals that are shown, so that a total is the sum of what stands above it
    };
    // Where a record belongs.
    struct Group {
        std::array<QString, SortLevelCount> values;
        QString heading;
        bool isKnown = false;  // otherwise it stays in the group of the record before it
    };
    Group GroupOf(const TXQuery& query) const;  // of its current record
    // With a group, the rows that end the former group and begin this one come first, and move the row on.
    void Write(const Cell& cell, int& row, const Group* group = nullptr);

    // The same with numbers as the user reads them. Without a query there are neither groups nor totals.
    void RaporBas(int Reserved, const QString& FieldVal, int FieldType, int& Row, int Col, int SumPos,
                  const TXQuery* StQuery = nullptr, TZDSType ZDSType = zdstNone,
                  std::unique_ptr<TZelFormLink> link = {});
    // To the next row, which may be the first of a new sheet. A cumulative report has no row for a record.
    void NewSheetControl(int& Row);
    void NewSheetControl(int& Row, bool Kontrollu);
    int MaxRow() const { return RaporBook->MaxRow(); }
    void RenkAyari(int Row1, int Col1, int Row2, int Col2, TColor Color);
    void KirilimSatiriYap(int Row) { KirilimSatiriHucresiYap(Row, 1); }
    void KirilimSatiriHucresiYap(int Row, int Col);

    void UseWholeNumbers();  // in all cells of the sheet, until they are told otherwise

    bool HeaderWriting = false;  // the row stays, and no group begins
    std::function<void()> OnModifyColumns;
    std::function<void(int& row)> OnNewSheet;  // after that

    std::array<double, SumCount + 1> Agg_Genel{};  // by sum position; not scaled
    double GetToplam_Genel(int col) const { return size_t(col) < totals_.size() ? totals_[size_t(col)] : 0; }
    bool HasGrandTotal() const;  // which the finishing writes
    // For a report that goes on below its rows: writes here what the finishing would write at the very end, the last
    // groups' subtotals and the grand total. Further rows begin a new list, with totals of its own.
    void EndList(int& row);

    // --- Finishing ---

    void RapFormat();
    void RapFormat_Duzenlemesiz();  // leaves the widths alone
    // Closes the groups and fits the widths to one rectangle; the report goes on. No column gets too narrow for a
    // table of numbers that was fitted before.
    void RapFormat_Kisitli(int bas_sut, int bas_sat, int bit_sut, int bit_sat);
    void DigerDosyalariSakla();
    bool YaziciyaGonder();  // false when the user cancelled, or was told why not
    void DownloadReportFile(bool AshowPreview);
    QString WriteSpreadsheet(const QString& fileName);  // the name that the file got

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

    // rapor_form_writing.cpp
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

    // rapor_form_output.cpp
    void Finish(const std::function<void()>& layOut);
    QStringList WriteFile(const QString& fileName, IRaporBook::FileType type);
    QStringList txtKaydet(const QString& fileName);
    bool HasNumbers(int row1, int col1, int row2, int col2) const;
    int PageCount();
    void LogPrint(const QString& printer);

    std::vector<Level> levels_;  // once the first group has begun
    int countedRow_ = 0;
    std::vector<double> totals_;
    std::map<std::pair<int, int>, int> tableWidths_;  // by sheet and column
    std::optional<bool> roundsSums_;
};
