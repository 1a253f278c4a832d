#pragma once

#include "module/shell/pchild_form.h"
#include "module/termination/par_kopya_form.form.h"
#include "module/termination/target_companies.h"

// Program 137: copies the company's parameters to other companies that work in the same month.
class TParKopyaForm : public TPFormChild, public TParKopyaFormComponents {
    Q_OBJECT

public:
    using TPFormChild::TPFormChild;

    void FormCreate(TObject* Sender);
    void btnHepsiClick(TObject* Sender);
    void TamamClick(TObject* Sender);

private:
    TargetCompanies targets_;
};
