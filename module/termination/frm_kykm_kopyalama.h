#pragma once

#include "module/shell/pchild_form.h"
#include "module/termination/frm_kykm_kopyalama.form.h"
#include "module/termination/target_companies.h"

// Program 258: the definition of one item is copied to an item of another wage code or company.
class TfrmKYKMKopyalama : public TPFormChild, public TfrmKYKMKopyalamaComponents {
    Q_OBJECT

public:
    using TPFormChild::TPFormChild;

    void FormCreate(TObject* Sender);
    void HesKodExit(TObject* Sender);
    void KYKNoExit(TObject* Sender);
    void HedefKYKNoExit(TObject* Sender);
    void RehHesKodClick(TObject* Sender);
    void RehHedefHesKodClick(TObject* Sender);
    void KYNo_RehClick(TObject* Sender);
    void btnHepsiClick(TObject* Sender);
    void TamamClick(TObject* Sender);

private:
    int Kind() const;
    std::optional<QString> NameOf(const TZelEdit& number) const;

    TargetCompanies targets_;
};
