#pragma once

#include "module/entry/puan_bil_form.form.h"
#include "module/entry/puantaj_pages_form.h"

// Program 24: the payroll of the company's current month. The clerk works with the keys alone: the number, then from
// line to line, and past the last one to the next employee.
class TPuanBilForm : public TPuantajPagesForm, public TPuanBilFormComponents {
    Q_OBJECT

public:
    using TPuantajPagesForm::TPuantajPagesForm;

    void FinishEmployee();  // before another employee is shown
    void BeforeNavigatorMove(const TXQuery* query) override;

    // --- puan_bil_form.cpp: the form and its way from employee to employee ---
    void FormCreate(TObject* Sender);
    void FormShow(TObject* Sender);
    void FormReady(TObject* Sender);
    void FormKeyDown(TObject* Sender, quint16& Key, TShiftState Shift);
    void FormClose(TObject* Sender, TCloseAction& Action);
    void SicNoExit(TObject* Sender);
    void SicNo_RehClick(TObject* Sender);
    void Puantaj_kykBeforePost(TObject* Sender) override;
    void golge_textEnter(TObject* Sender);

    // --- puan_bil_form_gross_up.cpp: amounts that were agreed as net ---
    void btnEkIslemClick(TObject* Sender);
    void NettenBruteClick(TObject* Sender);
    void TmKazanYardmBrtletirme1Click(TObject* Sender);
    void miNetSarkanTutarBrutClick(TObject* Sender);
    void ozelSigBrtClick(TObject* Sender);

    // --- puan_bil_form_days.cpp: items that depend on days, debts, and the check of the days ---
    bool GuneBagliHesVar() const;
    void GuneBagliHesapla();
    void KesintiHesapla();
    void CalismaGunuGoster();
    bool HesapSskTabiMi() const;
    int GunKontrol();           // 0: days are missing, 2: there are too many
    void UyariEksikFazlaGun();  // aborts when the clerk goes to enter the missing days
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

private:
    CompanyMonth Month() const override;
    bool AllowsOnlyValueOrAmount() const override;
    void CalculateLine(const TDataSet& item) override;
    double ValueAfterTypedAmount(const TDataSet& item, double value) const override {
        return ValueKeptWithNewAmount(item, value);
    }
    void CompleteMonthRow() override;
    void Calculate(puantaj_record& pj) override;

    bool SicilAyVarMi(const QString& number) const;
    bool MayGrossUp() const;

    void CalculateDayItemsAndCheckDays();
    void OpenLeaveEntry(bool ofMissingDays);
    QString EmployeeMonthsSql() const;
    struct ViewSize {
        QString name;
        int defaultSize = 0;
        std::function<int()> read;
        std::function<void(int)> write;
    };
    std::vector<ViewSize> ViewSizes();
    void PrepareView();

    bool UyariEksGun = false, UyariFazlaGun = false;  // what the last check of the days found
    QString GlbGunMsj;                                // the message about it
    QString SicKisitStr;                              // " AND …", a condition on the cards; empty for all
    std::vector<int> plainSizes_;                     // the sizes to restore when the clerk's own view is switched off
    bool storesOtherDays_ = false;                    // the line that is being stored has other days than before
    bool isFinished_ = false;                         // the shown employee was just finished, so don't repeat it
};
