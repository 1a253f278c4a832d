/*
 * Checks the data of the sample and test companies by running SQL on a database that each test
 * creates for itself. LogIn chooses the company that views such as SICIL and PUANTAJ show, while
 * tables with the prefix TBL can be read without it. Rows are compared as text, with their columns
 * joined by a vertical bar. The last test changes the payroll functions, which are registered
 * apart from its database, and has to restore them.
 */
#include "framework/database/sample_company.h"

#include <gmock/gmock.h>

#include "framework/database/payroll_functions.h"
#include "tests/support/company_database.h"
#include "tests/support/printers.h"

using testing::ElementsAre;
using testing::IsEmpty;

// Each query finds rows that refer to something missing. The sample must have none, so that a clerk finds it complete.
TEST(SampleCompany, HasNoRowsWithMissingReferences) {
    CompanyDatabase database(CreateSampleCompany);
    // Each pair holds a description for the failure message and a query for the stray rows. A LEFT
    // OUTER JOIN with IS NULL, or NOT EXISTS, keeps the rows without a partner. The query for
    // codes on cards lists four tables without joining them: if one of the four codes is unknown,
    // the whole product is empty and the card is reported.
    const std::pair<const char*, QString> strayRows[] = {
        {"employee-months without a wage code",
         u"SELECT M.SICILNO FROM TBLSICILAY M LEFT OUTER JOIN TBLHESAP H ON (H.ISYERI=M.ISYERI AND "
         "H.HESAPKODU=M.HESAPKODU AND H.YIL=M.YIL AND H.AY=M.AY AND H.AYICI=M.AYICI) WHERE H.HESAPKODU IS NULL"_s},
        {"employees without their second card",
         u"SELECT SICILNO FROM TBLSICIL S WHERE NOT EXISTS (SELECT * FROM TBLSICILEK E WHERE E.ISYERI=S.ISYERI AND "
         "E.SICILNO=S.SICILNO)"_s},
        {"lines without an item",
         u"SELECT P.SICILNO FROM TBLPUANTAJ P INNER JOIN TBLSICILAY M ON (M.ISYERI=P.ISYERI AND M.SICILNO=P.SICILNO "
         "AND M.YIL=P.YIL AND M.AY=P.AY AND M.AYICI=P.AYICI) LEFT OUTER JOIN TBLHESAPDET D ON (D.ISYERI=P.ISYERI AND "
         "D.HESAPKODU=M.HESAPKODU AND D.YIL=P.YIL AND D.AY=P.AY AND D.AYICI=P.AYICI AND D.TIP=P.TIP AND "
         "D.SIRA_NO=P.SIRA_NO) WHERE D.SIRA_NO IS NULL"_s},
        {"months with another number of children than the family",
         u"SELECT SICILNO FROM TBLSICILAY M WHERE B_YEDEK1<>(SELECT COUNT(*) FROM ES_COCUK E WHERE E.ISYERI=M.ISYERI "
         "AND E.SICILNO=M.SICILNO AND E.TUR>3 AND E.ASGDAHIL='E')"_s},
        {"items without a name",
         u"SELECT D.SIRA_NO FROM TBLHESAPDET D LEFT OUTER JOIN KYKM_AD A ON (A.TIP=D.TIP AND A.SIRA_NO=D.SIRA_NO) "
         "WHERE A.SIRA_NO IS NULL"_s},
        {"lines without an amount", u"SELECT SICILNO FROM TBLPUANTAJ WHERE TUTAR IS NULL OR DEGER IS NULL"_s},
        {"companies without the law of their month",
         u"SELECT S.ISYERI FROM TBLSIRKET S WHERE NOT EXISTS (SELECT * FROM TBLGLOB G INNER JOIN TBLGELIR V ON "
         "(V.ISYERI=G.ISYERI AND V.YIL=G.YIL) WHERE G.ISYERI=S.ISYERI AND G.YIL=S.SIMDIKIYIL AND G.AY=S.SIMDIKIAY)"_s},
        {"users of groups that are not there",
         u"SELECT KULLANICI_NO FROM TBLKULLANP K WHERE GRUPKODU<>0 AND NOT EXISTS (SELECT * FROM TBLKULLANP G WHERE "
         "G.ISYERI=K.ISYERI AND G.KULLANICI_NO=K.GRUPKODU)"_s},
        {"unknown codes on cards",
         u"SELECT SICILNO FROM TBLSICIL S WHERE NOT EXISTS (SELECT * FROM PERGRUP G, PERKOD1 K, TBLMESLEK M, DETACIK D "
         "WHERE G.GRUP_KOD=S.GRUP AND K.GRUP_KOD=S.KOD1 AND M.KOD=S.MESLEGI AND D.DETAYKOD=S.DETAY_KOD)"_s},
    };
    for (const auto& [what, text] : strayRows) EXPECT_THAT(database.Rows(text), IsEmpty()) << what;
}

