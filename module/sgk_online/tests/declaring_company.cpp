/*
 * Prepares the payroll data that the SGK tests declare from: company 01 with employee 1001, from
 * whom further employees and a second company are copied. Fill runs as the callback given to
 * PayrollDesktop, and the other methods then change single tables. A copy takes the rows as they
 * stand at that moment, so the order of calls matters: Hire and AddCompany hand on what was
 * changed in their source before the call, and a later change to the source does not reach the
 * copy.
 */
#include "module/sgk_online/tests/declaring_company.h"

#include "framework/foundation/folders.h"
#include "framework/foundation/sql_text.h"
#include "module/common/stored_password.h"
#include "module/period/month_transfer.h"
#include "platform/services/settings_registry.h"

namespace {

void Fill(SqlDriver& driver, int year, int month) {
    CreateTestCompany(driver, year, month);
    // The parameter rows carry 2023. For a year before 2021 they are relabelled to the requested
    // year, and TBLGLOB to the month as well.
    if (year < 2021) {
        driver.Execute(Sql(u"UPDATE TBLGLOB SET YIL = %1, AY = %2 WHERE YIL = 2023 AND AY = 1", year, month));
        driver.Execute(Sql(u"UPDATE TBLGELIR SET YIL = %1 WHERE YIL = 2023", year));
    }
    // None of these updates has a WHERE, so they reach all rows present now, and later copies of
    // 1001 inherit the values.
    driver.Execute(
        u"UPDATE TBLSIRKET SET MERKEZ = 'E', SSK_SEKTOR = '2', SSK_MESLEK = '4711', SSK_SUBE = '0102', SSK_DOSYANO = "
        "'1234567', SSK_IL = '034', SSK_ILCE = '16', SSK_NO = '89', V_HESAPNO = '6340000019', ISKODU = 4, CADDE = 'ANA "
        "CADDE', SOKAK = 'ARA SOKAK', KAPINO = '5', ILCE = 'KARTAL', IL = 'İSTANBUL', IZINYIL = 0; "
        "UPDATE TBLSICIL SET SSK_NO = '34 01234567890', MESLEGI = '2411.02', GIRISTAR = '2005-09-01'; "
        "UPDATE TBLSICILAY SET SSKBELGE = '01', SSKKANUN = '05510', K5763_M24_TERKIN = 'E'"_s);
    const char16_t* items[] = {u"2, 'B', '', 'H', 'H'", u"3, 'G', 'I', 'H', 'E'", u"4, 'G', 'N', 'E', 'E'",
                               u"5, 'G', 'N', 'A', 'E'", u"6, 'G', 'N', 'I', 'E'"};
    // The first character of each string is the SIRA_NO and is reused below as the key in KYKM_AD,
    // so it has to stay a single digit. The numbers 2 to 6 match Bonus to Notional in Item.
    for (const QStringView item : items) {
        CopyRows(driver, u"TBLHESAPDET"_s, u"SIRA_NO,CARPAN,SSK_GUN,MADEN,UCRETEDAHIL"_s, item.toString(),
                 u"SIRA_NO = 1"_s);
        driver.Execute(u"INSERT INTO KYKM_AD (TIP, SIRA_NO, KYKM_ADI) VALUES (1, %1, 'KALEM')"_s.arg(item.front()));
    }
}

}  // namespace

// The lambda captures year and month by value, so it does not depend on the constructor's
// parameters when the base class calls it.
DeclaringCompany::DeclaringCompany(int year, int month)
    : PayrollDesktop([=](SqlDriver& driver) { Fill(driver, year, month); }) {
    Company->MerkezMi = true;
    Company.Database.LogIn(u"01"_s, true);
}

// Deleting first lets a number be hired again without duplicate rows. `month` is pasted in as raw
// SQL assignments. With 15 days the wage row gets 15,000.
void DeclaringCompany::Hire(const QString& number, const QString& month, int days) {
    for (const QString& table : {u"TBLSICIL"_s, u"TBLSICILEK"_s, u"TBLSICILAY"_s, u"TBLGIRCIK"_s}) {
        Change(Sql(u"DELETE FROM %1 WHERE SICILNO = %2", Raw(table), number));
        CopyRows(Driver(), table, u"SICILNO"_s, Sql(u"%1", number), u"SICILNO = '1001'"_s);
    }
    if (!month.isEmpty()) Change(Sql(u"UPDATE TBLSICILAY SET %1 WHERE SICILNO = %2", Raw(month), number));
    Pay(number, Wage, days, days * 1000);
}

