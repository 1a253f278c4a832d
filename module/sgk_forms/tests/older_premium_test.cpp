/*
 * Tests the monthly premium document for months of 2004 and 2008, both as printed pages and as an
 * e-declaration in XML. The fixture sets wage limits and pays employee 1001 a full month; a test
 * then adds employees, pay, leave or employment dates, opens the form by program number and
 * compares what it prints or writes. Programs 221 and 222 handle the current month in print and in
 * XML, 227 and 248 do the same for differences of an earlier month. Rows are written first and
 * forms opened afterwards, since expected figures follow from the stored pay.
 */
#include "module/period/within_month.h"
#include "module/sgk_forms/aylik_prim_bil_frm.h"
#include "module/sgk_forms/tests/forms_desktop.h"

using testing::ElementsAre;

namespace {

// Base month is May 2008 unless a derived fixture passes another. Employee 1001 starts with 30
// days and 900, which lies between the floor of 608.40 and the ceiling of 3954.60, so no limit
// changes the amount.
class OlderPremium : public FormsDesktop {
protected:
    explicit OlderPremium(int month = 5, int year = 2008) : FormsDesktop(year, month) {
        // The updates have no WHERE, so they reach the rows that exist at this point and not
        // employees hired later by a test.
        Write(
            u"UPDATE TBLGLOB SET ASG_UCRET = 608.40, SSK_TAB = 608.40, SSK_TAV = 3954.60; "
            "UPDATE TBLSICILAY SET SSKKANUN = '00000', K5763_M24_TERKIN = 'H', UCRETI = 900");
        // A later Pay for the same employee and kind replaces this one: the first test pays 28
        // days and expects GUN=28, not 58.
        Pay(u"1001"_s, Wage, 30, 900);
    }

