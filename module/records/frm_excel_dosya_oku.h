#pragma once

#include "module/records/frm_excel_dosya_oku.form.h"
#include "module/shell/pzel_form.h"

// Asks the user for the name of an existing spreadsheet file.
class TfrmExcelDosyaOku : public TPZelForm, public TfrmExcelDosyaOkuComponents {
    Q_OBJECT

public:
    using TPZelForm::TPZelForm;

    static QString Ask(TComponent* AOwner);  // empty when the user gives up

    void GozatClick(TObject* Sender);
    void TamamClick(TObject* Sender);
};
