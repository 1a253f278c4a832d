/*
 * Checks how the stored lines of a payroll month are deleted, created and updated when wages,
 * children or dates change. Tests set up items, lines and the employee in the database, call one
 * of the maintenance functions with newly read rows, and compare the lines that are then stored.
 * CreateDayEarningLines distributes the days of the month over the items, while
 * UpdateLinesByCarpan recalculates the lines whose multiplier kind is in the given list. Lines
 * entered by hand, paid earlier or not due must survive both.
 */
#include "module/engine/lines/line_maintenance.h"

#include <gtest/gtest.h>

#include "framework/data/sql.h"
#include "module/engine/lines/line_amounts.h"
#include "tests/support/payroll_month.h"
#include "tests/support/printers.h"

namespace {

class LineMaintenance : public testing::Test {
protected:
    // Creating it runs the four queries, so Rows() within a call reads what the test has just
    // stored. Such a temporary lives until the end of the statement, long enough for the called
    // function. A named one keeps the old rows and must be created again after a change to these
    // tables.
    struct Rows {
        TXQuery Sicil{nullptr}, SicilAy{nullptr}, Hesap{nullptr}, Sirket{nullptr};
        Rows() {
            Sicil.RecSQL(u"SELECT * FROM SICIL"_s);
            SicilAy.RecSQL(u"SELECT * FROM SICILAY"_s);
            Hesap.RecSQL(u"SELECT * FROM HESAP"_s);
            Sirket.RecSQL(u"SELECT * FROM SIRKET"_s);
        }
    };
    QStringList Lines() {
        return month_.Session.Database.Rows(
            u"SELECT TIP, SIRA_NO, DEGER, TUTAR FROM TBLPUANTAJ ORDER BY TIP, SIRA_NO"_s);
    }

    PayrollMonth month_;
};

}  // namespace

TEST_F(LineMaintenance, RebuildsTheMonthsLines) {
    month_.SetItem(1, 2, u"CARPAN"_s, u"G"_s);
    month_.SetItem(1, 2, u"SSK_GUN"_s, u"T"_s);  // for the month's five Sundays
    month_.SetItem(2, 1, u"ISCI"_s, 250);
    {
        Rows rows;
        // With true the line of TIP 2 stays; with false it goes too.
        DeleteDayEarningLines(rows.SicilAy, rows.Sirket, rows.Hesap, true);
        EXPECT_EQ(Lines(), QStringList{u"2|1|0|0"_s});
        DeleteDayEarningLines(rows.SicilAy, rows.Sirket, rows.Hesap, false);
        EXPECT_TRUE(Lines().isEmpty());
        CreateDayEarningLines(rows.Sicil, rows.SicilAy, rows.Hesap, rows.Sirket, false);
        // Five Sundays go to the second item and leave 30 − 5 = 25 days for the first. The fixed
        // 250 doesn't depend on days, so its value is 0.
        EXPECT_EQ(Lines(), QStringList({u"1|1|25|25000"_s, u"1|2|5|5000"_s, u"2|1|0|250"_s}));
    }
    // First an earlier part of the month has already paid 7 days. Then the employee doesn't enter until next month.
    month_.Set(u"SICILAY"_s, u"DEV_NORMAL_GUN"_s, 7);
    CreateDayEarningLines(Rows().Sicil, Rows().SicilAy, Rows().Hesap, Rows().Sirket, true);
    // The 7 days paid before come off the 25 normal days.
    EXPECT_EQ(Lines().first(), u"1|1|18|18000");
    // The employment rows must go as well, so that the entry date on the card decides. As he
    // enters in February, every January line is created with zeros.
    month_.Session.Database.Driver().Execute(u"DELETE FROM TBLPUANTAJ; DELETE FROM TBLGIRCIK"_s);
    month_.Set(u"SICIL"_s, u"GIRISTAR"_s, EncodeDate(2023, 2, 1));
    CreateDayEarningLines(Rows().Sicil, Rows().SicilAy, Rows().Hesap, Rows().Sirket, false);
    EXPECT_EQ(Lines(), QStringList({u"1|1|0|0"_s, u"1|2|0|0"_s, u"2|1|0|0"_s}));
}

