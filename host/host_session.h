#pragma once

#include "framework/data/user_rights.h"
#include "framework/foundation/library_slots.h"
#include "module/common/payroll_session.h"

// Who works, on which database and company: what the desktop owns and its modules are handed. Without a database of
// the site it is the sample company, in a file of the user's own.
class HostSession {
public:
    HostSession();
    ~HostSession();
    HostSession(const HostSession&) = delete;
    HostSession& operator=(const HostSession&) = delete;

    TPG_VClass& Session() { return *session_; }
    DataGlobal Global();
    bool WorksFor(const QString& company) const;  // the user is one of that company's
    // No module may be open. When it fails, the user is still in the company that he was in.
    void ChangeCompany(const QString& company);

private:
    void OpenDatabase();
    void LogIn(int user, const QString& company);
    void LogOut();
    void ReadRights();

    std::unique_ptr<TPG_VClass> session_;
    TRightsTree rights_;
};
