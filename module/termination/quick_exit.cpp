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

QString EmployeeNumbersSql(const QString& condition) {
    return Sql(u"SELECT SICILNO FROM GIRCIK WHERE %1 UNION SELECT SICILNO FROM SICIL WHERE %1", Raw(condition));
}

void RefuseLaterEntries(const QString& open, TDateTime exit) {
    QStringList late;
    for (const TXQuery& row :
         Rows(EmployeeNumbersSql(open + Sql(u" AND GIRISTAR>%1", SqlDate(exit))) + u" ORDER BY 1"_s))
        late.append(Text(row, u"SICILNO"));
    if (late.isEmpty()) return;
    RaiseWarning(u"Kimsenin çıkışı yapılmadı. Ayrılış tarihi şu personelin giriş tarihinden önce: "_s +
                 EmployeeListText(late));
}

// The condition for the rows without an exit date that the exit will close, for cards and history alike.
QString OpenRowsCondition(const QString& numbersSql, TDateTime exit, QStringList& skippedEmployees) {
    const QString company = CurrentCompany();
    QString open = Sql(u"ISYERI=%1 AND SICILNO IN (%2) AND CIKISTAR IS NULL", company, Raw(numbersSql));
    QStringList locked;
    for (const TXQuery& row : Rows(EmployeeNumbersSql(open))) try {
            DemandUnlockedCard(company, Text(row, u"SICILNO"));
        } catch (const EZelvarWarning& refusal) {
            locked.append(Text(row, u"SICILNO"));
            skippedEmployees.append(refusal.Message());
        }
    if (!locked.isEmpty()) open += Sql(u" AND SICILNO NOT IN (%1)", locked);
    RefuseLaterEntries(open, exit);
    return open;
}

// Clears the month's pay of an employee who left before it. Otherwise closing the month would write its days to his
// ledger card, and he would be taxed on them if he returned.
void ClearPayOf(const EmployeeMonth& month) {
    CopyLastMonthToCard(month);
    ExecuteSql(Sql(u"UPDATE PUANTAJ SET DEGER=0, TUTAR=0, NETI=0 WHERE %1 AND TIP<4", month.Condition()));
}

}  // namespace

Leavers FindLeavers(const QString& numbersSql, TDateTime exit) {
    Leavers leavers;
    const QString open = OpenRowsCondition(numbersSql, exit, leavers.skippedEmployees);
    leavers.count = int(ReadNumber(Sql(u"SELECT COUNT(*) FROM (%1) L", Raw(EmployeeNumbersSql(open)))));
    return leavers;
}

void RecordExits(BatchRun& run, const QString& numbersSql, const QuickExit& exit) {
    run.Together([&] {
        QStringList skippedEmployees;
        const QString open = OpenRowsCondition(numbersSql, exit.date, skippedEmployees);
        for (const QString& note : skippedEmployees) run.Note(note);
        if (const CompanyMonth month = CompanyMonth::Current(); exit.date < month.FirstDay())
            run.ForEachEmployee(Sql(u"SELECT ISYERI, SICILNO FROM SICILAY WHERE %1 AND SICILNO IN (%2)",
                                    month.Condition(), Raw(EmployeeNumbersSql(open))),
                                [&month](const TXQuery& row) { ClearPayOf(month.Employee(Text(row, u"SICILNO"))); });
        // Updates the cards last, since the selection may depend on their exit date.
        for (const QString& table : {u"GIRCIK"_s, u"SICIL"_s})
            ExecuteSql(Sql(u"UPDATE %1 SET CIKISTAR=%2, AYRILIS_KODU=%3, AYRILIS_NEDENI=%4 WHERE %5", Raw(table),
                           SqlDate(exit.date), exit.reasonCode, exit.reason, Raw(open)));
    });
}
