#pragma once

#include "framework/foundation/sql_text.h"

// An employee's debt and its account: what he owes by one deduction, and what has been collected of it. A new debt may
// follow one that is repaid. Then it takes over the account, and the old one stays as a record.
struct DebtAccount {
    QString company;
    QString employee;
    int deduction = 0;

    Raw Condition() const;
    int LatestDebtKey() const;  // its INCKEYNO, 0 when there is none
    // One that is repaid gives way to a new one.
    bool HasOpenDebt() const;
    void Clear() const;  // its debts stay
    double Balance() const;
    // After its latest debt was stored: it owes what that says.
    void UpdateOwedAmount() const;
    // What was collected stays with a debt that gets another deduction.
    void MoveTo(int newDeduction) const;
    // After its latest debt has gone: the one before that had been repaid.
    void ReturnToEarlierDebt() const;
};

// Whether the debt with this alias is the one that its account tells of.
Raw LatestDebtCondition(QStringView debtAlias);
