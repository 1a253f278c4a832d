#include "module/common/running_rights.h"

#include <algorithm>

#include "framework/data/sql.h"
#include "framework/foundation/messages.h"
#include "module/common/payroll_session.h"
#include "module/common/payroll_settings.h"

namespace {

UserDateRange DatesOf(const TXQuery& row, QStringView from, QStringView to) {
    return {row.FieldByName(from)->AsDateTime(), row.FieldByName(to)->AsDateTime()};
}

// Those of his or his group's right to the program, otherwise his own. Where nobody has an account, he has those of
// here.
UserDateRange DatesIn(const QString& company) {
    const int module = Session().Zelvar_Modul(), program = Session().Zelvar_Program();
    if (CompareTextForDb(company, PayrollSession().IsYeri()) == 0 ||
        !HasRow(Sql(u"SELECT ISYERI FROM TBLKULLANP WHERE ISYERI=%1", company)))
        return AllowedDates(module, program);
    TXQuery account(nullptr);
    if (!account.RecSQL(Sql(u"SELECT GRUPKODU, TRH_KILIT_BAS, TRH_KILIT_BIT FROM TBLKULLANP WHERE ISYERI=%1 AND "
                            "KULLANICI_NO=%2",
                            company, Session().Zelvar_User())))
        return {};
    UserDateRange dates;
    for (const TXQuery& right : Rows(Sql(
             u"SELECT YEDEK5, YEDEK6 FROM TBLKULLANPROGP WHERE ISYERI=%1 AND KULLANICI_NO IN (%2,%3) AND "
             "MODUL_NO=%4 AND PROGRAM_NO=%5 ORDER BY KULLANICI_NO",
             company, Session().Zelvar_User(), int(account.FieldByName(u"GRUPKODU")->AsInteger()), module, program))) {
        const UserDateRange more = DatesOf(right, u"YEDEK5", u"YEDEK6");
        dates = {dates.IsSet() ? std::min(dates.from, more.from) : more.from, std::max(dates.to, more.to)};
    }
    return dates.IsSet() ? dates : DatesOf(account, u"TRH_KILIT_BAS", u"TRH_KILIT_BIT");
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
