#pragma once

#include "module/common/months.h"
#include "module/engine/calculation/puantaj_record.h"
#include "module/engine/lines/item_lines.h"
#include "module/entry/puantaj_pages_form.form.h"
#include "module/shell/pchild_form.h"
#include "platform/data/dataset.h"

class TMirGFormDM;

// Shows the payroll lines of one employee in one month and the results calculated from them. The windows of the monthly
// payroll and of the difference payroll derive from it. Lines are changed here, never created or deleted.
class TPuantajPagesForm : public TPFormChild, public TPuantajPagesFormComponents {
    Q_OBJECT

public:
    using TPFormChild::TPFormChild;
    ~TPuantajPagesForm() override;

    const puantaj_record& Pj() const { return pj_; }  // the month as last calculated

    // --- puantaj_pages_form.cpp: the form and the employee that it shows ---
    void FormCreate(TObject* Sender);
    void FormActivate(TObject* Sender);
    void SicilAy_dsStateChange(TObject* Sender);
    void SicilAy_dsDataChange(TObject* Sender, TField* Field);
    void SicNoChange(TObject* Sender);
    void golge_text2Enter(TObject* Sender);
    void Grid_query_ata(int Tip, TZelvarGrid& Grd);

    // --- puantaj_pages_form_lines.cpp: lines, exemptions and debts, and how they are stored ---
    void LineStateChange(TObject* Sender);
    void puantaj_kyk_dsDataChange(TObject* Sender, TField* Field);
    void puantaj_m_dsDataChange(TObject* Sender, TField* Field);
    void sira_noExit(TObject* Sender);
    void sira_no_rehberClick(TObject* Sender);
    void degerExit(TObject* Sender);
    void KYKM_turClick(TObject* Sender);
    void golge_turEnter(TObject* Sender);
    void sira_no2Exit(TObject* Sender);
    void sira_no2_rehberClick(TObject* Sender);
    void KazancGridDblClick(TObject* Sender);
    void YardimGridDblClick(TObject* Sender);
    void KesintiGridDblClick(TObject* Sender);
    void MuafiyetGridDblClick(TObject* Sender);
    void BorcExit(TObject* Sender);
    virtual void Puantaj_kykBeforePost(TObject* Sender);
    void Qu_SicilAyBeforePost(TObject* Sender);
    void Qu_SicilAyAfterPost(TObject* Sender);
    void Qu_SicilAyBeforeCancel(TObject* Sender);
    void Qu_SicilAyAfterCancel(TObject* Sender);

    // --- puantaj_pages_form_results.cpp: the calculated month ---
    void KykExit(TObject* Sender);
    void MuafExit(TObject* Sender);
    void Brut2Net_Cagirma();
    void WndProc(TMessage& message) override;

protected:
    // --- Functions that the derived forms override ---
    virtual CompanyMonth Month() const { return CompanyMonth::Current(); }
    virtual void ShowHeader();
    virtual bool IsClosedForInput() const;  // for the shown employee's month
    virtual int NoItemNumberText() const { return 754; }
    virtual bool AllowsOnlyValueOrAmount() const { return false; }
    virtual void CalculateLine(const TDataSet& /*item*/) {}  // calculates the line's amount from its value
    virtual void CompleteMonthRow() {}                       // called before the employee-month is stored
    virtual void Calculate(puantaj_record&) {}
    virtual void DegerLeri_Ata();
    // The value that a line keeps when the clerk types an amount over the calculated one.
    virtual double ValueAfterTypedAmount(const TDataSet& /*item*/, double value) const { return value; }
    virtual double DeclaredTotal(QStringView /*total*/) const { return 0; }  // from an earlier payroll of the month

    TMirGFormDM& Module() const;
    const TXQuery& Sirket() const;
    QString OfMonth() const;  // an SQL condition, as is OfEmployee
    QString OfEmployee() const;
    std::vector<Variant> EmployeeKey() const;
    QString SicilNo() const;
    TDateTime FirstDay() const;
    TDateTime LastDay() const;

    void OpenEmployeeMonth();
    void sicil_kapat() { EnableEntry(false); }
    void Sicil_ac() { EnableEntry(true); }
    void ReloadGrids();
    bool HasChanges();
    void SaveChanges();  // and stays on the current line
    bool FindLine(TXQuery& lines, ItemKey item) const;
    void ReadLineAgain();
    bool ReadItem();
    bool MovesForwardFrom(TWinControl& field) const;

    void CalculateLater();
    void NameCarriedRows(const QString& left);  // captions such as "12/2024 Kalan"; `left` is the last word
    void SetVisibleWithLabel(TZelEdit& edit, bool visible);
    QString TutarYaz(double value) const;
    double AmountOfMonth(QStringView column) const;
    TZelvarGrid& TipGrid(int Tip) const;

    puantaj_record pj_;
    std::unique_ptr<TXQuery> item_;  // the definition of the current line's item, with its wage code
    bool sicilayChanged_ = true;     // the next data change loads the shown employee
    bool isClosed_ = false;          // no input is allowed for the shown employee

private:
    Raw LinesTable() const;
    void EnableEntry(bool enabled);
    void OpenLines();
    void GoToStartLine();
    void MarkCurrentLines();
    bool IsCurrentLine(int Tip, int row) const;

    void EnableLineFields();
    void FocusLineField();
    void CalculateAmount();
    void RecalculateByNewWage();
    void DropOverwrittenHours();
    void DropOldNet();
    void GoToSelectedLine(const TZelvarGrid& grid, int Tip);
    void FocusLineNumber();
    void PickItem(TKeyEdit& edit, int Tip, const QString& title);
    struct DebtField {
        TZelEdit& edit;
        QStringView column;
        double& lastValue;  // before the clerk changed it
    };
    std::array<DebtField, 3> DebtFields();
    void BorcBilgileriGoster();

    void CreateSgkTables();
    void AddColumnTitles(TTabSheet& tab, const QStringList& titles);
    TLabel& AddRow(TTabSheet& tab, const QString& caption, const QStringList& editNames, const QString& labelName = {});
    void Write(const QString& edit, double value);
    void WriteRow(const QString& suffix, const QStringList& prefixes, const std::vector<double>& values);
    void SgkDetayAta();
    void SgkGenelAta();

    bool clicksAgain_ = false;    // during the second click of a double click
    bool hasOldResults_ = false;  // lines were stored since the month was calculated
    double borc_ = 0, taksit_ = 0, faiz_ = 0;
    double eskiDeger_ = 0;                          // value of the current line before it was changed
    LineAmounts read_;                              // the current line as it was stored
    std::optional<LineAmounts> calculatedAmounts_;  // from the value that was typed
    struct {
        ItemKey line, exemption;
    } cancelled_{};  // the lines shown when the clerk cancels his input
};