TEST(SampleCompany, ShowsEachCompanyOnlyItsEmployees) {
    CompanyDatabase database(CreateSampleCompany);
    // Nobody is logged in yet, so the view has no company to select and must be empty.
    EXPECT_EQ(database.Value(u"SELECT COUNT(*) FROM SICIL"_s).ToInt(), 0);

    database.LogIn(u"02"_s);
    EXPECT_THAT(database.Rows(u"SELECT ADI+' '+SOYADI FROM SICIL ORDER BY ADI"_s),
                ElementsAre(u"GÜLŞEN IRMAK"_s, u"HASAN ÖRS"_s, u"UĞUR İNCE"_s));
    EXPECT_THAT(database.Rows(u"SELECT SICILNO, ADI, HESAPKODU, UCRETI FROM SICILAYOTR WHERE SICILNO='1003'"_s),
                ElementsAre(u"1003|UĞUR|ISCI|950"_s));

    database.LogIn(u"01"_s, true);
    EXPECT_EQ(database.Value(u"SELECT COUNT(*) FROM SICIL"_s).ToInt(), 17);
    // The doubled quote stands for one apostrophe. The small letters, the dotless ı and the blank
    // at the end are deliberate: the comparison of texts must find 1004 with them.
    EXPECT_THAT(database.Rows(u"SELECT SICILNO FROM SICIL WHERE SOYADI='o''brıen '"_s), ElementsAre(u"1004"_s));
}

// Employees who worked all month have 30 days. 1002 is paid by the hour and has 225 hours instead.
TEST(SampleCompany, HasDaysAndAmountsForWholeMonth) {
    CompanyDatabase database(CreateSampleCompany);
    database.LogIn(u"01"_s);
    // SUM adds up the lines of an employee, so the test does not depend on how the days are split
    // among them. For 1002, 225 hours are 30 days of 7.5 hours, and 37125 / 225 gives 165 an hour.
    // 1007 has only 15 days, at 1000 each. The amount of 1008 shows that cents are kept.
    EXPECT_THAT(database.Rows(u"SELECT SICILNO, SUM(DEGER), SUM(TUTAR) FROM PUANTAJ WHERE TIP=1 AND SIRA_NO<5 AND "
                              "SICILNO IN ('1001','1002','1007','1008','1010') GROUP BY SICILNO ORDER BY SICILNO"_s),
                ElementsAre(u"1001|30|42000"_s, u"1002|225|37125"_s, u"1007|15|15000"_s, u"1008|30|36500.01"_s,
                            u"1010|30|37500"_s));
}

TEST(TestCompany, CanBeCreatedForAnyMonth) {
    CompanyDatabase database([](SqlDriver& driver) { CreateTestCompany(driver, 2021, 7); });
    database.LogIn(u"01"_s);
    // The tables are joined by year and month only, not by employee. A second employee-month or a
    // second row of the law would multiply the result, so the single expected row also proves that
    // each of them exists once. Its 30 days at a wage of 30000 give the amount 30000.
    EXPECT_THAT(database.Rows(u"SELECT P.SICILNO, P.YIL, P.AY, P.TIP, P.SIRA_NO, P.DEGER, P.TUTAR, M.UCRETI, "
                              "M.GECINDORAN, G.ASG_UCRET, E.DEGER1 FROM PUANTAJ P, SICILAY M, GLOB G, GELIR E "
                              "WHERE M.YIL=P.YIL AND M.AY=P.AY AND G.YIL=P.YIL AND G.AY=P.AY AND E.YIL=P.YIL"_s),
                ElementsAre(u"1001|2021|7|1|1|30|30000|30000|50|3577.5|24000"_s));
}

// Without the payroll engine a statement must fail instead of returning a wrong amount.
TEST(PayrollFunctions, FailUntilEngineProvidesThem) {
    CompanyDatabase database(CreateSampleCompany);
    const QString text = u"SELECT DBO.KIDTUTARHESAPLA('01','1001',2025,1,0,1,1,2)"_s;
    try {
        database.Value(text);
        // Reached only if the query returns a value, that is, if the missing function did not
        // throw.
        FAIL() << "an amount without an engine";
    } catch (const Exception& error) {
        EXPECT_THAT(error.Message().toStdString(), testing::StartsWith("KIDTUTARHESAPLA: "));
    }
    // The name is in small letters here and in capitals in the query, so the test also covers that
    // case does not matter. The database is already open, so a function set later must still take
    // effect.
    SetPayrollFunction(u"kidtutarhesapla", [](std::span<const Variant> arguments, EmbeddedReader&) {
        // Index 2 is the year in the query. The expected 2025.5 proves that the arguments arrive
        // in order and that the fraction of the result survives.
        return Variant(arguments[2].ToDouble() + 0.5);
    });
    EXPECT_EQ(database.Value(text).ToDouble(), 2025.5);
    // An empty function takes the registration back. Otherwise later tests in the same process
    // would still find it.
    SetPayrollFunction(u"KIDTUTARHESAPLA", {});
}