    // Numbers run from 2001 upwards and sort after 1001, which fixes the row positions that the
    // tests expect.
    void HireMany(int count) {
        for (int i = 1; i <= count; ++i) {
            Hire(QString::number(2000 + i));
            Pay(QString::number(2000 + i), Wage, 30, 900);
        }
    }
    // Writes the e-declaration. Returns each row as document kind, law, surname and the attributes from PEK on.
    QStringList Declare(TAylikPrimBilFrm& form) {
        form.Ebildirge->SetText(Path(u"bildirge.xml"_s));
        // The answer to the message box has to be set before Print runs.
        User.Box(mrOk);
        Print(form);
        QStringList rows;
        for (const XmlElement& document : XmlDocument::Load(form.Ebildirge->Text()).Root().Children(u"BILDIRGELER"))
            for (const XmlElement& row : document.Descendants(u"SIGORTALI"))
                rows += document.Attribute(u"BELGETURU") + u' ' + document.Attribute(u"KANUN") + u' ' +
                        row.Attribute(u"SOYAD") + u' ' +
                        row.ToText().mid(row.ToText().indexOf(u"PEK")).remove(u'"').remove(u"/>"_s).trimmed();
        return rows;
    }
};

// Employee 1001 has two absences of one day each, hence 28 days. Their reasons 01 and 07 differ,
// and the row carries the single code 12 for both.
TEST_F(OlderPremium, EachPartOfAMonthIsDeclaredOnItsOwnDocument) {
    Pay(u"1001"_s, Wage, 28, 1200.50);
    AddUnpaidLeave(u"1001"_s, u"2008-05-05"_s, u"2008-05-06"_s, 1, u"01"_s);
    AddUnpaidLeave(u"1001"_s, u"2008-05-12"_s, u"2008-05-13"_s, 1, u"07"_s);
    Hire(u"1002"_s);
    Pay(u"1002"_s, Wage, 20, 1000);
    Pay(u"1002"_s, Underground, 10, 500);
    Hire(u"1003"_s);
    Set(u"TBLSICILAY", u"1003"_s, u"SSKBELGE = '15'"_s);
    // From 2 to 16 May, both included, is 15 days: 10 worked and 5 of paid leave. PEK is the sum
    // 400 + 200, while UIPEK repeats the leave part alone.
    SetEmployment(u"1003"_s, u"2008-05-02"_s, u"2008-05-16"_s, u"03"_s);
    Pay(u"1003"_s, Wage, 10, 400);
    Pay(u"1003"_s, PaidLeave, 5, 200);
    auto& form = Open<TAylikPrimBilFrm>(222);
    EXPECT_THAT(
        Declare(form),
        ElementsAre(u"01 00000 VELİ PEK=1200.50 GUN=28 EKSIKGUNNEDENI=12", u"01 00000 1002 PEK=1000.00 GUN=20",
                    u"05 00000 1002 PEK=500.00 GUN=10",
                    u"15 00000 1003 PEK=600.00 GUN=15 GIRISGUN=0205 CIKISGUN=1605 UCRETLIIZINGUN=5 UIPEK=200.00 "
                    "ISTENCIKISNEDENI=03"));
    const auto rows = XmlDocument::Load(form.Ebildirge->Text()).Root().Descendants(u"SIGORTALI");
    EXPECT_TRUE(rows[0].ToText().startsWith(
        uR"(<SIGORTALI SIRA="1" SIGORTALISICIL="3401234567890" TCKNO="10000000146" AD="ALİ" SOYAD="VELİ" PEK=)"));
    EXPECT_FALSE(rows[3].ToText().contains(u"TCKNO"));

    // With the setting on, the 10 underground days move from document 05 to 03, and both rows of
    // 1002 now give reason 13. Row 0 belongs to 1001 and is skipped.
    TurnOn(u"ITIBARICALISMA"_s);
    EXPECT_THAT(Declare(form).mid(1, 2), ElementsAre(u"01 00000 1002 PEK=1000.00 GUN=20 EKSIKGUNNEDENI=13",
                                                     u"03 00000 1002 PEK=500.00 GUN=10 EKSIKGUNNEDENI=13"));
}

// Both employees are counted, but the accident base holds only the 900 of 1001.
TEST_F(OlderPremium, ApprenticeHasNoAccidentPremium) {
    HireMany(1);
    Set(u"TBLSICILAY", u"2001"_s, u"SSK_DURUM = 'C', SSKBELGE = '07'"_s);
    ExpectValues(Print(Open<TAylikPrimBilFrm>(221)).at(0), {{"SigortaliSayi", "2"}, {"iskazMat", "900,00"}});
}

TEST_F(OlderPremium, AbsenceOverSeveralMonthsIsMissingInEach) {
    HireMany(2);
    for (const char* number : {"2001", "2002"}) Pay(QString::fromLatin1(number), Wage, 20, 600);
    // The end date is the day of return: 20 April to 11 May is 21 days, of which 1 to 10 May fall
    // in this month. The other absence covers 22 to 31 May, so each employee misses 10 days and
    // the total is 20.
    AddUnpaidLeave(u"2001"_s, u"2008-04-20"_s, u"2008-05-11"_s, 21, u"01"_s);
    AddUnpaidLeave(u"2002"_s, u"2008-05-22"_s, u"2008-07-01"_s, 40, u"07"_s);
    EXPECT_THAT(Declare(Open<TAylikPrimBilFrm>(222)),
                ElementsAre(u"01 00000 VELİ PEK=900.00 GUN=30", u"01 00000 2001 PEK=600.00 GUN=20 EKSIKGUNNEDENI=01",
                            u"01 00000 2002 PEK=600.00 GUN=20 EKSIKGUNNEDENI=07"));
    ExpectValues(Print(Open<TAylikPrimBilFrm>(221)).at(0), {{"UcrsizIzin", "2"}, {"UcrsizGun", "20"}});
}

TEST_F(OlderPremium, NoFileIsWrittenWithoutEmployees) {
    auto& form = Open<TAylikPrimBilFrm>(222);
    form.sicilno1->SetText(u"9"_s);
    form.Ebildirge->SetText(Path(u"kimse.xml"_s));
    User.Box(mrOk);
    Print(form);
    EXPECT_FALSE(QFile::exists(form.Ebildirge->Text()));
}

// The first company has 20 employees, 7 on its first page and 13 on the second, which therefore
// starts with 2007. IlkPekTop covers the page (7 x 900), while MalulMat covers the whole document
// (20 x 900) and Malul is 20% of it. The second company starts again with its own page count, and
// its amount equals the ceiling.
TEST_F(OlderPremium, EachCompanyHasItsPagesAndTotals) {
    AddCompany();
    HireMany(19);
    const auto& pages = Print(OpenForBothCompanies<TAylikPrimBilFrm>(221), "AylikBil");
    // Stops the test here if a page is absent, because the lines below index the pages.
    ASSERT_EQ(pages.size(), 3);
    EXPECT_EQ(pages[1]["CurSSayi"] + pages[1]["PrevSSayi"] + pages[1]["TopSSayi"], u" 13    7   20");
    ExpectValues(pages[0], {{"SBT_TSayfaSay", "2"},
                            {"SigortaliSayi", "20"},
                            {"PrimOdeSayi", "600"},
                            {"IlkPekTop", "6.300,00"},
                            {"MalulMat", "18.000,00"},
                            {"Malul", "3.600,00"},
                            {"SBT_ISSICILNO[10]", "1"}});
    ExpectValues(pages[1], {{"SoyADi1", "2007"}, {"TopPek", "18.000,00"}, {"SayfaNo3", "2"}});
    ExpectValues(
        pages[2],
        {{"SBT_TSayfaSay", "1"}, {"PrimEKaz[1]", "3.954,60"}, {"MalulMat", "3.954,60"}, {"SBT_ISSICILNO[10]", "7"}});
}

TEST_F(OlderPremium, EmployeeWithoutDaysIsPrintedButNotCounted) {
    HireMany(2);
    Pay(u"2001"_s, Wage, 0, 0);
    // Runs after HireMany so that all three employees get the same document kind and appear
    // together.
    Write(u"UPDATE TBLSICILAY SET SSKBELGE = '13'");
    auto& form = Open<TAylikPrimBilFrm>(221);
    form.BelgeTur->SetItemIndex(11);
    form.OnSorguPCont->SetActivePage(form.genel_kisit);
    KeepPicture(form, "AylikPrimBilFrm");
    ExpectValues(Print(form).at(0), {{"SoyADI[2]", "2001"}, {"SoyADI[3]", "2002"}, {"SigortaliSayi", "2"}});
    form.CBKisiEkle->SetChecked(true);
    ExpectValues(Print(form).at(0), {{"SigortaliSayi", "3"}});
}

// Employee 2001 leaves on 9 May and returns on the 19th. That is one insured person, but both an
// entry and an exit.
TEST_F(OlderPremium, RehiredEmployeeIsCountedInMonthsOfBothEmployments) {
    HireMany(1);
    SetEmployment(u"2001"_s, u"2008-05-19"_s);
    Write(
        u"INSERT INTO TBLGIRCIK (ISYERI, SICILNO, GIRISTAR, CIKISTAR, AYRILIS_KODU) "
        "VALUES ('01', '2001', '2007-01-01', '2008-05-09', '03')");
    ExpectValues(Print(Open<TAylikPrimBilFrm>(221)).at(0),
                 {{"CIKTarGun[2]", "9"}, {"SigortaliSayi", "2"}, {"AyiciGiren", "1"}, {"AyiciCikan", "1"}});

    Transfer();
    // The current start date becomes 10 June, after the month of the difference. May must still
    // find the earlier employment, which ended on the 31st, and count its exit.
    Write(
        u"UPDATE TBLGIRCIK SET CIKISTAR = '2008-05-31' WHERE SICILNO = '1001'; "
        "INSERT INTO TBLGIRCIK (ISYERI, SICILNO, GIRISTAR) VALUES ('01', '1001', '2008-06-10'); "
        "UPDATE TBLSICIL SET GIRISTAR = '2008-06-10' WHERE SICILNO = '1001'; "
        "INSERT INTO TBLFPUANTAJ (ISYERI, SICILNO, YIL, AY, AYICI, TIP, SIRA_NO, DEGER, TUTAR) "
        "VALUES ('01', '1001', 2008, 5, 0, 1, 1, 30, 150)");
    auto& difference = Open<TAylikPrimBilFrm>(227);
    difference.fyil->SetText(u"2008"_s);
    difference.fay->SetText(u"5"_s);
    difference.sicilno1->SetText(u"1001"_s);
    ExpectValues(Print(difference).at(0), {{"PrimEKaz[1]", "150,00"}, {"SigortaliSayi", "1"}, {"AyiciCikan", "1"}});
}

// The month is paid in two parts, and the document adds them: 10 + 2 + 18 days and 300 + 60 + 540.
// The leave was paid in the closed part only.
TEST_F(OlderPremium, DocumentIncludesPaidLeaveOfClosedParts) {
    Pay(u"1001"_s, Wage, 10, 300);
    Pay(u"1001"_s, PaidLeave, 2, 60);
    BatchRun run(MonthTransferJob());
    ClosePartOfMonth(run, RestOfMonth::Nothing);
    ReloadCompanyPeriod();
    Pay(u"1001"_s, Wage, 18, 540);
    ExpectValues(Print(Open<TAylikPrimBilFrm>(221)).at(0), {{"GUNSAY[1]", "30"},
                                                            {"PrimEKaz[1]", "900,00"},
                                                            {"UcrIzGun[1]", "2"},
                                                            {"UcrIzUcr[1]", "60,00"},
                                                            {"IlkIGunTop", "2"},
                                                            {"UcrIzin", "1"},
                                                            {"UcrUcret", "60,00"}});
}

TEST_F(OlderPremium, UndergroundDocumentHasOnlyUndergroundDays) {
    HireMany(1);
    Pay(u"2001"_s, Wage, 20, 1000);
    Pay(u"2001"_s, Underground, 10, 500);
    Hire(u"2002"_s);
    Pay(u"2002"_s, Underground, 30, 900);
    auto& form = Open<TAylikPrimBilFrm>(221);
    // The ordinary document leaves out 2002, who worked only underground, and counts 1001 and
    // 2001.
    ExpectValues(Print(form).at(0), {{"SoyADI[2]", "2001"}, {"SoyADI[3]", ""}, {"SigortaliSayi", "2"}});
    enum { Below, Notional };
    form.CBMaden->SetItemIndex(Notional);
    Print(form);
    // The count stays at 1 because the notional document has no rows while the setting is off, so
    // nothing is printed.
    EXPECT_EQ(Printed.Runs, 1);
    // The second pass has the setting ITIBARICALISMA, which makes the same days notional service.
    for (const int document : {Below, Notional}) {
        form.CBMaden->SetItemIndex(document);
        ExpectValues(Print(form).at(0), {{"SoyADI[1]", "2001"},
                                         {"GUNSAY[1]", "10"},
                                         {"PrimEKaz[1]", "500,00"},
                                         {"SoyADI[2]", "2002"},
                                         {"SigortaliSayi", "2"},
                                         {"MalulMat", "1.400,00"},
                                         {"SBT_BelgeTuru", document == Below ? "05" : "03"}});
        TurnOn(u"ITIBARICALISMA"_s);
    }
}

// June has another law and document kind than May. The difference must use those of May, 05084 and
// 01, and the 30 days stored with it are declared as 0, as they were already reported with the
// month.
TEST_F(OlderPremium, ADifferenceIsDeclaredWithoutDaysUnderAnyLaw) {
    Write(u"UPDATE TBLSICILAY SET SSKKANUN = '05084'");
    Transfer();
    Write(
        u"INSERT INTO TBLFPUANTAJ (ISYERI, SICILNO, YIL, AY, AYICI, TIP, SIRA_NO, DEGER, TUTAR) "
        "VALUES ('01', '1001', 2008, 5, 0, 1, 1, 30, 150); "
        "UPDATE TBLSICILAY SET SSKKANUN = '00000', SSKBELGE = '02', SSK_DURUM = 'E' WHERE AY = 6");  // 1001 has retired
    const auto open = [this](int program) -> TAylikPrimBilFrm& {
        auto& form = Open<TAylikPrimBilFrm>(program);
        form.fyil->SetText(u"2008"_s);
        form.fay->SetText(u"5"_s);
        return form;
    };
    EXPECT_THAT(Declare(open(248)), ElementsAre(u"01 05084 VELİ PEK=150.00 GUN=0 UCRETLIIZINGUN=0 UIPEK=0.00"));
    TAylikPrimBilFrm& printed = open(227);
    printed.KanunNo->SetText(u"05084"_s);
    ExpectValues(Print(printed).at(0),
                 {{"PrimEKaz[1]", "150,00"}, {"GUNSAY[1]", ""}, {"SBT_Mahiyet[2]", "X"}, {"SBT_AY", "5"}});
}

// In 2004 the minimum premium base was above the minimum wage, and the employer paid the premiums on the difference.
class OlderPremiumOf2004 : public OlderPremium {
protected:
    // Runs after the base constructor and overwrites its limits with those for April 2004. The
    // employment is moved back so that it covers that month.
    OlderPremiumOf2004() : OlderPremium(4, 2004) {
        Write(u"UPDATE TBLGLOB SET ASG_UCRET = 423, SSK_TAB = 549.60, SSK_TAV = 2748.15");
        SetEmployment(u"1001"_s, u"2003-01-01"_s);
        Pay(u"1001"_s, Wage, 20, 300);
    }
};

TEST_F(OlderPremiumOf2004, UnderLaw5073TheFloorIsTheMinimumWage) {
    auto& form = Open<TAylikPrimBilFrm>(221);
    // The floor for 20 days is 549.60 / 30 x 20 = 366.40, which is above the 300 earned. With the
    // minimum wage it is 423 / 30 x 20 = 282, so the 300 stands.
    ExpectValues(Print(form).at(0), {{"PrimEKaz[1]", "366,40"}});
    form.AsgariUcret->SetItemIndex(1);
    ExpectValues(Print(form).at(0), {{"PrimEKaz[1]", "300,00"}});
}

class OlderPremiumWithRemission : public OlderPremium {
protected:
    OlderPremiumWithRemission() : OlderPremium(8) {
        HireMany(1);
        SetEmployment(u"2001"_s, u"2008-07-01"_s);
        // Copies a column of the same row, so it has to follow the line that sets the employment.
        Set(u"TBLSICIL", u"2001"_s, u"BUNYE_GIRTAR = GIRISTAR"_s);
        Set(u"TBLSICILAY", u"2001"_s, u"SSKKANUN = '14447', K5763_M20_TERKIN = 'E'"_s);
    }
};

TEST_F(OlderPremiumWithRemission, PaidLeaveOfRemittedEmployeeIsDeclaredSeparately) {
    auto& printed = Open<TAylikPrimBilFrm>(221);
    printed.KanunNo->SetText(u"14447"_s);
    ExpectValues(Print(printed).at(0), {{"IlkSTop", "1"}, {"IlkPekTop", "900,00"}});

    Pay(u"2001"_s, Wage, 25, 750);
    Pay(u"2001"_s, PaidLeave, 5, 150);
    // The leave of 2001 goes under law 00000 with no ordinary days, and the 25 worked days go
    // under 14447. Neither row fills the month, so both carry reason 13.
    EXPECT_THAT(Declare(Open<TAylikPrimBilFrm>(222)),
                ElementsAre(u"01 00000 VELİ PEK=900.00 GUN=30",
                            u"01 00000 2001 PEK=0.00 GUN=0 UCRETLIIZINGUN=5 UIPEK=150.00 EKSIKGUNNEDENI=13",
                            u"01 14447 2001 PEK=750.00 GUN=25 EKSIKGUNNEDENI=13"));
}

TEST_F(OlderPremiumWithRemission, DaysThatAreNeitherRemittedNorLeaveAreMissing) {
    Pay(u"2001"_s, Wage, 20, 600);
    Pay(u"2001"_s, PaidLeave, 5, 150);
    // August has 31 days, and 20 worked and 5 of leave leave 6. The daily base is 600 / 20 = 30,
    // and there is no second row.
    ExpectValues(Print(Open<TOnSorguForm>(204)).at(0),
                 {{"gsay1", "6"}, {"EksikN1", "13"}, {"gpek1", "30,00"}, {"gsay2", ""}});
}

}  // namespace
