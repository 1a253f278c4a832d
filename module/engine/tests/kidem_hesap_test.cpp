/*
 * Checks how a severance calculation counts days of service, turns them into months and finds the
 * notice period for them. The fixture stores one row of rules, tests change it by SQL, and
 * CreateCalculator then reads the rules again and hands them to a new calculator. YEDEK1 selects
 * the source of the days: the given start date, the employment history or the monthly ledger
 * cards. Counting can also move the calculator's start date, which some tests check afterwards.
 */
#include "module/engine/severance/kidem_hesap.h"

#include <gtest/gtest.h>

#include "tests/support/payroll_month.h"

namespace {

TDateTime Day(int year, int month, int day) { return EncodeDate(year, month, day); }

// The test employee, first employed in 2015, with rules that each test sets.
class ServiceDays : public testing::Test {
protected:
    // The rules hold two notice bands, 0 to 6 months with 14 days and 7 to 18 months with 28 days.
    // The employment table is emptied so that a test sees just the employments it adds itself.
    ServiceDays() {
        Execute(
            u"INSERT INTO KIDHESAP (ISYERI, HESAPKODU, YILKACGUN, KIDGUNHES, YEDEK1, HIZMET_SURE_BAS1, "
            u"HIZMET_SURE_BIT1, "
            "IHBAR_SURE1, HIZMET_SURE_BAS2, HIZMET_SURE_BIT2, IHBAR_SURE2) VALUES ('01', 'K', 365, 'H', 'B', 0, 6, 14, "
            "7, "
            "18, 28)"_s);
        Execute(u"DELETE FROM TBLGIRCIK"_s);
    }

    void Execute(const QString& sql) { month_.Session.Database.Driver().Execute(sql); }

    // Copies the employee's keys from his card, so TBLSICIL must have its row before this runs. An
    // empty end date is stored as null, which means that the employment is still open.
    void AddEmployment(const QString& from, const QString& to, const QString& eligible = u"E"_s) {
        month_.Session.Database.Driver().Execute(
            u"INSERT INTO TBLGIRCIK (ISYERI, SICILNO, ILKISYERI, ILKSICILNO, GIRISTAR, CIKISTAR, KIDEME_TABI) SELECT "
            u"ISYERI, "
            "SICILNO, ILKISYERI, ILKSICILNO, ?, ?, ? FROM TBLSICIL"_s,
            std::vector<Variant>{from, to.isEmpty() ? Variant::Null() : Variant(to), eligible});
    }

    // The calculator points to the fixture's rules_, so it must not outlive the fixture, and a
    // later query on rules_ changes what it reads. Call this after the SQL that sets up the case,
    // since the queries run here.
    TKidemHesap CreateCalculator(TDateTime entry, TDateTime exit) {
        rules_.RecSQL(u"SELECT * FROM KIDHESAP"_s);
        kidem_.RecSQL(u"SELECT * FROM KIDEM"_s);
        TKidemHesap service;
        service.KidemParam = &rules_;
        service.GirisTar = entry;
        service.CikisTar = exit;
        service.Parametreler = month_.OpenParameters();
        return service;
    }

    // Takes the calculator by value, so a start date that the count moves is lost with the copy.
    // Tests that check GirisTar call CalismaGunuHesapla on their own object instead.
    int DaysOf(TKidemHesap service) { return service.CalismaGunuHesapla(kidem_, *service.Parametreler.Sirket); }

