// What happens in the course of the year, and the amounts that the law requires for it.

#include <gtest/gtest.h>

#include "framework/data/sql.h"
#include "module/office/tests/law.h"
#include "module/office/tests/office.h"

namespace {

// The numbers of the employees.
const QString Salaried = u"1"_s, MinimumWage = u"2"_s, NetWage = u"3"_s, Hourly = u"4"_s, Daily = u"5"_s,
              Retired = u"6"_s, Disabled = u"7"_s, Manager = u"8"_s, Apprentice = u"9"_s, Veteran = u"10"_s,
              Foreigner = u"11"_s, Moved = u"12"_s, Young = u"13"_s;

// What each employee must earn, worked out by hand. Month 13 is January of the next year. For the employee with an
// agreed net, no gross is given.
struct Earned {
    // Amounts are in lira, whereas a Payroll holds cents.
    double days = 30, gross = 0, deductions = 0;
};
// Returns nothing for a month in which the employee isn't employed. The company matters for the
// moved employee alone; for the others the caller must rule out company 02.
std::optional<Earned> EarnedBy(const QString& employee, int month, const QString& company) {
    // The raise is entered in March. What it brings for January and February is paid by difference
    // payrolls and doesn't belong here.
    const bool isRaised = month >= 3;
    // 42,000 / 225 hours * 1.5 is 280, and ten such hours make 44,800. 3 % of 48,000 is 1,440.
    if (employee == Salaried)  // in January ten hours of overtime at 280; from May 3 % for the pension
        return Earned{30, isRaised ? 48000. : month == 1 ? 44800 : 42000, month >= 5 ? 1440. : 0};
    if (employee == MinimumWage) return Earned{30, month == 13 ? 26005.5 : 20002.5};
    if (employee == NetWage) return Earned{};
    // February's 6.5 hours count one and a half times, as 9.75, which gives 234.75 hours.
    if (employee == Hourly) return Earned{30, (isRaised ? 171.17 : 165.55) * (225 + (month == 2 ? 6.5 * 1.5 : 0))};
    // 30 days at 1,033.33. The debt is paid off at 1,000 a month, so 500 are left for June.
    if (employee == Daily)  // an advance in February, then a debt of 2,500
        return Earned{30, 30999.9, month == 2 ? 5000. : month == 4 || month == 5 ? 1000 : month == 6 ? 500 : 0};
    if (employee == Retired) return Earned{30, 33333.33};
    // 25 of 30 days: 31,000.77 * 25 / 30 is 25,833.98.
    if (employee == Disabled) return month == 9 ? Earned{25, 25833.98} : Earned{30, 31000.77};
    if (employee == Manager) return Earned{30, month == 4 ? 165000. : 140000};
    if (employee == Apprentice) return Earned{30, 6000.75};
    if (employee == Young) return Earned{30, 27777.7};
    // From November no condition holds for him any more, and the end of the function returns
    // nothing.
    if (employee == Veteran && month <= 10) return month == 10 ? Earned{15, 18250} : Earned{30, 36500};
    // From March 11 to 31 are 21 days at 1,500.
    if (employee == Foreigner && month >= 3) return month == 3 ? Earned{21, 31500} : Earned{30, 45000};
    // August is split by calendar days, 15 and 16, but each day is a thirtieth of the wage, so
    // both companies together pay 31 thirtieths.
    if (employee == Moved && month == 8) return company == u"01" ? Earned{15, 27160.55} : Earned{16, 28971.25};
    // Both comparisons must agree: before August he belongs to company 01, after it to 02.
    if (employee == Moved && (month < 8) == (company == u"01")) return Earned{30, 54321.09};
    return std::nullopt;
}

}  // namespace

