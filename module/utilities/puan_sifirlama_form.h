#pragma once

#include "module/utilities/companies_tool_form.h"
#include "module/utilities/puan_sifirlama_form.form.h"

// Program 126: empties the month's lines of one kind, or of all kinds except exemptions.
class TPuanSifirlamaForm : public TCompaniesToolForm, public TPuanSifirlamaFormComponents {
    Q_OBJECT

public:
    using TCompaniesToolForm::TCompaniesToolForm;

    void FormCreate(TObject* Sender);
    void RaporBtn1Click(TObject* Sender);
};
