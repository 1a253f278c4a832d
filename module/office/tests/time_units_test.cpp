// Tests that a line's value means the same time in every program. Three employees earn 1,500 a day, agreed by the
// month, by the day and by the hour. Whatever unit their items count, each program must pay all three the same.

#include <gtest/gtest.h>

#include "framework/data/sql.h"
#include "module/common/months.h"
#include "module/office/tests/office.h"

namespace {

const QStringList Employees = {u"1"_s, u"2"_s, u"3"_s};

struct Unit {
    char multiplier;
    const char *threeDays, *threeDaysOfHourlyWage;
};
void PrintTo(const Unit& unit, std::ostream* out) { *out << unit.multiplier; }
const Unit Units[] = {{'U', "3", "22,5"}, {'S', "22,5", "22,5"}, {'G', "3", "3"}, {'A', "0,1", "0,1"}};

class TimeUnits : public testing::TestWithParam<Unit>, protected Office {
protected:
    TimeUnits() : Office({2026, 1}, {2026, 1}) {
        Hire(u"1"_s, {}, u"UCRETI=45000"_s);
        Hire(u"2"_s, {}, u"UCRET_NEVI=1; UCRETI=1500"_s);
        Hire(u"3"_s, {}, u"UCRET_NEVI=2; UCRETI=200"_s);
    }

    // Does the step for each employee, whose number replaces %1.
    void DoForAll(const Step& step) {
        for (const QString& employee : Employees)
            Do({step.program, step.actions.arg(employee), step.expectedMessages, step.refusedQuestions});
    }

    // Expects this sum of earnings for each employee in the open month of the company.
    void ExpectEarned(double amount, const char* after) {
        const CompanyMonth month = CompanyMonth::Current();
        for (const QString& employee : Employees) {
            const double earned = ReadNumber(
                Sql(u"SELECT SUM(TUTAR) FROM PUANTAJ WHERE %1 AND TIP = 1", month.Employee(employee).Condition()));
            EXPECT_NEAR(earned, amount, 0.05) << "employee " << employee.toStdString() << " after " << after;
        }
    }
};

}  // namespace

INSTANTIATE_TEST_SUITE_P(Of, TimeUnits, testing::ValuesIn(Units), testing::PrintToStringParamName());

TEST_P(TimeUnits, EveryProgramPaysTheSameDays) {
    const QString unit{QLatin1Char(GetParam().multiplier)};
    const auto copyCode = [&](const QString& code, const QString& target) {
        Do({136, u"HesKod=%1; HedefHesKod=%2; cbHedefHesapVarsaDevamEt; Tamam"_s.arg(code, target), u"tamamlandı"_s});
    };
    const auto setUnit = [&](const QString& code) {
        Do({21, u"HesapKodu=%1; KazSiraNo=1; KazCarpan=%2; F5; KazSiraNo=2; KazCarpan=%2; F5"_s.arg(code, unit)});
    };
    copyCode(u"AYLIK"_s, u"KOPYA"_s);
    setUnit(u"AYLIK"_s);
    ExpectEarned(45000, "21");
    copyCode(u"KOPYA"_s, u"AYLIK"_s);
    ExpectEarned(45000, "136");
    setUnit(u"KOPYA"_s);
    for (const int item : {1, 2})
        Do({258, u"HesKod=KOPYA; kyks=0; KYKNo=%1; HedefHesKod=AYLIK; HedefKYKNo=%1; btnHepsi; Tamam"_s.arg(item),
            u"tamamlandı"_s});
    ExpectEarned(45000, "258");

    const QString siler = u"siler|silin"_s;
    DoForAll(
        {192, u"sicilno=%1; giris_tar=01012026; cikis_tar=20012026; Ayrilis_kodu=04; F5"_s, u"^$|uymuyor"_s, siler});
    ExpectEarned(30000, "192, exit");
    DoForAll({192, u"sicilno=%1; giris_tar=01012026; cikis_tar=; Ayrilis_kodu=; F5"_s, u"^$|uymuyor"_s, siler});
    ExpectEarned(45000, "192, no exit");

    copyCode(u"AYLIK"_s, u"KOPYA"_s);
    DoForAll({22, u"sicil_no=%1; hesap_kodu=KOPYA; F5"_s});
    ExpectEarned(45000, "22");
    Do({134, u"NextBtn; SahaLB2=Hesap Kodu; IncBtn2; EditBtn2; ConstValueEdit=AYLIK; OKBtn2; ChangeBtn1"_s});
    ExpectEarned(45000, "134");

    Do({217, u"kykmradio=0; HesKy=1; KYRadio=0; TargetSira=4; RaporBtn1"_s});
    ExpectEarned(45000, "217");
    Do(MonthTransfer);
    ExpectEarned(45000, "49");

    // The first is paid by the hour from now on, the others by the month. Each earns 150 more a day, which is also owed
    // for January.
    Do({206, u"sicil_no=1; UCRET_NEVI=2; UCRETI=220; F5"_s});
    for (const QString& employee : {u"2"_s, u"3"_s})
        Do({206, u"sicil_no=%1; UCRET_NEVI=0; UCRETI=49500; F5"_s.arg(employee)});
    ExpectEarned(49500, "206");
    Do({110, u"Ay=1; Yil=2026; Tamam"_s});
    const auto owed = [](const QString& employee, int number) {
        return ReadNumber(
            Sql(u"SELECT SUM(TUTAR) FROM FPUANTAJ WHERE SICILNO = %1 AND TIP = 1 AND (SIRA_NO = %2 OR %2 = 0)",
                employee, number));
    };
    for (const QString& employee : Employees) {
        EXPECT_NEAR(owed(employee, 0), 30 * 150, 0.05) << "employee " << employee.toStdString() << " after 110";
        const char* days = employee == u"3" ? GetParam().threeDaysOfHourlyWage : GetParam().threeDays;
        Do({111, u"Ay=1; Yil=2026; SicNo=%1; sira_no=1; deger=%2; F5"_s.arg(employee, QString::fromUtf8(days))});
        EXPECT_NEAR(owed(employee, 1), 3 * 150, 0.05) << "employee " << employee.toStdString() << " after 111";
    }

    for (const QString& company : {u"02"_s, u"00"_s}) {
        LogIn(company);
        Do(MonthTransfer);
    }
    DoForAll({131,
              u"EskiIsyeri=01; sicilno=%1; cikistar=20022026; ayriliskodu=16; yeniisyeri=02; ysicilno=%1; "
              "giristar=21022026; tamambn"_s});
    LogIn(u"01"_s);
    ExpectEarned(20 * 1650, "131, old company");
    LogIn(u"02"_s);
    ExpectEarned(8 * 1650, "131, new company");
}

