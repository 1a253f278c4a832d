#pragma once

#include "module/utilities/companies_tool_form.h"
#include "module/utilities/frm_tek_ky_brut.form.h"
#include "module/utilities/payroll_lines.h"

// Program 239: grosses up the lines of the items that the clerk ticks.
class TFrmTekKYBrut : public TCompaniesToolForm, public TFrmTekKYBrutComponents {
    Q_OBJECT

public:
    using TCompaniesToolForm::TCompaniesToolForm;

    void FormCreate(TObject* Sender);
    void RaporBtn1Click(TObject* Sender);

private:
    std::vector<ItemKey> items_;  // in the order of the list KYKMList
};
