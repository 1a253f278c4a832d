#include "module/engine/severance/severance_pay.h"

#include <gtest/gtest.h>

#include "tests/support/payroll_month.h"

namespace {

// The test employee with a severance wage of 1,000 a day and the notice bands of the labour law.
class Severance : public testing::Test {
protected:
    Severance() {
        SqlDriver& driver = month_.Session.Database.Driver();
        driver.Execute(
            u"INSERT INTO KIDHESAP (ISYERI, HESAPKODU, KIDG, YILKACGUN, KIDGUNHES, IHBARGVER, IHBAREK, YEDEK1, "
            "HIZMET_SURE_BAS1, HIZMET_SURE_BIT1, IHBAR_SURE1, HIZMET_SURE_BAS2, HIZMET_SURE_BIT2, IHBAR_SURE2, "
            "HIZMET_SURE_BAS3, HIZMET_SURE_BIT3, IHBAR_SURE3, HIZMET_SURE_BAS4, HIZMET_SURE_BIT4, IHBAR_SURE4) "
            "SELECT ISYERI, HESAPKODU, 30, 365, 'H', 'E', 'E', 'B', 0, 6, 14, 6, 18, 28, 18, 36, 42, 36, 999, 56 "
            "FROM TBLSICILAY"_s);
        driver.Execute(
            u"INSERT INTO KIDEMDET (ISYERI, HESAPKODU, TIP, SIRA_NO, CARPAN, YARDIMAYI) SELECT ISYERI, HESAPKODU, 1, "
            u"1, "
            "'U', 12 FROM TBLSICILAY"_s);
        driver.Execute(
            u"INSERT INTO TBLKIDEMPUA (ISYERI, SICILNO, TIP, SIRA_NO, TUTAR) VALUES ('01', '1001', 1, 1, 360000)"_s);
    }

    SeverancePay Calculate(TDateTime entry, TDateTime exit, double ceiling = 60000, bool recompute = false) {
        month_.Set(u"TBLGLOB"_s, u"KIDEM_TAV"_s, ceiling);
        TXQuery kidem(nullptr);
        TXQuery rules(nullptr);
        kidem.RecSQL(u"SELECT * FROM KIDEM"_s);
        rules.RecSQL(u"SELECT * FROM KIDHESAP"_s);
        return CalculateSeverancePay(month_.OpenParameters(), {.Kidem = kidem,
                                                               .KidHesap = rules,
                                                               .KidemTavani = 1,
                                                               .DamgaOrani = 7.59,
                                                               .IhbarVar = true,
                                                               .CikisTarihi = exit,
                                                               .GirisTar = entry,
                                                               .CikisTar = exit,
                                                               .TempMode = recompute});
    }

