#pragma once

#include "module/utilities/company_tool_form.h"
#include "module/utilities/oz_sig_brut_frm.form.h"

// Program 203: private insurance that the employer pays is deducted from the pay, and this run gives it back as
// allowances.
class TOzSigBrutFrm : public TCompanyToolForm, public TOzSigBrutFrmComponents {
    Q_OBJECT

public:
    using TCompanyToolForm::TCompanyToolForm;

    void FormCreate(TObject* Sender);
    void RaporBtn1Click(TObject* Sender);
};
