#pragma once

#include "module/utilities/company_tool_form.h"
#include "module/utilities/puantaj_copy_frm.form.h"

// Program 191: fills the month's lines from those of an earlier one.
class TPuantajCopyFrm : public TCompanyToolForm, public TPuantajCopyFrmComponents {
    Q_OBJECT

public:
    using TCompanyToolForm::TCompanyToolForm;

    void FormCreate(TObject* Sender);
    void AyExit(TObject* Sender);
    void RBtnIsyeriClick(TObject* Sender);
    void RaporBtn1Click(TObject* Sender);
};
