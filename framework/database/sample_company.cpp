#include "framework/database/sample_company.h"

#include "framework/database/database_files.h"
#include "platform/data/driver.h"

namespace {

void RunFile(SqlDriver& driver, const QString& name, std::initializer_list<Variant> parameters = {}) {
    driver.Execute(ReadDatabaseFile(u"sample/%1.sql"_s.arg(name)), parameters);
}

void RunFolder(SqlDriver& driver, const QString& folder) {
    for (const QString& name : DatabaseFilesIn(u"sample/"_s + folder)) driver.Execute(ReadDatabaseFile(name));
}

// All or nothing: half a company opens and then fails in places nobody expects.
template <typename Fill>
void InTransaction(SqlDriver& driver, Fill fill) {
    driver.Begin();
    try {
        fill();
        driver.Commit();
    } catch (...) {
        driver.RollBack();
        throw;
    }
}

}  // namespace

void CreateSampleCompany(SqlDriver& driver) {
    // Another company of the family, or a start that was cut short, may have brought these.
    if (!driver.Execute(u"SELECT SIRA FROM ZELVAR..KUR"_s)->Next())
        InTransaction(driver, [&] { RunFolder(driver, u"family"_s); });
    InTransaction(driver, [&] {
        for (const char16_t* name :
             {u"programs", u"companies", u"company_settings", u"legal_parameters", u"code_tables", u"wage_codes",
              u"employees", u"employee_defaults", u"employee_details", u"employee_months", u"payroll", u"users"}) {
            RunFile(driver, QString::fromUtf16(name));
        }
        RunFolder(driver, u"subjects"_s);
    });
}

void CreateTestCompany(SqlDriver& driver, int year, int month) {
    InTransaction(driver, [&] {
        RunFile(driver, u"test_company"_s, {year, month});
        for (const char16_t* name :
             {u"company_settings", u"legal_parameters", u"employee_defaults", u"employee_months", u"test_payroll"}) {
            RunFile(driver, QString::fromUtf16(name));
        }
    });
}
