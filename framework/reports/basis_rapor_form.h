#pragma once

#include <map>
#include <set>

#include "framework/forms/basis_zel_form.h"
#include "framework/reports/basis_rapor_form.form.h"
#include "framework/reports/rapor_book.h"
#include "framework/reports/rapor_yapisi.h"
#include "framework/reports/report_selection.h"

class TWaitDialog;
class TZelFormLink;

enum TYaziciIslemi { yiYazMa, yiYaz, yiSayfaGoster, yiDownload };

// The greatest width that ZelSetColWidth gives a column of the classic book, in 256ths of a character.
extern int MaxColumnWidth;

// The window that shows a report's book. It also holds what the user chose before the report ran. Create a TRaporForm,
// which derives from it.
class TBasisRaporForm : public TBasisZelForm,
                        public TBasisRaporFormComponents,
                        public ReportSelection,
                        public IRaporBookOwner {
    Q_OBJECT

public:
    static constexpr int MaxDraftColumnCount = 500;

    explicit TBasisRaporForm(TComponent* owner = nullptr);
    ~TBasisRaporForm() override;

    IRaporBook* RaporBook = nullptr;
    TRaporYapisi RaporYapisi;
    QString ReportUnqId;
    int ProgNo = -1;
    int RapForDataSiraNo() const { return templateRow_; }  // number of the report's template; -1 without one
    void SetRapForDataSiraNo(int row);
    bool ReportFileLoading = false;  // the window shows a saved result

    bool Bitti = false;      // finished
    bool Failed = false;     // the report is incomplete, so it isn't saved or printed automatically
    bool Kapaniyor = false;  // the window is closed, though its thread may still be running
    virtual void SetBitti(bool Val);
    void ShowStatus(const QString& text);
    bool NoSwapColumnPosition = false;  // keeps the order of columns even in a right-to-left session
    TNotifyEvent OnZelvarRaporAcilis, OnZelvarRaporKapanis;

    // --- Output ---

    TYaziciIslemi YaziciIslemi = yiYazMa;
    bool Yazici() const;
    bool isDownload() const;
    bool KacSayfaGoster() const { return YaziciIslemi == yiSayfaGoster; }
    int KopyaSayisi = 1;
    QString ExcelFileName, TextFileName, HTMLFileName, PdfFileName, PdfPassWord;
    bool SignFiles = false;
    QString DosyaAck;  // description under which the result is saved
    QString DownloadReportFileName;
    QString PrintHeaderNS, PrintFooterNS;  // page header and footer of new sheets
    static QString HeaderTimeStamp();
    void ShowWaitingDialog(const QString& Aheader, const QString& Amessage);

    // --- Numbers ---

    TZDSType GetZDSKolon(int column) override;
    void SetZDSKolon(int column, TZDSType kind);
    void SetZDSOlcek(TZDSType kind, double divisor) { scales_.at(kind) = divisor; }
    QString GetNumberFormat(const QString& numberFormat, TZDSType kind, int column) override;
    static constexpr int WholeColumn = -1;
    // Formats the cell with the decimals for `ZDSType`. If `Row` is WholeColumn, formats the whole column.
    void ColZDS(int Col, TZDSType ZDSType, int Row);

    // --- Column widths in the classic report book ---

    void SetExceptionalColumns(int column,
                               bool isExceptional);  // an exceptional column gets its width from GenislikAyari
    bool UseMaxColumnWidth = false;
    int HeaderTolerance = 15;
    void GenislikAyari(int K, bool Draft);                           // fits column K to its most frequent text length
    void GenislikAyari(int K, const std::vector<int>& headingRows);  // fits K by longest text; ignores long headings
    // Fits columns C1 to C2 to their texts in rows R1 to R2. An R1 below 1 means the first row, an R2 below 1 the last
    // row.
    void ZelSetColWidth(int R1, int C1, int R2, int C2);
    // Lets the text of this cell, on the current sheet, run over into the next columns instead of widening its own.
    // Works in both kinds of report book.
    void LetTextOverflow(int row, int col) { overflowingTexts_.push_back({RaporBook->Sheet(), row, col}); }

    // --- Draft printing from the classic report book ---

    bool Taslak = false;
    bool SaklanmisTaslak = false;  // the report library prints the draft, with a layout that it has stored
    int Perfore = 66;              // lines per page
    bool AltSatSifirla = false;    // prints down to the last line of a page
    int CharCount = 0;             // characters per line
    std::vector<int> ColWidthArr;  // width of each column in characters
    void RapFormat_Draft(int row1, int col1, int row2, int col2);
    // Prints the draft. If the user only wants to know the number of pages, adds it to `KacSayfa` instead. Returns
    // false on failure.
    bool DraftYaz(int& KacSayfa);

    // --- Rights, links and commands ---

    bool DuzeltmeHakki() override;
    bool CheckRight = true;
    void KilitKontrol(bool IlkDefa);
    void AddLink(int row, int col, std::unique_ptr<TZelFormLink> link);

    QString GetComponentDisplayName(const TComponent& component) const override;
    void DoClipboardCommand(ClipboardCommand Kind) override;

    void FormShow(TObject* Sender);
    void FormActivate(TObject* Sender);
    void mnKes1Click(TObject*) { DoClipboardCommand(ClipboardCommand::Cut); }
    void mnKopyala1Click(TObject*) { DoClipboardCommand(ClipboardCommand::Copy); }
    void mnYaptr1Click(TObject*) { DoClipboardCommand(ClipboardCommand::Paste); }
    void mnEPostaClick(TObject* Sender);
    void mnOzelOkuClick(TObject* Sender);
    void mnTaslakAyarClick(TObject* Sender);
    void mnSonucuKaydetClick(TObject* Sender);
    void mnCustomColWizardClick(TObject* Sender);
    void tbPrepGraphClick(TObject* Sender);

protected:
    virtual void PrintAction() {}
    double ScaleNumber(double number, TZDSType kind, int column);
    const TZDSVal& Decimals();
    QString ToBookText(const QString& text) const;
    void MakeItLocalizedFont();
    void FitColumns();
    void ForEachSheet(const std::function<void()>& work);

    void DoCreate() override;
    void DoActivateApp(bool active) override;
    void KeyDown(quint16& key, TShiftState shift) override;

private:
    TZelFormLink* LinkAt(int row, int col) const;
    void RunLink(int row, int col);
    void ShowLinkHint(int x, int y);
    void OfferLibraryCommands();
    void SaveResultOrShowCommand();
    void KolonlariDegistir();
    std::vector<int> FindHeadingRows();
    void FitColumnsForDraft(int row1, int col1, int row2, int col2);
    void MeasureDraftColumns();
    bool PrintStoredDraft(int& KacSayfa);

    int templateRow_ = -1;
    std::array<double, 9> scales_;
    std::vector<TZDSType> columnKinds_;
    std::set<int> exceptionalColumns_;
    std::vector<std::array<int, 3>> overflowingTexts_;  // sheet, row and column of each
    std::optional<TZDSVal> decimals_;
    bool hidesZeroDecimals_ = false;
    std::map<std::array<int, 3>, std::unique_ptr<TZelFormLink>> links_;  // by sheet, row and column
    std::unique_ptr<TWaitDialog> waitDialog_;
};
