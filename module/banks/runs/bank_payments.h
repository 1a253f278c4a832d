#pragma once

#include <vector>

#include "module/banks/formats/bank_payment.h"

class TDataSet;
class TXQuery;

// A payment that the clerk would expect in the bank's file, but that was left out.
struct LeftOutPayment {
    QString employee, name, why;
};

struct BankPayments {
    std::vector<BankPayment> paid;
    std::vector<LeftOutPayment> leftOut;

    void LeaveOut(const BankPayment& payment, const QString& why);
};

// Reads what the payment run pays these employees at this bank, sorted by employee as in the query, then by account.
// The open query needs ISYERI and SICILNO and is read to its end.
BankPayments ReadBankPayments(TXQuery& employees, const QString& bank);

// A key for the employee in a row with ISYERI and SICILNO. Two keys are equal if the database treats their values as
// equal.
QString EmployeeKey(const TDataSet& row);
// The first function lists the columns of an account on the card, with the IBAN only if the database's version has it.
// The second reads the account from a row with these columns.
QString AccountColumnsOf(int slot);
BankAccount AccountOf(const TDataSet& row, int slot);
