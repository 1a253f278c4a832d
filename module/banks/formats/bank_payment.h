#pragma once

#include <array>

#include "platform/runtime/date_time.h"

constexpr int BankSlotCount = 4;

// One of the accounts on an employee's card.
struct BankAccount {
    QString bank, branch, number, iban;
};

// What goes to one account of one employee: a detail line of a salary file.
struct BankPayment {
    QString company, employee;
    QString firstName, lastName;
    QString identityNo, taxNo, address, phone;
    QString jobCode;
    TDateTime entryDate = 0;
    std::array<BankAccount, BankSlotCount> accounts;
    int slot = 1;  // of the account that is paid
    double amount = 0;

    const BankAccount& Account() const { return accounts[size_t(slot - 1)]; }
    QString FullName() const { return firstName + u' ' + lastName; }
};

// "TUTAR_3"
inline QString SlotColumn(QStringView name, int slot) { return name.toString() + u'_' + QString::number(slot); }
