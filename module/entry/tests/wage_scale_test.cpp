/*
 * Checks how wage scales, the steps of pay by group code and years of service, are entered,
 * changed in bulk and carried over to employees' wages. Steps are put straight into the table,
 * then a form applies them, and the stored wages and pay lines are compared. One form gives
 * employees the highest step they have reached, while the bulk run wants the exact number of
 * years. The quick change dialog is driven by choosing restrictions, then an assignment, then
 * running it, and it obeys the user's rights and the current month. Answers to messages are queued
 * before the click that brings them up.
 */
#include <gmock/gmock.h>

#include <QRegularExpression>

#include "framework/controls/zel_bit_button.h"
#include "module/entry/cal_sure_frm.h"
#include "module/entry/hizli_deg_form.h"
#include "module/entry/ucr_scl_yan_form.h"
#include "module/entry/ucret_scale_frm.h"
#include "module/shell/table_editor_parts.h"
#include "tests/support/locked_cards.h"
#include "tests/support/payroll_desktop.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

// The sample company in January 2025. In group OFIS, the years of service are none for employee 1011, four for 1003,
// five for 1006, seven for 1008, nine for 1001 and nineteen for 1012; in company 02, two for 1002.
class WageScale : public testing::Test, protected PayrollDesktop {
protected:
    WageScale() : PayrollDesktop(CreateSampleCompany, Recorded) {
        // Scales are looked up by the employee's group. Both entry dates are made equal, so the
        // years of service are the same whichever of them is used, and the parameters are read
        // again because they were changed behind the program's back.
        Change(u"UPDATE TBLKODPRM SET UCRETSCALEKOD = 'G'"_s);
        Change(u"UPDATE TBLSICIL SET BUNYE_GIRTAR = GIRISTAR"_s);
        MirMainForm->ReadParametersAgain();
    }

    // Each step lists company, code, years of service, wage, wage kind, net agreement and currency.
    void AddSteps(const QStringList& steps, int month = 1) {
        // The step's seven values are inserted as raw SQL, so text needs its quotes and a quote
        // inside a code must be doubled, as in 'O''NE'. The year is fixed at 2025.
        for (const QString& step : steps)
            Change(
                Sql(u"INSERT INTO UCRETSKALA (ISYERI, KOD, YILSAY, UCRET, UCRETNEVI, NETANLASMA, DOVIZTIPI, YIL, AY) "
                    "VALUES (%1, 2025, %2)",
                    Raw(step), month));
    }
    // Employee numbers repeat between companies, so both the wage and the group are looked up
    // within the same company. A row reads like 1001|42000.
    QStringList Wages(const QString& columns = u"UCRETI"_s, const QString& company = u"01"_s) {
        return Rows(
            Sql(u"SELECT SICILNO, %1 FROM TBLSICILAY WHERE ISYERI = %2 AND SICILNO IN (SELECT SICILNO FROM "
                "TBLSICIL WHERE ISYERI = %2 AND GRUP = 'OFIS') ORDER BY SICILNO",
                Raw(columns), company));
    }
    QString OfEmployee(const QString& number, const QString& columns) {
        // A missing row gives an empty string, so the comparison fails instead of the access.
        return Rows(Sql(u"SELECT %1 FROM TBLSICILAY WHERE ISYERI = '01' AND SICILNO = %2", Raw(columns), number))
            .value(0);
    }
    // Adds up the lines paid for days, rounded to whole liras so that cents from splitting the
    // month don't matter.
    QString PaidForDays(const QString& number) {
        return Rows(Sql(u"SELECT ROUND(SUM(TUTAR), 0) FROM TBLPUANTAJ WHERE ISYERI = '01' AND SICILNO = %1 AND TIP = 1 "
                        "AND SIRA_NO <= 4",
                        number))
            .value(0);
    }
    // The form applies the code of the row it stands on, hence the move to the last one. Yes
    // confirms the question and OK closes the report at the end.
    void ApplyCodeOfLastRow() {
        auto& form = Open<TUcretScaleFrm>(207);
        form.ScaleQ->Last();
        User.Box(mrYes).Box(mrOk);
        ClickOn(*form.Yansit);
    }
};

