// Tests that a corrected mistake leaves nothing behind: afterwards all rows of the employees must be as if everything
// had been entered right at once, also in the next month. A new case needs only the steps of both ways, and no expected
// values. The same steps also show that a month in parts pays what the whole month pays.

#include <gmock/gmock.h>

#include "framework/data/sql.h"
#include "module/common/parameter_row.h"
#include "module/office/tests/office.h"

namespace {

struct Correction {
    // Becomes the last part of the test's name, so it takes letters and digits only and must be
    // unique within its table.
    const char* name;
    // Both ways start from the same saved database. RowsAfter adds a last month transfer to each,
    // so the steps don't include it.
    std::vector<Step> corrected, rightAtOnce;
};

void PrintTo(const Correction& correction, std::ostream* out) { *out << correction.name; }

// Columns that may differ: serial numbers, the company and number with which an employee began, sums that are used only
// for employees who have left, wages that were entered on the card before the first month, and what reopening the last
// part of a month would restore.
const QStringList IgnoredColumns =
    u"SICUCRETI SICUCRET_NEVI INCKEYNO OZLUKID ILKISYERI ILKSICILNO BRUT_KUM SICGV_MAT SICGV_KUM SICASGKUMGV_MAT CP_YEDEK1"_s
        .split(u' ');

// Turns a row into one line of text that can be compared, such as "TBLPUANTAJ SICILNO=2 AY=1
// TUTAR=500". Empty values and 0 are left out, so a column that was set back to 0 equals one that
// was never filled.
QString TextOf(const QString& name, const TXQuery& row) {
    QStringList values = {name};
    for (const TField* field : row.Fields())
        if (const QString value = field->AsString();
            !value.isEmpty() && value != u"0" && !IgnoredColumns.contains(field->FieldName))
            values.append(field->FieldName + u'=' + value);
    return values.join(u' ');
}

// Returns all rows of the company and its employees, except the table of the history, which records what was known at
// which time.
QStringList StoredRows() {
    QStringList stored;
    for (const TXQuery& table : Rows(u"SELECT NAME FROM sys.tables WHERE NAME <> 'TBLSICILGECMIS'"_s)) {
        const QString name = Text(table, u"NAME");
        for (const TXQuery& row : Rows(Sql(u"SELECT * FROM %1", Raw(name)))) {
            // All rows of a table have the same columns, so the first row decides: a table that
            // has no SICILNO and isn't one of the named ones is left at once.
            if (!row.FindField(u"SICILNO") && !name.startsWith(u"TBLSIRKET") && name != u"TBLKODPRM") break;
            stored.append(TextOf(name, row));
        }
    }
    stored.sort();
    return stored;
}

// Logs in to another company.
Step WorksIn(const QString& company) { return {0, company}; }

// Keeps one office for all cases of a suite. SetUpTestSuite saves the prepared database once as
// Beginning, and RowsAfter puts it back before each way, so no case sees what another one did. The
// derived fixtures share this setup but run it anew, as googletest calls it for each suite.
class Corrections : public testing::TestWithParam<Correction> {
protected:
    // January 2026 with two employees. The first saves for a pension, and has worked overtime.
    static void SetUpTestSuite() {
        office_ = std::make_unique<Office>(YearMonth{2026, 1}, YearMonth{2026, 1});
        office_->SetUpCompany();
        office_->Hire(u"1"_s, u"giris_tar=01032024"_s, u"UCRETI=45000"_s);
        // No entry date is given for him here; the steps below find him under 01012026, the first
        // day of the month.
        office_->Hire(u"2"_s, {}, u"UCRETI=45000"_s);
        office_->Do({262, u"kodu=A; ismi=EMEKLİLİK A.Ş.; UCRETODEMEGUNU=30; F5"_s});
        office_->Do({263, u"SicilNo=1; bastarih=01012026; katkitipi=0; degeri=3; sigortasirketi=A; F5"_s});
        office_->Do({24, u"SicNo=1; sira_no=5; deger=10; F5"_s});
        office_->LogOut();
        ASSERT_TRUE(QFile::copy(office_->Path(Office::PayrollFile), office_->Path(Beginning)));
    }
    static void TearDownTestSuite() { office_.reset(); }

