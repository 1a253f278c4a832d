#pragma once

#include "module/shell/pchild_form.h"
#include "module/wagecodes/uc_kod_deg_form.form.h"

// Gives a wage code of the company's month a new name.
class TUcKodDegForm : public TPFormChild, public TUcKodDegFormComponents {
    Q_OBJECT

public:
    using TPFormChild::TPFormChild;

    void FormActivate(TObject* Sender);
    void EHesKodExit(TObject* Sender);
    void EHesKod_RehClick(TObject* Sender);
    void YHesKodExit(TObject* Sender);
    void TamamClick(TObject* Sender);

private:
    bool IsCancelling() const;
    void CheckCode(TZelEdit& edit, bool mustExist);
};
