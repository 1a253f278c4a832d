#pragma once

#include "framework/foundation/sql_text.h"

// An employee's debt and its account: what he owes by one deduction, and what has been collected of it.
struct DebtAccount {
    QString company;
    QString employee;
    int deduction = 0;

    Raw Condition() const;
    bool HasDebt() const;
    // One that is repaid gives way to a new one.
    bool IsTaken() const;
    void Clear() const;  // with its debt
    double Balance() const;
    // After its debt was stored or deleted: it owes what that says, and goes with it.
    void FollowDebt() const;
    // What was collected stays with a debt that gets another deduction.
    void MoveTo(int other) const;
};
