#include "framework/foundation/sql_dialect.h"

#include <gtest/gtest.h>

#include "framework/foundation/basis_class.h"
#include "framework/foundation/settings.h"
#include "framework/foundation/thread_session.h"
#include "platform/runtime/string_list.h"
#include "tests/support/printers.h"

namespace {

class SqlDialect : public testing::Test {
protected:
    SqlDialect() { session_->SetDataBaseType(dtMsSQL); }
    void UseOracle() { session_->SetDataBaseType(dtOracle); }

    std::unique_ptr<TBasisClass> session_ = CreateSession(npMirvalen);
    const TDateTime moment_ = EncodeDate(2023, 5, 4) + EncodeTime(13, 45, 10);
};

}  // namespace

TEST_F(SqlDialect, QuotesInsideTextAreDoubled) {
    const std::pair<QString, QString> cases[] = {{u""_s, u"''"_s},
                                                 {u"ŞİRİN"_s, u"'ŞİRİN'"_s},
                                                 {u"O'Neil"_s, u"'O''Neil'"_s},
                                                 {u"'; DROP TABLE SICIL --"_s, u"'''; DROP TABLE SICIL --'"_s}};
    for (const auto& [text, literal] : cases) EXPECT_EQ(QuotedSQLStr(text), literal);
    EXPECT_EQ(DoubleQuotes(u"'a''"_s), u"''a''''");
}

TEST_F(SqlDialect, WritesDatesForBothDatabases) {
    EXPECT_EQ(DateToDBStr(moment_), u"2023-05-04");
    EXPECT_EQ(DateToSQL(false, moment_), u"'2023-05-04'");
    EXPECT_EQ(DateToSQL(true, moment_), u"'2023-05-04 13:45'");
    EXPECT_EQ(DateToSQL(true, 0), u"''");
    EXPECT_EQ(DateToSQL(false, -1), u"''");
    EXPECT_EQ(DBDateStrFromText(u"04.05.2023"_s), u"2023-05-04");
    EXPECT_EQ(DBDateStrToDisplay(u"2023-05-04"_s), u"04.05.2023");
    EXPECT_EQ(DBDateStrToDisplay(u"2023-02-30"_s), QString());
    EXPECT_EQ(ParseDateByDBFormat(u"2023-05-04"_s), u"04.05.2023");
    EXPECT_EQ(ParseDateByDBFormat(u"2023"_s), QString());
    UseOracle();
    EXPECT_EQ(DateToSQL(true, moment_), u"'2023-05-04 13:45:10'");
}

TEST_F(SqlDialect, NullSubstituteDependsOnFieldType) {
    const struct {
        int type;
        QString sqlServer, oracle;
    } cases[] = {
        {ftInteger, u" IsNull(X,  0 ) "_s, u" NVL(X,  0 ) "_s},
        {ftDate, u" IsNull(X,  '' ) "_s, u" NVL(X,  '1900-01-01' ) "_s},
        {ftString, u" IsNull(X,  '' ) "_s, u" NVL(X,  CHR(0) ) "_s},
    };
    for (const auto& row : cases) EXPECT_EQ(IsNullSQL(u"X"_s, row.type), row.sqlServer);
    EXPECT_EQ(GetIsNullFunc() + GetConcatOp() + GetDboPrefix(), u" IsNull + DBO.");
    UseOracle();
    for (const auto& row : cases) EXPECT_EQ(IsNullSQL(u"X"_s, row.type), row.oracle);
    EXPECT_EQ(GetIsNullFunc() + GetConcatOp() + GetDboPrefix(), u" NVL || ");
    session_->SetDataBaseType(dtAS400);
    EXPECT_EQ(GetIsNullFunc(), QString());
}

TEST_F(SqlDialect, FieldTypeDecidesHowValueIsWritten) {
    EXPECT_EQ(FieldValueToSQL(u"1.234,5"_s, ftFloat, true), u"1234.5");
    EXPECT_EQ(FieldValueToSQL(u" 12 "_s, ftInteger, true), u" 12 ");
    EXPECT_EQ(FieldValueToSQL(u"1 OR 1=1"_s, ftInteger, true), u"'1 OR 1=1'");
    EXPECT_EQ(FieldValueToSQL(u" "_s, ftInteger, true), u" 0 ");
    EXPECT_EQ(FieldValueToSQL({}, ftString, true), u"''");
    UseOracle();
    EXPECT_EQ(FieldValueToSQL({}, ftString, true), u" CHR(0) ");
}

TEST_F(SqlDialect, NamesTablesOfOtherDatabases) {
    session_->SetSirketYili(2005);
    EXPECT_EQ(GetCrossDBTableName(u"ZELVAR"_s, u"Doviz"_s), u"ZELVAR..YTLDOVIZ");
    EXPECT_EQ(GetCrossDBTableName(u"ZELVAR"_s, u"KUR"_s), u"ZELVAR..KUR");
    session_->SetSirketYili(2004);
    UseOracle();
    EXPECT_EQ(GetCrossDBTableName(u"ZELVAR"_s, u"DOVIZ"_s), u"ZELVAR.DOVIZ");
}

TEST_F(SqlDialect, OnlyOracleDistinguishesCase) {
    EXPECT_EQ(CompareTextDB(u" ışık "_s, u"IŞIK"_s), 0);
    EXPECT_EQ(UpperCaseForDB(u"ilk"_s), u"İLK");
    UseOracle();
    EXPECT_NE(CompareTextDB(u"ışık"_s, u"IŞIK"_s), 0);
    EXPECT_EQ(UpperCaseForDB(u"ilk"_s), u"ilk");
}

TEST_F(SqlDialect, BranchConditionQuotesText) {
    struct PayrollLike : TBasisClass {
        QString GetClassTblWhrFN() const override { return u"ISYERI"_s; }
    };
    const auto payroll = CreateSession<PayrollLike>(npMirvalen);
    payroll->SetTblWhrFNValue(u"A'1"_s);
    EXPECT_EQ(payroll->WhereXValue(), u" (ISYERI = 'A''1') ");
    payroll->SetTblWhrFNValue(3);
    EXPECT_EQ(payroll->WhereXValue(), u" (ISYERI = 3) ");
}

TEST_F(SqlDialect, SelectsSpecialParametersOfTheProduct) {
    EXPECT_EQ(BuildPrgOzelParamWhere(u"RAPOR"_s, u"X"_s),
              u" WHERE PAKETNO = 2 AND SIRKET_KODU = 'ZELVAR' AND GRUPKOD = 'RAPOR' AND ANAHTAR = 'X'");
    const auto general = CreateSession(npProf);
    general->SetDataBaseName(u"FIRMA"_s);
    general->DefaultDBValues().SetText(u"SUBE_KODU=5"_s);
    EXPECT_EQ(BuildPrgOzelParamWhere({}, {}),
              u" WHERE PAKETNO = 0 AND SIRKET_KODU = 'FIRMA' AND (SUBE_KODU IN (-1,5) )");
}
