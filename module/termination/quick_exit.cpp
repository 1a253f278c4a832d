#include "module/termination/quick_exit.h"

#include "framework/data/sql.h"
#include "framework/foundation/messages.h"
#include "module/common/batch_run.h"
#include "module/common/employee_list.h"
#include "module/common/employee_locks.h"
#include "module/common/months.h"
#include "module/common/parameter_row.h"
#include "module/common/payroll_settings.h"
#include "module/period/month_carry.h"

namespace {

QString NumbersOf(const QString& condition) {
    return Sql(u"SELECT SICILNO FROM GIRCIK WHERE %1 UNION SELECT SICILNO FROM SICIL WHERE %1", Raw(condition));
}

void RefuseLaterEntries(const QString& open, TDateTime exit) {
    QStringList late;
    for (const TXQuery& row : Rows(NumbersOf(open + Sql(u" AND GIRISTAR>%1", SqlDate(exit))) + u" ORDER BY 1"_s))
        late.append(Text(row, u"SICILNO"));
    if (late.isEmpty()) return;
    RaiseWarning(u"Kimsenin çıkışı yapılmadı. Ayrılış tarihi şu personelin giriş tarihinden önce: "_s +
                 ListedEmployees(late));
}

// The condition, for cards and history alike, of what the exit closes.
QString OpenRowsOf(const QString& numbers, TDateTime exit, QStringList& leftOut) {
    const QString company = CurrentCompany();
    QString open = Sql(u"ISYERI=%1 AND SICILNO IN (%2) AND CIKISTAR IS NULL", company, Raw(numbers));
    QStringList locked;
    for (const TXQuery& row : Rows(NumbersOf(open))) try {
            DemandUnlockedCard(company, Text(row, u"SICILNO"));
        } catch (const EZelvarWarning& refusal) {
            locked.append(Text(row, u"SICILNO"));
            leftOut.append(refusal.Message());
        }
    if (!locked.isEmpty()) open += Sql(u" AND SICILNO NOT IN (%1)", locked);
    RefuseLaterEntries(open, exit);
    return open;
}

// Closing it would write its days to his ledger card, and his return would be taxed on them.
void LeaveNothingIn(const EmployeeMonth& month) {
    KeepSumsOnCard(month);
    ExecuteSql(Sql(u"UPDATE PUANTAJ SET DEGER=0, TUTAR=0, NETI=0 WHERE %1 AND TIP<4", month.Condition()));
}

}  // namespace

Leavers FindLeavers(const QString& numbers, TDateTime exit) {
    Leavers leavers;
    const QString open = OpenRowsOf(numbers, exit, leavers.leftOut);
    leavers.count = int(ReadNumber(Sql(u"SELECT COUNT(*) FROM (%1) L", Raw(NumbersOf(open)))));
    return leavers;
}

void RecordExits(BatchRun& run, const QString& numbers, const QuickExit& exit) {
    run.Together([&] {
        QStringList leftOut;
        const QString open = OpenRowsOf(numbers, exit.date, leftOut);
        for (const QString& note : leftOut) run.Note(note);
        if (const CompanyMonth month = CompanyMonth::Current(); exit.date < month.FirstDay())
            run.ForEachEmployee(
                Sql(u"SELECT ISYERI, SICILNO FROM SICILAY WHERE %1 AND SICILNO IN (%2)", month.Condition(),
                    Raw(NumbersOf(open))),
                [&month](const TXQuery& row) { LeaveNothingIn(month.Employee(Text(row, u"SICILNO"))); });
        // The cards last: the selection may be by their exit date.
        for (const QString& table : {u"GIRCIK"_s, u"SICIL"_s})
            ExecuteSql(Sql(u"UPDATE %1 SET CIKISTAR=%2, AYRILIS_KODU=%3, AYRILIS_NEDENI=%4 WHERE %5", Raw(table),
                           SqlDate(exit.date), exit.reasonCode, exit.reason, Raw(open)));
    });
}