// The other lines are deselected too, so that a choice left from an earlier step isn't moved along
// with the new one.
void Choose(TListBox& list, int line) {
    for (int i = 0; i < list.Items()->Count(); ++i) list.SetSelected(i, i == line);
}

// Moves a field to the restrictions and then edits it there. `values` needs at least one entry;
// the second is used for ranges and is empty otherwise. `orElse` joins the restriction to the one
// before with OR in place of AND.
void Restrict(THizliDegForm& form, int field, TKisitTuru kind, const QStringList& values, bool orElse = false) {
    Choose(*form.SahaLB1, field);
    ClickOn(*form.IncBtn1);
    ClickOn(*form.EditBtn1);
    form.KisitTurCombo->SetItemIndex(kind);
    form.Value1->SetText(values[0]);
    form.Value2->SetText(values.value(1));
    form.AndOrRadioGroup->SetItemIndex(orElse);
    ClickOn(*form.OKBtn1);
}

void Raise(THizliDegForm& form, int field, const QString& percent, const QString& rounding) {
    form.HizDegPageControl->SetActivePage(form.ChangeTabSheet);
    Choose(*form.SahaLB2, field);
    ClickOn(*form.IncBtn2);
    ClickOn(*form.EditBtn2);
    // The percentage is typed without choosing a field, because the edit button has put the focus
    // into the number.
    Type(percent);
    // The field is calculated from itself, so 10 makes 200 into 220. A different field here would
    // set the wage from that field's value.
    form.AccordingCombo->SetItemIndex(form.AccordingCombo->Items()->IndexOf((*form.SahaLB2->Items())[field]));
    form.HesapTipiCombo->SetItemIndex(0);
    form.YuvarlaCombo->SetText(rounding);
    ClickOn(*form.OKBtn2);
}

}  // namespace

TEST_F(WageScale, StepsAreEnteredAndFoundByTheirKey) {
    auto& form = Open<TUcretScaleFrm>(207);
    // Years left empty are stored as 0, the step that applies from the first day. The wages 30000
    // and 30005 are built from the years to tell the two steps apart.
    for (const QString& years : {u""_s, u"5"_s}) {
        Type(u"OFIS"_s);
        Press("Tab");
        Press("Delete");
        Type(years);
        Press("Tab");
        Type(u"3000"_s + (years.isEmpty() ? u"0"_s : years));
        Press("F5");
    }
    EXPECT_THAT(
        Rows(u"SELECT ISYERI, YIL, AY, KOD, YILSAY, UCRET, UCRETNEVI, DOVIZTIPI FROM UCRETSKALA ORDER BY YILSAY"_s),
        ElementsAre(u"01|2025|1|OFIS|0|30000|A|0"_s, u"01|2025|1|OFIS|5|30005|A|0"_s));
    // The years are never visited here, yet the step for 0 years has to be found, or the user
    // would see an empty wage for a step that exists.
    Type(u"OFIS"_s);
    form.Ucret->SetFocus();  // like a mouse click, which skips the field of the years
    Settle();
    EXPECT_EQ(form.Ucret->AsFloat(), 30000);
    EXPECT_FALSE(form.KodAdi->Text().isEmpty());
    KeepPicture(form, "program_207");
}

