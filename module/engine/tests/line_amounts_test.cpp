/*
 * Checks the value, amount and net that three calculation routines write into a payroll line for
 * many kinds of items. A case is a row of text: assignments for the item, steps that prepare the
 * database or settings, and the expected numbers. CalculateCase applies these to a new payroll
 * month, reads the rows, runs the chosen routine on a scratch line and returns the result as text,
 * which Check compares.
 */
#include "module/engine/lines/line_amounts.h"

#include <gtest/gtest.h>

#include "framework/foundation/custom_prm.h"
#include "tests/support/payroll_month.h"
#include "tests/support/printers.h"

namespace {

enum Routine { ByGross, ByNet, ForAYear };

// A payroll line of the test employee, who earns 30,000 a month for 7.5 hours a day. Its item has the multiplier 1.
// Before the calculation the line has the value 22 and the amount 7.
struct Case {
    const char* item;         // SQL assignments that change the line's item
    const char* preparation;  // SQL statements and settings (NAME=value), separated by semicolons
    const char* line;         // expected value, amount and net
    Routine routine = ByGross;
    int hesaplanacak = 1;
};

// The month is created anew for every case, so no change reaches the next one. The updates must
// come before the queries below, which would otherwise hold the old rows.
QString CalculateCase(const Case& c) {
    PayrollMonth month;
    SqlDriver& driver = month.Session.Database.Driver();
    driver.Execute(u"UPDATE TBLHESAPDET SET "_s + QString::fromUtf8(c.item));
    // Steps are split at a semicolon followed by a space, so SQL must not contain that pair
    // itself. A step with a space in it is run as SQL and one without is stored as a setting,
    // hence a setting can't have a space in its value.
    for (const QString& step : QString::fromUtf8(c.preparation).split(u"; "_s, Qt::SkipEmptyParts)) {
        if (step.contains(u' '))
            driver.Execute(step);
        else
            month.Session->PrgParam()->AddPrgItem(u"MIRVALEN"_s, step.section(u'=', 0, 0), step.section(u'=', 1));
    }
    TXQuery item(nullptr), sicil(nullptr), sicilAy(nullptr), hesap(nullptr), sirket(nullptr), fixed(nullptr);
    item.RecSQL(u"SELECT * FROM HESAPDET"_s);
    sicil.RecSQL(u"SELECT * FROM SICIL"_s);
    // EARLIER_WAGES adds rows for 2022, so the year is needed to get the month being calculated.
    sicilAy.RecSQL(u"SELECT * FROM SICILAY WHERE YIL = 2023"_s);
    hesap.RecSQL(u"SELECT * FROM HESAP"_s);
    sirket.RecSQL(u"SELECT * FROM SIRKET"_s);
    fixed.RecSQL(u"SELECT * FROM SABITKYK"_s);
    // The key takes TIP from the item because some cases change it to 4.
    const auto line = MakeScratchLine(u"01"_s, u"1001"_s, {Count(item, u"TIP"), 1});
    line->FieldByName(u"DEGER")->SetAsFloat(22);
    line->FieldByName(u"TUTAR")->SetAsFloat(7);

    const LineRows rows = {*line, item, sicil, sicilAy, hesap, sirket};
    switch (c.routine) {
        case ByGross: CalculateLineAmount(rows, false, c.hesaplanacak); break;
        case ByNet: SetLineValueAndAmount(rows, false, c.hesaplanacak); break;
        case ForAYear: CalculateLineAmountByCarpan(rows, fixed); break;
    }
    // Twelve significant digits keep an unrounded 10.555 apart from a rounded 10.56.
    const auto number = [&](QStringView column) { return QString::number(Amount(*line, column), 'g', 12); };
    return u"%1 %2 %3"_s.arg(number(u"DEGER"), number(u"TUTAR"), number(u"NETI"));
}

void Check(std::initializer_list<Case> cases) {
    for (const Case& c : cases)
        EXPECT_EQ(CalculateCase(c), QString::fromUtf8(c.line)) << c.item << " / " << c.preparation;
}

// These are macros rather than constants so that the compiler joins them with the literals next to
// them into one list of steps.
#define CHILDREN "UPDATE TBLSICILAY SET COCUK_ADEDI=3, LISE_COCUK=1"
#define DAYS_25 "INSERT INTO AYCALGUN VALUES ('01',2023,1,25)"
#define NET "UPDATE TBLSICILAY SET NETTENGIT='E', NETI=24000"
// The employee came in September 2015, so he has completed seven years.
#define STEPS "INSERT INTO HESAPCALSURE VALUES ('01','AYLIK',2023,1,0,1,1,5,2,3), ('01','AYLIK',2023,1,0,1,1,8,4,5)"
// October's wage of 1 would pull the average down sharply if more than the two latest months were
// taken.
#define EARLIER_WAGES                                                     \
    "INSERT INTO TBLSICILAY (ISYERI,SICILNO,YIL,AY,AYICI,UCRETI) VALUES " \
    "('01','1001',2022,12,0,21000), ('01','1001',2022,11,0,19000), ('01','1001',2022,10,0,1)"

}  // namespace

