/*
 * Prints personnel declarations, identity forms, certificates and visit papers from a prepared
 * database and checks what lands on the pages. A test writes employees, ledger cards and settings,
 * opens a form by program number, sets its controls and calls Print, then compares the returned
 * pages by value name. Where ExportTo was called, Cells reads the exported sheet, in which every
 * page starts a fixed number of rows below the previous one. Rows must be written before the run
 * that should see them, and the answer to a question is queued with User.Box before Print.
 */
#include "framework/data/sql.h"
#include "module/period/within_month.h"
#include "module/selection/print_offsets.h"
#include "module/sgk_forms/calis_kim_bild.h"
#include "module/sgk_forms/calisma_belgesi_form.h"
#include "module/sgk_forms/ise_gir.h"
#include "module/sgk_forms/isten_cik_bildir.h"
#include "module/sgk_forms/sigort_bildirim.h"
#include "module/sgk_forms/tests/forms_desktop.h"
#include "module/sgk_forms/vizite_liste.h"
#include "platform/controls/mask_edit.h"
#include "platform/controls/memo.h"

using testing::ElementsAre;

namespace {

class PersonForms : public FormsDesktop {};

TEST_F(PersonForms, EachEmployeeHasOnePageAndTheNextRunStartsEmpty) {
    AddCompany();
    BeHeadOffice();
    // With MERNISNO empty, the number comes from YABANCIKIMLIKNO. Its two digits fill the first
    // two boxes, so Tc2 below is 9 and Tc3 is empty.
    Hire(u"1002"_s, u"CINSIYET = 'K', UYRUGU = 'İRLANDA', MERNISNO = '', YABANCIKIMLIKNO = '99', NUFUS_KOY = NULL"_s);
    auto& form = Open<TfrmSigortBildirim>(229);
    ExportTo(form, u"SigBildirim"_s);
    form.Koordinat->cbKoordinat->SetChecked(true);
    // The offset is typed with a decimal comma. "-2,5" must reach the printer as -2.5, while the
    // other direction stays 0.
    form.Koordinat->edtSol->SetText(u"-2,5"_s);
    const auto& pages = Print(form, "SigBildirim");
    ASSERT_EQ(pages.size(), 2);
    EXPECT_EQ(Printed.Offsets, QPointF(-2.5, 0));
    // The second employee's page is a clone of the first page's design, so it has its own name and
    // refers to PAGE1.
    EXPECT_EQ(pages[1].name + pages[1].cloneRef, u"PAGE2PAGE1");
    // The workplace number has 23 characters here and the row has 26 boxes, so the last three must
    // be blank instead of missing.
    EXPECT_EQ(TextInBoxes(pages[0], "sskno", 26), u"24711010212345670341689   ");
    ExpectValues(pages[0], {{"erkek", "X"},
                            {"ulke", ""},
                            {"nufmah", "ÇEKİRGE/MERKEZ"},
                            {"Adres2", "KARTAL İSTANBUL"},
                            {"unvan1", "DENEME GIDA VE"}});
    ExpectValues(
        pages[1],
        {{"erkek", ""}, {"Kadin", "X"}, {"ulke", "İRLANDA"}, {"nufmah", "ÇEKİRGE"}, {"Tc2", "9"}, {"Tc3", ""}});
    // A page takes 108 rows of the sheet: row 23 of the second page is row 131. The last cell is a
    // label, which shows that the fixed text is repeated for the second page too.
    EXPECT_THAT(Cells({{23, 16}, {42, 19}, {108 + 23, 16}, {108 + 42, 19}, {108 + 23, 2}}),
                ElementsAre(u"VELİ", u"X", u"1002", u"", u"Soyadı"));

    // This second run on the same form selects a number that no employee has. It must give one
    // blank page and zero offsets, so neither values nor offsets may survive from the first run.
    form.Koordinat->cbKoordinat->SetChecked(false);
    form.ExcelDosya->SetText({});
    form.sicilno1->SetText(u"9"_s);
    ASSERT_EQ(Print(form).size(), 1);
    EXPECT_TRUE(Printed.Pages[0].values.isEmpty());
    EXPECT_EQ(Printed.Offsets, QPointF());
}

TEST_F(PersonForms, EntryDeclarationIncludesOnlyEntriesOfThisMonth) {
    // An SSK_NO of '0' counts as having no number yet, so the page marks "ilk" instead of
    // "tekrar". The nationality 'tc' in small letters counts as Turkish, so ULKE stays empty.
    Hire(u"1002"_s, u"SSK_NO = '0', TAHSILI = 'L', UYRUGU = 'tc', SAKATLIK_DRC = 2"_s);
    Hire(u"1003"_s, u"MEDENIHAL = 'E', UYRUGU = 'İRAN'"_s);
    // The two entries are on the first and the last day of March, so both ends of the month are
    // tested. Employee 1001 has no entry in March and gets no page.
    SetEmployment(u"1002"_s, u"2024-03-01"_s);
    SetEmployment(u"1003"_s, u"2024-03-31"_s);
    Set(u"TBLSICILAY", u"1003"_s, u"SSK_DURUM = 'E', SSKBELGE = '02'"_s);
    // Employee 1004's entry in April is recorded in advance. Leave was given up to May (IZINAY) before March was opened
    // again.
    Hire(u"1004"_s);
    SetEmployment(u"1004"_s, u"2024-04-02"_s);
    Write(u"UPDATE TBLSIRKET SET IZINYIL = 2024, IZINAY = 5");
    auto& form = Open<TF_IseGir>(177);
    ExportTo(form, u"isegiris"_s);
    const auto& pages = Print(form, "isegiris");
    ASSERT_EQ(pages.size(), 2);
    ExpectValues(pages[0], {{"ilk", "X"},
                            {"tekrar", ""},
                            {"lise", "X"},
                            {"okuryazar", ""},
                            {"ULKE", ""},
                            {"Sakat", "X"},
                            {"btar", "01.03.2024"},
                            {"bekar", "X"},
                            {"DestekPrim", ""}});
    ExpectValues(pages[1], {{"ilk", ""},
                            {"tekrar", "X"},
                            {"okuryazar", "X"},
                            {"ULKE", "İRAN"},
                            {"Sakat", ""},
                            {"evli", "X"},
                            {"DestekPrim", "X"}});
    // Pages are 288 rows apart in this sheet, so row 204 of the second page is row 492.
    EXPECT_THAT(Cells({{21, 149}, {288 + 21, 149}, {288 + 204, 64}}), ElementsAre(u"X", u"", u"31.03.2024"));
}

TEST_F(PersonForms, ExitDeclarationShowsLastTwoMonthsOfEachLeaver) {
    Write(u"UPDATE TBLGLOB SET SSK_TAB = 10000, ASG_UCRET = 10000");
    Hire(u"1002"_s);
    Hire(u"1003"_s);
    SetEmployment(u"1002"_s, u"2020-01-01"_s, u"2024-03-15"_s, u"03"_s);
    Pay(u"1002"_s, Wage, 15, 8000);
    Pay(u"1002"_s, Bonus, 0, 2000);
    // February's amounts are split between work and leave: 28 + 2 days and 18,000 + 2,000. The
    // form has to show the sums, 30 days and 20,000.
    AddCard(u"1002"_s, {2024, 2}, u"NORMAL_GUN, IZIN_GUN, NORMAL_MAT, IZIN_MAT, SSKISVRUCRET"_s,
            u"28, 2, 18000, 2000, 20000"_s);
    Write(u"UPDATE TBLSICIL SET SICSSKBELGE = '01' WHERE SICILNO = '1002'");
    // February and March get different document types, so that a mix-up of the two months' boxes
    // would show.
    Write(u"UPDATE TBLSICILAY SET SSKBELGE = '04' WHERE SICILNO = '1002' AND AY = 3");
    SetEmployment(u"1003"_s, u"2024-03-04"_s, u"2024-03-20"_s, u"01"_s);
    Pay(u"1003"_s, Wage, 14, 14000);
    // From 4 to 20 March there are 17 days. Less the 3 unpaid ones, 14 remain, which matches the
    // wage paid above.
    AddUnpaidLeave(u"1003"_s, u"2024-03-11"_s, u"2024-03-14"_s, 3, u"01"_s);
    auto& form = Open<TIstenCikBildir>(199);
    ExportTo(form, u"IstenAyrilis"_s);
    const auto& pages = Print(form, "IstenAyrilis");
    ASSERT_EQ(pages.size(), 2);
    EXPECT_EQ(Printed.Design, u"IstenAyrilisBildirgesi_072010");
    // Compared as a whole because the amount is padded on the left to 13 characters.
    EXPECT_EQ(pages[0]["UcretTutar2"], u"     8.000,00");
    ExpectValues(pages[0], {{"CalismaGun2", "15"},
                            {"IkramiyeTutar2", "2.000,00"},
                            {"IstenCikisGun2", "15"},
                            {"IseGirisGun2", ""},
                            {"CalismaGun1", "30"},
                            {"BelgeTur1", "01"},
                            {"BelgeTur2", "04"},
                            {"UcretTutar1", "20.000,00"},
                            {"IkramiyeTutar1", ""},
                            {"ayrilisKodu", "03"}});
    ExpectValues(pages[1],
                 {{"IseGirisGun2", "4"}, {"EksikGunSay2", "3"}, {"EksikGunNeden2", "01"}, {"CalismaYil1", ""}});
    // Row 155 holds the month of the exit and row 159 the month before, with 235 rows to a page.
    // Employee 1003 entered in March, so his earlier month is empty.
    EXPECT_THAT(Cells({{155, 68}, {159, 68}, {235 + 155, 68}, {235 + 159, 68}}),
                ElementsAre(u"8.000,00", u"20.000,00", u"14.000,00", u""));

    // This setting puts the later month first: March moves to the boxes ending in 1 and February
    // to those ending in 2.
    TurnOn(u"ISTENCIKISBUYUKTENKUCUGE"_s);
    ExpectValues(Print(form)[0], {{"CalismaAy1", "3"}, {"CalismaAy2", "2"}});
}

class PersonFormsOf2009 : public FormsDesktop {
protected:
    PersonFormsOf2009() : FormsDesktop(2009, 1) {}
};

TEST_F(PersonFormsOf2009, OlderExitDeclarationShowsOneAmountForEachMonth) {
    // The exit is in January, so the month before it lies in another year. CalismaYil1 must
    // therefore be 2008.
    SetEmployment(u"1001"_s, u"2005-09-01"_s, u"2009-01-31"_s);
    AddCard(u"1001"_s, {2008, 12}, u"NORMAL_GUN, NORMAL_MAT"_s, u"30, 900"_s);
    auto& form = Open<TIstenCikBildir>(199);
    ExportTo(form, u"IstenAyrilisEski"_s);
    ExpectValues(
        Print(form, "IstenAyrilisEski").at(0),
        {{"KazancTutar2", "30.000,00"}, {"UcretTutar2", ""}, {"CalismaYil1", "2008"}, {"KazancTutar1", "900,00"}});
}

TEST_F(PersonForms, IdentityFormShowsEarlierEmployerAndPersonalDataSeparately) {
    Hire(u"1002"_s, u"TEL = '555', MEDENIHAL = 'D'"_s);
    SetEmployment(u"1002"_s, u"2020-01-01"_s, u"2024-03-15"_s);
    // With this status the same identity number is printed in the passport box, and Tckimlikno
    // stays empty.
    Set(u"TBLSICILAY", u"1002"_s, u"SSK_DURUM = 'Y'"_s);
    auto& form = Open<TfrmCalisKimBild>(233);
    form.eskiAdres->SetText(u"ESKİ SOKAK 3"_s);
    form.rg1->SetItemIndex(1);
    ExportTo(form, u"CalisKimlikBild"_s);
    const auto& pages = Print(form, "CalisKimlikBild");
    ASSERT_EQ(pages.size(), 2);
    ExpectValues(pages[0],
                 {{"Tckimlikno", "10000000146"}, {"Soyadi2", ""}, {"Duzendogyertar", ""}, {"Durumkiraci", "X"}});
    ExpectValues(pages[1], {{"Tckimlikno", ""},
                            {"Pasaport", "10000000146"},
                            {"Soyadi2", "1002 ALİ"},
                            {"AyrilisTarih", "15.03.2024"},
                            {"Medenihali", "Dul"}});
    // The second page starts 49 rows down. The old address is typed on the form, while the
    // telephone number comes from the employee's row.
    EXPECT_THAT(Cells({{49 + 22, 67}, {49 + 20, 89}}), ElementsAre(u"ESKİ SOKAK 3", u"555"));

    // Without this setting, the lower part is filled only for employees who have left. With it,
    // employee 1001 gets his name there too, though he has no exit date to show.
    TurnOn(u"CAKBCIKISTARKONTROLYOK"_s);
    ExpectValues(Print(form)[0], {{"Soyadi2", "VELİ ALİ"}, {"AyrilisTarih", ""}});
}

TEST_F(PersonForms, CertificateShowsItsCompanyAndTheYearsTaxBase) {
    AddCompany();
    Hire(u"1000"_s);
    SetEmployment(u"1000"_s, u"2020-01-02"_s, u"2024-01-15"_s, u"03"_s);
    // Employee 1000 loses his monthly row, so his tax base can come only from the ledger card
    // added below. The update has no condition and gives all remaining rows 1,000 from earlier
    // months.
    Write(
        u"DELETE FROM CIKNEDEN; INSERT INTO CIKNEDEN VALUES ('03', 'İstifa'); DELETE FROM TBLSICILAY WHERE SICILNO = "
        u"'1000'; UPDATE TBLSICILAY SET GV_MAT = 1000");
    AddCard(u"1000"_s, {2024, 1}, u"KUMGVMAT"_s, u"12345.67"_s);
    auto& form = OpenForBothCompanies<TCalismaBelgesiForm>(245);
    // Only employee 1000 has left, so he alone gets a certificate until cbCalisanAlabilsin also
    // admits those still employed.
    EXPECT_EQ(Print(form).size(), 1);

    form.cbCalisanAlabilsin->SetChecked(true);
    ExportTo(form, u"CalismaBelgesi"_s);
    const auto& pages = Print(form, "CalismaBelgesi");
    ASSERT_EQ(pages.size(), 3);
    ExpectValues(pages[0], {{"KumulatifVergiMatrahi", "12.345,67"},
                            {"IstenAyrilisTarihi2", "15/01/2024"},
                            {"IstenAyrilisNedeni", "İstifa"},
                            {"Cumle1", "tarihleri arasında işyerimizde çalışmıştır. İş bu çalışma belgesi 4857"}});
    // The wage of 30,000 less 15 per cent of premiums, plus the 1,000 from earlier months.
    ExpectValues(pages[1], {{"KumulatifVergiMatrahi", "26.500,00"},
                            {"IstenAyrilisTarihi", ""},
                            {"Cumle2", "28. maddesine istinaden düzenlenmiş ve kendisine verilmiştir."}});
    ExpectValues(pages[2], {{"KumulatifVergiMatrahi", "35.000,00"}, {"IsyeriUnvani", "İKİNCİ A.Ş."}});
    // Pages are 46 rows apart. The second certificate is for someone still employed, so the cells
    // for "ile" and the exit date must be empty.
    EXPECT_THAT(Cells({{27, 2}, {27, 3}, {46 + 27, 2}, {46 + 27, 5}}), ElementsAre(u"ile", u"15/01/2024", u"", u""));
}

// --- Visit papers ---

class VisitPapers : public FormsDesktop {
protected:
    using FormsDesktop::FormsDesktop;