// Employee 1011 has not reached the lowest step of four years and keeps 34,000. Employee 1008,
// with seven years, gets the step for five, because the next one begins at nine. The step of
// company 02 must not touch anybody while company 01 is being worked on.
TEST_F(WageScale, EachEmployeeGetsTheLastStepThatHeHasReached) {
    AddSteps({u"'01','OFIS',4,40000,'A','H',0"_s, u"'01','OFIS',5,200,'S','H',0"_s, u"'01','OFIS',9,35000,'A','E',0"_s,
              u"'01','OFIS',19,5000,'A','H',1"_s, u"'02','OFIS',0,1,'A','H',0"_s});
    const QStringList other = Wages(u"UCRETI"_s, u"02"_s);
    // Gives 1003 a wage in foreign currency beforehand, so that its removal by a step in liras can
    // be seen.
    Change(u"UPDATE TBLSICILAY SET DOVIZ_CINSI=1, DOVIZ_MAAS=1000 WHERE SICILNO='1003'"_s);
    ApplyCodeOfLastRow();
    EXPECT_EQ(User.Shown.first(), u"OFIS Kodlu ücret skalası personel ücretlerine yansıtılacaktır.Devam Edilsin mi?");
    const QString terms = u"UCRET_NEVI, UCRETI, NETTENGIT, NETI"_s;
    EXPECT_EQ(OfEmployee(u"1011"_s, u"UCRETI"_s), u"34000");
    EXPECT_EQ(OfEmployee(u"1003"_s, terms + u", DOVIZ_CINSI, DOVIZ_MAAS"_s), u"A|40000|H|0|0|0")
        << "no dollars any more";
    EXPECT_EQ(PaidForDays(u"1003"_s), u"40000");
    EXPECT_EQ(OfEmployee(u"1008"_s, terms), u"S|200|H|0");
    // An hourly wage is paid for 225 hours in a full month: 225 x 200 = 45,000.
    EXPECT_EQ(PaidForDays(u"1008"_s), u"45000");
    // 44,043 = (35,000 - 3,315.70 - 197.38) / (0.85 * 0.85 - 0.00759)
    EXPECT_EQ(OfEmployee(u"1001"_s, u"ROUND(UCRETI, 0), NETTENGIT, NETI"_s), u"44043|E|35000");
    // A step in foreign currency sets both amounts: 5,000 in the currency and its value of 250,000
    // in liras, which is 50 for one.
    EXPECT_EQ(OfEmployee(u"1012"_s, u"UCRETI, DOVIZ_CINSI, DOVIZ_MAAS"_s), u"250000|1|5000");
    EXPECT_EQ(Wages(u"UCRETI"_s, u"02"_s), other);

    Press("Escape");
    // Cleared after the first run, so only the second is examined. Applying the same scale again
    // must change no row; the pattern leaves out one bookkeeping update of the company table.
    Recorder().Clear();
    ApplyCodeOfLastRow();
    EXPECT_THAT(Recorder().Texts().filter(QRegularExpression(u"(?i)UPDATE (?!TBLSIRKET SET KACAYICI = )"_s)),
                IsEmpty());
}

// A card locked by somebody else doesn't stop the run. Its employee is passed over and named in
// the report, and the others are paid by the step.
TEST_F(WageScale, LockedCardKeepsItsWageAndIsReported) {
    AddSteps({u"'01','OFIS',0,40000,'A','H',0"_s});
    LockCard(u"01"_s, u"1011"_s);
    ApplyCodeOfLastRow();
    EXPECT_TRUE(User.Shown.last().endsWith(LockedCardText(u"01"_s, u"1011"_s)));
    EXPECT_EQ(OfEmployee(u"1011"_s, u"UCRETI"_s), u"34000");
    EXPECT_EQ(OfEmployee(u"1008"_s, u"UCRETI"_s), u"40000");
}

TEST_F(WageScale, AFailureLeavesEveryWageAsItWas) {
    AddSteps({u"'01','OFIS',0,40000,'A','H',0"_s});
    const QStringList before = Wages();
    // The failure hits one employee in the middle of the group, so wages already changed for
    // others have to be taken back. The message names the employee at whom it stopped.
    Break(u"SICILNO = '1008'"_s);
    ApplyCodeOfLastRow();
    EXPECT_THAT(User.Shown.last().toStdString(), HasSubstr("Personel: 1008"));
    EXPECT_EQ(Wages(), before);
}

