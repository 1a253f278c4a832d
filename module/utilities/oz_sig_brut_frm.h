#pragma once

#include "module/utilities/company_tool_form.h"
#include "module/utilities/oz_sig_brut_frm.form.h"

// Program 203: gives employees back, as allowances, the private insurance that their employer pays.
class TOzSigBrutFrm : public TCompanyToolForm, public TOzSigBrutFrmComponents {
    Q_OBJECT

public:
    using TCompanyToolForm::TCompanyToolForm;

    void FormCreate(TObject* Sender);
    void RaporBtn1Click(TObject* Sender);
};
