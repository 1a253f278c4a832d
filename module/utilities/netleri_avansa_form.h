#pragma once

#include "module/utilities/companies_tool_form.h"
#include "module/utilities/netleri_avansa_form.form.h"

// Program 125: pays a share of the month's net pay as an advance.
class TNetleriAvansaForm : public TCompaniesToolForm, public TNetleriAvansaFormComponents {
    Q_OBJECT

public:
    using TCompaniesToolForm::TCompaniesToolForm;

    void FormCreate(TObject* Sender);
    void RaporBtn1Click(TObject* Sender);
};