TEST_F(LineMaintenance, NewWageChangesTheLinesThatDependOnIt) {
    month_.SetItem(1, 1, u"CARPAN"_s, u"U"_s);
    month_.SetItem(2, 1, u"ISCI"_s, 250);
    month_.Set(u"SICILAY"_s, u"UCRETI"_s, 33000);
    // The last argument is the kind of wage before the change, here still 'A'. The line of TIP 2
    // stays 0 although its item is now worth 250, because its multiplier isn't among those of the
    // wage.
    UpdateLinesByCarpan(WageMultipliers, Rows().SicilAy, Rows().Hesap, Rows().Sirket, 'A');
    EXPECT_EQ(Lines(), QStringList({u"1|1|30|33000"_s, u"2|1|0|0"_s}));

    // Paid by the hour from now on: 30 days are 225 hours.
    month_.Set(u"SICILAY"_s, u"UCRET_NEVI"_s, u"S"_s);
    month_.Set(u"SICILAY"_s, u"UCRETI"_s, 100);
    // The wage on the card is now hourly and 'A' tells what it was, so the value is converted from
    // days: 30 × 7.5 = 225 hours, and 225 × 100 = 22,500.
    UpdateLinesByCarpan(WageMultipliers, Rows().SicilAy, Rows().Hesap, Rows().Sirket, 'A');
    EXPECT_EQ(Lines().first(), u"1|1|225|22500");

    // Paid by the day again: the line must have exactly 30 days, not nearly 30.
    month_.Set(u"SICILAY"_s, u"UCRET_NEVI"_s, u"G"_s);
    UpdateLinesByCarpan(WageMultipliers, Rows().SicilAy, Rows().Hesap, Rows().Sirket, 'S');
    // Reads the number itself rather than the text of Lines(), where a value such as 29.9999999
    // could be rounded to 30.
    EXPECT_EQ(month_.Session.Database.Value(u"SELECT DEGER FROM TBLPUANTAJ WHERE TIP = 1"_s).ToDouble(), 30);
}

TEST_F(LineMaintenance, RaiseKeepsOvertimeThatWasEnteredWithoutHours) {
    month_.SetItem(1, 2, u"CARPAN"_s, u"S"_s);
    month_.Set(u"SICILAY"_s, u"UCRETI"_s, 33000);
    // The line has an amount but no hours, so recalculating it from its value would give 0 and
    // erase what was entered. The net of the first pass is still there in the second, which
    // therefore expects 3000 in both columns.
    for (const auto& [column, line] : {std::pair{u"NETI"_s, u"0|3000"_s}, {u"TUTAR"_s, u"3000|3000"_s}}) {
        month_.SetLine(1, 2, column, 3000);
        UpdateLinesByCarpan(WageMultipliers, Rows().SicilAy, Rows().Hesap, Rows().Sirket, 'A');
        EXPECT_EQ(month_.Session.Database.Rows(u"SELECT TUTAR, NETI FROM TBLPUANTAJ WHERE TIP=1 ORDER BY SIRA_NO"_s),
                  QStringList({u"33000|0"_s, line}));
    }
}

TEST_F(LineMaintenance, RaiseChangesEveryItemKindThatDependsOnTheWage) {
    month_.Set(u"SICILAY"_s, u"SENDIKA"_s, u"1"_s);
    // Multiplier kind 'E' takes its amount from the employee's union, so without this row it would
    // give nothing and be missing from the expected kinds.
    month_.Session.Database.Driver().Execute(
        u"INSERT INTO SENDIKA (SENDIKA_KOD, CARPAN, MAT_TUR) VALUES ('1', 1, 'G')"_s);
    month_.SetItem(3, 1, u"ISCI"_s, 1);
    // An empty list of kinds recalculates the line whatever its kind, which gives the amount to
    // compare with.
    const auto amount = [&](double wage, QStringView kinds) {
        month_.Set(u"SICILAY"_s, u"UCRETI"_s, wage);
        UpdateLinesByCarpan(kinds, Rows().SicilAy, Rows().Hesap, Rows().Sirket, 'A');
        return month_.Session.Database.Value(u"SELECT TUTAR FROM TBLPUANTAJ WHERE TIP = 3"_s).ToDouble();
    };
    QString changed;
    for (char16_t kind = u'A'; kind <= u'Z'; ++kind) {
        if (kind == u'X') continue;  // X is a formula that the company writes itself
        month_.SetItem(3, 1, u"CARPAN"_s, QString(kind));
        // The kind tried before may have changed the value, so each one starts again from 1.
        month_.SetLine(3, 1, u"DEGER"_s, 1);
        const double before = amount(30000, {});
        const double raised = amount(36000, WageMultipliers);
        if (raised != before) changed += kind;
        // If a kind depended on the wage but were missing from WageMultipliers, the raise would
        // leave its old amount while the full recalculation changed it, and this would fail.
        EXPECT_EQ(raised, amount(36000, {})) << "a new kind of item follows the wage: " << char(kind);
    }
    EXPECT_EQ(changed, u"AEGSU");
}

