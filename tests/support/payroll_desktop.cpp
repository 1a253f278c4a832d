/*
 * Builds a company session with a host window, and drives the payroll module through the functions
 * that its library exports. The constructor completes the session and logs in before it hands the
 * session to InitDll, and the destructor shuts the module down while the session still exists.
 * With Recorded, an offered library answers the module's requests for a connection with that of
 * the recorder. Rights of a clerk go either into the tree passed with the session or into the
 * tables of the database.
 */
#include "tests/support/payroll_desktop.h"

#include "framework/foundation/scramblers.h"
#include "module/common/payroll_text.h"
#include "module/engine/calculation/calculate_brut2net.h"

namespace {

// Whether a login is for the company's own database or for the shared tables. Any other login raises an exception,
// since the recorder would hide that a program writes to another database.
bool IsLoginOf(const TBasisClass& session, TDataBaseType kind, const QString& database, const QString& host,
               const QString& user) {
    // On Oracle the user name selects the tables, elsewhere the database name does. So each is
    // compared where it counts.
    if (kind != session.DataBaseType() || host != session.DB_HostName()) return false;
    if (SameName(kind == dtOracle ? user : database, u"ZELVAR")) return true;  // the tables that all companies share
    return user == session.DB_UserName() && (kind == dtOracle || database == session.DataBaseName());
}

}  // namespace

PayrollDesktop::PayrollDesktop(const std::function<void(SqlDriver&)>& fill, Connections connections) : Company(fill) {
    if (connections == Recorded) {
        recorder_.emplace(Company.Database.ConnectionString());
        connections_.emplace(u"ZelDBXC.DLL"_s)
            .Export<GetZelvarDbxExport>("GetZelvarDBX", [this](TDataBaseType kind, QString, QString database,
                                                               QString host, QString user, QString, QString) {
                if (!IsLoginOf(*Company, kind, database, host, user))
                    throw Exception(u"Not the company's login: \"%1\" at \"%2\" on \"%3\""_s.arg(user, database, host));
                DbxSettings settings;
                settings.ConnectionString = SqlRecorder::ConnectionString();
                return settings;
            });
        // Empties the slot, so that the next request for a connection loads the offered library
        // and not one from before.
        FreeGeneralDll(ConnectionLibrarySlot);
    }
    Company->SetIsYeri(u"01"_s);
    Company->SetMainFormHandle(HandleOf(&host_));
    Company->OnayliVer().SetMajor(9);
    Company.Database.LogIn(u"01"_s);
    Change(Sql(u"UPDATE TBLKULLANP SET KULLANICI_ISIM = %1 WHERE KULLANICI_NO = %2",
               ScrambledUserName(Company->Zelvar_User_Name()), Company->Zelvar_User()));
    FindExport<void(DataGlobal, int)>(library_, "InitDll")(HostSession(), PayrollModule);
}

PayrollDesktop::~PayrollDesktop() {
    FindExport<void()>(library_, "ModulKapat")();
    // The members are destroyed after this body, so the slot lets go of the offered library while
    // that still exists.
    if (connections_) FreeGeneralDll(ConnectionLibrarySlot);
}

void PayrollDesktop::Grow(int employees, int monthsOfHistory) {
    // Without history, the calculation for the totals isn't needed either.
    if (monthsOfHistory > 0) {
        puantaj_record totals;
        CalculateBrut2Net(totals, MirMainForm->GetGlobalQueries().Parameters(), {.SicilNo = u"1001"_s});
        AddHistory(Driver(), monthsOfHistory, &totals);
    }
    AddEmployees(Driver(), employees);
}

void PayrollDesktop::Run(int program) {
    FindExport<void(DataGlobal, int, int, bool)>(library_, "ProgramCalistir")(HostSession(), PayrollModule, program,
                                                                              false);
    Settle();
}

void PayrollDesktop::Allow(int program, const TUserRightRecord& right, TDateTime from) {
    const QString key = MakeRightKey(PayrollModule, program);
    // A second call for the same program replaces its rights. Those of other programs stay.
    if (rights_.FindRecord(key))
        rights_.CurrentRecord() = right;
    else
        rights_.AddRecord(key, right);
    // HostSession() passes the rights only when this is set, so it must come before
    // AttachHostSession.
    isClerk_ = true;
    Company->SetZelUser_tKilit_Bas(from);
    Company->SetZelUser_TKilit_Bit(EncodeDate(2099, 12, 31));
    Company->SetAdminMi(false);
    AttachHostSession(*HostSession());
}

void PayrollDesktop::AllowIn(const QString& company, int program, const TUserRightRecord& right) {
    // Both statements below take this as a finished condition. Raw keeps Sql from quoting it like
    // a value.
    const Raw account{Sql(u"ISYERI = %1 AND KULLANICI_NO = %2", company, Company->Zelvar_User())};
    const auto mark = [](char16_t allowed) { return QString(QChar(allowed)); };
    Change(Sql(u"UPDATE TBLKULLANP SET ADMINMI = 'H' WHERE %1", account));
    // Removes the row of an earlier call, so that one row per program remains.
    Change(Sql(u"DELETE FROM TBLKULLANPROGP WHERE %1 AND PROGRAM_NO = %2", account, program));
    Change(
        Sql(u"INSERT INTO TBLKULLANPROGP (ISYERI, KULLANICI_NO, MODUL_NO, PROGRAM_NO, SORGU, KAYIT, DUZELTME, SILME) "
            "VALUES (%1, %2, %3, %4, %5, %6, %7, %8)",
            company, Company->Zelvar_User(), PayrollModule, program, mark(right.view), mark(right.insert),
            mark(right.edit), mark(right.remove)));
}

// Works only with Recorded, since recorder_ is empty otherwise.
void PayrollDesktop::Break(const QString& part) {
    SqlError fullDisk;
    fullDisk.nativeError = 1105;
    fullDisk.description = u"Disk dolu"_s;
    Recorder().Refuse(part, fullDisk);
}
