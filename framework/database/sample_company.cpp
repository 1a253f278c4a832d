/*
 * Fills databases with example data by running SQL files in a fixed order. The full sample and the
 * smaller test company share some files and take their settings and legal parameters from the same
 * helper as real companies. The accounting database is filled separately and then linked to the
 * companies.
 */
#include "framework/database/sample_company.h"

#include "framework/database/database_files.h"
#include "framework/database/new_company.h"
#include "framework/database/sample_books.h"
#include "platform/data/driver.h"

namespace {

void RunSampleFile(SqlDriver& driver, const QString& name, std::initializer_list<Variant> parameters = {}) {
    driver.Execute(ReadDatabaseFile(u"sample/%1.sql"_s.arg(name)), parameters);
}

// The listed names already serve as paths for ReadDatabaseFile, so no folder or extension is added
// here.
void RunSampleFolder(SqlDriver& driver, const QString& folder) {
    for (const QString& name : ListDatabaseFiles(u"sample/"_s + folder)) driver.Execute(ReadDatabaseFile(name));
}

}  // namespace

void CreateSampleCompany(SqlDriver& driver) {
    // The family files run only if the shared rows were still absent, and are stored together with
    // them.
    AddSharedDatabaseRows(driver, [&] { RunSampleFolder(driver, u"family"_s); });
    InTransaction(driver, [&] {
        AddSharedLists(driver);
        RunSampleFile(driver, u"companies"_s);
        for (const QString& company : {u"01"_s, u"02"_s}) AddSettingsAndLegalParameters(driver, company);
        for (const char16_t* name : {u"code_tables", u"wage_codes", u"employees", u"employee_defaults",
                                     u"employee_details", u"employee_months", u"payroll", u"users"}) {
            RunSampleFile(driver, QString::fromUtf16(name));
        }
        RunSampleFolder(driver, u"subjects"_s);
    });
}

void CreateSampleBooks(SqlDriver& books) {
    if (books.Execute(u"SELECT HESAP_KODU FROM TBLMUPLAN"_s)->Next()) return;
    InTransaction(books, [&] { RunSampleFile(books, u"books"_s); });
}

void UseSampleBooks(SqlDriver& company, const QString& database) {
    // Without a WHERE clause this changes the rows of all companies present, but not rows added
    // later.
    company.Execute(u"UPDATE TBLKODPRM SET ENTEGRE_DB_NAME = ?, MUHENTEG = 1, MUHCEVRIMICI = 1"_s,
                    std::vector<Variant>{database});
}

void CreateTestCompany(SqlDriver& driver, int year, int month) {
    InTransaction(driver, [&] {
        // Year and month are bound in this order to the file's parameters.
        RunSampleFile(driver, u"test_company"_s, {year, month});
        AddSettingsAndLegalParameters(driver, u"01"_s);
        for (const char16_t* name : {u"employee_defaults", u"employee_months", u"test_payroll"})
            RunSampleFile(driver, QString::fromUtf16(name));
    });
}
