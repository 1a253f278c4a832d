/*
 * Keeps one session object and at most one logged-in user for it. LogIn checks the password, ends
 * the earlier login and calls Enter, which fills the session from the user's database row and then
 * loads his rights. current_ is set only when all of this has worked, and LogOut uses it to tell
 * whether there is anything to end. Global hands modules the addresses of the same session and
 * rights tree.
 */
#include "host/host_session.h"

#include "framework/data/stored_rights.h"
#include "framework/data/sql.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/shell.h"
#include "framework/foundation/versions.h"
#include "framework/foundation/zdi_programs.h"
#include "module/period/month_transfer.h"
#include "module/common/payroll_text.h"
#include "platform/components/guarded.h"
#include "platform/services/desktop.h"

HostSession::HostSession() : session_(CreateSession<TPG_VClass>(npMirvalen)) {
    ChooseDatabase(*session_);
    const FileVersion version = GetFileVersionParts();
    session_->OnayliVer().SetMajor(version[0]);
    session_->OnayliVer().SetMinor(version[1]);
    session_->OnayliVer().SetRelease(version[2]);
    session_->Mh_Hes_Ent = u'E';  // vouchers are posted to the books that a company names
    // A web desktop would send such a file or address to the user's browser. This desktop opens it on the machine
    // itself.
    session_->OnWebAction = [](const TWebActionData& action) {
        // The local file counts only if the action has no address.
        OpenWithDesktop(action.Url.isEmpty() ? action.LocalFileName : action.Url);
    };
    AttachHostSession(*Global());
}

HostSession::~HostSession() {
    // Logging out uses the database and may fail. Guarded keeps the exception inside, because one
    // that leaves a destructor ends the program.
    Guarded([this] { LogOut(); });
    // Puts empty pointers in place of the session and the rights while both still exist, since
    // members are destroyed only after this body.
    ActivateDataGlobal(*MakeDataGlobal(nullptr, nullptr, 0, nullptr));
}

// Built anew for each call, so it carries the main window's handle as it is at that moment.
DataGlobal HostSession::Global() {
    return MakeDataGlobal(session_.get(), &rights_, quintptr(session_->MainFormHandle()), nullptr);
}

std::vector<Account> HostSession::OwnAccounts() const {
    std::vector<Account> accounts = ReadAccounts();
    std::erase_if(accounts, [this](const Account& account) { return !account.IsOfSameUser(CurrentLogin().account); });
    return accounts;
}

void HostSession::LogIn(const Login& login) {
    // Comes before LogOut, so a wrong password leaves the current user untouched.
    if (!login.account.Accepts(login.password)) RaiseWarning(u"Şifre yanlış."_s);
    // A copy, because LogOut empties current_.
    const std::optional<Login> before = current_;
    LogOut();
    try {
        Enter(login);
    } catch (const Exception&) {
        // Enter may have changed part of the session before it failed, so the earlier user is
        // entered again in full instead of only being put back into current_.
        if (before) Enter(*before);
        throw;
    }
    RememberLogin(login.account);
    // The login is already complete here, and a failure in this step doesn't undo it.
    Guarded(GiveSignOnNumbers);
}

void HostSession::LogOut() {
    // Empties current_ before the database work, so a second call returns at once even if the
    // first one failed halfway.
    if (!std::exchange(current_, {})) return;
    TXQuery query(nullptr);
    session_->personelLoginInsert(false, query);
    session_->ZelSessionAyarla(false);
}

void HostSession::CloseSampleMonths() {
    constexpr int months = 3;
    constexpr int newLira = 100;
    const std::vector<Account> accounts = ReadAccounts();
    const auto administrator = std::ranges::find_if(accounts, &Account::isAdministrator);
    session_->SetZelvar_Modul(PayrollModule);  // closing a month uses this module's texts
    for (const Account& account : accounts) {
        // Visits each company in which the first administrator found has an account. At least one
        // administrator must exist.
        if (!account.IsOfSameUser(*administrator)) continue;
        // Enter instead of LogIn: no password is asked for, and the account isn't remembered as
        // the last login.
        Enter({account});
        session_->InitZDSVals(session_->SirketYili(), newLira);
        BatchRun run(MonthTransferJob());
        // The current month is read again in each pass, because closing a month moves the company
        // on. A company that stands in January closes January, February and March.
        for (int month = 0; month < months; ++month)
            SirketDevret(run, CompanyMonth::Current(account.company), NewLines::ThirtyDays, GirisCikisAyri());
        // Enter doesn't end an earlier login itself, so this must come before the next company.
        LogOut();
    }
}

void HostSession::Enter(const Login& login) {
    const Account& account = login.account;
    TXQuery query(nullptr);
    // Runs before any setter, so a refusal leaves the session's fields as they were. The inner
    // join also refuses a user whose company has no row of its own.
    if (!query.RecSQL(Sql(u"SELECT K.*,S.ISLETME_KODU FROM TBLKULLANP K INNER JOIN TBLSIRKET S ON S.ISYERI=K.ISYERI "
                          "WHERE K.KULLANICI_NO=%1 AND K.ISYERI=%2",
                          account.user, account.company)))
        RaiseWarning(u"%1 işyerinde çalışma yetkiniz yok. Sistem yöneticinize başvurunuz."_s.arg(account.company));
    session_->SetZelvar_User(account.user);
    session_->SetZelvar_User_Name(account.name);
    session_->SetZelvar_UserGrp(int(query.FieldByName(u"GRUPKODU")->AsInteger()));
    session_->SetAdminMi(query.FieldByName(u"ADMINMI")->AsString() == u"E");
    session_->SetZelUser_tKilit_Bas(query.FieldByName(u"TRH_KILIT_BAS")->AsDateTime());
    session_->SetZelUser_TKilit_Bit(query.FieldByName(u"TRH_KILIT_BIT")->AsDateTime());
    session_->Isletme_Kodu = int(query.FieldByName(u"ISLETME_KODU")->AsInteger());
    session_->SetIsYeri(account.company);
    // The fields above are read first, because the query is passed on from here and may be filled
    // with other rows.
    session_->ParamDoldur(query);
    session_->ZelSessionAyarla(true);
    session_->personelLoginInsert(true, query);
    session_->FillZDIPrograms();
    session_->SetZDIVarMi(session_->ZDIProgramObj()->Count() > 0);
    // Needs the user, group and company set above, since it takes them from the session.
    ReadRights();
    current_ = login;
}

// Reads the user's rights: his own and those of his group.
void HostSession::ReadRights() {
    rights_.Clear();
    for (const TXQuery& row : Rows(Sql(
             u"SELECT MODUL_NO,PROGRAM_NO,%1 FROM TBLKULLANPROGP WHERE ISYERI=%2 AND KULLANICI_NO IN (%3,%4) "
             "ORDER BY KULLANICI_NO",
             Raw(RightColumns.toString()), session_->IsYeri(), session_->Zelvar_User(), session_->Zelvar_UserGrp()))) {
        const QString key = MakeRightKey(int(row.FieldByName(u"MODUL_NO")->AsInteger()),
                                         int(row.FieldByName(u"PROGRAM_NO")->AsInteger()));
        // A program can have a row for the user and one for his group. The first row creates the
        // record, and the second finds it and adds to it.
        if (!rights_.FindRecord(key)) {
            rights_.AddRecord(key, {});
            // Makes the new record the current one, which CurrentRecord() returns below.
            rights_.FindRecord(key);
        }
        AddRightOfRow(rights_.CurrentRecord(), row);
    }
}
