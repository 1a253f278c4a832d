// Twelve who differ live from January to April, and each command that writes for many employees gets all of them. For a
// new command a line is enough: what is to be there before, what the clerk does, and what that pays.

#include <gtest/gtest.h>

#include "framework/data/sql.h"
#include "module/common/parameter_row.h"
#include "module/common/payroll_items.h"
#include "module/office/tests/office.h"

namespace {

// All earn 1,500 a day: by the month, by the day, by the hour of seven and a half a day, or as a net. The code is that
// of their wage scale.
const QString Monthly = u"UCRETI=45000"_s, Daily = u"UCRET_NEVI=1; UCRETI=1500"_s,
              Hourly = u"UCRET_NEVI=2; UCRETI=200"_s, Net = u"Netucret; nettenanlas; net=36632,98; tamambtn"_s;
// The net wage falls to A together with the monthly one, so steps entered for A, G and S reach all
// twelve.
QString ScaleOf(const QString& wage) { return wage == Daily ? u"G"_s : wage == Hourly ? u"S"_s : u"A"_s; }

// The place in People, counted from 1, is the employee number.
struct Person {
    const char* is;
    // `card` is put into the middle of the script for program 22, so it is either empty or ends in
    // "; ". `wage` is the script for program 206 and also what ScaleOf compares.
    QString card, wage;
    // Paid days, at index month - 1. A full month counts 30 whatever its length, a broken one goes
    // by the calendar: hired on the 15th of January gives 31 - 15 + 1 = 17, and back on the 9th of
    // March gives 31 - 9 + 1 = 23.
    std::array<int, 4> days = {30, 30, 30, 30};  // in each month
};
// New people belong at the end: the constants below, the scripts of program 194 and the message
// expected from program 134 name employees by number.
const Person People[] = {
    {"paid by the month", {}, Monthly},
    {"paid by the day", {}, Daily},
    {"paid by the hour", {}, Hourly},
    {"paid an agreed net", {}, Net},
    {"hired on the 1st of February", u"giris_tar=01022026; "_s, Hourly, {0, 30, 30, 30}},
    {"hired on the 15th", u"giris_tar=15012026; "_s, Hourly, {17, 30, 30, 30}},
    {"hired on the last day", u"giris_tar=31012026; "_s, Daily, {1, 30, 30, 30}},
    {"recorded ahead", u"giris_tar=04052026; "_s, Monthly, {0, 0, 0, 0}},
    {"gone", {}, Daily, {20, 0, 0, 0}},
    {"gone and back", {}, Hourly, {20, 0, 23, 30}},
    {"a pensioner", u"ssk_durum_cb=E; SSKBelge=02; "_s, Hourly},
    {"an apprentice", u"ssk_durum_cb=C; SSKBelge=07; "_s, Daily},
};
const QString OfNet = u"4"_s, Gone = u"9"_s, GoneAndBack = u"10"_s, Apprentice = u"12"_s;

constexpr ItemKey Wages{1, 0}, Meals{2, 1}, Fares{2, 2}, Bonus{2, 5}, Contribution{3, 6};  // 0: all of the kind

// Whoever has days in the month is due aDay * days + once. The contribution for 30 days is 45 * 30
// + 60 = 1,410, which is three per cent of 1,500 a day and of 2,000 in fares.
struct Command {
    int program, month;
    // `before` is done once, while `run` is done a second time unless addsUp is set.
    std::vector<Step> before = {}, run;
    ItemKey item;               // what it pays by
    double aDay = 0, once = 0;  // to everybody who is employed in the month
    // `once` is not added for him, so the apprentice is due 0 of the contribution. Left empty, it
    // matches no employee number.
    QString other = {};         // but for him
    double aDayOfOther = 0;
    bool addsUp = false;  // a second run raises once more
    QString given = {};   // a statement, for what would take a visit to each card
};

// At 48 liras the wages set by the statement below come to 1,800 a day: 1125 * 48 / 30, 37.5 * 48,
// or 5 * 48 * 7.5.
const QString ConvertDollars = u"Doviz_Cinsi=1; Kur=48; RaporBtn1"_s;

// The rows of a month run in this order in the same office, so a later row finds what the earlier
// ones left. In April the steps of program 207 come to 1,980 a day (59400 / 30, 1980, or 264 *
// 7.5) and take the place of the 1,800 before them. The conversion that follows must then find
// nobody.
const Command Commands[] = {
    {.program = 21,
     .month = 1,
     .run = {{21, u"HesapKodu=AYLIK; YarSiraNo=2; YarIsci=2000; F5"_s}},
     .item = Fares,
     .once = 2000},
    {.program = 124, .month = 1, .run = {{124, u"kyks=1; kykno=5; SskGun; RaporBtn1"_s}}, .item = Bonus, .aDay = 1},
    // All have joined the group a year ago on the first of this month.
    {.program = 208,
     .month = 2,
     .before = {{208, u"HesapKodu=AYLIK; tip=1; SiraNo=1; YilSay=1; Isci=250; F5"_s}},
     .run = {{124, u"kyks=1; kykno=1; SskGun; RaporBtn1"_s}},
     .item = Meals,
     .aDay = 250},
    {.program = 127,
     .month = 2,
     .run = {{127, u"kyks=1; KYKNo=5; DegerTutar=1; Sabit=50; RaporBtn1"_s},
             {124, u"kyks=1; kykno=5; dts=2; SskGun; RaporBtn1"_s}},
     .item = Bonus,
     .aDay = 50},
    {.program = 195,
     .month = 2,
     .before = {{194, u"SicilNo=1; BasTar=09022026; Bittar=11022026; F5"_s},
                {194, u"SicilNo=2; BasTar=09022026; Bittar=11022026; F5"_s},
                {194, u"SicilNo=3; BasTar=09022026; Bittar=11022026; F5"_s}},
     .run = {{195, u"RaporBtn1"_s}},
     .item = Wages,
     .aDay = 1500},
    // Three per cent, also of the fares.
    {.program = 263,
     .month = 3,
     .before = {{262, u"kodu=A; ismi=EMEKLİLİK A.Ş.; UCRETODEMEGUNU=30; F5"_s},
                {263, u"opluKatlmcEkle1; btnTumunuSec; btnTamam; BasTar=01032026; TamamBtn"_s, u"başarıyla"_s}},
     .run = {{263, u"DnemselKatkPaylarnOlutur1; kesno=6; TamamBtn"_s}},
     .item = Contribution,
     .aDay = 45,
     .once = 60,
     .other = Apprentice},
    {.program = 223, .month = 3, .run = {{223, u"RaporBtn1"_s}}, .item = Wages, .aDay = 1500},
    {.program = 134,
     .month = 3,
     .run =
         {{134,
           u"SahaLB2=Ücreti; IncBtn2; EditBtn2; ConstValueEdit=10; AccordingCombo=0; HesapTipiCombo=0; OKBtn2; ChangeBtn1"_s,
           u"net ücretle çalışanların ücreti değişmedi \\(sicil no: 4\\)"_s}},
     .item = Wages,
     .aDay = 1650,
     .other = OfNet,
     .aDayOfOther = 1500,
     .addsUp = true},
    {.program = 130,
     .month = 4,
     .run = {{130, ConvertDollars}},
     .item = Wages,
     .aDay = 1800,
     .other = OfNet,
     .aDayOfOther = 1500,
     .given = u"UPDATE SICILAY SET DOVIZ_CINSI = 1, DOVIZ_MAAS = CASE UCRET_NEVI WHEN 'A' THEN 1125 WHEN 'G' THEN 37.5 "
              "ELSE 5 END WHERE AY = 4 AND COALESCE(NETTENGIT, 'H') <> 'E'"_s},
    // Whose step is in liras has no wage in dollars any more.
    {.program = 207,
     .month = 4,
     .before = {{13, u"UCRETSCALEKOD=1; F5"_s},
                {207,
                 u"KOD=A; YilSay=0; Ucret=59400; F5; KOD=G; YilSay=0; UcretNevi=1; Ucret=1980; F5; KOD=S; YilSay=0; "
                 "UcretNevi=2; Ucret=264; F5"_s}},
     .run = {{207, u"KOD=A; YilSay=0; Yansit; KOD=G; YilSay=0; Yansit; KOD=S; YilSay=0; Yansit"_s},
             {130, ConvertDollars, u"personel bulunamadı"_s}},
     .item = Wages,
     .aDay = 1980},
};

// Two calls give equal lists when both tables hold the same rows with the same values.
QStringList StoredRows() {
    QStringList rows;
    for (const QString& table : {u"PUANTAJ"_s, u"SICILAY"_s})
        for (const TXQuery& row : Rows(Sql(u"SELECT * FROM %1", Raw(table)))) {
            QStringList values;
            for (const TField* field : row.Fields()) values.append(field->FieldName + u'=' + field->AsString());
            rows.append(values.join(u' '));
        }
    // Without ORDER BY the database may return the rows in any order, which must not count as a
    // difference.
    rows.sort();
    return rows;
}

// Reads the month the office is in, so it has to run before the next transfer. `days` has entries
// for months 1 to 4 only.
void ExpectPaid(const Command& command) {
    const CompanyMonth month = CompanyMonth::Current();
    // Number 0 makes the last condition true for every row of the kind, so Wages sums all of kind
    // 1.
    const auto paid = [&](const QString& employee, ItemKey item) {
        return ReadNumber(Sql(u"SELECT SUM(TUTAR) FROM PUANTAJ WHERE %1 AND TIP = %2 AND (SIRA_NO = %3 OR %3 = 0)",
                              month.Employee(employee).Condition(), item.kind, item.number));
    };
    for (int number = 0; const Person& person : People) {
        const QString employee = QString::number(++number);
        const int days = person.days[size_t(month.month - 1)];
        // The man hired on the 15th is due 1 * 17 = 17 of the January bonus, but the full 2,000 in
        // fares.
        const double due = employee == command.other ? command.aDayOfOther * days : command.aDay * days + command.once;
        EXPECT_NEAR(paid(employee, command.item), days == 0 ? 0 : due, 1) << person.is;
        // Whoever has no days must have no other earning, allowance or deduction either, whatever
        // the command pays.
        if (days > 0) continue;
        for (const int kind : {Earning, Allowance, Deduction})
            EXPECT_EQ(paid(employee, {kind, 0}), 0) << person.is << ", kind " << kind;
    }
}

}  // namespace

