#pragma once

#include "framework/forms/form_voucher.h"
#include "module/accounting/muh_aktar_form.form.h"
#include "module/accounting/transfer_options.h"
#include "module/shell/pchild_form.h"

struct ProgramStart;

// Transfers a payroll to accounting: the difference payroll of a month that the clerk enters, or the payroll of the
// current month. A head office can transfer the current month of several companies.
class TMuhAktar_Form : public TPFormChild, public TMuhAktar_FormComponents, public IIntegration {
    Q_OBJECT

public:
    TMuhAktar_Form(TComponent* owner, int ModulNo, int ProgNo, bool Farkmi);
    static TMuhAktar_Form* AlterCreate(TComponent* AOwner, int ModulNo, int ProgNo, bool Farkmi);
    static TForm* Open(const ProgramStart& start);

    void FormCreate(TObject* Sender);
    void FormActivate(TObject* Sender);
    void BordroClick(TObject* Sender);
    void MasrafClick(TObject* Sender);
    void detay_rehberClick(TObject* Sender);
    void KyRehClick(TObject* Sender);
    void KesRehClick(TObject* Sender);
    void BitBtn1Click(TObject* Sender);
    void BitBtn2Click(TObject* Sender);
    void TamamBnClick(TObject* Sender);
    void IptalBnClick(TObject* Sender);

    QString DoGetEntRefKey() override;
    bool DoPrintMuhFis() override { return true; }

private:
    void ShowMode();
    QStringList SelectedCompanies() const;
    TransferOptions Options() const;
    void CheckInput();
    bool MayReplaceVoucherOf(const QString& company);

    QString replacedKey_;
    const int program_;  // the rights to this program apply, whichever payroll the clerk chooses
    bool FarkAktarimmi;
};
