#pragma once

#include <QString>

class SqlDriver;
struct puantaj_record;

// Copies the rows that meet the condition `where`, with other values in some columns. For example, `replaced` is
// "SICILNO,AY" and `values` is "'1002',2".
void CopyRows(SqlDriver& driver, const QString& table, const QString& replaced, const QString& values,
              const QString& where);

// These functions enlarge company 01 of the sample or of the test company. Add its history first, then the employees.

// Adds `months` months before the current one, each with its wage codes and legal parameters. In each of them, all
// employees have the payroll lines of the current month, and employee 1001 has `totals`. That is enough to measure
// speed, but not to check a year's tax.
void AddHistory(SqlDriver& driver, int months, const puantaj_record* totals = nullptr);

// Copies employee 1001 with all his months. The copies are numbered from FirstCopy on.
constexpr int FirstCopy = 200'000;
void AddEmployees(SqlDriver& driver, int copies);

// Reads the rows with which a calculation of January 2023 begins, using only the database driver.
void ReadBareMonth(SqlDriver& driver, const QString& employee);
