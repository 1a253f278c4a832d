#pragma once

#include <functional>

#include "module/banks/formats/banka.h"
#include "module/banks/runs/bank_payments.h"

// Writes what the payment run has for one bank. The file appears whole or not at all; an error names the employee.

struct SalaryFileOrder {
    TXQuery& employees;  // closed; selects ISYERI, SICILNO, ADI and SOYADI in the order of the file
    TInfo info;          // without counts and totals
    bool hidesNames = false;
    std::function<void(const QString&)> progress;
};

struct SalaryFile {
    QString path;  // empty where none is written
    int count = 0;
    double total = 0;  // in the company's own money
    std::vector<LeftOutPayment> leftOut;
    QStringList remarks;  // whole sentences
};

SalaryFile WriteSalaryFile(TBanka& layout, const SalaryFileOrder& order);
SalaryFile WriteSalaryFileByScript(const QString& scriptPath, const SalaryFileOrder& order);

// Adds what the database knows: of the current company, of the province of the companies that meet the condition, and
// of the currency of that number, if it is above 0.
void CompleteSalaryFileInfo(TInfo& info, const QString& companyCondition, int currency);

// The selling rate of that day, or of the last one before it that has one.
std::optional<double> SellingRateOn(int currency, TDateTime day);
