#pragma once

#include <QString>

class SqlDriver;

// Fills a database with the chart of accounts on which the sample companies book their payroll, unless it has one.
void CreateSampleBooks(SqlDriver& books);
// Lets the sample companies write finished vouchers into the accounting database with the name `database`.
void UseSampleBooks(SqlDriver& company, const QString& database);
