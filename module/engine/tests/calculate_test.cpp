/*
 * Checks the gross to net calculation of a sample month: that it repeats itself, passes over lines
 * left by another wage code, and refuses inputs it can't use. Results are compared as lists of
 * name=value texts, so that a failure shows which field differs. Refusals are recognised by a part
 * of their message.
 */
#include <gtest/gtest.h>

#include "tests/support/payroll_month.h"
#include "tests/support/printers.h"

namespace {

QStringList FieldsOf(const puantaj_record& Pj) {
    QStringList fields;
    ForEachPuantajField(Pj, [&](const char* name, const Variant& value) {
        fields.append(QString::fromLatin1(name) + u'=' + value.ToText());
    });
    return fields;
}

// An empty text means that the month was calculated. Exceptions of other types pass through and
// fail the test.
QString RefusalOf(PayrollMonth& month) {
    try {
        month.Calculate();
    } catch (const EPayrollError& error) {
        return error.Message();
    }
    return {};
}

}  // namespace

TEST(GrossToNet, GivesTheSameMonthTwiceAndNothingOfOneToTheNext) {
    PayrollMonth month;
    month.SetItem(2, 1, u"CARPAN"_s, u"B"_s);
    month.SetLine(2, 1, u"TUTAR"_s, 90000);
    const QStringList first = FieldsOf(month.Calculate());
    EXPECT_EQ(FieldsOf(month.Calculate()), first);

    // Also from inputs that are loaded once.
    Brut2NetInputs inputs;
    ASSERT_TRUE(LoadBrut2NetInputs(inputs, *month.OpenParameters().Sirket, {.SicilNo = u"1001"_s}));
    for (int run = 0; run < 2; ++run) EXPECT_EQ(FieldsOf(month.Calculate({.Inputs = &inputs})), first);

    // The record is filled with a real month first, so that anything the calculation leaves
    // standing for an unknown employee would show against an empty record.
    puantaj_record Pj = month.Calculate();
    CalculateBrut2Net(Pj, month.OpenParameters(), {.SicilNo = u"YOK"_s});
    EXPECT_EQ(Pj.net_ucret, 0);
    EXPECT_EQ(FieldsOf(Pj), FieldsOf({}));
}

TEST(GrossToNet, ALineThatAnotherWageCodeHasLeftBehindIsNotPaid) {
    PayrollMonth month;
    const QStringList before = FieldsOf(month.Calculate());
    month.Session.Database.Driver().Execute(
        u"INSERT INTO TBLPUANTAJ (ISYERI, SICILNO, YIL, AY, AYICI, TIP, SIRA_NO, TUTAR) VALUES ('01', '1001', 2023, 1, 0, 2, 7, 100)"_s);
    EXPECT_EQ(FieldsOf(month.Calculate()), before);
}

TEST(GrossToNet, SaysWhatKeepsAMonthFromBeingCalculated) {
    PayrollMonth month;
    month.Session.Database.Driver().Execute(u"DELETE FROM TBLSICILEK"_s);
    EXPECT_TRUE(RefusalOf(month).contains(u"ek bilgileri"));
}

TEST(GrossToNet, RefusesWagesAndHoursThatCannotBe) {
    PayrollMonth month;
    month.Set(u"SICILAY"_s, u"UCRETI"_s, -1);
    EXPECT_TRUE(RefusalOf(month).contains(u"ücreti"));
    // Each input is put right before the next is spoilt, so that the message can only come from
    // the one being tested.
    month.Set(u"SICILAY"_s, u"UCRETI"_s, 30000);
    month.Set(u"SIRKET"_s, u"GUNLUK_SAAT"_s, 0);
    EXPECT_TRUE(RefusalOf(month).contains(u"çalışma saati"));
    month.Set(u"SIRKET"_s, u"GUNLUK_SAAT"_s, 7.5);
    month.Session.Database.Driver().Execute(u"DELETE FROM TBLGLOB"_s);
    EXPECT_TRUE(RefusalOf(month).contains(u"yasal tanımlamaları"));
}