// These wages must fit EarnedBy: 165,55 by the hour, 1033,33 by the day, the others by the month.
void Office::HireFirstEmployees() {
    Hire(Salaried, u"bunye_tar=01032021"_s, u"UCRETI=42000"_s);
    Hire(MinimumWage, {}, u"UCRETI=20002,50; ASGARI_UCRETLI"_s);
    Hire(NetWage, {}, u"Netucret; nettenanlas; net=35000; tamambtn"_s);
    Hire(Hourly, {}, u"UCRET_NEVI=2; UCRETI=165,55"_s);
    Hire(Daily, {}, u"UCRET_NEVI=1; UCRETI=1033,33"_s);
    Hire(Retired, u"ssk_durum_cb=E; SSKBelge=02"_s, u"UCRETI=33333,33"_s);
    Hire(Disabled, u"Sakatlik=2; Inddil_cb"_s, u"UCRETI=31000,77"_s);
    Hire(Manager, {}, u"UCRETI=140000"_s);
    Hire(Apprentice, u"ssk_durum_cb=C; SSKBelge=07"_s, u"UCRETI=6000,75"_s);
    Hire(Veteran, u"bunye_tar=16102019; sskkanun=05510; DBCBK5763M24"_s, u"UCRETI=36500"_s);
    Hire(Moved, {}, u"UCRETI=54321,09"_s);
    // The term of six months from January is what ExpectLegalAmounts relies on when it changes the
    // rate in July.
    Hire(Young, u"sskkanun=06111; DBCBK5763M24; DBCBK6111GM10; DBCBK6111GM10_TARIH=01012024; DBCBK6111GM10_SURE=6"_s,
         u"UCRETI=27777,70"_s);
}

// Expects company 01 to be logged in and leaves it so. What is entered here must be in place
// before FinishMonth pays the month, and EarnedBy must say the same in lira.
void Office::EnterMonth(int month) {
    switch (month) {
        case 1:
            SetUpCompany();
            HireFirstEmployees();
            Do({24, u"SicNo=1; sira_no=5; deger=10; F5"_s});
            break;
        case 2:
            Do({24, u"SicNo=5; KYKM_tur=2; sira_no=1; deger=5000; F5"_s});
            PayAdvances();
            // 2.5 and 4 hours are the 6.5 that EarnedBy expects. Program 211 has to run after both
            // entries.
            Do({210, u"Tarih=14022024; Sicilno=4; SiraNo=5; DetayKod=GENEL; deger=2,5; F5"_s});
            Do({210, u"Tarih=15022024; Sicilno=4; SiraNo=5; DetayKod=GENEL; deger=4; F5"_s});
            Do({211, u"RaporBtn1"_s});
            break;
        case 3:
            Hire(Foreigner, u"giris_tar=11032024; ssk_durum_cb=Y"_s, u"UCRETI=45000"_s);
            // Both raises are entered before the difference payrolls, which pay them for the two
            // closed months.
            Do({206, u"sicil_no=1; UCRETI=48000; F5"_s});
            Do({206, u"sicil_no=4; UCRETI=171,17; F5"_s});
            PayRaiseFor({2024, 1});
            PayRaiseFor({2024, 2});
            break;
        case 4:
            Do({24, u"SicNo=8; KYKM_tur=1; sira_no=5; deger=25000; F5"_s});
            Do({224,
                u"EDT_Sicil=5; EDT_Kesinti=2; EDT_BorcTarih=10.04.2024; EDT_OdemeYil=2024; EDT_OdemeAy=4; "
                "EDT_Oncelik=1; CBX_OdemeTipi=T; EDT_TopBorc=2500; EDT_OranTutar=1000; F5"_s});
            break;
        case 5:
            // The contract in the next step names this company by its code A.
            Do({262, u"kodu=A; ismi=EMEKLİLİK A.Ş.; UCRETODEMEGUNU=30; F5"_s});
            Do({263, u"SicilNo=1; bastarih=01052024; katkitipi=0; degeri=3; sigortasirketi=A; F5"_s});
            break;
        case 6:
            // 12 and 3 make a first part of 15 days. EarnedBy has no special case for June's
            // gross, so the two parts together must come to a full month.
            for (const QString& employee : {Salaried, MinimumWage, Daily, Retired, Manager, Veteran, Young})
                Do({24, u"SicNo=%1; sira_no=1; deger=12; sira_no=2; deger=3; sira_no=3; deger=0; F5"_s.arg(employee),
                    u"^$|"_s + MissingDays});
            PayPartOfMonth();
            break;
        case 7:
            Do({194, u"SicilNo=1; BasTar=22072024; Bittar=29072024; F5"_s});
            Do({195, u"RaporBtn1"_s});
            // The 22nd is a Monday, so six are the days up to Saturday; Sunday and the end date
            // aren't counted. The query doesn't ask for the employee, so such an entry for anyone
            // else would change the sum.
            EXPECT_EQ(ReadNumber(u"SELECT SUM(DEGER) FROM PUANTAJ WHERE TIP = 1 AND SIRA_NO = 4"_s), 6);
            break;
        case 8:
            // Company 02 needs its own set-up before anyone can move there. The move itself is
            // done from the head office.
            LogIn(u"02"_s);
            SetUpCompany();
            LogIn(u"00"_s);
            Do({131,
                u"EskiIsyeri=01; sicilno=12; cikistar=15082024; ayriliskodu=16; yeniisyeri=02; ysicilno=12; tamambn"_s});
            LogIn(u"01"_s);
            break;
        case 9:
            // Raises the accident rate for company 01 alone; 02 stays at 2 %.
            Do({1, u"teh_orani=2,25; F5"_s});
            Do({194, u"SicilNo=7; neden=E; BasTar=09092024; Bittar=14092024; NedenKod=01; F5"_s});
            // 20 and 5 are the 25 paid days; the five days of the sick leave are missing.
            Do({24, u"SicNo=7; sira_no=1; deger=20; sira_no=6; deger=5; F5"_s});
            break;
        case 10: DismissVeteran(); break;
        case 13: Do({206, u"sicil_no=2; UCRETI=26005,50; F5"_s}); break;
        default: break;
    }
    // July is included although the debt ends in June, so a debt that went on being collected
    // would show.
    if (month >= 4 && month <= 7) Do({124, u"kyks=2; kykno=2; cbBorcTakip; RaporBtn1"_s});
    if (month >= 5) Do({263, u"DnemselKatkPaylarnOlutur1; kesno=6; TamamBtn"_s});
}

