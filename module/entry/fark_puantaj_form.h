#pragma once

#include "module/entry/fark_puantaj_form.form.h"
#include "module/entry/puantaj_pages_form.h"

// Program 111: what employees are still owed for a past month. Premiums are calculated for that month, but income tax
// on top of the tax base that the year has reached now.
class TFarkPuantajForm : public TPuantajPagesForm, public TFarkPuantajFormComponents {
    Q_OBJECT

public:
    using TPuantajPagesForm::TPuantajPagesForm;

    void FormCreate(TObject* Sender);
    void FormShow(TObject* Sender);
    void YilExit(TObject* Sender);
    void puantaj_sayfaChanging(TObject* Sender, bool& AllowChange);
    void puantaj_sayfaChange(TObject* Sender);
    void SicNoExit(TObject* Sender);
    void SicNo_RehClick(TObject* Sender);
    void golge_textEnter(TObject* Sender);

private:
    CompanyMonth Month() const override { return month_; }
    void ShowHeader() override;
    bool IsClosedForInput() const override;
    int NoItemNumberText() const override;
    void CalculateLine(const TDataSet& item) override;
    void CompleteMonthRow() override;
    void Calculate(puantaj_record& pj) override;
    double DeclaredTotal(QStringView total) const override;
    void DegerLeri_Ata() override;

    YearMonth Yil_ay_kontrol() const;
    void OpenMonth(YearMonth typed);
    void ShowNoEmployee();
    void ReadCurrentWageAndTax();
    double WageDifference() const;

    CompanyMonth month_;  // the past month that is open or proposed
    // The employee's current gross and net wage, and his tax base and tax of the year so far.
    double sicucreti = 0, sicneti = 0, sicgv_mat = 0, sicgv_kum = 0;
};
