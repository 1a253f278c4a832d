#pragma once

#include "framework/data/connection_helpers.h"
#include "framework/data/user_rights.h"
#include "framework/database/sample_company.h"
#include "framework/foundation/library_slots.h"
#include "module/common/payroll_session.h"
#include "module/shell/mir_main_form.h"
#include "module/shell/program_table.h"
#include "platform/controls/screen.h"
#include "platform/runtime/handles.h"
#include "tests/support/company_session.h"
#include "tests/support/recording_host.h"
#include "tests/support/sql_recorder.h"
#include "tests/support/user.h"

// More rows like those that meet the condition, with other values in some columns: "SICILNO,AY" and "'1002',2".
inline void CopyRows(SqlDriver& driver, const QString& table, const QString& replaced, const QString& values,
                     const QString& where) {
    QStringList columns;
    const auto rows = driver.Execute(u"SELECT * FROM %1 WHERE 1 = 2"_s.arg(table));
    for (const SqlColumn& column : rows->Columns())
        if (!column.autoIncrement && !replaced.split(u',').contains(column.name)) columns.append(column.name);
    driver.Execute(u"INSERT INTO %1 (%2, %3) SELECT %4, %3 FROM %1 WHERE %5"_s.arg(table, replaced, columns.join(u','),
                                                                                   values, where));
}

// What the module sends to its database goes through a recorder, which can also refuse it.
class RecordedConnections {
public:
    explicit RecordedConnections(const CompanyDatabase& database) : Recorder(database.ConnectionString()) {
        library_.Export<GetZelvarDbxExport>("GetZelvarDBX", [](auto...) {
            DbxSettings settings;
            settings.ConnectionString = SqlRecorder::ConnectionString();
            return settings;
        });
        FreeGeneralDll(ConnectionLibrarySlot);
    }
    ~RecordedConnections() { FreeGeneralDll(ConnectionLibrarySlot); }

    SqlRecorder Recorder;

private:
    OfferedLibrary library_{u"ZelDBXC.DLL"_s};
};

// The payroll module at work on a company.
class PayrollModuleAtWork {
public:
    enum Connections { Recorded, Direct };
    explicit PayrollModuleAtWork(const std::function<void(SqlDriver&)>& fill = CreateSampleCompany,
                                 Connections connections = Direct)
        : Company(fill) {
        if (connections == Recorded) recorded_.emplace(Company.Database);
        Company->SetIsYeri(u"01"_s);
        Company->SetMainFormHandle(HandleOf(&host_));
        Company->SetZelvar_Modul(PayrollModule);
        Company->OnayliVer().SetMajor(9);
        Company.Database.LogIn(u"01"_s);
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
    // The program's window, as the menu opens it.
    template <class Form>
    Form& Open(int program) {
        MirMainForm->RunProgram(*FindProgram(program));
        Settle();
        return dynamic_cast<Form&>(*Screen().ActiveForm());
    }
    // The same for a dialog, which lasts as long as the work.
    template <class Form>
    void InDialog(int program, const std::function<void(Form&)>& work) {
        User.Form([&](TForm& form) { work(dynamic_cast<Form&>(form)); });
        MirMainForm->RunProgram(*FindProgram(program));
        Settle();
    }

    // From now on the user is a clerk with these rights in one program, for the dates from that one on.
    void Allow(int program, const TUserRightRecord& right, TDateTime from = EncodeDate(2000, 1, 1)) {
        const QString key = MakeRightKey(PayrollModule, program);
        rights_.FindRecord(key);
        rights_.AddRecord(key, right);
        Company->SetZelUser_tKilit_Bas(from);
        Company->SetZelUser_TKilit_Bit(EncodeDate(2099, 12, 31));
        Company->SetAdminMi(false);
        AttachHostSession(*MakeDataGlobal(&*Company, &rights_, 0, nullptr));
    }

    RecordingHost& Host() { return host_; }
    SqlDriver& Driver() { return Company.Database.Driver(); }
    QStringList Rows(const QString& select) { return Company.Database.Rows(select); }
    void Change(const QString& statement) { Driver().Execute(statement); }
    SqlRecorder& Recorder() { return recorded_->Recorder; }
    // Every statement with that part fails from now on.
    void Break(const QString& part) { Recorder().Refuse(part, {.description = u"Disk dolu"_s}); }

    Answers User;
    CompanySession<TPG_VClass> Company;

private:
    TRightsTree rights_;
    std::optional<RecordedConnections> recorded_;
    RecordingHost host_;
    std::unique_ptr<TMirMainForm> module_;
};
