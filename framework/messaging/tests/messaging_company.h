/*
 * Gives the messaging tests a logged-in company session, a small user table and shortcuts for SQL
 * and script expressions. The constructor prepares session and database before a derived fixture's
 * own constructor body runs, so derived fixtures and tests can build on them.
 */
#pragma once

#include <gmock/gmock.h>

#include "framework/script/core_script.h"
#include "platform/runtime/clock.h"
#include "tests/support/company_session.h"
#include "tests/support/printers.h"
#include "tests/support/temporary_home.h"
#include "tests/support/user.h"

class SessionByCompany : public TBasisClass {
public:
    QString BranchColumn = u"ISYERI"_s;

private:
    QString GetClassTblWhrFN() const override { return BranchColumn; }
};

// A session of the user Ayşe in program 24 of company 01, on the morning of 31 May 2023, with a script engine.
class MessagingCompany : public testing::Test {
protected:
    explicit MessagingCompany(TZelvarProgram line = npMirvalen) : company({}, line) {
        company->SetTblWhrFNValue(u"01"_s);
        company->SetZelvar_User(2);
        company->SetZelvar_Modul(301);
        company->SetZelvar_Program(24);
        company->SetAdminMi(false);
        company.Database.LogIn(u"01"_s);
        // User number 12 exists in both companies with different SSOUSERID values, 8 and 9, so a
        // lookup that ignores ISYERI shows up. User 13 has neither e-mail nor phone.
        Sql(u"INSERT INTO TBLKULLANP (ISYERI, KULLANICI_NO, ISIM_SOYAD, SSOUSERID, EMAIL, CEPTEL) VALUES "
            "('01', 2, 'AYŞE IŞIK', 7, 'ayse@ornek.example', '05320000002'), "
            "('02', 12, 'BAŞKA ŞİRKET', 8, 'baska@ornek.example', '05320000099'), "
            "('01', 12, 'A', 9, 'a@ornek.example', '05320000012'), ('01', 13, 'ADRESSİZ', 10, NULL, NULL), "
            "('01', 15, 'B', 11, 'b@ornek.example', '05320000015')"_s);
    }

    void Sql(const QString& text) { company.Database.Driver().Execute(text); }
    QStringList Rows(const QString& select) { return company.Database.Rows(select); }
    QString Value(const QString& expression) { return script->Eval(u"CStr("_s + expression + u')').ToText(); }

    // Members are created in this order and destroyed in reverse, so the clock already stands
    // still when the session and the script engine are created.
    const TemporaryHome home;
    const FrozenClock clock{EncodeDate(2023, 5, 31) + EncodeTime(9, 0, 0)};
    Answers user;
    CompanySession<SessionByCompany> company;
    std::shared_ptr<ZelvarCoreScript> script = CreateCoreScript(GetThreadStackGlobal());
};
