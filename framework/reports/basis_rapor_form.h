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

// No column is fitted wider than this, in 256ths of a character.
extern int MaxColumnWidth;

// The window around a report's book, with what its user chose before it was run. TRaporForm is the one to make.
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
    int RapForDataSiraNo() const { return templateRow_; }  // of its template; -1 for none
    void SetRapForDataSiraNo(int row);
    bool ReportFileLoading = false;  // it is a result that was kept

    bool Bitti = false;      // finished
    bool Failed = false;     // the book is incomplete, and goes to no file or printer by itself
    bool Kapaniyor = false;  // closed, though its thread may still run
    virtual void SetBitti(bool Val);
    void ShowStatus(const QString& text);
    bool NoSwapColumnPosition = false;  // though the session writes from right to left
    TNotifyEvent OnZelvarRaporAcilis, OnZelvarRaporKapanis;

    // --- Where it goes ---

    TYaziciIslemi YaziciIslemi = yiYazMa;
    bool Yazici() const;
    bool isDownload() const;
    bool KacSayfaGoster() const { return YaziciIslemi == yiSayfaGoster; }
    int KopyaSayisi = 1;
    QString ExcelFileName, TextFileName, HTMLFileName, PdfFileName, PdfPassWord;
    bool SignFiles = false;
    QString DosyaAck;  // of the kept result
    QString DownloadReportFileName;
    QString PrintHeaderNS, PrintFooterNS;  // of new sheets
    static QString HeaderTimeStamp();
    void ShowWaitingDialog(const QString& Aheader, const QString& Amessage);

    // --- Numbers ---

    TZDSType GetZDSKolon(int column) override;
    void SetZDSKolon(int column, TZDSType kind);
    void SetZDSOlcek(TZDSType kind, double divisor) { scales_.at(kind) = divisor; }
    QString GetNumberFormat(const QString& numberFormat, TZDSType kind, int column) override;
    static constexpr int WholeColumn = -1;
    // Gives the cell of that row the decimals of the kind.
    void ColZDS(int Col, TZDSType ZDSType, int Row);

    // --- Widths; those of the classic book ---

    void SetExceptionalColumns(int column, bool isExceptional);  // GenislikAyari sizes it
    bool UseMaxColumnWidth = false;
    int HeaderTolerance = 15;
    void GenislikAyari(int K, bool Draft);                           // by its most frequent length
    void GenislikAyari(int K, const std::vector<int>& headingRows);  // by its longest text, but for long headings
    // A row below 1 is the first one, or the last one.
    void ZelSetColWidth(int R1, int C1, int R2, int C2);
    // A text of the current sheet that runs on over the next columns, and widens none. In both books.
    void LetTextOverflow(int row, int col) { overflowingTexts_.push_back({RaporBook->Sheet(), row, col}); }

    // --- Draft printing, of the classic book ---

    bool Taslak = false;
    bool SaklanmisTaslak = false;  // the report library prints it, by a layout that it keeps
    int Perfore = 66;              // lines of a page
    bool AltSatSifirla = false;    // down to the last of them
    int CharCount = 0;             // of a line
    std::vector<int> ColWidthArr;  // in characters, from column 1 on
    void RapFormat_Draft(int row1, int col1, int row2, int col2);
    // Adds its pages. False when it failed, which the user is told.
    bool DraftYaz(int& KacSayfa);

    // --- The user ---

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
    std::vector<std::array<int, 3>> overflowingTexts_;  // by sheet, row and column
    std::optional<TZDSVal> decimals_;
    bool hidesZeroDecimals_ = false;
    std::map<std::array<int, 3>, std::unique_ptr<TZelFormLink>> links_;  // by sheet, row and column
    std::unique_ptr<TWaitDialog> waitDialog_;
};