    PayrollMonth month_;
    TXQuery rules_{nullptr};
    TXQuery kidem_{nullptr};
};

TEST_F(ServiceDays, CountsFromTheStartDate) {
    EXPECT_EQ(DaysOf(CreateCalculator(Day(2020, 1, 1), Day(2020, 12, 31))), 366);
    Execute(u"UPDATE TBLSICIL SET EKKIDEMGUNSAY = 10"_s);
    Execute(u"UPDATE KIDHESAP SET YILKACGUN = 360"_s);
    // With 360 days to the year, the whole of 2020 counts 360 instead of 366, and EKKIDEMGUNSAY
    // adds 10.
    EXPECT_EQ(DaysOf(CreateCalculator(Day(2020, 1, 1), Day(2020, 12, 31))), 370);
    AddEmployment(u"2019-01-01"_s, u"2019-12-31"_s);
    AddEmployment(u"2020-01-01"_s, {}, u"H"_s);
    // The employment of 2019 ends before the start date and that of 2020 is excluded by 'H', so
    // just the 10 extra days remain.
    EXPECT_EQ(DaysOf(CreateCalculator(Day(2020, 1, 1), Day(2020, 12, 31))), 10);
}

// The employee joined the group on 1 January 2018 and this company in March, and was away from July to December 2019.
TEST_F(ServiceDays, LeavesOutGapsAndExcludedEmployments) {
    AddEmployment(u"2018-03-01"_s, u"2019-06-30"_s);
    AddEmployment(u"2020-01-01"_s, u"2020-12-31"_s);
    Execute(u"UPDATE TBLGIRCIK SET KIDEME_TABI = NULL WHERE GIRISTAR = '2018-03-01'"_s);  // as in older rows
    const auto served = [&](TDateTime exit) { return DaysOf(CreateCalculator(Day(2018, 1, 1), exit)); };
    // January and February 2018 count although the first employment begins in March, because the
    // given start date lies before it. The 184 days from July to December 2019 are left out.
    EXPECT_EQ(served(Day(2020, 12, 31)), 365 + 181 + 366);
    EXPECT_EQ(served(Day(2019, 6, 30)), 365 + 181);
    EXPECT_EQ(DaysOf(CreateCalculator(Day(2020, 1, 1), Day(2020, 12, 31))), 366)
        << "the clerk has set another start date";
    // A start date inside the gap makes the rest of the gap count. One day earlier, still within
    // the first employment, the gap is left out again and that employment gives a single day.
    EXPECT_EQ(DaysOf(CreateCalculator(Day(2019, 7, 1), Day(2020, 12, 31))), 184 + 366)
        << "he has served elsewhere meanwhile";
    EXPECT_EQ(DaysOf(CreateCalculator(Day(2019, 6, 30), Day(2020, 12, 31))), 1 + 366) << "he has been away meanwhile";
    Execute(u"UPDATE TBLGIRCIK SET KIDEME_TABI = 'H' WHERE GIRISTAR = '2018-03-01'"_s);
    // January and February 2018 lie before the excluded employment and still count, 31 + 28 days.
    // If the start date is the first day of that employment, nothing precedes it and the start
    // moves to 2020.
    EXPECT_EQ(served(Day(2020, 12, 31)), 31 + 28 + 366);
    TKidemHesap service = CreateCalculator(Day(2018, 3, 1), Day(2020, 12, 31));
    EXPECT_EQ(service.CalismaGunuHesapla(kidem_, *service.Parametreler.Sirket), 366);
    EXPECT_EQ(service.GirisTar, Day(2020, 1, 1)) << "also for his notice";
}

TEST_F(ServiceDays, CountsTheEmploymentsOfTheHistory) {
    Execute(u"UPDATE KIDHESAP SET YEDEK1 = 'G'"_s);
    EXPECT_EQ(DaysOf(CreateCalculator(Day(2020, 1, 1), Day(2015, 10, 10))), 40)
        << "his card alone, since 1 September 2015";
    AddEmployment(u"2018-03-01"_s, u"2018-03-10"_s);
    AddEmployment(u"2019-01-01"_s, u"2019-06-30"_s, u"H"_s);
    AddEmployment(u"2022-12-01"_s, {});
    TKidemHesap service = CreateCalculator(Day(2020, 1, 1), Day(2022, 12, 20));
    // Ten days of March 2018 and twenty of December 2022, up to the given exit. The given entry of
    // 2020 plays no part, and the start moves back to the first employment.
    EXPECT_EQ(service.CalismaGunuHesapla(kidem_, *service.Parametreler.Sirket), 30);
    EXPECT_EQ(service.GirisTar, Day(2018, 3, 1));

    // Days after the given exit don't count, even in the same month.
    EXPECT_EQ(DaysOf(CreateCalculator(0, Day(2018, 3, 5))), 5);
    EXPECT_EQ(DaysOf(CreateCalculator(0, Day(2022, 11, 30))), 10);
}

TEST_F(ServiceDays, CountsThePremiumDaysOfLedgerCards) {
    Execute(u"UPDATE KIDHESAP SET YEDEK1 = 'K'"_s);
    AddEmployment(u"2022-10-15"_s, u"2023-02-10"_s);
    for (const QString& card : {u"2022, 9, 30, 0"_s, u"2022, 11, 28, 2"_s, u"2022, 12, 30, 0"_s, u"2023, 1, 30, 0"_s})
        Execute(
            u"INSERT INTO TBLKARTX (ISYERI, SICILNO, YIL, AY, NORMAL_GUN, IZIN_GUN) VALUES ('01', '1001', %1)"_s.arg(
                card));
    // November gives 28 + 2 days and December 30. September's card lies before the entry, and
    // October has no card and adds nothing.
    EXPECT_EQ(DaysOf(CreateCalculator(0, Day(2022, 12, 31))), 60);
    EXPECT_EQ(DaysOf(CreateCalculator(0, Day(2023, 1, 31))), 90);
    // February has no card yet, so its 10 days up to the exit are added to the 90.
    EXPECT_EQ(DaysOf(CreateCalculator(0, Day(2023, 2, 10))), 100);

    // The 12 days paid before and the 18 of the line again make 30 for January, so the total must
    // not change.
    Execute(
        u"UPDATE TBLSIRKET SET KACAYICI = 1; UPDATE TBLSICILAY SET DEV_NORMAL_GUN = 12; UPDATE TBLPUANTAJ SET DEGER = 18"_s);
    EXPECT_EQ(DaysOf(CreateCalculator(0, Day(2023, 1, 31))), 90) << "a period of the month has been paid already";
}

TEST_F(ServiceDays, FindsTheNoticeBandByCalendarMonths) {
    const struct {
        TDateTime entry, exit;
        int months, notice;
    } cases[] = {
        {Day(2022, 1, 15), Day(2022, 3, 10), 1, 14},  {Day(2022, 3, 1), Day(2022, 3, 31), 1, 14},
        {Day(2022, 1, 1), Day(2022, 2, 28), 2, 14},   {Day(2022, 1, 25), Day(2022, 2, 10), 1, 14},
        {Day(2021, 12, 20), Day(2022, 6, 18), 5, 14}, {Day(2021, 12, 20), Day(2022, 6, 19), 6, 28},
        {Day(2020, 1, 1), Day(2022, 1, 1), 24, 0},
    };
    // The exit day counts, so 1 to 31 March is a full month, and the 17 days from 25 January still
    // give 1. Six completed months already get the band that begins at 7, and 24 months lie beyond
    // both bands and give 0.
    for (const auto& row : cases) {
        const TKidemHesap service = CreateCalculator(row.entry, row.exit);
        const int months = service.CalismaGunuAsMonth({}, true);
        EXPECT_EQ(months, row.months) << DecodeDate(row.entry).day;
        EXPECT_EQ(service.CalismaGununeGoreAraliktanDegerBul(u"HIZMET_SURE_BAS"_s, u"HIZMET_SURE_BIT"_s,
                                                             u"IHBAR_SURE"_s, months, true),
                  row.notice);
    }
}

TEST_F(ServiceDays, SplitsDaysIntoYearsMonthsAndDays) {
    TCalismaGunuBilesenleri parts;
    parts.GunSayisiniBilesenlerineAyir(400, 365);
    // One year of 365 days leaves 35, which are one month and 5 days; the three parts are packed
    // into one number, 10105.
    EXPECT_EQ(parts.Yil * 10000 + parts.Ay * 100 + parts.Gun, 10105);
    // A year length of 0 must not lead to a division by zero.
    parts.GunSayisiniBilesenlerineAyir(5, 0);
    EXPECT_EQ(parts.Yil, 1);

    TKidemHesap service = CreateCalculator(0, 0);
    service.CalismaGunu = 730;
    parts.GunSayisiniBilesenlerineAyir(730, 365);
    EXPECT_EQ(service.CalismaGunuAsMonth(parts, false), 25);
    Execute(u"UPDATE KIDHESAP SET KIDGUNHES = 'E'"_s);
    // The calculator reads the rules through its pointer, so running the query again is enough for
    // it to see 'E'. The same 730 days then make 24 months, twelve for each of the two years,
    // instead of 25.
    rules_.RecSQL(u"SELECT * FROM KIDHESAP"_s);
    EXPECT_EQ(service.CalismaGunuAsMonth(parts, false), 24);
}

}  // namespace