TEST_F(WageScale, BulkRunPaysOnlyEmployeesWithExactlyTheYearsOfAStep) {
    // Only 1006 with five years and 1008 with seven match a usable step. Employee 1003 has four
    // years and no step, 1001 has nine but that step's wage is 0, and 1012 has nineteen, beyond
    // the upper limit of 10 set in the form.
    AddSteps({u"'01','OFIS',5,41000,'A','H',0"_s, u"'01','OFIS',7,47000,'A','H',0"_s, u"'01','OFIS',9,0,'A','H',0"_s,
              u"'01','OFIS',19,1000,'A','H',0"_s, u"'01','URETIM',6,999,'S','H',0"_s, u"'02','OFIS',2,1,'A','H',0"_s});
    auto& form = Open<TUcrSclYanForm>(214);
    // The number range names just 1011, who has no step of his own. It still brings in the code
    // OFIS, and colleagues with that code are raised, while URETIM is left out.
    form.sicilno1->SetText(u"1011"_s);
    form.sicilno2->SetText(u"1011"_s);
    form.Yilara__2->SetText(u"10"_s);
    form.OnSorguPCont->SetActivePage(form.genel_kisit);
    KeepPicture(form, "program_214");
    const QStringList before = Wages();
    // Answering No first shows that nothing is written before the question has been confirmed.
    User.Box(mrNo);
    ClickOn(*form.RaporBtn1);
    EXPECT_TRUE(User.Shown.last().startsWith(u"Çalışma yılı OFIS kodlu"));
    EXPECT_EQ(Wages(), before);
    User.Box(mrYes).Box(mrOk);
    ClickOn(*form.RaporBtn1);
    EXPECT_THAT(Wages(), ElementsAre(u"1001|42000"_s, u"1003|44043.2"_s, u"1006|41000"_s, u"1008|47000"_s,
                                     u"1011|34000"_s, u"1012|250000"_s));
    EXPECT_EQ(PaidForDays(u"1008"_s), u"47000");
    EXPECT_EQ(OfEmployee(u"1002"_s, u"UCRETI"_s), u"165");
    EXPECT_THAT(Wages(u"UCRETI"_s, u"02"_s), ElementsAre(u"1002|33000"_s));
    // The form has closed itself after the run.
    EXPECT_THAT(MirMainForm->OpenFormList(), IsEmpty());
}

TEST_F(WageScale, CompanyWithoutParametersIsReportedAndSkipped) {
    AddSteps({u"'01','OFIS',5,41000,'A','H',0"_s, u"'02','OFIS',2,36000,'A','H',0"_s});
    // Working as head office is what lets the run extend over both companies. The session is set
    // up again after the switch, before the form is opened.
    Company->MerkezMi = true;
    Company->ZelSessionAyarla(true);
    auto& form = Open<TUcrSclYanForm>(214);
    // Company 01 loses its parameters after the form is open. The run must report it, leave 1006
    // at 38,000 and still go on to company 02, where 1002 has the two years for 36,000.
    Change(u"DELETE FROM TBLKODPRM WHERE ISYERI = '01'"_s);
    form.sirket2->SetText(u"02"_s);
    User.Box(mrYes).Box(mrOk);
    ClickOn(*form.RaporBtn1);
    EXPECT_THAT(User.Shown.last().toStdString(),
                HasSubstr("01 işyerinde hiçbir ücret değişmedi: özel parametreleri girilmemiş"));
    EXPECT_EQ(OfEmployee(u"1006"_s, u"UCRETI"_s), u"38000");
    EXPECT_THAT(Wages(u"UCRETI"_s, u"02"_s), ElementsAre(u"1002|36000"_s));
    EXPECT_THAT(
        Rows(u"SELECT ROUND(SUM(TUTAR), 0) FROM TBLPUANTAJ WHERE ISYERI = '02' AND SICILNO = '1002' AND TIP = 1 "
             "AND SIRA_NO <= 4"_s),
        ElementsAre(u"36000"_s));
}

TEST_F(WageScale, MultipliersAreEnteredForItemOfTheChosenKind) {
    Change(u"DELETE FROM KYKM_AD"_s);
    // An item without a name is listed by its kind and number, here Yardım 7. The first kind has
    // no items, so its list stays empty until the second is chosen.
    Change(u"INSERT INTO KYKM_AD (TIP, SIRA_NO, KYKM_ADI) VALUES (2, 3, 'YEMEK'), (2, 7, NULL), (3, 1, 'AVANS')"_s);
    auto& form = Open<TCalSureFrm>(208);
    EXPECT_THAT(form.SiraNo->Items()->ToList(), IsEmpty());
    Press("Down");
    ClickOn(*form.tip->Button(1));
    EXPECT_THAT(form.SiraNo->Items()->ToList(), ElementsAre(u"YEMEK"_s, u"Yardım 7"_s));
    form.Isci->SetFocus();
    Type(u"1,25"_s);
    // Saving without an item is refused and the focus goes to the missing field. The 1,25 already
    // typed is kept, which is why it is passed over with a second Tab below.
    Press("F5");
    EXPECT_EQ(form.ActiveControl(), form.SiraNo);
    Press("Down");
    Press("Tab");
    Type(u"5"_s);
    Press("Tab");
    Press("Tab");
    Type(u"2"_s);
    // Leaving the last field saves the row without F5.
    Press("Tab");
    EXPECT_THAT(Rows(u"SELECT * FROM HESAPCALSURE"_s), ElementsAre(u"01|AYLIK|2025|1|0|2|3|5|1.25|2"_s));
    EXPECT_EQ(form.CalSureGrid->Cells(2, 1), u"Yardım");
    KeepPicture(form, "program_208");
}

