/*
 * Sets up a logged-in company session with the payroll main form, so that a test can open one
 * window and check the tables behind it. Fixtures inherit from it and pass a function that fills
 * the database.
 */
#pragma once

#include "framework/database/sample_company.h"
#include "module/engine/payroll_session.h"
#include "module/shell/mir_main_form.h"
#include "platform/runtime/handles.h"
#include "tests/support/company_session.h"
#include "tests/support/recording_host.h"
#include "tests/support/user.h"

// The payroll module at work on the sample company, with one window of a program.
class PayrollModuleAtWork {
public:
    explicit PayrollModuleAtWork(const std::function<void(SqlDriver&)>& fill = CreateSampleCompany) : Company(fill) {
        Company->SetIsYeri(u"01"_s);
        Company->SetMainFormHandle(HandleOf(&host_));
        Company->OnayliVer().SetMajor(9);
        Company.Database.LogIn(u"01"_s);
        // The main form is created last, when workplace, host handle and login are in place.
        // Windows reach it through the global MirMainForm.
        module_.reset(CreateComponent<TMirMainForm>(PayrollModule, false));
        MirMainForm = module_.get();
    }

    template <class Form>
    Form& Open() {
        auto* form = CreateComponent<Form>(MirMainForm, PayrollModule, -1);
        form->Show();
        Settle();
        return *form;
    }

    RecordingHost& Host() { return host_; }
    QStringList Rows(const QString& select) { return Company.Database.Rows(select); }
    void Change(const QString& statement) { Company.Database.Driver().Execute(statement); }

    Answers User;
    CompanySession<TPG_VClass> Company;

private:
    RecordingHost host_;
    // Declared last and so destroyed first, while the host and the company still exist.
    std::unique_ptr<TMirMainForm> module_;
};