TEST_F(LineMaintenance, AnotherChildRaisesNetAllowanceAndItsGross) {
    month_.SetItem(2, 1, u"CARPAN"_s, u"C"_s);
    month_.SetItem(2, 1, u"ISCI"_s, 1000);
    // Marks the item as agreed in net, so that 1,000 for each child is what the worker receives.
    month_.SetItem(2, 1, u"IYEDEK2"_s, 1);
    month_.Set(u"SICILAY"_s, u"COCUK_ADEDI"_s, 1);
    month_.SetLine(2, 1, u"NETI"_s, 1000);
    // Not the exact gross of 1,000 net, which would be 1,398.78. If the update calculated it anew
    // without need, the 1,400 would be lost.
    month_.SetLine(2, 1, u"TUTAR"_s, 1400);
    const auto line = [&] { return month_.Session.Database.Rows(u"SELECT NETI, TUTAR FROM TBLPUANTAJ WHERE TIP=2"_s); };
    UpdateLinesByCarpan(ChildrenMultipliers, Rows().SicilAy, Rows().Hesap, Rows().Sirket, 'A');
    EXPECT_EQ(line(), QStringList{u"1000|1400"_s});

    // The worker keeps 0.85 × 0.85 − 0.00759 of each gross lira.
    month_.Set(u"SICILAY"_s, u"COCUK_ADEDI"_s, 2);
    UpdateLinesByCarpan(ChildrenMultipliers, Rows().SicilAy, Rows().Hesap, Rows().Sirket, 'A');
    EXPECT_EQ(line().value(0).section(u'|', 0, 0), u"2000");
    // 2,000 / 0.71491 = 2,797.55. The gross is found to the cent, so a difference of up to 0.02 is
    // allowed.
    EXPECT_NEAR(line().value(0).section(u'|', 1).toDouble(), 2000 / 0.71491, 0.02);
}

TEST_F(LineMaintenance, NetAllowanceThatIsNotDueStaysUnchanged) {
    month_.SetItem(2, 1, u"CARPAN"_s, u"B"_s);
    month_.SetItem(2, 1, u"ISCI"_s, 1000);
    month_.SetItem(2, 1, u"IYEDEK2"_s, 1);
    month_.SetLine(2, 1, u"NETI"_s, 1200);  // entered by hand
    month_.SetLine(2, 1, u"TUTAR"_s, 1700);
    // Nothing is due this time. The amounts differ from the item's 1,000, so either function would
    // show up here if it replaced them.
    month_.Set(u"SIRKET"_s, u"HESAPLANACAK"_s, 0);
    UpdateLinesByCarpan({}, Rows().SicilAy, Rows().Hesap, Rows().Sirket, 'A');
    EXPECT_EQ(month_.Session.Database.Rows(u"SELECT NETI, TUTAR FROM TBLPUANTAJ WHERE TIP=2"_s),
              QStringList{u"1200|1700"_s});
    CreateDayEarningLines(Rows().Sicil, Rows().SicilAy, Rows().Hesap, Rows().Sirket, false);
    EXPECT_EQ(month_.Session.Database.Rows(u"SELECT NETI, TUTAR FROM TBLPUANTAJ WHERE TIP=2"_s),
              QStringList{u"1200|1700"_s});
}

