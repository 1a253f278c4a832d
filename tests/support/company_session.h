#pragma once

#include "framework/foundation/basis_class.h"
#include "framework/foundation/thread_session.h"
#include "tests/support/company_database.h"

// A session with a company database of its own. It is the session of the calling thread as long as this object exists.
template <class Session = TBasisClass>
class CompanySession {
public:
    explicit CompanySession(const std::function<void(SqlDriver&)>& fill = {}, TZelvarProgram line = npMirvalen)
        : Database(fill), session_(CreateSession<Session>(line)) {
        session_->SetDataBaseType(dtMsSQL);
        session_->SetDB_HostName({});
        session_->SetDataBaseName(Database.FileName());
        session_->SetDB_UserName(u"DENEME"_s);
        session_->SetZelvar_User(1);
        session_->SetZelvar_User_Name(u"DENEME"_s);
        session_->SetAdminMi(true);
        AttachHostSession(*MakeDataGlobal(session_.get(), nullptr, 0, nullptr));
    }

    Session* operator->() const { return session_.get(); }
    Session& operator*() const { return *session_; }

    CompanyDatabase Database;

private:
    std::unique_ptr<Session> session_;
};
