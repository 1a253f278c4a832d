#pragma once

#include "module/utilities/companies_tool_form.h"
#include "module/utilities/puantaj_deg_frm.form.h"

// Program 217: moves what was entered under the wrong item to the right one.
class TPuantajDegFrm : public TCompaniesToolForm, public TPuantajDegFrmComponents {
    Q_OBJECT

public:
    using TCompaniesToolForm::TCompaniesToolForm;

    void FormCreate(TObject* Sender);
    void kykmradioClick(TObject* Sender);
    void KYRadioClick(TObject* Sender);
    void RaporBtn1Click(TObject* Sender);

private:
    int TargetKind() const;
};
