#pragma once

class SqlDriver;

// Fills an empty company database, and the database that all companies share, with two companies, their employees, the
// entered month January 2025 and the legal parameters since 2021. The rows are the SQL files in `sample/`.
void CreateSampleCompany(SqlDriver& driver);

// The least that a payroll calculation needs: company 01 with employee 1001, who earns 30,000 gross for 30 days, and
// the same legal parameters.
void CreateTestCompany(SqlDriver& driver, int year = 2023, int month = 1);
