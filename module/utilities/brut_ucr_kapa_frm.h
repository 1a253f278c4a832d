#pragma once

#include "module/utilities/brut_ucr_kapa_frm.form.h"
#include "module/utilities/companies_tool_form.h"

// Program 218: adds to a line what the month's normal earnings lack of the agreed gross wage.
class TBrutUcrKapaFrm : public TCompaniesToolForm, public TBrutUcrKapaFrmComponents {
    Q_OBJECT

public:
    using TCompaniesToolForm::TCompaniesToolForm;

    void FormCreate(TObject* Sender);
    void FarkKyClick(TObject* Sender);
    void RaporBtn1Click(TObject* Sender);
};
