/*
 * Gives form tests a logged-in sample company, a recording host in place of the main window, and
 * the data module that forms register with. The constructor sets the host, module and program
 * before it creates the data module, then drops the messages sent so far, so that a test begins
 * with an empty record. Open creates and shows a form, and Settle runs before the test goes on.
 */
#pragma once

#include <gmock/gmock.h>

#include "framework/database/sample_company.h"
#include "framework/forms/bas_gfrm_dm.h"
#include "framework/forms/basis_zel_form.h"
#include "framework/forms/host_messages.h"
#include "framework/forms/nav_button.h"
#include "platform/controls/standard.h"
#include "platform/runtime/handles.h"
#include "platform/services/settings_registry.h"
#include "tests/support/company_session.h"
#include "tests/support/printers.h"
#include "tests/support/recording_host.h"
#include "tests/support/user.h"

constexpr int Module = 301;

class TTestForm : public TBasisZelForm {
    Q_OBJECT

public:
    using TBasisZelForm::TBasisZelForm;
    void WndProc(TMessage& message) override {
        TBasisZelForm::WndProc(message);
        if (message.Msg == 1030) told.push_back(int(message.WParam));
    }
    std::vector<int> told;  // the record operations of which the form was told
};

// Adds a control at the end of a container.
template <class Control>
Control* Add(TWinControl& parent, const QString& name = {}) {
    // The form owns the control even when the parent is a panel, so it is destroyed with the form.
    auto* const control = new Control(parent.ParentForm());
    if (!name.isEmpty()) control->SetName(name);
    control->SetParent(&parent);
    return control;
}

class SessionOfCompanies : public TBasisClass {
public:
    using TBasisClass::TBasisClass;
    QString GetClassTblWhrFN() const override { return u"ISYERI"_s; }
};

class BaseForm : public testing::Test {
protected:
    BaseForm() : company_(CreateSampleCompany) {
        company_->SetMainFormHandle(HandleOf(&host_));
        company_->SetZelvar_Modul(Module);
        company_->SetZelvar_Program(22);
        company_.Database.LogIn(u"01"_s, true);
        module_.reset(CreateComponent<TBasGFrmDM>(Module));
        host_.Messages.clear();
        SavedLayout().WriteText(u"ModulVer"_s, {});  // makes the previous test's layout invalid
    }

    static RegistryKey SavedLayout() {
        // The name repeats Module, program 22 and the class name. If one of them changes, this
        // must change too.
        return RegistryKey::Create(RegistryRoot::User, Session().FormInfoKey() + u"\\301.22_TTestForm_FormLayout"_s);
    }

    // Opens a form. `fill` adds its controls during OnCreate, as if they came from a form resource.
    template <class Form = TTestForm>
    Form* Open(const std::function<void(TBasisZelForm&)>& fill = {}) {
        // Made with plain new so that the layout and OnCreate are set before AfterConstruction
        // runs.
        auto* form = new Form;
        form->SetLayout(TWinControl::TLayout::rows);
        if (fill) form->OnCreate = [&](TObject*) { fill(*form); };
        form->AfterConstruction();
        // Closing destroys the form, so tests must not delete it.
        form->OnClose = [](TObject*, TForm::TCloseAction& action) { action = TForm::caFree; };
        form->Show();
        Settle();
        return form;
    }
    void SetProgramParameter(const QString& group, const QString& key) {
        company_->PrgParam()->AddPrgItem(group, key, {});
    }
    // One character for each button kind from 0 to 7: "11111100" means that the last two are
    // disabled.
    QString EnabledButtons() {
        QString enabled;
        for (int kind = 0; kind < 8; ++kind) enabled += module_->GetButton(kind)->Enabled() ? u'1' : u'0';
        return enabled;
    }

    Answers user_;
    CompanySession<SessionOfCompanies> company_;
    RecordingHost host_;
    // Declared last and so destroyed first, while the host and the company session still exist.
    std::unique_ptr<TBasGFrmDM> module_;
};