TEST(Everybody, GetsFromEachCommandWhatHisDaysAreWorth) {
    Office office({2026, 1}, {2026, 1});
    for (int number = 0; const Person& person : People) {
        const QString employee = QString::number(++number);
        // One script serves all twelve, so the answer may be empty or say that a date lies outside
        // the month, as with those hired after January.
        office.Do(
            {22,
             u"sicil_no=%1; adi=CAN; soyadi=AK; detay_kod=GENEL; %2bunye_tar=01022025; kod1=%3; Mernisno=%4; "
             "dog_tarih=01011990; F5"_s.arg(employee, person.card, ScaleOf(person.wage), IdentityNumberOf(employee)),
             u"^$|ayın dışında"_s});
        office.Do({206, u"sicil_no=%1; %2; F5"_s.arg(employee, person.wage), u"^$|en yakın brüt"_s});
    }
    // Both leave before the first command runs, which gives them their 20 days in January.
    for (const QString& employee : {Gone, GoneAndBack})
        office.Do({192, u"sicilno=%1; giris_tar=01012026; cikis_tar=20012026; Ayrilis_kodu=04; F5"_s.arg(employee)});

    for (int month = 1; month <= 4; ++month) {
        // The office starts in January, so the transfer is due before months 2 to 4.
        if (month > 1) office.Do(Office::MonthTransfer);
        if (month == 3) {
            // On his return he is reported as having no wage, so it is entered again before the
            // commands of March.
            office.Do({192, u"sicilno=%1; giris_tar=09032026; F5"_s.arg(GoneAndBack), u"ücreti girilmemiş"_s});
            office.Do({206, u"sicil_no=%1; %2; F5"_s.arg(GoneAndBack, Hourly)});
        }
        for (const Command& command : Commands) {
            if (command.month != month) continue;
            SCOPED_TRACE(command.program);
            if (!command.given.isEmpty()) ExecuteSql(command.given);
            for (const Step& step : command.before) office.Do(step);
            for (const Step& step : command.run) office.Do(step);
            ExpectPaid(command);
            // A second raise of ten per cent would turn 1,650 into 1,815, so these commands are
            // not repeated.
            if (command.addsUp) continue;
            // Whole rows are compared and not just the sum, so a repeated run may not alter other
            // items or wages either.
            const QStringList once = StoredRows();
            for (const Step& step : command.run) office.Do(step);
            EXPECT_EQ(once, StoredRows()) << "a second run";
        }
    }
}