TEST_F(WageScale, QuickChangeRaisesAllStepsOfChosenCodesInCurrentMonthOnly) {
    const QStringList steps = {u"'01','A',0,100.55,'A','H',0"_s, u"'01','A',6,200,'A','H',0"_s,
                               u"'01','B',0,300,'A','H',0"_s, u"'01','O''NE',0,400,'A','H',0"_s};
    AddSteps(steps);
    // The same steps in February, plus one for B with seven years, must stay untouched. That extra
    // step also lies in the range of years, but in the wrong month, so it must not bring B into
    // January's change.
    AddSteps(steps + QStringList(u"'01','B',7,1,'A','H',0"_s), 2);
    User.Box(mrOk);
    InDialog<THizliDegForm>(215, [](THizliDegForm& form) {
        // The restrictions pick codes and not single steps. A is chosen because of its step for
        // six years, so its step for none is raised too: 100.55 x 1.1 = 110.605, rounded to 110.6.
        // The quote in O'NE has to survive the building of the query.
        Restrict(form, 2, IsBetween, {u"5"_s, u"10"_s});
        Restrict(form, 1, IsEqual, {u"O'NE"_s}, true);
        ClickOn(*form.IncBtn1);  // a restriction that is never confirmed
        Raise(form, 2, u"10"_s, u"C-0.1"_s);
        KeepPicture(form, "program_215");
        ClickOn(*form.ChangeBtn1);
    });
    EXPECT_THAT(Rows(u"SELECT UCRET FROM UCRETSKALA WHERE AY = 1 ORDER BY KOD, YILSAY"_s),
                ElementsAre(u"110.6"_s, u"220"_s, u"300"_s, u"440"_s));
    EXPECT_THAT(Rows(u"SELECT ROUND(SUM(UCRET), 2) FROM UCRETSKALA WHERE AY = 2"_s), ElementsAre(u"1001.55"_s));
    EXPECT_THAT(User.Shown, ElementsAre(u"Hızlı değişiklik işlemi tamamlandı."_s));
}

TEST_F(WageScale, AQuickChangeNeedsAnAssignmentAndTheRight) {
    Change(u"INSERT INTO HESAPCALSURE VALUES ('01','AYLIK',2025,1,0,1,1,0,2,2), ('01','AYLIK',2024,1,0,1,1,0,2,2)"_s);
    const auto multipliers = [this] { return Rows(u"SELECT ISCICARPAN FROM HESAPCALSURE ORDER BY YIL"_s); };
    const auto raise = [](THizliDegForm& form) {
        Raise(form, 4, u"50"_s, {});
        ClickOn(*form.ChangeBtn1);
    };
    // Without an assignment there is nothing to carry out. No answer is queued, since no message
    // is expected.
    InDialog<THizliDegForm>(216, [](THizliDegForm& form) { ClickOn(*form.ChangeBtn1); });
    User.Box(mrOk);
    InDialog<THizliDegForm>(216, raise);
    EXPECT_THAT(multipliers(), ElementsAre(u"2"_s, u"3"_s));
    // New multipliers don't recalculate existing lines by themselves: 25 days of 42,000 are still
    // 35,000.
    EXPECT_THAT(Rows(u"SELECT DEGER, TUTAR FROM TBLPUANTAJ WHERE ISYERI = '01' AND SICILNO = '1001' AND TIP = 1 AND "
                     "SIRA_NO = 1"_s),
                ElementsAre(u"25|35000"_s));

    // With the right to view alone, the dialog opens but the change is refused with a message. Had
    // it run, 3 would have become 4.5.
    Allow(216, {.view = u'E'});
    User.Box(mrOk);
    InDialog<THizliDegForm>(216, raise);
    EXPECT_EQ(User.Shown.size(), 2);
    EXPECT_THAT(multipliers(), ElementsAre(u"2"_s, u"3"_s));
}

