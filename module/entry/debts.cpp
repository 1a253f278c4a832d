/*
 * Keeps the account row in BORCTAKIPPH in step with the debts in BORCTAKIP. Both are found by
 * company, employee and deduction, and the debt with the highest INCKEYNO sets the amount owed.
 * The methods read that debt from the table, so a debt must be stored, moved or deleted before the
 * account is updated.
 */
#include "module/entry/debts.h"

#include "framework/data/sql.h"

Raw DebtAccount::Condition() const {
    return {Sql(u"ISYERI = %1 AND SICILNO = %2 AND SIRA_NO = %3", company, employee, deduction)};
}

int DebtAccount::LatestDebtKey() const {
    return int(ReadNumber(Sql(u"SELECT MAX(INCKEYNO) FROM BORCTAKIP WHERE %1", Condition())));
}

bool DebtAccount::HasOpenDebt() const {
    // A placeholder owes nothing, so the balance alone wouldn't reveal it.
    return Balance() > 0 ||
           HasRow(Sql(u"SELECT INCKEYNO FROM BORCTAKIP WHERE INCKEYNO = %1 AND SIRA_AMACLI = 'E'", LatestDebtKey()));
}

void DebtAccount::Clear() const { ExecuteSql(Sql(u"DELETE FROM BORCTAKIPPH WHERE %1", Condition())); }

double DebtAccount::Balance() const {
    return ReadNumber(Sql(u"SELECT SUM(%1) FROM BORCTAKIPPH WHERE %2", Raw(RestOfDebtSql), Condition()));
}

void DebtAccount::UpdateOwedAmount() const {
    // A placeholder (SIRA_AMACLI) only keeps a place in the order of debts and owes nothing: its payroll line is typed.
    const double owed = ReadNumber(
        Sql(u"SELECT CASE WHEN SIRA_AMACLI = 'E' THEN 0 ELSE TOPBORCTUTAR END FROM BORCTAKIP WHERE INCKEYNO = %1",
            LatestDebtKey()));
    // An update leaves the collected amount alone: if 2000 of 5000 was collected and the debt
    // becomes 6000, 4000 remains.
    ExecuteSql(HasRow(Sql(u"SELECT SIRA_NO FROM BORCTAKIPPH WHERE %1", Condition()))
                   ? Sql(u"UPDATE BORCTAKIPPH SET BORCTUT = %1 WHERE %2", owed, Condition())
                   : Sql(u"INSERT INTO BORCTAKIPPH (ISYERI, SICILNO, SIRA_NO, BORCTUT, ALACAKTUT) VALUES (%1, %2, %3, "
                         "%4, 0)",
                         company, employee, deduction, owed));
}

void DebtAccount::MoveTo(int newDeduction) const {
    // Afterwards Condition() still names the old deduction, where no account is left. The next
    // call therefore creates a new one there if an earlier debt exists.
    ExecuteSql(Sql(u"UPDATE BORCTAKIPPH SET SIRA_NO = %1 WHERE %2", newDeduction, Condition()));
    ReturnToEarlierDebt();
}

void DebtAccount::ReturnToEarlierDebt() const {
    if (LatestDebtKey() == 0) return;
    UpdateOwedAmount();
    // Needs the owed amount that was just written; copying it makes the balance 0.
    ExecuteSql(Sql(u"UPDATE BORCTAKIPPH SET ALACAKTUT = BORCTUT WHERE %1", Condition()));
}

// The subquery uses the alias L itself, so `debtAlias` must be a different one.
Raw LatestDebtCondition(QStringView debtAlias) {
    return {
        Sql(u"%1.INCKEYNO = (SELECT MAX(L.INCKEYNO) FROM TBLBORCTAKIP L WHERE L.ISYERI = %1.ISYERI AND L.SICILNO = "
            "%1.SICILNO AND L.SIRA_NO = %1.SIRA_NO)",
            Raw(debtAlias.toString()))};
}
