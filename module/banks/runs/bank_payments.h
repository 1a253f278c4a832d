#pragma once

#include <vector>

#include "module/banks/formats/bank_payment.h"

class TDataSet;
class TXQuery;

// Money of the payment run that one would look for in a bank's file, and that isn't in it.
struct LeftOutPayment {
    QString employee, name, why;
};

struct BankPayments {
    std::vector<BankPayment> paid;
    std::vector<LeftOutPayment> leftOut;

    void LeaveOut(const BankPayment& payment, const QString& why);
};

// What the run has for these employees at that bank: in their order, and each one's in the order of his accounts. The
// open query has ISYERI and SICILNO, and is read to its end.
BankPayments ReadBankPayments(TXQuery& employees, const QString& bank);

// Of a row with ISYERI and SICILNO; equal where the database finds them equal.
QString EmployeeKey(const TDataSet& row);
// The columns of an account on the card, as far as the database's version has them, and the account in a row of them.
QString AccountColumnsOf(int slot);
BankAccount AccountOf(const TDataSet& row, int slot);
