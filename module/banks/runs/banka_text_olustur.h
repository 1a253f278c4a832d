/*
 * Joins the employee selection of the base class with the parameters and file layout of a bank.
 * The public methods are event handlers, and the private ones work on the current BTEXTQ row and
 * the entry chosen in BankList. FormCreate has to run first, because it fills that list and counts
 * its layouts.
 */
#pragma once

#include "module/banks/formats/bank_text_file_manager.h"
#include "module/banks/runs/banka_text_olustur.form.h"
#include "module/selection/zuvu_on_sorgu_form_ek.h"

class TField;
struct SalaryFile;

// Program 79: writes the salary file of one bank, and stores the company's parameters for that bank.
class TBankaTextOlustur : public TZuvuOnSorguFormEk, public TBankaTextOlusturComponents {
    Q_OBJECT

public:
    using TZuvuOnSorguFormEk::TZuvuOnSorguFormEk;

    void FormCreate(TObject* Sender);
    void FormShow(TObject* Sender);
    void BankListSelect(TObject* Sender);
    void BankListExit(TObject* Sender);
    void Banka_kodu_rehClick(TObject* Sender);
    void banka_koduExit(TObject* Sender);
    void banka_sifresiChange(TObject* Sender);
    void BTEXTQAfterInsert(TObject* Sender);
    void banka_text_DSDataChange(TObject* Sender, TField* Field);
    void Button1Click(TObject* Sender);
    void DovTipChange(TObject* Sender);
    void KurtarihExit(TObject* Sender);
    void btnOkuClick(TObject* Sender);
    void RaporBtn1Click(TObject* Sender);

private:
    QString Parameter(QStringView column) const;
    void SetParameter(QStringView column, const QString& value);
    void ShowBank(const QString& code);
    void StorePassword();
    void NotifyPlugins(int eventId);

    TBanka* ChosenLayout() const;  // null if a script or nothing is chosen
    QString ChosenScript() const;
    void ArrangeForm(const TAccessibilityOfForm& inputs);
    void SetInputCaptions(TBankType bank);
    void SetFileName();

    void CheckInputs(const TBanka& layout);
    TInfo EnteredInfo() const;
    SalaryFile WriteFile();

    TBankTextFileManager fBankTextFileManager;
    int layoutCount_ = 0;  // in the list, scripts follow the layouts
    // Paths of the scripts, in the same order as their entries in BankList.
    QStringList VBSFilePath;
    // Set only while Kur may hold a rate fetched by KurtarihExit, and emptied when the currency
    // changes.
    std::optional<double> lookedUpRate_;
    // True while a row's password is put into its edit, so that this isn't taken for typing.
    bool isShowingRow_ = false;
};