    // Replays the steps on a fresh copy of the beginning and returns what readRows finds. readRows
    // is a plain function pointer, so a lambda that is passed here can't capture anything.
    static QStringList RowsAfter(const std::vector<Step>& steps, QStringList (*readRows)() = StoredRows) {
        const QString file = office_->Path(Office::PayrollFile);
        // QFile::copy doesn't overwrite, so the old file has to go first.
        EXPECT_TRUE(QFile::remove(file) && QFile::copy(office_->Path(Beginning), file));
        office_->LogIn(u"01"_s);
        // Program 0 is no program but the mark that WorksIn sets: its actions hold the company to
        // log in to.
        for (const Step& step : steps) step.program == 0 ? office_->LogIn(step.actions) : office_->Do(step);
        // Closes the month in the company that was logged in to last, so that mistakes carried
        // into the next month show up too.
        office_->Do(Office::MonthTransfer);
        const QStringList rows = readRows();
        office_->LogOut();
        return rows;
    }

private:
    static inline const QString Beginning = u"beginning.db"_s;
    static inline std::unique_ptr<Office> office_;
};

// Compares both ways round. A row with a wrong amount appears twice: as left behind with
// TUTAR=500, say, and as lost with the right TUTAR=300.
void ExpectSameRows(const QStringList& corrected, const QStringList& right) {
    for (const QString& row : corrected)
        if (!right.contains(row)) ADD_FAILURE() << "left behind: " << row.toStdString();
    for (const QString& row : right)
        if (!corrected.contains(row)) ADD_FAILURE() << "lost: " << row.toStdString();
}

TEST_P(Corrections, LeaveNothingBehind) {
    ExpectSameRows(RowsAfter(GetParam().corrected), RowsAfter(GetParam().rightAtOnce));
}

// Returns what each employee was paid for each item of each month, and the month's premiums, taxes and remissions.
QStringList PaidAmounts() {
    // Sums over the parts of a month: 10 in the first and 20 in the second give the same row as 30
    // at once. Items whose parts cancel out are dropped, and rounding hides differences beyond two
    // decimals. The company isn't selected, so what two companies pay under one employee number is
    // added up.
    const QString items =
        u"SELECT SICILNO, YIL, AY, TIP, SIRA_NO, ROUND(SUM(TUTAR), 2) TUTAR FROM %1 WHERE TIP < 4 "
        "GROUP BY SICILNO, YIL, AY, TIP, SIRA_NO HAVING SUM(TUTAR) <> 0"_s;
    const std::pair<QString, QString> selects[] = {
        {u"paid"_s, items.arg(u"TBLPUANTAJ"_s)},
        {u"owed"_s, items.arg(u"TBLFPUANTAJ"_s)},
        {u"month"_s,
         u"SELECT SICILNO, YIL, AY, SUM(NORMAL_GUN) GUN, ROUND(SUM(SSKISVR), 2) SSKISVR, ROUND(SUM(GV), 2) GV, "
         "ROUND(SUM(ARGE_TERKIN_TUTAR), 2) TERKIN FROM TBLKARTX GROUP BY SICILNO, YIL, AY"_s},
        {u"exempt"_s, u"SELECT SICILNO, YIL, AY, SUM(DOGRUDANGIDER) MUAF FROM TBLSICILAY GROUP BY SICILNO, YIL, AY"_s}};
    QStringList paid;
    for (const auto& [name, select] : selects)
        for (const TXQuery& row : Rows(select)) paid.append(TextOf(name, row));
    return paid;
}

// A fixture of its own gives these cases their own table of parameters. They compare PaidAmounts
// instead of StoredRows, because a month in parts may store other rows than a whole month even
// when the pay is equal.
class MonthInParts : public Corrections {};

TEST_P(MonthInParts, PaysWhatTheWholeMonthPays) {
    ExpectSameRows(RowsAfter(GetParam().corrected, PaidAmounts), RowsAfter(GetParam().rightAtOnce, PaidAmounts));
}

class TwoCompanies : public Corrections {};

TEST_P(TwoCompanies, PayAndDeductMonthlyItemsOnce) {
    // TextOf writes TIP into the row, so the filter keeps items of type 2 and 3 and drops the rows
    // without a TIP, such as those of the month.
    const auto monthlyItems = [] { return PaidAmounts().filter(QRegularExpression(u"TIP=[23]"_s)); };
    ExpectSameRows(RowsAfter(GetParam().corrected, monthlyItems), RowsAfter(GetParam().rightAtOnce, monthlyItems));
}

class CollectedDebt : public Corrections {};

// After a transfer, the new card also counts what the old company has collected, so it has the highest amount.
TEST_P(CollectedDebt, IsWhatPayslipsHaveDeducted) {
    // Both numbers travel as text because RowsAfter returns a list of strings: first the highest
    // amount that the debt cards count as collected, then the sum of deduction 2 on the payslips
    // of employee 2.
    const QStringList amounts = RowsAfter(GetParam().corrected, [] {
        return QStringList{
            QString::number(ReadNumber(u"SELECT MAX(ALACAKTUT) FROM TBLBORCTAKIPPH"_s)),
            QString::number(
                ReadNumber(u"SELECT SUM(TUTAR) FROM TBLPUANTAJ WHERE SICILNO = '2' AND TIP = 3 AND SIRA_NO = 2"_s))};
    });
    EXPECT_EQ(amounts[0].toDouble(), amounts[1].toDouble());
    // Without this, a case that collects nothing would pass with 0 on both sides.
    EXPECT_NE(amounts[0], u"0");
}

// Works on deduction 6, the same number that TypesContribution and AssignsDeduction fill. The
// pairs thus show that a second run takes back its own amounts but leaves theirs alone.
const Step DeductsContributions{263, u"DnemselKatkPaylarnOlutur1; kesno=6; TamamBtn"_s};
const Step JoinsPension{263, u"SicilNo=2; bastarih=01012026; katkitipi=0; degeri=5; sigortasirketi=A; F5"_s};
// 90000 is twice the wage of 45000 that SetUpTestSuite gives him, so the wage can't cover the
// contribution.
const Step JoinsPensionWithTwoWages{263,
                                    u"SicilNo=2; bastarih=01012026; katkitipi=1; degeri=90000; sigortasirketi=A; F5"_s};
const Step DeletesPensionEntry{263, u"SicilNo=2; F7"_s};
const Step LeavesPension{263, u"SicilNo=1; bittarih=31012026; bitnedeni=2; tahbityil=2025; tahbitay=12; F5"_s};
const Step TypesContribution{24, u"SicNo=2; KYKM_tur=2; sira_no=6; deger=500; F5"_s};

const Step AssignsDeduction{124, u"sicilno1=2; kyks=2; kykno=6; dts=1; sabit=500; RaporBtn1"_s};

const Step EarnsLeave{194, u"SicilNo=1; neden=H; BasTar=01012026; Bittar=01012026; ISGUNU=14; F5"_s};
const Step EarnsLeaveLater{194, u"SicilNo=1; neden=H; BasTar=10022026; Bittar=10022026; ISGUNU=14; F5"_s};
const Step ReopensMonth{51, u"TamamBn"_s};
// Enters, moves or takes back an exit. Exits({}) gives "sicilno=1; giris_tar=01032024; cikis_tar=;
// Ayrilis_kodu=; F5", so an empty day empties the reason as well.
Step Exits(const QString& day, const QString& who = u"sicilno=1; giris_tar=01032024"_s) {
    const QString reason = day.isEmpty() ? QString() : u"04"_s;
    // The clerk may be told nothing or something with "uymuyor". He says no to questions that
    // contain "siler" or "silin", which he would otherwise confirm.
    return {192, u"%1; cikis_tar=%2; Ayrilis_kodu=%3; F5"_s.arg(who, day, reason), u"^$|uymuyor"_s, u"siler|silin"_s};
}

const Step PaysLeave{196, u"PuanOk; SiraNo=7; RaporBtn1"_s};
Step CountsServiceFrom(const QString& day) { return {22, u"sicil_no=1; bunye_tar=%1; F5"_s.arg(day)}; }

const Step WorksLess{24, u"SicNo=2; sira_no=1; deger=20; F5"_s, u"^$|"_s + MissingDays};
// Enters four missing days, the 12th to the 15th. `saves` is a list of key presses: "F5; F5; F5"
// saves the same entry three times, which must leave the same rows as saving it once.
Step EntersMissingDays(const QString& saves) {
    return {24, u"SicNo=2; mn_EksGun; BasTar=12012026; Bittar=15012026; %1; Esc"_s.arg(saves),
            u"^$|Bitiş|"_s + MissingDays};
}

Step IsHired(const QString& entry) {
    return {22,
            u"sicil_no=3; adi=CAN; soyadi=AK; detay_kod=GENEL; Mernisno=%1; dog_tarih=01011990; giris_tar=%2; F5"_s.arg(
                IdentityNumberOf(u"3"_s), entry)};
}
// The same input as a hire on the 5th of February, but typed while January is open. The message is
// required here, as the pattern has no "^$|".
const Step IsHiredAhead{22, IsHired(u"05022026"_s).actions, u"ayın dışında"_s};
const Step IsDeleted{22, u"sicil_no=3; F7"_s};

// A fixed amount of money. HoursOfOvertime below enters 10 as a quantity for the same item 5, so
// its pay has to follow the wage.
const Step Overtime{24, u"SicNo=2; sira_no=5; tutar=3000; F5"_s};
const Step OvertimePaysDouble{21, u"HesapKodu=AYLIK; KazSiraNo=5; KazIsci=2; F5"_s};
// Employee 2 is paid by an agreed net amount. GrossUp is a step of its own, so the pairs can place
// it before or after overtime and exits.
Step AgreesOnNet(const QString& net) {
    return {206, u"sicil_no=2; Netucret; nettenanlas; net=%1; tamambtn; F5"_s.arg(net)};
}
const Step NetEarnerLeavesNextMonth = Exits(u"16022026"_s, u"sicilno=2; giris_tar=01012026"_s);
const Step NetEarnerStays = Exits({}, u"sicilno=2; giris_tar=01012026"_s);
const Step GrossUp{223, u"RaporBtn1"_s};
const Step HoursOfOvertime{24, u"SicNo=2; sira_no=5; deger=10; F5"_s};
const Step GetsOtherNet{134,
                        u"sicilno1=2; sicilno2=2; NextBtn; SahaLB2=Neti; IncBtn2; EditBtn2; ConstValueEdit=40000; "
                        "AccordingCombo=0; HesapTipiCombo=3; OKBtn2; ChangeBtn1"_s};
const Step EarnsDollars{206, u"sicil_no=2; DOVIZ_CINSI=1; DOVIZ_MAAS=1000; F5"_s};
// 1000 dollars at a rate of 40 make 40000, the net that the right way enters directly. Changing
// one of these numbers means changing AgreesOnNet in that pair as well.
const Step DollarsAreConverted{130, u"Doviz_Cinsi=1; Kur=40; RaporBtn1"_s};
Step Earns(const QString& employee, const QString& wage) {
    return {206, u"sicil_no=%1; UCRETI=%2; F5"_s.arg(employee, wage)};
}

const Step LeavesNextMonth = Exits(u"16022026"_s);
const Step OvertimeOfLeaver{24, u"SicNo=1; sira_no=5; tutar=3000; F5"_s, u"^$|"_s + MissingDays};
const Step OvertimeOfHire{24, u"SicNo=3; sira_no=5; tutar=3000; F5"_s, u"^$|"_s + MissingDays};
// The prices of a meal and of the fares. Employee 1, who leaves, gets ten meals and a typed amount for fares. Employee
// 3, who is hired, gets the fares by their price.
Step SetsPrices(const QString& meal, const QString& fares) {
    return {21, u"HesapKodu=AYLIK; YarSiraNo=1; YarIsci=%1; F5; YarSiraNo=2; YarIsci=%2; F5"_s.arg(meal, fares)};
}
const Step MealsOfLeaver{24, u"SicNo=1; KYKM_tur=1; sira_no=1; deger=10; F5"_s, u"^$|"_s + MissingDays};
const Step FaresOfLeaver{24, u"SicNo=1; KYKM_tur=1; sira_no=2; tutar=700; F5"_s, u"^$|"_s + MissingDays};
// Closes only a part of the month, so work goes on in the same month; Office::MonthTransfer goes
// on to the next.
const Step ClosesPartOfMonth{50, u"Tamambn"_s};
const Step ChangesPremiumRate{1, u"teh_orani=3; NACE_KODU=620100; F5"_s};

// A new allowance of the wage code, and another wage code with dearer fares.
const Step AddsAllowance{21, u"HesapKodu=AYLIK; YarSiraNo=5; YarCarpan=B; YarIsci=1000; F5"_s};
const Step DeletesAllowance{21, u"HesapKodu=AYLIK; YarSiraNo=5; F7"_s};
// An item of the wage code, and a second code that has no such item.
const Step NamesBonus{2, u"Tip=1; SiraNo=6; Adi=PRİM; F5"_s};
// Item 6 has to be named by NamesBonus first. In the pair with a second wage code, CopiesWageCode
// runs before this, so the code YOL lacks the bonus.
const Step AddsBonus{21, u"HesapKodu=AYLIK; YarSiraNo=6; YarCarpan=B; YarIsci=1000; F5"_s};
const Step DeletesBonus{21, u"HesapKodu=AYLIK; YarSiraNo=6; F7"_s};
const Step CopiesWageCode{136, u"HesKod=AYLIK; HedefHesKod=YOL; Tamam"_s, u"İşlem tamamlandı"_s};
const Step GetsCopiedWageCode{22, u"sicil_no=1; hesap_kodu=YOL; F5"_s};
const Step IsRetiredOfficial{22, u"sicil_no=1; ssk_durum_cb=E; SSKBelge=02; isci_memur=1; F5"_s};
// Entered in January for an employee who comes in February, and into SICUCRETI instead of UCRETI.
// The 55000 must replace the 40000 of February once January is closed again.
const Step WageOfHireIsEnteredAhead{206, u"sicil_no=3; SICUCRETI=55000; F5"_s};
// 1500 is exactly the price of the fares that the pair sets, so the typed net could be mistaken
// for the price.
const Step NetFaresOfLeaver{24, u"SicNo=1; KYKM_tur=1; sira_no=2; neti=1500; F5"_s, u"^$|"_s + MissingDays};

const Step SetsUnionDues{18, u"SendikaKod=1; Adi=SENDİKA; Carpan=1; MatTur=1; F5"_s};
const Step JoinsUnion{22, u"sicil_no=1; sendika=1; cocuk_adedi=2; F5"_s};
const Step SetsPriceOfChild{21, u"HesapKodu=AYLIK; YarSiraNo=2; YarIsci=1500; F5; YarSiraNo=3; YarIsci=450; F5"_s};
// He leaves company 01 on the 10th of February and begins in 02 on the 11th, so both companies
// must have closed January before.
const Step MovesWithinNextMonth{
    131,
    u"EskiIsyeri=01; sicilno=1; cikistar=10022026; ayriliskodu=16; yeniisyeri=02; ysicilno=1; "
    "giristar=11022026; Izin=1; tamambn"_s};

// Returns these steps, in which the next month is worked on, and then the month before is closed again.
std::vector<Step> ClosedAgain(std::vector<Step> steps, const std::vector<Step>& correction = {}) {
    // Reopening and closing the month must neither lose nor repeat what the next month already
    // holds. With an empty correction, the round trip alone must change nothing. With one, such as
    // Exits(24022026), the change is made in January after February has been worked on. The
    // caller's list stays as it is, since `steps` is a copy.
    steps.push_back(ReopensMonth);
    steps.insert(steps.end(), correction.begin(), correction.end());
    steps.push_back(Office::MonthTransfer);
    return steps;
}

// Closes January in companies 02, 00 and 01 one after the other, as each has a month of its own.
// The move is made from company 00. The list ends in 02, so what follows, be it ClosedAgain or the
// final transfer of RowsAfter, applies to the new company.
const std::vector<Step> MovesToOtherCompany = {
    WorksIn(u"02"_s),      SetsUnionDues,    SetsPriceOfChild,     Office::MonthTransfer, WorksIn(u"00"_s),
    Office::MonthTransfer, WorksIn(u"01"_s), SetsUnionDues,        SetsPriceOfChild,      JoinsUnion,
    Office::MonthTransfer, WorksIn(u"00"_s), MovesWithinNextMonth, WorksIn(u"02"_s)};

Step OwesDebt(const QString& employee) {
    return {224,
            u"EDT_Sicil=%1; EDT_Kesinti=2; EDT_TopBorc=1200; CBX_OdemeTipi=T; EDT_OranTutar=500; F5"_s.arg(employee)};
}
// Two such debts compete for the same pay. A quarter of the wage of 45000 is 11250, more than
// either the 8000 or the 9000 but less than both together, and an exit in the middle of the month
// lowers the pay.
Step OwesQuarterOfPay(int deduction, const QString& debt) {
    return {224, u"EDT_Sicil=1; EDT_Kesinti=%1; EDT_TopBorc=%2; CBX_OdemeTipi=O; EDT_OranTutar=25; EDT_Oncelik=1; F5"_s
                     .arg(deduction)
                     .arg(debt)};
}
Step PaysInstalment(int deduction = 2) { return {124, u"kyks=2; kykno=%1; cbBorcTakip; RaporBtn1"_s.arg(deduction)}; }
// 300 typed by hand in place of the 500 that the debt asks for; a later correction of the exit
// must keep it.
const Step TypesInstalment{24, u"SicNo=1; KYKM_tur=2; sira_no=2; tutar=300; F5"_s, u"^$|"_s + MissingDays};
const Step ExitGetsOtherReason{192, u"sicilno=1; giris_tar=01032024; Ayrilis_kodu=03; F5"_s, u"^$|uymuyor"_s};

// In each pair, the month transfers less the reopenings come to the same number on both sides.
// Otherwise the final transfer in RowsAfter would close different months, and the rows could not
// agree. RateOfTheMonthAfterTheNext, for example, has four transfers and two reopenings against
// two transfers. The steps are copied into the table when it is built at startup, so each of them
// must be defined above it.
const Correction Pairs[] = {
    {"InstalmentAfterAnExitThatIsTakenBack",
     {OwesDebt(u"1"_s), Exits(u"15012026"_s), PaysInstalment(), Exits({})},
     {OwesDebt(u"1"_s), PaysInstalment()}},
    {"QuartersOfPayAfterAnExitThatIsTakenBack",
     {OwesQuarterOfPay(1, u"8000"_s), OwesQuarterOfPay(2, u"9000"_s), Exits(u"15012026"_s), PaysInstalment(1),
      PaysInstalment(2), Exits({})},
     {OwesQuarterOfPay(1, u"8000"_s), OwesQuarterOfPay(2, u"9000"_s), PaysInstalment(1), PaysInstalment(2)}},
    {"ReasonOfAnExitAfterAnInstalmentWasTyped",
     {OwesDebt(u"1"_s), Exits(u"15012026"_s), PaysInstalment(), TypesInstalment, ExitGetsOtherReason},
     {OwesDebt(u"1"_s), Exits(u"15012026"_s), ExitGetsOtherReason, PaysInstalment(), TypesInstalment}},
    {"ExitThatIsMovedAfterAnInstalmentWasTyped",
     {OwesDebt(u"1"_s), Exits(u"15012026"_s), PaysInstalment(), TypesInstalment, Exits(u"16012026"_s)},
     {OwesDebt(u"1"_s), Exits(u"16012026"_s), PaysInstalment(), TypesInstalment}},
    {"PensionOfTheWrongEmployee",
     {JoinsPension, DeductsContributions, DeletesPensionEntry, DeductsContributions},
     {DeductsContributions}},
    {"ContributionAboveTheWage",
     {JoinsPensionWithTwoWages, DeductsContributions, DeletesPensionEntry, DeductsContributions},
     {DeductsContributions}},
    {"PensionThatHadEnded",
     {DeductsContributions, LeavesPension, DeductsContributions},
     {LeavesPension, DeductsContributions}},
    {"PensionThatIsPaidByHand",
     {JoinsPension, DeductsContributions, DeletesPensionEntry, TypesContribution, DeductsContributions},
     {TypesContribution, DeductsContributions}},
    {"PensionThatIsAssigned",
     {JoinsPension, DeductsContributions, DeletesPensionEntry, AssignsDeduction, DeductsContributions},
     {AssignsDeduction, DeductsContributions}},
    {"PersonWhoWasPaidForAMonth",
     {IsHired(u"01012026"_s), Earns(u"3"_s, u"70000"_s), Office::MonthTransfer, IsDeleted, IsHired(u"02022026"_s)},
     {Office::MonthTransfer, IsHired(u"02022026"_s)}},
    {"EntryDate", {IsHired(u"05012026"_s), IsDeleted, IsHired(u"15012026"_s)}, {IsHired(u"15012026"_s)}},
    {"MissingDaysSavedAgain", {WorksLess, EntersMissingDays(u"F5; F5; F5"_s)}, {WorksLess, EntersMissingDays(u"F5"_s)}},
    {"ExitOfLastYear", {Exits(u"15012025"_s), Exits(u"15012026"_s)}, {Exits(u"15012026"_s)}},
    {"ExitThatIsTakenBackLate",
     {EarnsLeave, Exits(u"31012026"_s), Office::MonthTransfer, Exits({})},
     {EarnsLeave, Office::MonthTransfer}},
    {"ExitThatWasRightAfterAll",
     {EarnsLeave, Exits(u"31012026"_s), Office::MonthTransfer, Exits(u"05022026"_s), Exits(u"31012026"_s)},
     {EarnsLeave, Office::MonthTransfer, Exits(u"31012026"_s)}},
    {"ExitInAMonthThatIsOpenedAgain",
     {EarnsLeave, Exits(u"31012026"_s), Office::MonthTransfer, ReopensMonth, Exits(u"30012026"_s)},
     {EarnsLeave, Exits(u"30012026"_s)}},
    {"ExitThatIsTakenBackAfterHisLeaveWasPaid", {EarnsLeave, Exits(u"15012026"_s), PaysLeave, Exits({})}, {EarnsLeave}},
    {"ExitThatWasLaterAfterHisLeaveWasPaid",
     {EarnsLeave, Exits(u"15012026"_s), PaysLeave, Exits(u"24012026"_s)},
     {EarnsLeave, Exits(u"24012026"_s), PaysLeave}},
    {"ExitInTheNextMonthAfterHisLeaveWasPaid",
     {EarnsLeave, Exits(u"15012026"_s), PaysLeave, Exits(u"02022026"_s)},
     {EarnsLeave, Exits(u"02022026"_s)}},
    {"ExitInAnEarlierMonthAfterHisLeaveWasPaid",
     {EarnsLeave, Office::MonthTransfer, Exits(u"10022026"_s), PaysLeave, ReopensMonth, Exits(u"20012026"_s),
      PaysLeave},
     {EarnsLeave, Exits(u"20012026"_s), PaysLeave}},
    {"AnniversaryOnTheFirstDayOfAMonth",
     {CountsServiceFrom(u"01022024"_s), Office::MonthTransfer, ReopensMonth, CountsServiceFrom(u"05022024"_s)},
     {CountsServiceFrom(u"05022024"_s)}},
    {"LeaveOfALeaverBeforeHisAnniversaryWasCorrected",
     {CountsServiceFrom(u"03022024"_s), Office::MonthTransfer, LeavesNextMonth, ReopensMonth,
      CountsServiceFrom(u"09022024"_s), Office::MonthTransfer, PaysLeave},
     {CountsServiceFrom(u"09022024"_s), Office::MonthTransfer, LeavesNextMonth, PaysLeave}},
    {"LeaveThatWasEnteredInTheNextMonth",
     {Office::MonthTransfer, EarnsLeaveLater, ReopensMonth, Office::MonthTransfer},
     {Office::MonthTransfer, EarnsLeaveLater}},
    {"RaiseBeforeTheMonthOfAnExit",
     {Office::MonthTransfer, LeavesNextMonth, OvertimeOfLeaver, ReopensMonth, Earns(u"1"_s, u"50000"_s),
      Office::MonthTransfer},
     {Earns(u"1"_s, u"50000"_s), Office::MonthTransfer, LeavesNextMonth, OvertimeOfLeaver}},
    {"HireOfTheNextMonth",
     {Office::MonthTransfer, IsHired(u"05022026"_s), Earns(u"3"_s, u"40000"_s), OvertimeOfHire, ReopensMonth,
      Office::MonthTransfer},
     {Office::MonthTransfer, IsHired(u"05022026"_s), Earns(u"3"_s, u"40000"_s), OvertimeOfHire}},
    {"PricesBeforeTheMonthOfAHireAndAnExit",
     {SetsPrices(u"250"_s, u"1500"_s), Office::MonthTransfer, IsHired(u"05022026"_s), LeavesNextMonth, MealsOfLeaver,
      FaresOfLeaver, ReopensMonth, SetsPrices(u"300"_s, u"1900"_s), Office::MonthTransfer},
     {SetsPrices(u"300"_s, u"1900"_s), Office::MonthTransfer, IsHired(u"05022026"_s), LeavesNextMonth, MealsOfLeaver,
      FaresOfLeaver}},
    {"ItemBeforeTheMonthOfAHireAndAnExit",
     ClosedAgain(
         {NamesBonus, Office::MonthTransfer, IsHired(u"05022026"_s), Earns(u"3"_s, u"40000"_s), LeavesNextMonth},
         {AddsBonus}),
     {NamesBonus, AddsBonus, Office::MonthTransfer, IsHired(u"05022026"_s), Earns(u"3"_s, u"40000"_s),
      LeavesNextMonth}},
    {"DeletedItemBeforeTheMonthOfAHireAndAnExit",
     ClosedAgain({NamesBonus, AddsBonus, Office::MonthTransfer, IsHired(u"05022026"_s), Earns(u"3"_s, u"40000"_s),
                  LeavesNextMonth},
                 {DeletesBonus}),
     {NamesBonus, Office::MonthTransfer, IsHired(u"05022026"_s), Earns(u"3"_s, u"40000"_s), LeavesNextMonth}},
    {"WageCodeBeforeTheMonthOfAnExit",
     ClosedAgain({NamesBonus, CopiesWageCode, AddsBonus, Office::MonthTransfer, LeavesNextMonth, OvertimeOfLeaver},
                 {GetsCopiedWageCode}),
     {NamesBonus, CopiesWageCode, AddsBonus, GetsCopiedWageCode, Office::MonthTransfer, LeavesNextMonth,
      OvertimeOfLeaver}},
    {"WageOfAHireThatIsEnteredAhead",
     ClosedAgain({Office::MonthTransfer, IsHired(u"05022026"_s), Earns(u"3"_s, u"40000"_s), OvertimeOfHire},
                 {WageOfHireIsEnteredAhead}),
     {Office::MonthTransfer, IsHired(u"05022026"_s), Earns(u"3"_s, u"55000"_s), OvertimeOfHire}},
    {"MonthBeforeTheEntryOfAHire",
     ClosedAgain({IsHiredAhead, Earns(u"3"_s, u"40000"_s), Office::MonthTransfer, Earns(u"3"_s, u"55000"_s)}),
     {IsHiredAhead, Earns(u"3"_s, u"40000"_s), Office::MonthTransfer, Earns(u"3"_s, u"55000"_s)}},
    {"NetOfALeaverThatEqualsThePrice",
     ClosedAgain({SetsPrices(u"250"_s, u"1500"_s), Office::MonthTransfer, LeavesNextMonth, NetFaresOfLeaver}),
     {SetsPrices(u"250"_s, u"1500"_s), Office::MonthTransfer, LeavesNextMonth, NetFaresOfLeaver}},
    {"RetirementBeforeTheMonthOfAnExit",
     ClosedAgain({Office::MonthTransfer, LeavesNextMonth}, {IsRetiredOfficial}),
     {IsRetiredOfficial, Office::MonthTransfer, LeavesNextMonth}},
    {"RetirementInAMonthThatIsOpenedAgain",
     {Office::MonthTransfer, ReopensMonth, IsRetiredOfficial},
     {IsRetiredOfficial}},
    {"ExitOfTheNextMonthThatIsMoved",
     ClosedAgain({Office::MonthTransfer, LeavesNextMonth, OvertimeOfLeaver}, {Exits(u"24022026"_s)}),
     {Office::MonthTransfer, Exits(u"24022026"_s), OvertimeOfLeaver}},
    {"ExitOfTheNextMonthThatIsEnteredLate",
     ClosedAgain({Office::MonthTransfer, OvertimeOfLeaver}, {LeavesNextMonth}),
     {Office::MonthTransfer, LeavesNextMonth, OvertimeOfLeaver}},
    {"ExitThatIsMovedToTheNextMonthWhileTheFirstIsOpenAgain",
     ClosedAgain({SetsPrices(u"250"_s, u"1500"_s), Office::MonthTransfer}, {Exits(u"20012026"_s), LeavesNextMonth}),
     {SetsPrices(u"250"_s, u"1500"_s), Office::MonthTransfer, LeavesNextMonth}},
    {"MonthBeforeATransfer", ClosedAgain(MovesToOtherCompany), MovesToOtherCompany},
    {"NextMonthInParts",
     {Office::MonthTransfer, IsHired(u"05022026"_s), Earns(u"3"_s, u"40000"_s), LeavesNextMonth, ClosesPartOfMonth,
      ReopensMonth, Office::MonthTransfer},
     {Office::MonthTransfer, IsHired(u"05022026"_s), Earns(u"3"_s, u"40000"_s), LeavesNextMonth}},
    {"RateOfTheNextMonth",
     {Office::MonthTransfer, ChangesPremiumRate, ReopensMonth, Office::MonthTransfer},
     {Office::MonthTransfer, ChangesPremiumRate}},
    {"RateOfTheMonthAfterTheNext",
     {Office::MonthTransfer, Office::MonthTransfer, ChangesPremiumRate, ReopensMonth, ReopensMonth,
      Office::MonthTransfer, Office::MonthTransfer},
     {Office::MonthTransfer, Office::MonthTransfer, ChangesPremiumRate}},
    {"ExitBeforeTheMonthOfAnAgreedNet",
     {AgreesOnNet(u"35000"_s), GrossUp, NetEarnerLeavesNextMonth, Office::MonthTransfer},
     {AgreesOnNet(u"35000"_s), GrossUp, Office::MonthTransfer, NetEarnerLeavesNextMonth, GrossUp}},
    {"ExitOfAnAgreedNetThatIsTakenBack",
     {AgreesOnNet(u"35000"_s), GrossUp, NetEarnerLeavesNextMonth, Office::MonthTransfer, NetEarnerStays},
     {AgreesOnNet(u"35000"_s), GrossUp, Office::MonthTransfer}},
    {"WageAfterOvertime",
     {Overtime, Earns(u"2"_s, u"54000"_s), Earns(u"2"_s, u"50000"_s)},
     {Earns(u"2"_s, u"50000"_s), Overtime}},
    {"FactorAfterOvertime", {Overtime, OvertimePaysDouble}, {OvertimePaysDouble, Overtime}},
    {"GrossUpAfterOvertime",
     {AgreesOnNet(u"35000"_s), Overtime, GrossUp},
     {AgreesOnNet(u"35000"_s), GrossUp, Overtime}},
    {"NetAfterHoursOfOvertime",
     {AgreesOnNet(u"35000"_s), HoursOfOvertime, GetsOtherNet},
     {AgreesOnNet(u"40000"_s), HoursOfOvertime, GrossUp}},
    {"NetInDollarsAfterHoursOfOvertime",
     {AgreesOnNet(u"35000"_s), EarnsDollars, HoursOfOvertime, DollarsAreConverted},
     {AgreesOnNet(u"40000"_s), EarnsDollars, HoursOfOvertime, GrossUp}},
};

// `corrected` pays January in two parts, `rightAtOnce` pays the whole month at once.
const Step PaysFirstHalf{124, u"kyks=0; kykno=1; dts=0; sabit=10; RaporBtn1"_s};
// Pays 10 for each unit of SSKNormalGun: 10 units in the first part and 20 in the second must pay
// 100 and 200, as 30 pay 300. The equals sign within the formula is kept, as Act splits at the
// first one only.
const Step HasFormula{21, u"HesapKodu=AYLIK; YarSiraNo=5; YarCarpan=X; Editor=RESULT = SSKNormalGun * 10; Tamam; F5"_s};
// Works on January after it has been closed, so both ways must agree on what is owed as well as on
// what was paid.
const Step Difference{110, u"Ay=1; Yil=2026; CBTumKY; Tamam"_s};
// AYLIK exists when it is copied back, so that step has one action more. The first part is paid
// between the two copies, and replacing the wage code must not change what the formula pays in
// total.
const Step WageCodeIsCopied{136, u"HesKod=AYLIK; HedefHesKod=KOPYA; Tamam"_s, u"tamamlandı"_s},
    WageCodeIsCopiedBack{136, u"HesKod=KOPYA; HedefHesKod=AYLIK; cbHedefHesapVarsaDevamEt; Tamam"_s, u"tamamlandı"_s};
// In Parts it is entered after the first part was closed, and must still pay as much as when it is
// known from the start. Transfers use it in both companies.
const Step GetsAllowance{21, u"HesapKodu=AYLIK; YarSiraNo=2; YarIsci=1500; F5"_s};
const Step ClosesWageGap{218, u"FarkKy=0; FarkSira=5; CBOtuzGun; RaporBtn1"_s};
const Step LeavesInTheMiddle = Exits(u"15012026"_s);
const Step PaysResearch{21, u"HesapKodu=AYLIK; KazSiraNo=1; KazMaden=A; F5"_s};
// The case combines this with an exit on the 15th; closing a part after that must not change the
// summed remission.
const Step DoesResearch{22, u"sicil_no=1; DBCBK5763M24; NEArge=50; DBNArgeMuafOran=95; F5"_s};
const Step InsuranceIsExempt{21, u"HesapKodu=AYLIK; KesSiraNo=5; KesOzSigMuafOran=100; F5"_s};
const Step PaysInsurance{24, u"SicNo=2; KYKM_tur=2; sira_no=5; tutar=5000; F5"_s};
// Comes last of the three insurance steps, after the rate from InsuranceIsExempt and the 5000 from
// PaysInsurance are there; all three name item 5.
const Step ExemptsInsurance{203, u"SiraNo1=2; SiraNo2=5; nedtYardBrut=4; SiraNo3=3; RaporBtn1"_s};
// The second part needs no closing step, as the final transfer in RowsAfter ends the month.
// `rightAtOnce` never closes a part, so it shows what the whole month pays.
const Correction Parts[] = {
    {"Insurance",
     {InsuranceIsExempt, PaysInsurance, ExemptsInsurance, ClosesPartOfMonth},
     {InsuranceIsExempt, PaysInsurance, ExemptsInsurance}},
    {"Researcher",
     {PaysResearch, DoesResearch, LeavesInTheMiddle, ClosesPartOfMonth},
     {PaysResearch, DoesResearch, LeavesInTheMiddle}},
    // The clerk closes the gap between the wage and what its days pay.
    {"WageGap", {PaysFirstHalf, ClosesPartOfMonth, ClosesWageGap}, {ClosesWageGap}},
    {"FormulaThatIsOwed",
     {HasFormula, PaysFirstHalf, ClosesPartOfMonth, Office::MonthTransfer, Difference},
     {HasFormula, Office::MonthTransfer, Difference}},
    {"FormulaAfterItWasPaid",
     {HasFormula, WageCodeIsCopied, PaysFirstHalf, ClosesPartOfMonth, WageCodeIsCopiedBack},
     {HasFormula}},
    {"AllowanceOfTheSecondPart", {PaysFirstHalf, ClosesPartOfMonth, GetsAllowance}, {GetsAllowance}},
};
// The full name of a test is put together as Of/MonthInParts.PaysWhatTheWholeMonthPays/WageGap,
// which is what a test filter has to match.
INSTANTIATE_TEST_SUITE_P(Of, MonthInParts, testing::ValuesIn(Parts), [](const auto& info) { return info.param.name; });

// In `corrected`, employee 2 goes to company 02 within January.
const Step HasFixedDeduction{127, u"kyks=2; KYKNo=2; DegerTutar=0; Sabit=500; RaporBtn1"_s};
// Run once in each company. A message with "ikinci kez" is accepted, but the amounts have to show
// that the 500 were deducted only once.
const Step AssignsFixedItems{124, u"kyks=4; RaporBtn1"_s, u"^$|ikinci kez"_s};
// He leaves company 01 on the 15th and begins in 02 on the 16th, so the two share January without
// a gap. Each use stands after a login to company 00.
const Step IsTransferred{
    131,
    u"EskiIsyeri=01; sicilno=2; cikistar=15012026; ayriliskodu=16; yeniisyeri=02; ysicilno=2; giristar=16012026; tamambn"_s};
// Both sides of the move are company 01; only the number changes from 2 to 3. PaidAmounts keeps
// numbers apart, so `rightAtOnce` needs this move too.
const Step GetsNewNumber{
    131,
    u"EskiIsyeri=01; sicilno=2; cikistar=15012026; ayriliskodu=16; yeniisyeri=01; ysicilno=3; giristar=16012026; tamambn"_s};
const Step PaysUnionDues{22, u"sicil_no=2; sendika=1; F5"_s};
// Cases that work in company 02 close its month there and then log in to 01 again, because the
// final transfer in RowsAfter runs in one company only. The amounts of both are added by employee
// number: 500 in one company and nothing in the other equal 500 at once.
const Correction Transfers[] = {
    {"UnionDues",
     {SetsUnionDues, PaysUnionDues, WorksIn(u"00"_s), IsTransferred, WorksIn(u"02"_s), Earns(u"2"_s, u"50000"_s),
      Earns(u"2"_s, u"45000"_s), Office::MonthTransfer, WorksIn(u"01"_s)},
     {SetsUnionDues, PaysUnionDues}},
    {"FixedDeduction",
     {HasFixedDeduction, AssignsFixedItems, WorksIn(u"00"_s), IsTransferred, WorksIn(u"02"_s), AssignsFixedItems,
      Office::MonthTransfer, WorksIn(u"01"_s)},
     {HasFixedDeduction, AssignsFixedItems}},
    // The new company enters the allowance after the transfer.
    {"Allowance",
     {GetsAllowance, WorksIn(u"00"_s), IsTransferred, WorksIn(u"02"_s), GetsAllowance, Office::MonthTransfer,
      WorksIn(u"01"_s)},
     {GetsAllowance}},
    // The employee stays in company 01, but gets number 3 there. Then the wage is raised and lowered again.
    {"NewNumber",
     {SetsUnionDues, GetsAllowance, PaysUnionDues, WorksIn(u"00"_s), GetsNewNumber, WorksIn(u"01"_s),
      Earns(u"3"_s, u"50000"_s), Earns(u"3"_s, u"45000"_s)},
     {SetsUnionDues, GetsAllowance, PaysUnionDues, WorksIn(u"00"_s), GetsNewNumber, WorksIn(u"01"_s)}},
};
INSTANTIATE_TEST_SUITE_P(Of, TwoCompanies, testing::ValuesIn(Transfers),
                         [](const auto& info) { return info.param.name; });

// Employee 2 owes 1,200 and pays 500 a month. `rightAtOnce` isn't used here.
const Step PostponesPayment{224, u"EDT_Sicil=2; EDT_Kesinti=2; EDT_OdemeAy=2; F5; F6"_s, u"kesiliyor"_s};
// Changes only the note; saving the old card after the transfer must leave the collected amount
// alone.
const Step AddsNoteToDebt{224, u"EDT_Sicil=2; EDT_Kesinti=2; Aciklama1=nakil; F5"_s};
// Each case must deduct something for employee 2, as the test refuses 0. In Transfer, company 01
// deducts in January, then 02 in January and again in February, and the highest card must count
// all of it.
const Correction Debts[] = {
    {"Leaver", {OwesDebt(u"2"_s), Exits(u"15012026"_s, u"sicilno=2; giris_tar=01012026"_s), PaysInstalment()}, {}},
    {"PostponedPayment",
     {OwesDebt(u"2"_s), PaysInstalment(), PostponesPayment, Office::MonthTransfer, PaysInstalment()},
     {}},
    {"Transfer",
     {OwesDebt(u"2"_s), PaysInstalment(), WorksIn(u"00"_s), IsTransferred, WorksIn(u"01"_s), AddsNoteToDebt,
      PaysInstalment(), Office::MonthTransfer, WorksIn(u"02"_s), PaysInstalment(), Office::MonthTransfer,
      PaysInstalment()},
     {}},
    {"MonthInParts", {OwesDebt(u"2"_s), PaysFirstHalf, PaysInstalment(), ClosesPartOfMonth, PaysInstalment()}, {}},
};
INSTANTIATE_TEST_SUITE_P(Of, CollectedDebt, testing::ValuesIn(Debts), [](const auto& info) { return info.param.name; });

INSTANTIATE_TEST_SUITE_P(Of, Corrections, testing::ValuesIn(Pairs), [](const auto& info) { return info.param.name; });

}  // namespace
