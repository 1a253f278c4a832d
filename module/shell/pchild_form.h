#pragma once

#include "module/shell/pchild_form.form.h"
#include "module/shell/pzel_form.h"

class TDBNEdit;

// Sent to an entry form: the number of the employee that it shall show, in the string list in WParam.
constexpr int EmployeeNumberMessage = 1130;

// The entry forms of the payroll. Each calls FormCreate and FormClose from its own handlers.
class TPFormChild : public TPZelForm, public TPFormChildComponents {
    Q_OBJECT

public:
    using TPZelForm::TPZelForm;

    bool SicilNoVar = false;        // has a field for the employee number,
    TDBNEdit* SicilComp = nullptr;  // this one

    void FormCreate(TObject* Sender);
    void FormClose(TObject* Sender, TCloseAction& Action);

    void WndProc(TMessage& message) override;
};