TEST_F(LineMaintenance, AllowancePaidInAnEarlierPartIsNotPaidAgain) {
    month_.SetItem(2, 1, u"CARPAN"_s, u"C"_s);
    month_.SetItem(2, 1, u"ISCI"_s, 250);
    // The earlier part is the row with AYICI 1, and the month under test has AYICI 0.
    month_.Session.Database.Driver().Execute(
        u"INSERT INTO TBLPUANTAJ (ISYERI, SICILNO, YIL, AY, AYICI, TIP, SIRA_NO, DEGER, TUTAR) VALUES "
        "('01', '1001', 2023, 1, 1, 2, 1, 1, 250)"_s);
    month_.Set(u"SICILAY"_s, u"COCUK_ADEDI"_s, 2);
    const auto allowance = [&] {
        return month_.Session.Database.Rows(u"SELECT AYICI, TUTAR FROM TBLPUANTAJ WHERE TIP=2 ORDER BY 1"_s);
    };
    UpdateLinesByCarpan(ChildrenMultipliers, Rows().SicilAy, Rows().Hesap, Rows().Sirket, 'A');
    // Two children would now give 500, but neither that nor the difference of 250 is paid in this
    // part, and the earlier row stays as it was.
    EXPECT_EQ(allowance(), QStringList({u"0|0"_s, u"1|250"_s}));
    CreateDayEarningLines(Rows().Sicil, Rows().SicilAy, Rows().Hesap, Rows().Sirket, false);
    EXPECT_EQ(allowance(), QStringList({u"0|0"_s, u"1|250"_s}));
}

TEST_F(LineMaintenance, EmployeeWhoEntersInALaterPartPaysUnionDues) {
    month_.SetItem(3, 1, u"CARPAN"_s, u"E"_s);
    month_.SetLine(3, 1, u"TUTAR"_s, 0);
    // Says that an earlier part of the month has been calculated. That alone must not stop the
    // dues; what counts is whether this employee had days in it.
    month_.Set(u"SIRKET"_s, u"HESAPLANDI"_s, 1);
    month_.Set(u"SICILAY"_s, u"SENDIKA"_s, u"1"_s);
    month_.Session.Database.Driver().Execute(
        u"INSERT INTO SENDIKA (SENDIKA_KOD, CARPAN, MAT_TUR) VALUES ('1', 1, 'G')"_s);
    const auto dues = [&] {
        UpdateLinesByCarpan(WageMultipliers, Rows().SicilAy, Rows().Hesap, Rows().Sirket, 'A');
        return month_.Session.Database.Rows(u"SELECT TUTAR FROM TBLPUANTAJ WHERE TIP=3"_s);
    };
    month_.Set(u"SICILAY"_s, u"DEV_NORMAL_GUN"_s, 10);
    EXPECT_EQ(dues(), QStringList{u"0"_s});
    month_.Set(u"SICILAY"_s, u"DEV_NORMAL_GUN"_s, 0);
    // Without earlier days he hasn't paid his dues yet, and they are one day's wage: 30,000 / 30 =
    // 1,000.
    EXPECT_EQ(dues(), QStringList{u"1000"_s});
}

TEST_F(LineMaintenance, NoUnionDuesBeforeEntryOrAfterExit) {
    month_.SetItem(3, 1, u"CARPAN"_s, u"E"_s);
    month_.SetLine(3, 1, u"TUTAR"_s, 0);
    month_.Set(u"SICILAY"_s, u"SENDIKA"_s, u"1"_s);
    month_.Session.Database.Driver().Execute(
        u"DELETE FROM TBLGIRCIK; INSERT INTO SENDIKA (SENDIKA_KOD, CARPAN, MAT_TUR) VALUES ('1', 1, 'G')"_s);
    // Sets both dates on the card, with no entry stored as null. The employment rows were deleted
    // above, so nothing but these dates tells whether he worked in January 2023.
    const auto dues = [&](std::optional<TDateTime> entry, TDateTime exit) {
        month_.Set(u"SICIL"_s, u"GIRISTAR"_s, entry ? Variant::Date(*entry) : Variant::Null());
        month_.Set(u"SICIL"_s, u"CIKISTAR"_s, Variant::Date(exit));
        UpdateLinesByCarpan(WageMultipliers, Rows().SicilAy, Rows().Hesap, Rows().Sirket, 'A');
        return month_.Session.Database.Rows(u"SELECT TUTAR FROM TBLPUANTAJ WHERE TIP=3"_s);
    };
    EXPECT_EQ(dues(EncodeDate(2023, 2, 1), EncodeDate(2023, 2, 20)), QStringList{u"0"_s});
    EXPECT_EQ(dues(EncodeDate(2022, 2, 1), EncodeDate(2022, 12, 31)), QStringList{u"0"_s});
    EXPECT_EQ(dues(EncodeDate(2022, 2, 1), EncodeDate(2023, 1, 31)), QStringList{u"1000"_s});
    // Clears the 1,000 of the previous check, which would otherwise satisfy the next one even if
    // nothing were calculated.
    month_.SetLine(3, 1, u"TUTAR"_s, 0);
    EXPECT_EQ(dues({}, EncodeDate(2023, 1, 31)), QStringList{u"1000"_s}) << "nobody has entered when he came";
}

