#pragma once

#include "framework/data/user_rights.h"
#include "framework/foundation/library_slots.h"
#include "module/engine/payroll_session.h"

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

private:
    void OpenDatabase();
    void LogIn(int user, const QString& company);
    void ReadRights();

    std::unique_ptr<TPG_VClass> session_;
    TRightsTree rights_;
};
