#pragma once

#include <array>

#include "platform/runtime/date_time.h"

constexpr int BankSlotCount = 4;

// One of the accounts on an employee's card.
struct BankAccount {
    QString bank, branch, number, iban;
};

// A payment to one account of an employee, for which the salary file has a detail line.
struct BankPayment {
    QString company, employee;
    QString firstName, lastName;
    QString identityNo, taxNo, address, phone;
    QString jobCode;
    TDateTime entryDate = 0;
    std::array<BankAccount, BankSlotCount> accounts;
    int slot = 1;  // number of the account that is paid, from 1
    double amount = 0;

    const BankAccount& Account() const { return accounts[size_t(slot - 1)]; }
    QString FullName() const { return firstName + u' ' + lastName; }
};

// The name of a column for one of the accounts, such as "TUTAR_3".
inline QString SlotColumn(QStringView name, int slot) { return name.toString() + u'_' + QString::number(slot); }