void Office::PayRaiseFor(YearMonth month) {
    Payroll paid = PayDifference(month);
    // The later tax bases of the year build on this too, so it must be added before March is
    // checked.
    year_ += paid;

    // Employee 1 gets 6,000 more, and 400 more for January's overtime. Employee 4 gets 5.62 more for each hour.
    EXPECT_EQ(paid[u"1"_s][u"gross"_s], month.month == 1 ? 6400'00 : 6000'00);
    // In cents: 562 * 234.75 is 131,929.5 for February, whose overtime counts as 9.75 hours.
    EXPECT_NEAR(double(paid[u"4"_s][u"gross"_s]), 562 * (month.month == 1 ? 225 : 234.75), 2);
}

void Office::DismissVeteran() {
    Do({192, u"sicilno=10; giris_tar=01012024; cikis_tar=15102024; Ayrilis_kodu=04; F5"_s});
    // Severance pays five years and two leap days at 36,500. Its stamp tax is lowered by 13.30, the rest of October's
    // exemption. Eight weeks' notice are taxed at 27 %.
    const Figures owed = {{u"days"_s, 1827'00},           {u"gross"_s, 182'700'00},     {u"net"_s, 181'326'61},
                          {u"notice gross"_s, 68'133'33}, {u"notice tax"_s, 18'396'00}, {u"notice stamp"_s, 517'13},
                          {u"notice net"_s, 49'220'20}};
    // 36,500 / 365 * 1,827 days is 182,700. Stamp tax of 0.759 % would be 1,386.69; less 13.30 it
    // is 1,373.39, which leaves 181,326.61. The notice is 56 days of a thirtieth each, 68,133.33.
    User().Do({68, u"SicilNo=10"_s}, [&](TForm& form) {
        ExpectAgreement("severance", {{Veteran, ReadSeverance(form)}}, {{Veteran, owed}});
    });
}

// Each line and each period is rounded by itself, so a cent or two may differ from the whole.
void Office::ExpectLegalAmounts(YearMonth period, const Payroll& paid) {
    const Law law = Law::Of(period);
    const int month = period.Number() - YearMonth{2023, 12}.Number();
    // Company 01 is checked first in each month, so clearing the sums there serves both companies.
    if (month == 13 && company_ == u"01") year_.clear();
    year_ += paid;
    for (int number = 1; number <= 13; ++number) {
        const QString employee = QString::number(number);
        SCOPED_TRACE("employee " + employee.toStdString());
        const std::optional<Earned> earned = EarnedBy(employee, month, company_);
        const bool isOurs = earned && (company_ == u"01" || employee == Moved);
        // Finds those who are missing as well as those who shouldn't be paid.
        EXPECT_EQ(paid.contains(employee), isOurs);
        if (!isOurs) continue;
        const auto of = [&](const char* figure) { return double(paid[employee][QLatin1StringView(figure)]) / 100; };
        const auto expect = [&](const char* figure, double amount) {
            EXPECT_NEAR(of(figure), amount, 0.021) << figure;
        };
        expect("days", earned->days);
        expect("deductions", earned->deductions);
        if (employee == NetWage)
            EXPECT_EQ(of("net"), 35000);
        else
            expect("gross", earned->gross);
        // The premium on 20,002.50 is 3,000.375. The half cent goes to the premium, so the net is
        // 17,002.12; tax and stamp are covered by the exemption.
        if (employee == MinimumWage) EXPECT_EQ(of("net"), month == 13 ? 22104.67 : 17002.12);
        const double gross = of("gross");
        expect("net", gross - of("premium") - of("tax") - of("stamp") - earned->deductions);
        // With the line above, this also demands that premium, tax and stamp come to nothing. The
        // rules below don't apply to an apprentice.
        if (employee == Apprentice) {
            expect("net", gross);
            continue;
        }

        // The part of April's bonus that exceeds the premium ceiling is carried to May and June.
        const double carried = employee != Manager ? 0 : month == 5 ? 14981.1 : month == 6 ? 4962.2 : 0;
        // April's 165,000 exceed the ceiling of 150,018.90 by 14,981.10. In May 140,000 and this
        // are again 4,962.20 too much, and in June the rest fits.
        const double base = std::min(gross + carried, law.ceiling);
        const double accidents = month >= 9 && company_ == u"01" ? 0.0225 : 0.02;
        expect("premium base", base);
        expect("premium", base * (employee == Retired ? 0.075 : 0.15));
        expect("employer", base * ((employee == Retired ? 0.225 : 0.205) + accidents));
        const bool isNew = employee == Young && month <= 6;
        // On 27,777.70 the young employee's share is 5,694.43 up to June and 1,388.89 from July.
        expect("remitted", base * (isNew ? 0.205 : employee == Veteran || employee == Young ? 0.05 : 0));
        expect("tax base",
               gross - of("premium") - (employee == Disabled ? law.disabilityReductions[1] * earned->days / 30 : 0));

        // The year's tax base includes the difference payrolls, and what the first company paid an employee who has
        // moved.
        Figures& year = year_[employee];
        EXPECT_EQ(paid[employee][u"year's tax base"_s], year[u"tax base"_s]);
        // In August the moved employee is paid by both companies, and the first has already used
        // the exemption.
        const bool isExempt = !(month == 8 && company_ == u"02");  // the exemption counts once a month
        const double exemptBase = law.minimumWage * 0.85,
                     exemptSoFar = exemptBase * double(year[u"exempt months"_s] += isExempt);
        // The year is taxed with and without this month, and the difference is the month's tax,
        // even where it crosses into a higher bracket.
        const double tax = law.Tax(of("year's tax base")) - law.Tax(of("year's tax base") - of("tax base"));
        // The exemption is worked out likewise, as the tax on the latest of the exempt months
        // counted so far. It can exceed the tax of a short month, hence the limit at zero.
        expect("tax", std::max(0.0, tax - isExempt * (law.Tax(exemptSoFar) - law.Tax(exemptSoFar - exemptBase))));
        // For a gross of 42,000 this is 0.759 % of 21,997.50, or 166.96.
        expect("stamp", std::max(0.0, Law::StampRate * (gross - isExempt * law.minimumWage)));
    }
}

// Thirteen months are paid. Company 02 follows 01 from August on, so that year_ already holds what
// the first company paid when the moved employee is checked. The log-in at the end is what the
// next EnterMonth expects.
void Office::PassYear() {
    for (YearMonth month{2024, 1}; month.Number() <= YearMonth{2025, 1}.Number(); month = month.Shifted(1)) {
        SCOPED_TRACE(month.Caption().toStdString());
        EnterMonth(month.year == 2024 ? month.month : 13);
        ExpectLegalAmounts(month, FinishMonth());
        if (month.Number() < YearMonth{2024, 8}.Number()) continue;
        SCOPED_TRACE("company 02");
        LogIn(u"02"_s);
        ExpectLegalAmounts(month, FinishMonth());
        LogIn(u"01"_s);
    }
}
