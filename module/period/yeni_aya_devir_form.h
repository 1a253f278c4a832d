#pragma once

#include "module/period/devir_ise_giris_cikis_form.h"
#include "module/period/month_transfer.h"
#include "module/period/yeni_aya_devir_form.form.h"
#include "module/shell/pchild_form.h"

// Closes the month of the session's company and, in a head office, of others that work in the same month.
class TYeniAyaDevir_Form : public TPFormChild, public TYeniAyaDevir_FormComponents {
    Q_OBJECT

public:
    using TPFormChild::TPFormChild;

    void FormCreate(TObject* Sender);
    void FormShow(TObject* Sender);
    void FormActivate(TObject* Sender);
    void FormCloseQuery(TObject* Sender, bool& CanClose);
    void TamambnClick(TObject* Sender);
    void iptalbnClick(TObject* Sender);
    void BitBtn1Click(TObject* Sender);
    void BitBtn2Click(TObject* Sender);
    void SirketListClickCheck(TObject* Sender);
    void btnDuzenleClick(TObject* Sender);

    QStringList SeciliSirketler() const;

private:
    enum class Next { Go, Stay, Close };

    Next AskClerk();
    Next Run();
    bool TransferCompanies(BatchRun& run);
    void MarkDone(const QString& company);

    CompanyMonth closed_;
    QStringList transferredCompanies_;  // a second try after an error goes on with the other companies
    TDevirIseGirisCikisForm::Selection FIseGirenler, FIstenCikanlar;
};