    // Adds a ledger card for each number of days. The first one is for the month before the current one, the next for
    // the month before that.
    void AddMonths(const std::vector<int>& days) {
        // Ledger cards of earlier calls would add to the days and change how many months fit, so
        // each call starts from an empty table.
        Write(u"DELETE FROM TBLKARTX");
        int back = 0;
        for (const int each : days)
            AddCard(u"1001"_s, CompanyMonth::Current().Shifted(--back),
                    u"NORMAL_GUN, SSKISVRUCRET, SSKISVRIKRAMIYE, NORMAL_MAT, EKKAZ"_s,
                    Sql(u"%1, 1000, 250, 500, 100", each));
    }
    TViziteListe& OpenPaper(int program) {
        auto& form = Open<TViziteListe>(program);
        // Typing goes to the focused control, and Tab leaves the field, which makes the form read
        // the employee as it would for a user.
        form.Sicilno->SetFocus();
        Type(u"1001"_s);
        Press("Tab");
        return form;
    }
    static int CountMonthsOn(const PrintedForms::SentPage& page) {
        int count = 0;
        // A month is counted by its year, yil1 to yil14. Fourteen names are checked because the
        // tests store up to 14 cards, so a page with more than the allowed 12 would be noticed.
        for (int i = 1; i <= 14; ++i) count += page.Has(("yil" + std::to_string(i)).c_str());
        return count;
    }
};

TEST_F(VisitPapers, ShowTheMonthsThatFit) {
    const std::vector<int> year(14, 30);
    // Unless all months are asked for, full months stop at 4 × 30 = 120 days, or at 90 on paper
    // 174. In the uneven case 26 + 30 + 31 + 30 = 117, yet the fifth month must not be added. With
    // all months the limit is 12, even if the current month is included.
    const struct {
        int program;
        std::vector<int> days;
        bool all, withCurrent;
        int shown;
    } cases[] = {
        {172, year, false, false, 4}, {174, year, false, false, 3}, {172, {26, 30, 31, 30, 30}, false, false, 4},
        {172, year, true, true, 12},  {173, year, true, false, 12}, {173, year, false, true, 4}};
    for (const auto& each : cases) {
        AddMonths(each.days);
        TViziteListe& form = OpenPaper(each.program);
        form.cb120gun->SetChecked(each.all);
        form.SimdiDahil->SetChecked(each.withCurrent);
        // The pointer difference is the index of the case, so a failure tells which one it was.
        EXPECT_EQ(CountMonthsOn(Print(form).at(0)), each.shown) << &each - cases;
        form.Close();
        Settle();
    }
}

TEST_F(VisitPapers, AskBeforePrintingFewerThanThirtyDays) {
    TViziteListe& form = OpenPaper(172);
    // No ledger card was added, so the days stay below 30 and the form asks. After "no" nothing
    // may be sent to the printer.
    User.Box(mrNo);
    Print(form);
    EXPECT_EQ(Printed.Runs, 0);
    // The current month alone brings 30 days, which is enough, so no answer is queued for this
    // run.
    form.SimdiDahil->SetChecked(true);
    form.cb120gun->SetChecked(false);
    ExpectValues(Print(form).at(0), {{"gun1", "30"}, {"ucret1", "30.000,00"}});
}

TEST_F(VisitPapers, InsuredPaperShowsEarningsMovementsAndAccident) {
    // The cards are for February with 20 days and January with 30. The paper lists the oldest
    // month first, so the boxes ending in 1 are January's and those ending in 2 February's.
    AddMonths({20, 30});
    SetEmployment(u"1001"_s, u"2024-01-01"_s, u"2024-02-20"_s);
    TViziteListe& form = OpenPaper(172);
    form.Kazatarih->SetText(u"05.03.2024"_s);
    // The phrase has 19 characters, so 15 copies make 285: two full lines of 100 and a third of
    // 85.
    form.iskaz_sekli->SetText(u"Merdivenden düştü. "_s.repeated(15));
    ExpectValues(Print(form, "ViziteSig").at(0), {{"ucret1", "1.000,00"},
                                                  {"EKODE1", "250,00"},
                                                  {"yucret1", "BİN"},
                                                  {"EKPRIM1", "(01.01.2024 Grş)"},
                                                  {"EKPRIM2", "(20.02.2024 Çkş)"},
                                                  {"PrimSonGun", "20"},
                                                  {"kiscisay", "1"},
                                                  {"KTARGUN", "05"},
                                                  {"DAIMI", "X"}});
    // The extra pay is no longer separate and joins the wage: 1,000 + 250 = 1,250.
    form.CbEkkazanc->SetChecked(false);
    ExpectValues(Print(form).at(0), {{"ucret1", "1.250,00"}, {"EKODE1", ""}});
}

TEST_F(VisitPapers, DependantPapersShowDependantAndValidity) {
    AddMonths({10, 30});
    SetEmployment(u"1001"_s, u"2020-01-01"_s, u"2024-02-10"_s);
    Write(
        u"INSERT INTO ES_COCUK (ISYERI, SICILNO, TUR, ADI, SADI, DTAR, CINSIYET, UYRUGU) "
        "VALUES ('01', '1001', 4, 'ELİF', 'VELİ', '2013-05-20', 'K', 'T.C.')");
    TViziteListe& health = OpenPaper(174);
    // The newest card is for February, but the employee left on the 10th, so that day is the base
    // and not the 29th. Six months later is 10 August, hence "08" in gectarAy.
    EXPECT_EQ(health.BazTar->Text(), u"10.02.2024");
    // Item 3 stands for TUR 4, the child inserted above. Setting the index leaves no field, so
    // this also relies on the dependant being read again for printing.
    health.Yakder->SetItemIndex(3);
    ExpectValues(Print(health, "sagesco").at(0), {{"cocuk", "X"},
                                                  {"yadsoyad", "ELİF VELİ"},
                                                  {"YKadin", "X"},
                                                  {"gectarAy", "08"},
                                                  {"ay2", "Şubat"},
                                                  {"pgun2", "10 (10.02.2024 Çkş)"}});
    // The new form has the first relation selected, for which no row exists. The dependant's part
    // stays blank and the employee's part is still filled.
    ExpectValues(Print(OpenPaper(173), "VizEsCocuk").at(0), {{"yadsoyad", ""}, {"adsoyad", "ALİ VELİ"}});
}

TEST_F(VisitPapers, MonthsOfEarlierCompanyArePrintedWithoutFurtherAccessToIt) {
    AddCompany();
    AddCard(u"1001"_s, {2024, 1}, u"NORMAL_GUN"_s, u"29"_s, u"02"_s);
    AddCard(u"1001"_s, {2024, 2}, u"NORMAL_GUN"_s, u"30"_s);
    TViziteListe& form = OpenPaper(172);
    ExpectValues(Print(form).at(0), {{"gun1", "30"}, {"gun2", ""}});

    // This leaves 9 and 10 days. Their sum of 19 is below 30, so the second run asks first, and
    // the answer is queued for it.
    Write(u"UPDATE TBLKARTX SET NORMAL_GUN = NORMAL_GUN - 20");
    form.CB_OncSirBilAl->SetChecked(true);
    User.Box(mrYes);
    ExpectValues(Print(form).at(0), {{"gun1", "9"}, {"gun2", "10"}});
    EXPECT_EQ(ReadNumber(u"SELECT COUNT(*) FROM SIRKETAYOTR"_s), 1);
}

class VisitPapersOf2005 : public VisitPapers {
protected:
    VisitPapersOf2005() : VisitPapers(2005, 2) {}
};

TEST_F(VisitPapersOf2005, MonthsBefore2005ArePrintedInTheOldCurrency) {
    AddMonths({30, 30});
    // The month before the change of currency, December 2004, is multiplied by a million: 400
    // becomes 400,000,000. January 2005 keeps 400,00. In these months wage and extra pay add up to
    // the card's NORMAL_MAT of 500, not to 1,000 + 250.
    ExpectValues(Print(OpenPaper(172)).at(0),
                 {{"ucret1", "400.000.000"}, {"EKODE1", "100.000.000"}, {"ucret2", "400,00"}});
    EXPECT_TRUE(Printed.Pages[0]["yucret1"].startsWith(u"Dörtyüzmilyon "));
}

TEST_F(VisitPapersOf2005, WageOfClosedPartIsNotPrintedAsExtraPay) {
    Pay(u"1001"_s, Wage, 10, 10000);
    BatchRun run(MonthTransferJob());
    ClosePartOfMonth(run, RestOfMonth::Nothing);
    // The period is loaded again after the partial closing and before the wage for the other 20
    // days is entered.
    ReloadCompanyPeriod();
    Pay(u"1001"_s, Wage, 20, 20000);
    // Without ledger cards only the current month can fill the paper. Its 10 closed and 20 open
    // days must appear as one month with 30,000, all of it wage.
    Write(u"DELETE FROM TBLKARTX");
    TViziteListe& form = OpenPaper(172);
    form.SimdiDahil->SetChecked(true);
    ExpectValues(Print(form).at(0), {{"gun1", "30"}, {"ucret1", "30.000,00"}, {"EKODE1", ""}});
}

}  // namespace
