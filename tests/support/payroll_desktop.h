#pragma once

#include <gtest/gtest.h>

#include "framework/data/connection_helpers.h"
#include "framework/data/user_rights.h"
#include "framework/database/sample_company.h"
#include "framework/foundation/library_slots.h"
#include "module/common/payroll_session.h"
#include "module/common/payroll_text.h"
#include "module/shell/mir_main_form.h"
#include "platform/controls/screen.h"
#include "platform/runtime/handles.h"
#include "tests/support/company_session.h"
#include "tests/support/large_company.h"
#include "tests/support/recording_host.h"
#include "tests/support/sql_recorder.h"
#include "tests/support/user.h"

// A desktop on which the user works with the payroll of company 01. A test of windows derives from it:
//
//   class Banks : public testing::Test, protected PayrollDesktop {};
class PayrollDesktop {
public:
    // With Recorded, all that the module sends to its database goes through Recorder(), and Break() can be used.
    enum Connections { Direct, Recorded };
    explicit PayrollDesktop(const std::function<void(SqlDriver&)>& fill = CreateSampleCompany,
                            Connections connections = Direct);
    ~PayrollDesktop();

    // Adds `monthsOfHistory` past months, and then `employees` copies of employee 1001; see large_company.h.
    void Grow(int employees, int monthsOfHistory = 0);

    // Starts a program through the menu, as the host does.
    void Run(int program);
    template <class Form>
    Form& Open(int program) {
        Run(program);
        return dynamic_cast<Form&>(*Screen().ActiveForm());
    }
    // Starts a program that is a dialog, and calls `work` with it. The dialog closes after that.
    template <class Form>
    void InDialog(int program, const std::function<void(Form&)>& work) {
        User.Form([&](TForm& form) { work(dynamic_cast<Form&>(form)); });
        Run(program);
    }
    // Opens a window that isn't a program in the menu.
    template <class Form>
    Form& Open() {
        auto* form = CreateComponent<Form>(MirMainForm, PayrollModule, -1);
        form->Show();
        Settle();
        return *form;
    }

    // From now on the user is a clerk with these rights in one program. They hold for dates from `from` on.
    void Allow(int program, const TUserRightRecord& right, TDateTime from = EncodeDate(2000, 1, 1));

    // Makes the user a clerk with these rights in another company. Without this he is an administrator there, as in the
    // sample.
    void AllowIn(const QString& company, int program, const TUserRightRecord& right);

    RecordingHost& Host() { return host_; }
    SqlDriver& Driver() { return Company.Database.Driver(); }
    QStringList Rows(const QString& select) { return Company.Database.Rows(select); }
    void Change(const QString& statement) { Driver().Execute(statement); }
    SqlRecorder& Recorder() { return *recorder_; }
    // From now on, each statement that contains `part` fails.
    void Break(const QString& part);

    Answers User;
    CompanySession<TPG_VClass> Company;

private:
    DataGlobal HostSession() { return MakeDataGlobal(&*Company, isClerk_ ? &rights_ : nullptr, 0, nullptr); }

    const LibraryHandle library_ = LoadOutsideLibrary(u"libmodule.so"_s);
    TRightsTree rights_;
    bool isClerk_ = false;
    std::optional<SqlRecorder> recorder_;
    std::optional<OfferedLibrary> connections_;
    RecordingHost host_;
};
