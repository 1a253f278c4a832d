#pragma once

#include "platform/controls/form.h"
#include "platform/printing/printer_choice_form.form.h"

class TPrintDialog;

// The window of TPrinterSetupDialog and TPrintDialog.
class TPrinterChoiceForm : public TForm, public TPrinterChoiceFormComponents {
    Q_OBJECT

public:
    explicit TPrinterChoiceForm(TComponent* owner = nullptr) : TForm(owner) {}

    static bool Ask(TPrintDialog* job);  // null to choose printer and orientation only

    void OkClick(TObject* Sender);

private:
    TPrintDialog* job_ = nullptr;
};
