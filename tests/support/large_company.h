#pragma once

#include <QString>

class SqlDriver;
struct puantaj_record;

// More rows like those that meet the condition, with other values in some columns: "SICILNO,AY" and "'1002',2".
void CopyRows(SqlDriver& driver, const QString& table, const QString& replaced, const QString& values,
              const QString& where);

// A company of any size and age is made of company 01 of the sample or the test company: first its past, then the
// people.

// So many months before the current one, each with its wage codes and legal parameters. Everybody has in each of
// them the lines of the current month, and employee 1001 these totals: enough to measure with, not to check a year's
// tax against.
void AddHistory(SqlDriver& driver, int months, const puantaj_record* totals = nullptr);

// Copies of employee 1001 with all his months, numbered from FirstCopy on.
constexpr int FirstCopy = 200'000;
void AddEmployees(SqlDriver& driver, int copies);

// The rows that a calculation of January 2023 begins with, read by the driver alone.
void ReadBareMonth(SqlDriver& driver, const QString& employee);
