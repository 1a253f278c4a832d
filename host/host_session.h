#pragma once

#include <optional>

#include "framework/data/user_rights.h"
#include "framework/foundation/library_slots.h"
#include "host/office_database.h"
#include "host/sign_on.h"
#include "module/common/payroll_session.h"

struct Login {
    Account account;
    QString password;  // as he typed it
};

// Who works, on which database and company: what the desktop owns and its modules are handed. It knows its database
// from the start, but opens nothing.
class HostSession {
public:
    HostSession();
    ~HostSession();
    HostSession(const HostSession&) = delete;
    HostSession& operator=(const HostSession&) = delete;

    TPG_VClass& Session() { return *session_; }
    DataGlobal Global();

    // No module may be open. Raises a warning for a wrong password; when it fails, all is as it was.
    void LogIn(const Login& login);
    const Login& CurrentLogin() const { return current_.value(); }
    std::vector<Account> OwnAccounts() const;  // one for each company that the user works for

    // Before anybody is logged in: gives a new sample the past that reports and difference payrolls need.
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
