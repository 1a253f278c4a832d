/*
 * Matches the payment run with the employees that the caller chose, and sorts their amounts into
 * payments for one bank and payments left out with a reason. ReadBankPayments loads the whole run
 * into a map under EmployeeKey and takes out the row of each employee in the query. Add then
 * splits that row into one payment per account. Employees without a row in the run are passed
 * over.
 */
#include "module/banks/runs/bank_payments.h"

#include <map>

#include "framework/data/sql.h"
#include "framework/foundation/amounts.h"
#include "module/common/parameter_row.h"
#include "module/common/payroll_numbers.h"
#include "module/common/payroll_settings.h"
#include "module/common/row_texts.h"

namespace {

struct PaymentRunRow {
    BankPayment payee;
    std::array<double, BankSlotCount> amounts{};
};

std::map<QString, PaymentRunRow> ReadPaymentRun() {
    QStringList accounts;
    for (int slot = 1; slot <= BankSlotCount; ++slot) accounts.append(AccountColumnsOf(slot));
    std::map<QString, PaymentRunRow> rows;
    // TUTAR_1 to TUTAR_4 are spelled out while the account columns follow BankSlotCount, so a
    // change of that count must change this text too.
    for (const TXQuery& row : Rows(TXQuery::SQLWithNoLock(
             Sql(u"SELECT SICIL.ISYERI, SICIL.SICILNO, ADI, SOYADI, MERNISNO, YABANCIKIMLIKNO, VERGINO, ADRES, TEL, "
                 u"MESLEGI, GIRISTAR, %1, TUTAR_1, TUTAR_2, TUTAR_3, TUTAR_4 FROM BANKA, SICIL WHERE "
                 "SICIL.ISYERI=BANKA.ISYERI AND SICIL.SICILNO=BANKA.SICILNO",
                 Raw(accounts.join(u", ")))))) {
        PaymentRunRow& kept = rows[EmployeeKey(row)];
        kept.payee = {.company = Text(row, u"ISYERI"),
                      .employee = Text(row, u"SICILNO"),
                      .firstName = Text(row, u"ADI"),
                      .lastName = Text(row, u"SOYADI"),
                      .identityNo = IdentityNumberOf(row),
                      .taxNo = Text(row, u"VERGINO"),
                      .address = Text(row, u"ADRES"),
                      .phone = Text(row, u"TEL"),
                      .jobCode = Text(row, u"MESLEGI"),
                      .entryDate = row.FieldByName(u"GIRISTAR")->AsDateTime()};
        for (int slot = 1; slot <= BankSlotCount; ++slot) {
            kept.amounts[size_t(slot - 1)] = Amount(row, SlotColumn(u"TUTAR", slot));
            kept.payee.accounts[size_t(slot - 1)] = AccountOf(row, slot);
        }
    }
    return rows;
}

void Add(BankPayments& payments, const PaymentRunRow& row, const QString& bank) {
    for (int slot = 1; slot <= BankSlotCount; ++slot) {
        const double amount = row.amounts[size_t(slot - 1)];
        // Amounts that round to nothing are dropped without a report, so 0.004 is skipped and
        // 0.006 is kept. The payment keeps the unrounded amount.
        if (amount == 0 || RoundDecimal(amount, 2) == 0) continue;
        BankPayment payment = row.payee;
        payment.slot = slot;
        payment.amount = amount;
        const BankAccount& account = payment.Account();
        // The order of these checks matters. Without a bank code it is unknown whose payment this
        // is, so it is reported for whichever bank was chosen. Payments of other banks are then
        // skipped silently, before their amount or account number could be reported here.
        if (account.bank.isEmpty())
            payments.LeaveOut(payment, u"%1. hesabının banka kodu girilmemiş (75 numaralı program)"_s.arg(slot));
        else if (!SameName(account.bank, bank) && CompareAsDatabase(account.bank, bank) != 0)
            continue;
        else if (amount < 0)
            payments.LeaveOut(payment, u"tutar eksi"_s);
        else if (account.number.isEmpty() && account.iban.isEmpty())
            payments.LeaveOut(payment, u"banka hesap numarası girilmemiş (75 numaralı program)"_s);
        else
            payments.paid.push_back(std::move(payment));
    }
}

}  // namespace

void BankPayments::LeaveOut(const BankPayment& payment, const QString& why) {
    leftOut.push_back(
        {payment.employee, payment.FullName(), why + u" ("_s + FormatFloatText(payment.amount, 2) + u')'});
}

BankPayments ReadBankPayments(TXQuery& employees, const QString& bank) {
    std::map<QString, PaymentRunRow> run = ReadPaymentRun();
    BankPayments payments;
    // Removes each employee's row from the run, so that nobody is paid twice.
    for (const TXQuery& employee : Rows(employees))
        if (const auto row = run.extract(EmployeeKey(employee))) Add(payments, row.mapped(), bank);
    return payments;
}

// The line break keeps the two parts apart: without it, company 1 with employee 23 and company 12
// with employee 3 would share the key 123.
QString EmployeeKey(const TDataSet& row) {
    return DatabaseKey(Text(row, u"ISYERI")) + u'\n' + DatabaseKey(Text(row, u"SICILNO"));
}

QString AccountColumnsOf(int slot) {
    QStringList columns{SlotColumn(u"BANKA", slot), SlotColumn(u"SUBE", slot), SlotColumn(u"HESAP", slot)};
    if (IsVersionAtLeast4014()) columns.append(SlotColumn(u"IBAN", slot));
    return columns.join(u", ");
}

BankAccount AccountOf(const TDataSet& row, int slot) {
    const auto text = [&](QStringView name) {
        // A query on an older database has no IBAN column, so a missing field gives an empty text
        // instead of an error.
        const TField* field = row.FindField(SlotColumn(name, slot));
        return field ? field->AsString().trimmed() : QString();
    };
    return {.bank = text(u"BANKA"), .branch = text(u"SUBE"), .number = text(u"HESAP"), .iban = text(u"IBAN")};
}
