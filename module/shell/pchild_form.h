#pragma once

#include "module/shell/pchild_form.form.h"
#include "module/shell/pzel_form.h"

class TDBNEdit;

// Sent to an entry form: the number of the employee that it shall show, in the string list in WParam.
constexpr int EmployeeNumberMessage = 1130;

// The entry forms of the payroll. Each calls FormCreate, FormClose and FormKeyDown from its own handlers.
class TPFormChild : public TPZelForm, public TPFormChildComponents {
    Q_OBJECT

public:
    using TPZelForm::TPZelForm;

    bool SicilNoVar = false;        // has a field for the employee number,
    TDBNEdit* SicilComp = nullptr;  // this one

    void FormCreate(TObject* Sender);
    void FormClose(TObject* Sender, TCloseAction& Action);
    // Ctrl+F8 picks an employee of any company.
    void FormKeyDown(TObject* Sender, quint16& Key, TShiftState Shift);

    bool ShowEmployeeNumbered(const QString& number) override;
    void WndProc(TMessage& message) override;
};
