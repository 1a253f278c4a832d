#pragma once

#include <gtest/gtest.h>

#include "framework/foundation/library_slots.h"
#include "module/common/payroll_session.h"
#include "module/shell/mir_main_form.h"
#include "platform/controls/screen.h"
#include "platform/runtime/handles.h"
#include "tests/support/company_session.h"
#include "tests/support/recording_host.h"
#include "tests/support/user.h"

// A desktop on which the user works with the payroll of company 01.
class PayrollDesktop {
public:
    explicit PayrollDesktop(const std::function<void(SqlDriver&)>& fill) : Company(fill) {
        Company->SetIsYeri(u"01"_s);
        Company->SetMainFormHandle(HandleOf(&host_));
        Company->OnayliVer().SetMajor(9);
        Company.Database.LogIn(u"01"_s);
    }
    ~PayrollDesktop() { FindExport<void()>(library_, "ModulKapat")(); }

    // The program's window, as the menu opens it.
    template <class Form>
    Form& Open(int program) {
        FindExport<void(DataGlobal, int, int, bool)>(library_, "ProgramCalistir")(
            MakeDataGlobal(&*Company, nullptr, 0, nullptr), PayrollModule, program, false);
        Settle();
        return dynamic_cast<Form&>(*Screen().ActiveForm());
    }

    Answers User;
    CompanySession<TPG_VClass> Company;

private:
    const LibraryHandle library_ = LoadOutsideLibrary(u"libmodule.so"_s);
    RecordingHost host_;
};
