#pragma once

#include "module/utilities/companies_tool_form.h"
#include "module/utilities/tum_ky_brut_frm.form.h"

// Program 223: grosses up all lines that were agreed as net amounts.
class TTumKyBrutFrm : public TCompaniesToolForm, public TTumKyBrutFrmComponents {
    Q_OBJECT

public:
    using TCompaniesToolForm::TCompaniesToolForm;

    void RaporBtn1Click(TObject* Sender);
};
