#include "module/common/running_rights.h"

#include "framework/data/sql.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/sql_text.h"
#include "framework/foundation/thread_session.h"
#include "module/common/payroll_session.h"
#include "module/common/payroll_settings.h"

namespace {

bool IsCompanyOfSession(const QString& company) { return CompareTextForDb(company, PayrollSession().IsYeri()) == 0; }

// Whether the user has the right that is needed. If not, `refusal` says why he lacks the last one checked.
bool HasRight(const QString& company, NeededRight needed, TDateTime date, QString& refusal) {
    const auto may = [&](UserOperation operation) {
        return CheckRightInCompany(company, RunningProgramNumber, RunningProgramNumber, operation, date, refusal);
    };
    return may(needed.one) || (needed.other != needed.one && may(needed.other));
}

}  // namespace

bool CheckRightInCompany(const QString& company, int module, int program, UserOperation operation, TDateTime date,
                         QString& refusal) {
    if (IsCompanyOfSession(company))
        return CheckUserRightEx(module, program, operation, date, false, refusal, false, {});
    if (CheckUserRightInBranch(Sql(u"(ISYERI=%1)", company), module, program, operation, date, refusal)) return true;
    refusal = u"İşyeri %1: %2"_s.arg(company, refusal);
    return false;
}

bool UserMayWorkIn(const CompanyMonth& month, NeededRight needed) {
    QString refusal;
    return HasRight(month.company, needed, month.FirstDay(), refusal);
}

QString CompaniesOpenToUser(int program, const QString& column) {
    if (Session().AdminMi() || !PayrollSession().MerkezMi) return {};
    QStringList open{Sql(u"%1", CurrentCompany())};
    for (const TXQuery& row : Rows(u"SELECT ISYERI, SIMDIKIYIL, SIMDIKIAY FROM SIRKET"_s)) {
        const CompanyMonth month = CompanyMonth::Current(row);
        QString refusal;
        if (!IsCompanyOfSession(month.company) && CheckRightInCompany(month.company, Session().Zelvar_Modul(), program,
                                                                      ViewOperation, month.FirstDay(), refusal))
            open.append(Sql(u"%1", month.company));
    }
    return column + u" IN ("_s + open.join(u", ") + u')';
}

QString WhyUserMayNotWorkIn(const QString& company, NeededRight needed) {
    if (Session().AdminMi()) return {};
    const CompanyMonth month = CompanyMonth::Current(company);
    if (UserMayWorkIn(month, needed)) return {};
    // When the refusal has no text of its own, the general one below is returned.
    if (QString refusal; !HasRight(month.company, needed, EmptyDate, refusal) && !refusal.isEmpty()) return refusal;
    return u"%1 işyerinde %2 ayı için yetkiniz yok. Sistem yöneticinize başvurunuz."_s.arg(month.company,
                                                                                           month.Caption());
}

void DemandRightToWorkIn(const QString& company, NeededRight needed) {
    if (const QString why = WhyUserMayNotWorkIn(company, needed); !why.isEmpty()) RaiseWarning(why);
}
