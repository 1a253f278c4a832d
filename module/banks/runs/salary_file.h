#pragma once

#include <functional>

#include "module/banks/formats/banka.h"
#include "module/banks/runs/bank_payments.h"

// Writes the payments of the payment run for one bank. An error leaves no incomplete file, and its message names the
// employee.

struct SalaryFileOrder {
    TXQuery& employees;  // a closed query of ISYERI, SICILNO, ADI and SOYADI, in the order of the file
    TInfo info;          // without counts and totals, which are calculated
    bool hidesNames = false;
    std::function<void(const QString&)> progress;
};

struct SalaryFile {
    QString path;  // empty if no file was written
    int count = 0;
    double total = 0;  // in the company's own currency
    std::vector<LeftOutPayment> leftOut;
    QStringList remarks;  // complete sentences for the clerk
};

SalaryFile WriteSalaryFile(TBanka& layout, const SalaryFileOrder& order);
SalaryFile WriteSalaryFileByScript(const QString& scriptPath, const SalaryFileOrder& order);

// Adds values from the database: the current company's name, address and month, the province code if all companies of
// `companyCondition` have the same, and the currency with the number `currency`, if it is above 0.
void CompleteSalaryFileInfo(TInfo& info, const QString& companyCondition, int currency);

// The currency's selling rate on `day`, or the last rate before it.
std::optional<double> SellingRateOn(int currency, TDateTime day);
