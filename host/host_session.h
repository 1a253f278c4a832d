#pragma once

#include <optional>

#include "framework/data/user_rights.h"
#include "framework/foundation/library_slots.h"
#include "host/office_database.h"
#include "host/sign_on.h"
#include "module/common/payroll_session.h"

struct Login {
    Account account;
    QString password;  // as the user typed it
};

// The session with its user, database and company, which the desktop owns and passes to its modules. The constructor
// chooses the database but doesn't open it.
class HostSession {
public:
    HostSession();
    ~HostSession();
    HostSession(const HostSession&) = delete;
    HostSession& operator=(const HostSession&) = delete;

    TPG_VClass& Session() { return *session_; }
    DataGlobal Global();

    // All modules must be closed before. Raises a warning for a wrong password. If logging in fails, the earlier login
    // stays.
    void LogIn(const Login& login);
    const Login& CurrentLogin() const { return current_.value(); }
    std::vector<Account> OwnAccounts() const;  // one for each company that the user works for

    // Closes the first months of a new sample, because reports and difference payrolls need earlier months. Call it
    // before anybody logs in.
    void CloseSampleMonths();

private:
    void Enter(const Login& login);
    void LogOut();
    void ReadRights();

    std::unique_ptr<TPG_VClass> session_;
    TRightsTree rights_;
    std::optional<Login> current_;
    SignOn signOn_{[this] { return current_ ? &current_->account : nullptr; }};
};
