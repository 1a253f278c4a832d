#pragma once

#include "framework/forms/program_forms.h"
#include "module/shell/pzel_form.h"
#include "module/shell/yakinda_form.form.h"

// Stands in for every program whose own window is still to come, and says so.
class TYakindaForm : public TPZelForm, public TYakindaFormComponents {
    Q_OBJECT

public:
    using TPZelForm::TPZelForm;
    static TForm* Open(const ProgramStart& start);

    void FormClose(TObject* Sender, TCloseAction& Action);
    void KapatClick(TObject* Sender);
};
