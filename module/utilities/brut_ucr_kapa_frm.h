#pragma once

#include "module/utilities/brut_ucr_kapa_frm.form.h"
#include "module/utilities/companies_tool_form.h"

// Program 218: adds the difference between an employee's gross wage and his normal earnings of the month to one of his
// payroll lines.
class TBrutUcrKapaFrm : public TCompaniesToolForm, public TBrutUcrKapaFrmComponents {
    Q_OBJECT

public:
    using TCompaniesToolForm::TCompaniesToolForm;

    void FormCreate(TObject* Sender);
    void FarkKyClick(TObject* Sender);
    void RaporBtn1Click(TObject* Sender);
};
