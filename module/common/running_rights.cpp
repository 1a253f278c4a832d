#include "module/common/running_rights.h"

#include "framework/data/right_dates.h"
#include "framework/data/sql.h"
#include "framework/foundation/messages.h"
#include "module/common/payroll_session.h"
#include "module/common/payroll_settings.h"

namespace {

// His or his group's right to the running program there says so in so many words.
bool MayOnlyLookIn(const QString& company) {
    const Raw place(Sql(u"ISYERI=%1", company));
    bool onlyLooks = false;
    for (const TXQuery& right :
         Rows(Sql(u"SELECT KAYIT, DUZELTME, SILME FROM TBLKULLANPROGP WHERE %1 AND MODUL_NO=%2 AND PROGRAM_NO=%3 AND "
                  "(KULLANICI_NO=%4 OR KULLANICI_NO=(SELECT GRUPKODU FROM TBLKULLANP WHERE %1 AND KULLANICI_NO=%4))",
                  place, Session().Zelvar_Modul(), Session().Zelvar_Program(), Session().Zelvar_User()))) {
        onlyLooks = true;
        for (const QStringView operation : {u"KAYIT", u"DUZELTME", u"SILME"})
            if (right.FieldByName(operation)->AsString() != u"H") return false;
    }
    return onlyLooks;
}

// Those of his or his group's right to the program, otherwise his own. Where nobody has an account, he has those of
// here.
UserDateRange DatesIn(const QString& company) {
    const int module = Session().Zelvar_Modul(), program = Session().Zelvar_Program();
    if (CompareTextForDb(company, PayrollSession().IsYeri()) == 0 ||
        !HasRow(Sql(u"SELECT ISYERI FROM TBLKULLANP WHERE ISYERI=%1", company)))
        return AllowedDates(module, program);
    const Raw there(Sql(u"ISYERI=%1", company));
    TXQuery account(nullptr);
    if (!account.RecSQL(Sql(u"SELECT TRH_KILIT_BAS, TRH_KILIT_BIT FROM TBLKULLANP WHERE %1 AND KULLANICI_NO=%2", there,
                            Session().Zelvar_User())))
        return {};
    if (!IsRightDelegationOn() && MayOnlyLookIn(company)) return {};
    const UserDateRange dates = DatesOfRight(module, program, there.text);
    if (dates.IsSet()) return dates;
    return {account.FieldByName(u"TRH_KILIT_BAS")->AsDateTime(), account.FieldByName(u"TRH_KILIT_BIT")->AsDateTime()};
}

}  // namespace

bool UserMayWorkIn(const CompanyMonth& month) {
    if (Session().AdminMi()) return true;
    return DatesIn(month.company).Contains(month.FirstDay());
}

QString WhyNoWorkIn(const QString& company) {
    if (Session().AdminMi()) return {};
    const CompanyMonth month = CompanyMonth::Current(company);
    if (UserMayWorkIn(month)) return {};
    return u"%1 işyerinde %2 ayında çalışma yetkiniz yok."_s.arg(month.company, month.Caption());
}

void DemandWorkIn(const QString& company) {
    if (const QString why = WhyNoWorkIn(company); !why.isEmpty()) RaiseWarning(why);
}