// Copies the wage row of 1001 and replaces four columns. The others, such as AY, keep the values
// of that row.
void DeclaringCompany::Pay(const QString& number, Item item, double days, double amount) {
    CopyRows(Driver(), u"TBLPUANTAJ"_s, u"SICILNO,SIRA_NO,DEGER,TUTAR"_s,
             Sql(u"%1, %2, %3, %4", number, int(item), days, amount), u"SICILNO = '1001' AND SIRA_NO = 1"_s);
}

void DeclaringCompany::SetEmployment(const QString& number, const QString& entry, const QString& exit,
                                     const QString& reason) {
    // TBLGIRCIK is rebuilt from the updated TBLSICIL row, so both tables hold the same dates. An
    // empty exit becomes NULL, which means still employed.
    Change(
        Sql(u"UPDATE TBLSICIL SET GIRISTAR = %2, BUNYE_GIRTAR = %2, CIKISTAR = NULLIF(%3, ''), AYRILIS_KODU = %4 WHERE "
            "SICILNO = %1; DELETE FROM TBLGIRCIK WHERE SICILNO = %1; INSERT INTO TBLGIRCIK (ISYERI, SICILNO, GIRISTAR, "
            "CIKISTAR, AYRILIS_KODU) SELECT ISYERI, SICILNO, GIRISTAR, CIKISTAR, AYRILIS_KODU FROM TBLSICIL WHERE "
            "SICILNO = %1",
            number, entry, exit, reason));
}

// `days` is stored as given and not derived from the dates. Callers keep them in step: 3 to 8
// April is 5.
void DeclaringCompany::AddUnpaidLeave(const QString& number, const QString& from, const QString& back, int days,
                                      const QString& reason) {
    Change(Sql(
        u"INSERT INTO TBLSICIZIN (ISYERI, SICILNO, BASTAR, BITTAR, ISGUNU, NEDENKODU, IZINNEDKOD) VALUES ('01', %1, "
        "%2, %3, %4, 'E', %5)",
        number, from, back, days, reason));
}

// Employees hired before this call are copied to company 02 too.
void DeclaringCompany::AddCompany() {
    for (const QString& table :
         {u"TBLSIRKET"_s, u"TBLKODPRM"_s, u"TBLGLOB"_s, u"TBLGELIR"_s, u"TBLHESAP"_s, u"TBLHESAPDET"_s, u"TBLSICIL"_s,
          u"TBLSICILEK"_s, u"TBLSICILAY"_s, u"TBLGIRCIK"_s, u"TBLPUANTAJ"_s}) {
        Change(Sql(u"DELETE FROM %1 WHERE ISYERI = '02'", Raw(table)));
        CopyRows(Driver(), table, u"ISYERI"_s, u"'02'"_s, u"ISYERI = '01'"_s);
    }
    Change(
        u"UPDATE TBLSIRKET SET MERKEZ = 'H', SSK_DOSYANO = '7654321' WHERE ISYERI = '02'; "
        "UPDATE TBLPUANTAJ SET TUTAR = 40000 WHERE ISYERI = '02'"_s);
}

void DeclaringCompany::CloseMonth() {
    BatchRun run(MonthTransferJob());
    SirketDevret(run, CompanyMonth::Current(), NewLines::ThirtyDays, GirisCikisAyri());
}

// `words` is taken by value because it is converted in place before it is stored.
void DeclaringCompany::GiveCredentials(const QString& company, QString words) {
    ConvertStoredPassword(words, true);
    Change(Sql(u"UPDATE TBLKODPRM SET YEDEK2 = %1 WHERE ISYERI = %2", words, company));
}

void DeclaringCompany::SetInstallationSetting(const QString& setting, const QString& value) {
    RegistryKey::Create(RegistryRoot::Machine, SuiteRegistryKey.toString()).WriteText(setting, value);
}