    PayrollMonth month_;
};

TEST_F(Severance, PaysByTheLengthOfService) {
    const TDateTime exit = EncodeDate(2022, 11, 30);
    const struct {
        TDateTime entry;
        int service, notice;
        double severance;
    } cases[] = {
        {EncodeDate(2022, 11, 30), 1, 14, 0},           {EncodeDate(2022, 6, 2), 182, 14, 0},
        {EncodeDate(2022, 6, 1), 183, 28, 0},           {EncodeDate(2021, 12, 2), 364, 28, 0},
        {EncodeDate(2021, 12, 1), 365, 28, 30000},      {EncodeDate(2021, 5, 30), 550, 42, 45205.48},
        {EncodeDate(2019, 12, 1), 1096, 42, 90082.19},  {EncodeDate(2019, 11, 30), 1097, 56, 90164.38},
        {EncodeDate(2002, 12, 1), 7305, 56, 600410.96},
    };
    for (const auto& row : cases) {
        const SeverancePay pay = Calculate(row.entry, exit);
        EXPECT_EQ(pay.KCalg, row.service);
        EXPECT_EQ(pay.IGun, row.notice) << row.service;
        EXPECT_NEAR(pay.Kbrut, row.severance, 0.005) << row.service;
        EXPECT_DOUBLE_EQ(pay.IBrut, row.notice * 1000.0);
        EXPECT_NEAR(pay.KNet, row.severance * (1 - 0.00759), 0.01);
    }
    EXPECT_DOUBLE_EQ(Calculate(EncodeDate(2021, 12, 1), exit, 24000).Kbrut, 24000);
}

TEST_F(Severance, RecalculatingTheWageLeavesTheStoredOneUnchanged) {
    // The severance item now counts twice the monthly wage, twelve times a year.
    month_.Set(u"KIDEMDET"_s, u"ISCI"_s, 2);
    for (int run = 0; run < 2; ++run) {
        const SeverancePay pay = Calculate(EncodeDate(2022, 1, 1), EncodeDate(2022, 12, 31), 45000, true);
        EXPECT_DOUBLE_EQ(pay.gtot, 2000);
        EXPECT_DOUBLE_EQ(pay.Kbrut, 45000);
    }
    EXPECT_DOUBLE_EQ(Calculate(EncodeDate(2022, 1, 1), EncodeDate(2022, 12, 31)).gtot, 1000);
}

TEST_F(Severance, UsesTheStampTaxExemptionOnce) {
    // The month's wage of 5,000 leaves 38.01 of the exemption. Severance pay uses 22.77 of it, and notice pay the rest.
    month_.Set(u"TBLGLOB"_s, u"DAMGA"_s, 7.59);
    month_.SetLine(1, 1, u"TUTAR"_s, 5000);
    const SeverancePay pay = Calculate(EncodeDate(2022, 2, 1), EncodeDate(2023, 1, 31), 3000);
    EXPECT_DOUBLE_EQ(pay.Kbrut, 3000);
    EXPECT_DOUBLE_EQ(pay.KDamga, 0);
    EXPECT_NEAR(pay.IAsgUcrDV_IND, 38.01, 0.001);
    EXPECT_NEAR(pay.IDamga, 28000 * 0.00759 - (38.01 - 22.77), 0.001);
    EXPECT_NEAR(pay.INet, pay.IBrut - pay.IGv - pay.IDamga, 0.001);
}

// The first part of the month paid 30,000 and used up both exemptions; the second part pays 1,000 more. The year's tax
// base of 26,350 and the notice pay of 28,000 together stay in the first tax bracket.
TEST_F(Severance, MonthPaidInPartsGetsItsExemptionsOnce) {
    month_.Calculate();
    month_.ClosePart();
    month_.SetLine(1, 1, u"DEGER"_s, 0);
    month_.SetLine(1, 1, u"TUTAR"_s, 1000);
    const SeverancePay pay = Calculate(EncodeDate(2022, 2, 1), EncodeDate(2023, 1, 31), 3000);
    EXPECT_NEAR(pay.KDamga, 22.77, 0.001);
    EXPECT_NEAR(pay.IDamga, 212.52, 0.001);
    EXPECT_NEAR(pay.IGv, 4200, 0.001);
}

// The card of an employee who has returned still has the tax base of his earlier employment, which must not count.
TEST_F(Severance, NoticePayOfTheNextYearIsTaxedFromItsFirstBracket) {
    month_.Set(u"SICIL"_s, u"SICGV_MAT"_s, 500000);
    EXPECT_NEAR(Calculate(EncodeDate(2023, 2, 1), EncodeDate(2024, 1, 31)).IGv, 4200, 0.001);
}

TEST_F(Severance, ExitInALaterMonthUsesTheWageOfTheCurrentOne) {
    month_.Set(u"SICIL"_s, u"SICUCRETI"_s, 20000);
    EXPECT_EQ(Calculate(EncodeDate(2022, 2, 1), EncodeDate(2023, 2, 28)).Ucreti, 30000);
}

// Another company has used 1,200 of the exemption of 1,276.02 from income tax, and 70 of the 75.96 from stamp tax. The
// month's wage of 30,000 uses the rest.
TEST_F(Severance, ExemptionUsedInAnotherCompanyIsNotGrantedAgain) {
    month_.Set(u"SICILAY"_s, u"ASGGV_IND"_s, 1200);
    month_.Set(u"SICILAY"_s, u"ASGDV_IND"_s, 70);
    const SeverancePay pay = Calculate(EncodeDate(2022, 2, 1), EncodeDate(2023, 1, 31), 3000);
    EXPECT_EQ(pay.IAsgUcrGV_IND, 0);
    EXPECT_EQ(pay.IAsgUcrDV_IND, 0);
}

// Two parts of the month with 3,000 each use 765 of 1,276.02 and 45.54 of 75.96.
TEST_F(Severance, GetsTheExemptionsThatPartsOfTheMonthHaveLeft) {
    month_.SetLine(1, 1, u"DEGER"_s, 5);
    month_.SetLine(1, 1, u"TUTAR"_s, 3000);
    month_.Calculate();
    month_.ClosePart();
    const SeverancePay pay = Calculate(EncodeDate(2022, 2, 1), EncodeDate(2023, 1, 31), 3000);
    EXPECT_NEAR(pay.IAsgUcrGV_IND, 511.02, 0.001);
    EXPECT_NEAR(pay.IAsgUcrDV_IND, 30.42, 0.001);
}

}  // namespace
