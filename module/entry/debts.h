#pragma once

#include "framework/foundation/sql_text.h"

// The rest of a debt that an employee still owes, in SQL. The collected amount (ALACAKTUT) can be negative after the
// company went back to an earlier month. It then counts as 0.
inline const QString RestOfDebtSql = u"(BORCTUT - CASE WHEN ALACAKTUT > 0 THEN ALACAKTUT ELSE 0 END)"_s;

// The account of an employee's debt: what he owes through one deduction, and what has been collected of it. When a new
// debt follows a repaid one, it takes over the account; the old debt stays on record.
struct DebtAccount {
    QString company;
    QString employee;
    int deduction = 0;

    Raw Condition() const;
    int LatestDebtKey() const;  // 0 without a debt
    // Whether the latest debt is not repaid yet or a placeholder (SIRA_AMACLI). Otherwise a new debt may take over the
    // account.
    bool HasOpenDebt() const;
    void Clear() const;  // deletes the account, not its debts
    double Balance() const;
    // To be called after the latest debt was stored: writes its amount into the account.
    void UpdateOwedAmount() const;
    // Moves the account, with what was collected, when its debt gets another deduction.
    void MoveTo(int newDeduction) const;
    // To be called after the latest debt was deleted or moved: the debt before it gets the account back, as fully
    // repaid.
    void ReturnToEarlierDebt() const;
};

// Condition for the latest debt of a deduction, which is the one that the account belongs to. `debtAlias` stands for
// BORCTAKIP in the statement.
Raw LatestDebtCondition(QStringView debtAlias);
