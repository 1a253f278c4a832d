#pragma once

#include "framework/forms/basis_zel_form.h"
#include "framework/reports/hw_dlg.form.h"

class IRaporBook;

// Asks for the width of the selected columns, or the height of the selected rows.
void ShowHWDlg(IRaporBook& Book, bool IsHeight);

class THWDlg : public TBasisZelForm, public THWDlgComponents {
    Q_OBJECT

public:
    using TBasisZelForm::TBasisZelForm;

    IRaporBook* Book = nullptr;
    bool GYukseklikmi = false;

    void FormActivate(TObject* Sender);
    void OKBtnClick(TObject* Sender);
};