// Ten hours of overtime are entered before a clerk notices that their item is paid by the day. Each program that can
// correct the item must then pay ten hours.
TEST(OvertimeValue, StaysWithAnotherMultiplier) {
    Office office({2026, 1}, {2026, 1});
    office.Hire(u"1"_s, {}, u"UCRETI=45000"_s);
    office.Do({136, u"HesKod=AYLIK; HedefHesKod=KOPYA; Tamam"_s, u"tamamlandı"_s});
    for (const Step& correction :
         {Step{21, u"HesapKodu=AYLIK; KazSiraNo=5; KazCarpan=S; F5"_s},
          Step{136, u"HesKod=KOPYA; HedefHesKod=AYLIK; cbHedefHesapVarsaDevamEt; Tamam"_s, u"tamamlandı"_s},
          Step{258, u"HesKod=KOPYA; kyks=0; KYKNo=5; HedefHesKod=AYLIK; HedefKYKNo=5; btnHepsi; Tamam"_s,
               u"tamamlandı"_s}}) {
        office.Do({21, u"HesapKodu=AYLIK; KazSiraNo=5; KazCarpan=G; F5"_s});
        office.Do({24, u"SicNo=1; sira_no=5; deger=10; F5"_s});
        office.Do(correction);
        EXPECT_EQ(ReadNumber(u"SELECT TUTAR FROM PUANTAJ WHERE TIP = 1 AND SIRA_NO = 5"_s), 10 * 1.5 * 200)
            << correction.program;
    }
}

// For employee 1, 15 hours are stored as a fixed value and 22.5 as attendance, before his wage becomes hourly.
class ValuesOfNewWageKind : public testing::TestWithParam<Step>, protected Office {
protected:
    ValuesOfNewWageKind() : Office({2026, 1}, {2026, 1}) { Hire(u"1"_s, {}, u"UCRETI=45000"_s); }
};

INSTANTIATE_TEST_SUITE_P(
    Of, ValuesOfNewWageKind,
    testing::Values(Step{206, u"sicil_no=1; UCRET_NEVI=2; UCRETI=200; F5"_s},
                    Step{134,
                         u"NextBtn; SahaLB2=Hesap Kodu; IncBtn2; EditBtn2; ConstValueEdit=KOPYA; OKBtn2; "
                         "SahaLB2=Ücret Nevi; IncBtn2; EditBtn2; ConstValueEdit=S; OKBtn2; SahaLB2=Ücreti; IncBtn2; "
                         "EditBtn2; ConstValueEdit=200; AccordingCombo=0; HesapTipiCombo=3; OKBtn2; ChangeBtn1"_s}),
    [](const auto& info) { return "Program" + std::to_string(info.param.program); });

TEST_P(ValuesOfNewWageKind, ArePaidAsEntered) {
    Do({136, u"HesKod=AYLIK; HedefHesKod=KOPYA; Tamam"_s, u"tamamlandı"_s});
    Do({127, u"kyks=0; KYKNo=7; DegerTutar=0; Sabit=15; RaporBtn1"_s});
    Do({210, u"Tarih=14012026; Sicilno=1; SiraNo=7; DetayKod=GENEL; deger=22,5; F5"_s});
    Do(GetParam());
    const QString paid = u"SELECT TUTAR FROM PUANTAJ WHERE TIP = 1 AND SIRA_NO = 7"_s;
    Do({124, u"kyks=4; RaporBtn1"_s});
    EXPECT_EQ(ReadNumber(paid), 15 * 200) << "fixed value";
    Do({211, u"RaporBtn1"_s});
    EXPECT_EQ(ReadNumber(paid), 22.5 * 200) << "attendance";
}
