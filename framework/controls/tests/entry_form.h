#pragma once

#include "framework/foundation/basis_class.h"
#include "framework/foundation/library_slots.h"
#include "framework/foundation/number_formats.h"
#include "framework/foundation/thread_session.h"
#include "platform/controls/form.h"
#include "tests/support/user.h"

// Answers the questions of entry controls as a program's form does. It has its own numbers of decimals.
class ProgramForm : public TForm, public INumberFormats {
public:
    void WndProc(TMessage& message) override {
        if (message.Msg != NumberFormatMessage) return TForm::WndProc(message);
        message.Result = message.WParam == AsksForProgram ? 1428 : message.WParam == AsksForModule ? 301 : 1;
    }
    const TZDSVal& NumberFormats() const override { return Decimals; }

    TZDSVal Decimals = DefaultDecimals;
};

// A session and a form. Controls are placed on the form one below the other.
class EntryForm {
public:
    EntryForm() {
        AttachHostSession(*MakeDataGlobal(Session.get(), nullptr, 0, nullptr));
        Form.SetLayout(TWinControl::TLayout::rows);
    }
    ~EntryForm() { ActivateDataGlobal(*MakeDataGlobal(nullptr, nullptr, 0, nullptr)); }

    template <class Control>
    Control& Add(const QString& name = {}) {
        auto* control = new Control(&Form);
        if (!name.isEmpty()) control->SetName(name);
        control->SetParent(&Form);
        return *control;
    }
    void Show() {
        Form.Show();
        Settle();
    }

    const std::unique_ptr<TBasisClass> Session = CreateSession(npMirvalen);
    ProgramForm Form;
};
