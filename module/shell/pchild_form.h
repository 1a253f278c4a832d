#pragma once

#include "module/shell/pchild_form.form.h"
#include "module/shell/pzel_form.h"

class TDBNEdit;

// Message that makes an entry form show an employee. WParam is a string list with his number.
constexpr int EmployeeNumberMessage = 1130;

// Base of the payroll's entry forms. Each form calls FormCreate, FormClose and FormKeyDown from its own handlers.
class TPFormChild : public TPZelForm, public TPFormChildComponents {
    Q_OBJECT

public:
    using TPZelForm::TPZelForm;

    bool SicilNoVar = false;        // the form has an edit for the employee number
    TDBNEdit* SicilComp = nullptr;  // that edit

    void FormCreate(TObject* Sender);
    void FormClose(TObject* Sender, TCloseAction& Action);
    // Ctrl+F8 picks an employee of any company.
    void FormKeyDown(TObject* Sender, quint16& Key, TShiftState Shift);

    bool ShowEmployeeNumbered(const QString& number) override;
    void WndProc(TMessage& message) override;
};