TEST_F(WageScale, QuickChangeIsRefusedAfterAColleagueClosedTheMonth) {
    AddSteps({u"'01','A',0,100,'A','H',0"_s});
    User.Box(mrOk);
    InDialog<THizliDegForm>(215, [this](THizliDegForm& form) {
        Raise(form, 2, u"10"_s, {});
        // The month moves on while the dialog is open, so the check has to be made when the change
        // is carried out and not only when the dialog opens.
        Change(u"UPDATE TBLSIRKET SET SIMDIKIAY = 2 WHERE ISYERI = '01'"_s);
        ClickOn(*form.ChangeBtn1);
    });
    EXPECT_TRUE(User.Shown.value(0).contains(u"Başka bir kullanıcı"));
    EXPECT_THAT(Rows(u"SELECT UCRET FROM UCRETSKALA"_s), ElementsAre(u"100"_s));
}

TEST_F(WageScale, OnlyTheHeadOfficeChangesTheScalesOfOtherCompanies) {
    AddSteps({u"'01','A',0,100,'A','H',0"_s, u"'02','A',0,100,'A','H',0"_s});
    // Each call tries to double the wages and returns them by company. One message is answered
    // either way, whether it reports success or a refusal.
    const auto raised = [this] {
        User.Box(mrOk);
        InDialog<THizliDegForm>(215, [](THizliDegForm& form) {
            Raise(form, 2, u"100"_s, {});
            ClickOn(*form.ChangeBtn1);
        });
        return Rows(u"SELECT UCRET FROM UCRETSKALA ORDER BY ISYERI"_s);
    };
    EXPECT_THAT(raised(), ElementsAre(u"200"_s, u"100"_s));
    Company->MerkezMi = true;
    EXPECT_THAT(raised(), ElementsAre(u"400"_s, u"200"_s));

    Allow(215, {.view = u'E', .insert = u'E'});
    // The right to insert is needed in each company concerned. With only the right to edit in
    // company 02 the whole change is refused, and company 01 isn't raised either.
    AllowIn(u"02"_s, 215, {.view = u'E', .edit = u'E'});
    EXPECT_THAT(raised(), ElementsAre(u"400"_s, u"200"_s));
    AllowIn(u"02"_s, 215, {.view = u'E', .insert = u'E'});
    EXPECT_THAT(raised(), ElementsAre(u"800"_s, u"400"_s));
}

TEST_F(WageScale, CompanyRestrictionLeavesScalesOfOtherCompaniesUnchanged) {
    AddSteps({u"'01','A',0,42000,'A','H',0"_s, u"'01','B',0,42000,'A','H',0"_s, u"'02','A',0,42000,'A','H',0"_s,
              u"'02','B',0,42000,'A','H',0"_s});
    Company->MerkezMi = true;
    User.Box(mrOk);
    InDialog<THizliDegForm>(215, [](THizliDegForm& form) {
        // Both restrictions must hold together. Code A exists in both companies, so ignoring the
        // second one would also raise A in company 02. Only one step goes from 42,000 to 46,200.
        Restrict(form, 1, IsEqual, {u"A"_s});
        Restrict(form, 0, IsEqual, {u"01"_s});
        Raise(form, 2, u"10"_s, {});
        ClickOn(*form.ChangeBtn1);
    });
    EXPECT_THAT(Rows(u"SELECT UCRET FROM UCRETSKALA ORDER BY ISYERI, KOD"_s),
                ElementsAre(u"46200"_s, u"42000"_s, u"42000"_s, u"42000"_s));
}

TEST_F(WageScale, QuickChangeWithoutNumberCannotBeConfirmed) {
    InDialog<THizliDegForm>(215, [](THizliDegForm& form) {
        // With nothing typed, the confirmation is refused: the focus returns to the number and the
        // change can't be started. The edit has to be cancelled before the dialog itself.
        Raise(form, 2, {}, {});
        EXPECT_EQ(form.ActiveControl(), form.ConstValueEdit);
        EXPECT_FALSE(form.ChangeBtn1->Enabled());
        ClickOn(*form.CancelBtn2);
        ClickOn(*form.CancelButton1);
    });
}
