#include "framework/database/sample_company.h"

#include "framework/database/database_files.h"
#include "framework/database/new_company.h"
#include "framework/database/sample_books.h"
#include "platform/data/driver.h"

namespace {

void RunFile(SqlDriver& driver, const QString& name, std::initializer_list<Variant> parameters = {}) {
    driver.Execute(ReadDatabaseFile(u"sample/%1.sql"_s.arg(name)), parameters);
}

void RunFolder(SqlDriver& driver, const QString& folder) {
    for (const QString& name : DatabaseFilesIn(u"sample/"_s + folder)) driver.Execute(ReadDatabaseFile(name));
}

}  // namespace

void CreateSampleCompany(SqlDriver& driver) {
    AddFamilyRows(driver, [&] { RunFolder(driver, u"family"_s); });
    InTransaction(driver, [&] {
        AddSharedLists(driver);
        RunFile(driver, u"companies"_s);
        for (const QString& company : {u"01"_s, u"02"_s}) AddSettingsAndLaw(driver, company);
        for (const char16_t* name : {u"code_tables", u"wage_codes", u"employees", u"employee_defaults",
                                     u"employee_details", u"employee_months", u"payroll", u"users"}) {
            RunFile(driver, QString::fromUtf16(name));
        }
        RunFolder(driver, u"subjects"_s);
    });
}

void CreateSampleBooks(SqlDriver& books) {
    if (books.Execute(u"SELECT HESAP_KODU FROM TBLMUPLAN"_s)->Next()) return;
    InTransaction(books, [&] { RunFile(books, u"books"_s); });
}

void UseSampleBooks(SqlDriver& company, const QString& database) {
    company.Execute(u"UPDATE TBLKODPRM SET ENTEGRE_DB_NAME = ?, MUHENTEG = 1, MUHCEVRIMICI = 1"_s,
                    std::vector<Variant>{database});
}

void CreateTestCompany(SqlDriver& driver, int year, int month) {
    InTransaction(driver, [&] {
        RunFile(driver, u"test_company"_s, {year, month});
        AddSettingsAndLaw(driver, u"01"_s);
        for (const char16_t* name : {u"employee_defaults", u"employee_months", u"test_payroll"})
            RunFile(driver, QString::fromUtf16(name));
    });
}
