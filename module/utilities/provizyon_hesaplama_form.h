#pragma once

#include "module/utilities/company_tool_form.h"
#include "module/utilities/provizyon_hesaplama_form.form.h"

// Program 242: writes the month's share of a provision definition for the employees of its wage code.
class TProvizyonHesaplamaForm : public TCompanyToolForm, public TProvizyonHesaplamaFormComponents {
    Q_OBJECT

public:
    using TCompanyToolForm::TCompanyToolForm;

    void rbtnProvizyonKoduClick(TObject* Sender);
    void RaporBtn1Click(TObject* Sender);
};
