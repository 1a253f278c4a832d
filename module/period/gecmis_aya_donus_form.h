#pragma once

#include "module/period/gecmis_aya_donus_form.form.h"
#include "module/shell/pchild_form.h"

class BatchRun;
struct CompanyMonth;

// Lets the company work in another month. In a head office the clerk can also choose other companies.
class TGecmisAyaDonusForm : public TPFormChild, public TGecmisAyaDonusFormComponents {
    Q_OBJECT

public:
    using TPFormChild::TPFormChild;

    void FormCreate(TObject* Sender);
    void FormActivate(TObject* Sender);
    void TamamBnClick(TObject* Sender);
    void btnHepsiClick(TObject* Sender);
    void btnHicbiriClick(TObject* Sender);

private:
    QStringList ChosenCompanies() const;
    bool ReturnCompanyTo(BatchRun& run, const CompanyMonth& target);
};
