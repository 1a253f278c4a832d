/*
 * Checks which functions a company's SELECT may call, and that the time limit of a script host
 * also ends a database query that is still running. The first test only passes text through
 * SelectWithinCompany. The second runs queries from a script against a filled table.
 */
#include "framework/script/company_select.h"

#include <gtest/gtest.h>

#include "framework/script/core_script.h"
#include "framework/script/formula_objects.h"
#include "framework/script/query_objects.h"
#include "tests/support/company_session.h"

TEST(CompanySelect, AllowsOnlyHarmlessFunctions) {
    for (const QString& call :
         {u"EOMONTH(GIRISTAR)"_s, u"STR(1.5, 10, 2)"_s, u"POWER(2, 10)"_s, u"CONCAT(ADI, ' ', SOYADI)"_s,
          u"DATENAME(month, GIRISTAR)"_s, u"char(65)"_s, u"KURBUL('USD', GIRISTAR)"_s})
        EXPECT_TRUE(SelectWithinCompany(u"SELECT "_s + call + u" X FROM SICIL"_s, u"01"_s).contains(call));
    for (const QString& call : {u"SUSER_SNAME()"_s, u"OBJECT_DEFINITION(1)"_s, u"TUTARHESAPLA('02')"_s})
        EXPECT_THROW(SelectWithinCompany(u"SELECT "_s + call + u" X FROM SICIL"_s, u"01"_s), Exception);
}

TEST(CompanyQuery, StopsWhenFormulaTimesOut) {
    const CompanySession<> company([](SqlDriver& driver) {
        // Five copies of these 1000 rows, joined without a condition, give 1000^5 = 10^15
        // combinations to count.
        for (int i = 0; i < 1000; ++i)
            driver.Execute(u"INSERT INTO PERGRUP (GRUP_KOD) VALUES (?)"_s, std::vector<Variant>{i});
    });
    const auto host = CreateCoreScript(GetThreadStackGlobal());
    host->AddObject(u"ZelDB"_s, WrapForFormula(std::make_shared<TZelIntXQuery>(nullptr), u"01"_s), false);
    const auto count = [&](const QString& tables) {
        // Despite On Error Resume Next, the stop must reach the C++ caller as an exception.
        host->ExecuteStatement(u"On Error Resume Next : ZelDB.RecSQL \"SELECT COUNT(*) FROM %1\""_s.arg(tables));
        return host->Eval(u"ZelDB.Fields(0).AsInteger"_s).ToInt();
    };
    host->SetTimeOut(200);
    try {
        count(u"PERGRUP A, PERGRUP B, PERGRUP C, PERGRUP D, PERGRUP E"_s);
        ADD_FAILURE() << "it would have taken years";
    } catch (const Exception& error) {
        EXPECT_TRUE(error.Message().endsWith(u"Script çok uzun sürdü; durduruldu"_s)) << error.Message().toStdString();
    }
    // The host and its connection must still work after a stopped query.
    EXPECT_EQ(count(u"PERGRUP"_s), 1000);
}
