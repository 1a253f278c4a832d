#pragma once

#include "module/engine/calculation/puantaj_record.h"
#include "module/entry/puan_bil_form.form.h"
#include "module/shell/pchild_form.h"
#include "platform/data/dataset.h"

class TMirGFormDM;

// Program 24: the payroll lines of one employee in the company's current month, and what they come to. Lines are
// changed here, never made or deleted. The clerk works with the keys alone: the number, then from line to line, and
// past the last one to the next employee.
class TPuanBilForm : public TPFormChild, public TPuanBilFormComponents {
    Q_OBJECT

public:
    using TPFormChild::TPFormChild;
    ~TPuanBilForm() override;

    const puantaj_record& Pj() const { return pj_; }  // as last calculated
    void FinishEmployee();                            // before another one is shown
    void BeforeNavigatorMove(const TXQuery* query) override;

    // --- puan_bil_form.cpp: the form and its way from employee to employee ---
    void FormCreate(TObject* Sender);
    void FormShow(TObject* Sender);
    void FormReady(TObject* Sender);
    void FormActivate(TObject* Sender);
    void FormKeyDown(TObject* Sender, quint16& Key, TShiftState Shift);
    void FormClose(TObject* Sender, TCloseAction& Action);
    void SicilAy_dsStateChange(TObject* Sender);
    void SicilAy_dsDataChange(TObject* Sender, TField* Field);
    void SicNoChange(TObject* Sender);
    void SicNoExit(TObject* Sender);
    void SicNo_RehClick(TObject* Sender);
    void golge_textEnter(TObject* Sender);
    void golge_text2Enter(TObject* Sender);
    void Grid_query_ata(int Tip, TZelvarGrid& Grd);

    // --- puan_bil_form_lines.cpp: lines, exemptions and debts, and how they are stored ---
    void LineStateChange(TObject* Sender);
    void puantaj_kyk_dsDataChange(TObject* Sender, TField* Field);
    void puantaj_m_dsDataChange(TObject* Sender, TField* Field);
    void sira_noExit(TObject* Sender);
    void sira_no_rehberClick(TObject* Sender);
    void degerExit(TObject* Sender);
    void KYKM_turClick(TObject* Sender);
    void sira_no2Exit(TObject* Sender);
    void sira_no2_rehberClick(TObject* Sender);
    void KazancGridDblClick(TObject* Sender);
    void YardimGridDblClick(TObject* Sender);
    void KesintiGridDblClick(TObject* Sender);
    void MuafiyetGridDblClick(TObject* Sender);
    void BorcExit(TObject* Sender);
    void Puantaj_kykBeforePost(TObject* Sender);
    void Qu_SicilAyBeforePost(TObject* Sender);
    void Qu_SicilAyAfterPost(TObject* Sender);

    // --- puan_bil_form_results.cpp: the calculated month ---
    void KykExit(TObject* Sender);
    void MuafExit(TObject* Sender);
    void Brut2Net_Cagirma();
    void btnEkIslemClick(TObject* Sender);
    void NettenBruteClick(TObject* Sender);
    void TmKazanYardmBrtletirme1Click(TObject* Sender);
    void miNetSarkanTutarBrutClick(TObject* Sender);
    void ozelSigBrtClick(TObject* Sender);

    // --- puan_bil_form_days.cpp: finishing an employee ---
    bool GuneBagliHesVar() const;
    void GuneBagliHesapla();
    void KesintiHesapla();
    void CalismaGunuGoster();
    bool HesapSskTabiMi() const;
    int GunKontrol();           // 0: days are missing, 2: there are too many
    void UyariEksikFazlaGun();  // aborts when the clerk goes to enter the missing ones
    void mn_HesaplaClick(TObject* Sender);
    void mn_EksGunClick(TObject* Sender);
    void EksikGnGirii1Click(TObject* Sender);

    // --- puan_bil_form_commands.cpp: the rest of the menu ---
    void ekislemPopup(TObject* Sender);
    void mn_SicilKisitClick(TObject* Sender);
    void GorunumYukle();
    void GorunumSakla();
    void KisisellestirilmisGorunumClick(TObject* Sender);
    void ZorunluBireyselEmeklilikAtama1Click(TObject* Sender);

    void WndProc(TMessage& message) override;

private:
    TMirGFormDM& Module() const;
    const TXQuery& Sirket() const;
    QString OfMonth() const;  // conditions in SQL
    QString OfEmployee() const;
    std::vector<Variant> EmployeeKey() const;
    QString SicilNo() const;
    TDateTime FirstDay() const;
    TDateTime LastDay() const;

    void OpenEmployeeMonth();
    void sicil_kapat() { EnableEntry(false); }
    void Sicil_ac() { EnableEntry(true); }
    void EnableEntry(bool enabled);
    void ShowHeader();
    void OpenLines();
    void GoToStartLine();
    void ReloadGrids();
    void MarkCurrentLines();
    bool IsCurrentLine(int Tip, int row) const;
    bool SicilAyVarMi(const QString& number) const;
    bool HasChanges();
    void SaveChanges();  // and stays on the line

    bool FindLine(TXQuery& lines, int Tip, int SiraNo) const;
    void ReadLineAgain();
    void PostLine();
    bool ReadItem();
    QString ItemName(const TDataSet& line) const;
    void EnableLineFields();
    void FocusLineField();
    void CalculateAmount();
    void GoToRowOf(const TZelvarGrid& grid, int Tip);
    void PickItem(TKeyEdit& edit, int Tip, const QString& title);
    bool IsPassedForward(TWinControl& left) const;
    struct Debt {
        TZelEdit& edit;
        QStringView column;
        double& shown;  // before it was changed
    };
    std::array<Debt, 3> Debts();
    void BorcBilgileriGoster();

    void CalculateLater();
    void MakeInsuranceTables();
    void AddHeads(TTabSheet& tab, const QStringList& heads);
    void AddRow(TTabSheet& tab, const QString& caption, const QStringList& edits, const QString& label = {});
    void Write(const QString& edit, double value);
    void WriteRow(const QString& suffix, const QStringList& prefixes, const std::vector<double>& values);
    void ShowPair(TZelEdit& edit, bool visible);
    QString TutarYaz(double value) const;
    double OfMonthRow(QStringView column) const;
    void DegerLeri_Ata();
    void SgkDetayAta();
    void SgkGenelAta();
    TZelvarGrid& TipGrid(int Tip) const;
    bool MayGrossUp() const;

    void FinishStoredMonth();
    void OpenLeaveEntry(bool ofMissingDays);
    QString EmployeeMonthsSelect() const;
    struct ViewSize {
        QString name;
        int usual = 0;
        std::function<int()> read;
        std::function<void(int)> write;
    };
    std::vector<ViewSize> ViewSizes();
    void PrepareView();

    bool UyariEksGun = false, UyariFazlaGun = false;  // what the last check of the days found,
    QString GlbGunMsj;                                // and how it is told
    QString SicKisitStr;                              // " AND …" on the employees' cards; empty for all
    std::vector<int> plainSizes_;                     // while the clerk's own view has their place
    bool isFinished_ = false;                         // the navigator moves on from one who has just been

    puantaj_record pj_;
    std::unique_ptr<TXQuery> item_;  // the definition of the current line's item, with its wage code
    bool sicilayChanged_ = true;     // the next record that is shown is opened
    bool isClosed_ = false;          // who left before the month gets no new values
    bool hasOldResults_ = false;     // lines were stored since the month was calculated
    double borc_ = 0, taksit_ = 0, faiz_ = 0;
    double eskiDeger_ = 0;  // of the current line, before it was changed
};