// The first item gets the five Sundays. The second, the first one for normal days, gets 30 − 5 =
// 25 less the 5 + 2 days already paid, so 18. The 4 days entered for the third are neither reduced
// nor taken off the second.
TEST_F(LineMaintenance, PaidDaysAreSubtractedFromTheFirstItemOfNormalDays) {
    month_.SetItem(1, 1, u"SSK_GUN"_s, u"T"_s);
    for (const int item : {2, 3}) {
        month_.SetItem(1, item, u"CARPAN"_s, u"G"_s);
        month_.SetItem(1, item, u"SSK_GUN"_s, u"N"_s);
    }
    month_.SetLine(1, 3, u"DEGER"_s, 4);
    month_.Set(u"SICILAY"_s, u"DEV_NORMAL_GUN"_s, 5);
    month_.Set(u"SICILAY"_s, u"DEV_IZIN_GUN"_s, 2);
    CreateDayEarningLines(Rows().Sicil, Rows().SicilAy, Rows().Hesap, Rows().Sirket, false);
    EXPECT_EQ(Lines(), QStringList({u"1|1|5|5000"_s, u"1|2|18|18000"_s, u"1|3|4|4000"_s}));
}

TEST_F(LineMaintenance, RaiseUpdatesSeveranceItemsExceptThoseThatWouldGiveNothing) {
    CompanyDatabase& database = month_.Session.Database;
    database.Driver().Execute(
        u"INSERT INTO KIDEMDET (ISYERI, HESAPKODU, TIP, SIRA_NO, CARPAN, ISCI, YARDIMAYI) VALUES "
        "('01','AYLIK',1,1,'A',1,12), ('01','AYLIK',1,2,'M',-1,12), ('01','AYLIK',2,1,'B',0,12), "
        "('01','AYLIK',2,2,'B',50,12), ('01','AYLIK',2,3,'M',-1,12)"_s);
    // The fixed amount belongs to item 2|1 alone, so item 2|2, which has the same multiplier kind,
    // finds none.
    database.Driver().Execute(
        u"INSERT INTO TBLSABITKYK (ISYERI, SICILNO, TIP, SIRA_NO, TUTAR) VALUES ('01','1001',2,1,100)"_s);
    // Every severance line starts at 7, so a line that still shows 7 was not recalculated.
    database.Driver().Execute(u"INSERT INTO TBLKIDEMPUA SELECT ISYERI, '1001', TIP, SIRA_NO, 7 FROM KIDEMDET"_s);
    const auto items = [&] { return database.Rows(u"SELECT TIP, SIRA_NO, TUTAR FROM TBLKIDEMPUA ORDER BY 1, 2"_s); };
    CreateDayEarningLines(Rows().Sicil, Rows().SicilAy, Rows().Hesap, Rows().Sirket, false);
    // The monthly wage gives 30,000 × 12 = 360,000 and the fixed amount 100 × 12 = 1,200. Of the
    // items that would give nothing, 1|2 loses its line while 2|2 and 2|3 keep their 7.
    EXPECT_EQ(items(), QStringList({u"1|1|360000"_s, u"2|1|1200"_s, u"2|2|7"_s, u"2|3|7"_s}));

    month_.Set(u"SICILAY"_s, u"UCRETI"_s, 40000);
    UpdateLinesByCarpan(WageMultipliers, Rows().SicilAy, Rows().Hesap, Rows().Sirket, 'A');
    // The raise changes the item that follows the wage, to 40,000 × 12 = 480,000, and leaves the
    // others alone.
    EXPECT_EQ(items(), QStringList({u"1|1|480000"_s, u"2|1|1200"_s, u"2|2|7"_s, u"2|3|7"_s}));
}