// A day is worth 30,000 / 30 = 1,000 and an hour 1,000 / 7.5 = 133.33. The multiplier 0.335 counts
// as exactly one third, 22,000 / 3 = 7,333.33, unless the setting makes it literal and gives
// 7,370. An amount of 7 in the result means that the routine left it alone, and with hesaplanacak
// 0 the number of children is still renewed, here to 0, while the amount stays.
TEST(LineAmounts, AmountFollowsFromValueAndMultiplierKind) {
    Check({
        {"CARPAN='G'", "", "22 22000 0"},
        {"CARPAN='G', ISCI=0.335", "", "22 7333.33 0"},
        {"CARPAN='G', ISCI=0.335", "CARPANDEGERISERBEST=", "22 7370 0"},
        {"CARPAN='A', ISCI=0.67", "", "22 440000 0"},
        {"CARPAN='S', ISCI=1.5", "", "22 4400 0"},
        {"CARPAN='S'", "UPDATE TBLHESAP SET GUNLUK_SAAT=240", "22 2750 0"},
        {"CARPAN='U'", "UPDATE TBLSICILAY SET UCRET_NEVI='S', UCRETI=100", "22 2200 0"},
        {"CARPAN='G'", NET, "22 22000 17600"},
        {"CARPAN='M', ISCI=10, IYEDEK2=1", "", "22 220 220"},
        {"CARPAN='H', MEMUR=10", "UPDATE TBLSICILAY SET ISCI_MEMUR='M'", "22 220 0"},
        {"CARPAN='B', ISCI=250", "", "22 250 0"},
        {"CARPAN='B', ISCI=250", "", "22 7 0", ByGross, 0},
        {"CARPAN='C', ISCI=100", CHILDREN "; UPDATE TBLHESAP SET COCUK_LIM=2", "2 200 0"},
        {"CARPAN='C', ISCI=100", CHILDREN, "3 300 0"},
        {"CARPAN='C', ISCI=100", CHILDREN, "0 7 0", ByGross, 0},
        {"CARPAN='L', ISCI=100", CHILDREN, "1 100 0"},
        {"CARPAN='L', ISCI=100, GUNHES='X'", CHILDREN, "22 2200 0"},
        {"CARPAN='V', ISCI=500", "", "22 0 0"},
        {"CARPAN='T'", "UPDATE TBLSICILAY SET BORCTAK=1000, BORCFAIZ=2.5", "22 1025 0"},
        {"CARPAN='Q'", "", "22 7 0"},
        {"TIP=4, GV_MUAF=10.555", "", "22 10.555 0"},
    });
}

