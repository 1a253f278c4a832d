#pragma once

#include "module/shell/pchild_form.h"
#include "module/termination/hes_kopya_form.form.h"
#include "module/termination/target_companies.h"

// Program 136: a wage code with all its items is copied to other companies, or under another name.
class THesKopyaForm : public TPFormChild, public THesKopyaFormComponents {
    Q_OBJECT

public:
    using TPFormChild::TPFormChild;

    void FormCreate(TObject* Sender);
    void HesKodExit(TObject* Sender);
    void RehHesKodClick(TObject* Sender);
    void btnHepsiClick(TObject* Sender);
    void cbHedefHesapVarsaDevamEtClick(TObject* Sender);
    void TamamClick(TObject* Sender);

private:
    TargetCompanies targets_;
};
