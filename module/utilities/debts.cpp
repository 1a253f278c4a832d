/*
 * Keeps an employee's debts in BORCTAKIP in step with their account in BORCTAKIPPH, where BORCTUT
 * is owed and ALACAKTUT collected. Callers change the debt first and then call FollowDebt or
 * MoveTo to adjust the account.
 */
#include "module/utilities/debts.h"

#include "framework/data/sql.h"

Raw DebtAccount::Condition() const {
    return {Sql(u"ISYERI = %1 AND SICILNO = %2 AND SIRA_NO = %3", company, employee, deduction)};
}

bool DebtAccount::HasDebt() const { return HasRow(Sql(u"SELECT INCKEYNO FROM BORCTAKIP WHERE %1", Condition())); }

bool DebtAccount::IsTaken() const {
    // An entry that only keeps a place has no balance, so it needs its own check.
    return Balance() > 0 || HasRow(Sql(u"SELECT INCKEYNO FROM BORCTAKIP WHERE %1 AND SIRA_AMACLI = 'E'", Condition()));
}

void DebtAccount::Clear() const {
    ExecuteSql(Sql(u"DELETE FROM BORCTAKIP WHERE %1", Condition()));
    ExecuteSql(Sql(u"DELETE FROM BORCTAKIPPH WHERE %1", Condition()));
}

double DebtAccount::Balance() const {
    return ReadNumber(Sql(u"SELECT SUM(BORCTUT - ALACAKTUT) FROM BORCTAKIPPH WHERE %1", Condition()));
}

void DebtAccount::FollowDebt() const {
    if (!HasDebt()) return ExecuteSql(Sql(u"DELETE FROM BORCTAKIPPH WHERE %1", Condition()));
    // One that only keeps a place in the order owes nothing: its line is typed.
    const double owed = ReadNumber(Sql(
        u"SELECT SUM(CASE WHEN SIRA_AMACLI = 'E' THEN 0 ELSE TOPBORCTUTAR END) FROM BORCTAKIP WHERE %1", Condition()));
    // The update leaves ALACAKTUT alone. If 300 of 1000 was collected and the debt rises to 1200,
    // the balance becomes 900.
    ExecuteSql(HasRow(Sql(u"SELECT SIRA_NO FROM BORCTAKIPPH WHERE %1", Condition()))
                   ? Sql(u"UPDATE BORCTAKIPPH SET BORCTUT = %1 WHERE %2", owed, Condition())
                   : Sql(u"INSERT INTO BORCTAKIPPH (ISYERI, SICILNO, SIRA_NO, BORCTUT, ALACAKTUT) VALUES (%1, %2, %3, "
                         "%4, 0)",
                         company, employee, deduction, owed));
}

void DebtAccount::MoveTo(int other) const {
    // If a debt is still stored under the old deduction, the account stays there and is only
    // brought up to date.
    if (HasDebt()) return FollowDebt();
    ExecuteSql(Sql(u"UPDATE BORCTAKIPPH SET SIRA_NO = %1 WHERE %2", other, Condition()));
}