// With 25 working days a day is worth 30,000 / 25 = 1,200, so 22 days give 26,400; the setting
// AYCALGUN decides whether ordinary days or those marked 'H' use it. Seven years of service reach
// the step at 5 but not the one at 8, hence 22 × 2 = 44, or 22 × 3 = 66 for 'M'. The average wage
// of 20,000 gives 20,000 / 30 × 22 = 14,666.67, or 16,000 when divided by 27.5.
TEST(LineAmounts, AmountDependsOnMonthAndYearsOfService) {
    Check({
        {"YARDIMAYI=6", "", "0 0 0"},
        {"YARDIMAYI=1", "", "22 22000 0"},
        {"CARPAN='G'", "UPDATE TBLSICIL SET CIKISTAR='2022-12-31'", "0 0 0"},
        {"CARPAN='G'", "UPDATE TBLSICIL SET CIKISTAR='2023-01-01'", "22 22000 0"},
        {"CARPAN='G'", DAYS_25, "22 22000 0"},
        {"CARPAN='G'", DAYS_25 "; AYCALGUN=2", "22 26400 0"},
        {"SSK_GUN='H'", DAYS_25 "; AYCALGUN=2", "22 22000 0"},
        {"SSK_GUN='H'", DAYS_25 "; AYCALGUN=1", "22 26400 0"},
        {"CARPAN='M'", STEPS, "22 44 0"},
        {"CARPAN='M'", STEPS "; UPDATE TBLSICILAY SET ISCI_MEMUR='M'", "22 66 0"},
        {"CARPAN='M'", STEPS "; UPDATE TBLSICILAY SET ISCI_MEMUR='S'", "22 0 0"},
        // Leave: first not earned yet, then earned, then paid by the average wage of the two months before.
        {"SSK_GUN='I'", "MINIZINHAKAY=120", "22 0 0"},
        {"SSK_GUN='I'", "MINIZINHAKAY=12", "22 22000 0"},
        {"SSK_GUN='I'", EARLIER_WAGES "; MINIZINHAKAY=12; IZINORT=2", "22 14666.67 0"},
        {"SSK_GUN='I'", EARLIER_WAGES "; MINIZINHAKAY=12; IZINORT=2; IZINGUNHESKATSAYI=27.5", "22 16000 0"},
    });
}

// By net, 24,000 / 25 × 22 = 21,120 goes into the amount and the net column stays 0. An item of
// another month keeps its 7 here, whereas CalculateLineAmount clears the line. For a year
// YARDIMAYI is a factor, as in 100 × 3 children × 12 = 3,600, and 0.335 is taken literally: 30,000
// × 2 × 0.335 = 20,100. An item without its own amount uses the employee's fixed one, 50 × 12 =
// 600.
TEST(LineAmounts, CalculatesFromTheNetWageAndForAYear) {
    Check({
        {"CARPAN='G'", NET "; " DAYS_25, "22 21120 0", ByNet},
        {"YARDIMAYI=6", NET, "22 7 0", ByNet},
        {"CARPAN='M', ISCI=10", NET, "22 220 0", ByNet},
        {"TIP=4, CARPAN='B', GV_MUAF=10.555", "", "22 10.56 0", ByNet},
        {"TIP=4, CARPAN=NULL, GV_MUAF=10", "", "22 7 0", ByNet},
        {"CARPAN='G', YARDIMAYI=12", "", "22 360000 0", ForAYear},
        {"CARPAN='S', YARDIMAYI=2, ISCI=0.335", "", "22 20100 0", ForAYear},
        {"CARPAN='C', YARDIMAYI=12, ISCI=100", CHILDREN, "22 3600 0", ForAYear},
        {"CARPAN='V', YARDIMAYI=12", "", "22 7 0", ForAYear},
        {"CARPAN=NULL, YARDIMAYI=12, ISCI=0", "", "22 7 0", ForAYear},
        {"CARPAN='B', YARDIMAYI=12, ISCI=0", "INSERT INTO TBLSABITKYK VALUES ('01','1001',1,1,50,0)", "22 600 0",
         ForAYear},
    });
}
