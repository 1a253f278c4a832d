/*
 * Runs SQL templates from files, with the new company's values put in by `Sql`, to set up a
 * company. CreateCompany first makes sure that the shared rows exist, in a transaction of their
 * own, and then adds the company in a second one. A failure in the second therefore leaves the
 * shared rows in place.
 */
#include "framework/database/new_company.h"

#include "framework/database/database_files.h"
#include "framework/foundation/sql_text.h"
#include "platform/data/driver.h"

namespace {

QString ReadStartFile(QStringView name) { return ReadDatabaseFile(u"start/%1.sql"_s.arg(name)); }
bool HasRows(SqlDriver& driver, const QString& select) { return driver.Execute(select)->Next(); }

}  // namespace

void AddSharedDatabaseRows(SqlDriver& driver, const std::function<void()>& addMore) {
    // One row in this table counts as proof that the whole set is there, so `addMore` is skipped
    // too.
    if (HasRows(driver, u"SELECT SIRA FROM ZELVAR..KUR"_s)) return;
    InTransaction(driver, [&] {
        driver.Execute(ReadStartFile(u"family"));
        if (addMore) addMore();
    });
}

void AddSharedLists(SqlDriver& driver) {
    driver.Execute(ReadStartFile(u"programs"));
    driver.Execute(ReadStartFile(u"code_lists"));
}

void AddSettingsAndLegalParameters(SqlDriver& driver, const QString& company) {
    driver.Execute(Sql(ReadStartFile(u"company_settings"), company));
    driver.Execute(Sql(ReadStartFile(u"legal_parameters"), company));
}

void CreateCompany(SqlDriver& driver, const NewCompany& company) {
    AddSharedDatabaseRows(driver);
    // Read before the transaction, so that the lists added below cannot change the answer.
    const bool isFirst = !HasRows(driver, u"SELECT MODUL_NO FROM PMODUL"_s);
    InTransaction(driver, [&] {
        if (isFirst) {
            AddSharedLists(driver);
            driver.Execute(Sql(ReadStartFile(u"first_company"), company.title));
        }
        // The template takes these values by position, %1 for the code to %8 for the head office
        // letter, so their order must match the file.
        driver.Execute(Sql(ReadStartFile(u"company"), company.code, company.title, company.year, company.month,
                           company.user, company.storedUserName, company.storedPassword,
                           company.isHeadOffice ? u"E"_s : u"H"_s));
        const CompanyAddress& address = company.address;
        // An UPDATE adds no row, so the company's row must exist by now.
        driver.Execute(
            Sql(u"UPDATE TBLSIRKET SET CADDE=%1, SOKAK=%2, KAPINO=%3, POSTAKODU=%4, ILCE=%5, IL=%6, TELEFON=%7 "
                "WHERE ISYERI=%8",
                address.street, address.sideStreet, address.building, address.postalCode, address.district,
                address.province, address.telephone, company.code));
        AddSettingsAndLegalParameters(driver, company.code);
        driver.Execute(Sql(ReadStartFile(u"wage_code"), company.code));
    });
}
