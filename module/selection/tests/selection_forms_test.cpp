/*
 * Tests the employee selection forms by what a clerk does in them: which restrictions and sort
 * columns come from the fields, and which employees or companies the resulting SQL finds.
 * Restrictions and Order turn a form's state into short texts, and ReadSelectedEmployees runs a
 * query under the form's condition. SelectionForms works in February 2024, HeadOffice in January
 * 2025 with two companies and a clerk whose rights count. The fields become restrictions only when
 * KolayKisitlar or Kolaykisitlar is called or the first page is left, so a test does this before
 * it reads them.
 */
#include <gmock/gmock.h>

#include <QPointer>
#include <QRegularExpression>
#include <QScopedValueRollback>

#include "framework/data/sql.h"
#include "framework/reports/selection_sql.h"
#include "framework/controls/control_text.h"
#include "framework/controls/lookup_window.h"
#include "framework/controls/rehber_btn.h"
#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_edit.h"
#include "framework/data/xquery.h"
#include "framework/forms/program_forms.h"
#include "module/common/payroll_text.h"
#include "module/pension/frm_bem_tahsilat_rapor.h"
#include "module/selection/zuvu_on_sorgu_form_ek.h"
#include "module/selection/zuvu_on_sorgu_form_ek2.h"
#include "module/shell/program_table.h"
#include "module/termination/frm_top_mir_tran.h"
#include "tests/support/payroll_desktop.h"
#include "platform/controls/standard.h"
#include "tests/support/report_user.h"

using testing::ElementsAre;
using testing::UnorderedElementsAreArray;

namespace {

// The form's restrictions, each as field, kind and value. A "!" marks one that is negated, a "|" one that is joined
// with or.
QStringList Restrictions(const TOnSorguForm& form) {
    QStringList found;
    for (int i = 0; i < TOnSorguForm::RestrictionCount; ++i) {
        if (form.GetSelectInfo(i) == TOnSorguForm::NoField) continue;
        // Both flags are true in the plain case, so a mark is written when its flag is false. "!30
        // 7 0" is field 30, kind 7 and value 0, negated and joined with and.
        found.append(u"%1%2%3 %4 %5"_s.arg(form.GetSelectInfoAndOr(i) ? u""_s : u"|"_s)
                         .arg(form.GetSelectInfoNot(i) ? u""_s : u"!"_s)
                         .arg(form.GetSelectInfo(i))
                         .arg(form.GetSelectTypeInfo(i))
                         .arg(form.GetSelectInfoDetail(i).section(u" OR "_s, 0, 0)));  // only what the clerk sees
    }
    EXPECT_EQ(found.size(), form.KisitLB->Items()->Count()) << "each has its line";
    return found;
}

QStringList ReadSelectedEmployees(const TOnSorguForm& form) {
    TXQuery query(nullptr);
    query.SQL()->SetText(u"SELECT ISYERI, SICILNO FROM SICILAYOTR"_s);
    // The form adds its condition to the SQL, so this must come after SetText and before Open.
    form.SetWhereClause_NoSheet(query);
    query.Open();
    QStringList found;
    for (const TXQuery& row : Rows(query)) found.append(row.Field(0)->AsString() + u' ' + row.Field(1)->AsString());
    return found;
}

// The columns by which the form sorts.
QStringList Order(const TOnSorguForm& form) {
    QStringList found;
    // Unused levels are skipped, and the table's name is cut off: sicilayotr.SICILNO is listed as
    // SICILNO.
    for (int level = 0; level < TOnSorguForm::SortLevelCount; ++level)
        if (form.GetBreakInfo(level) != TOnSorguForm::NoField)
            found.append(form.GetColumnNames(form.GetBreakInfo(level)).section(u'.', 1));
    EXPECT_EQ(found.size(), form.OrderLB->Items()->Count());
    return found;
}

class SelectionForms : public testing::Test, protected PayrollDesktop {
protected:
    SelectionForms() : PayrollDesktop([](SqlDriver& driver) { CreateTestCompany(driver, 2024, 2); }) {
        // Sets the leave month to the payroll month, February 2024. The test about a missing leave
        // month takes it away again.
        Change(u"UPDATE TBLSIRKET SET IZINYIL = 2024, IZINAY = 2"_s);
    }
};

class HeadOffice : public testing::Test, protected PayrollDesktop {
protected:
    HeadOffice() {
        Company.Database.LogIn(u"01"_s, true);
        // Without this flag the form hides its range of companies, and these tests need the range.
        Company->MerkezMi = true;
    }

    // The companies that a report reads when both are chosen by the range on the first page. Without restrictions, and
    // by restrictions of the clerk's own, it must read the same.
    QString ReadSelectedCompanies(int program) {
        auto& form = Open<TZuvuOnSorguFormEk>(program);
        const auto read = [&form] {
            TXQuery chosen(nullptr);
            chosen.SQL()->SetText(u"SELECT DISTINCT ISYERI FROM SICILAYOTR"_s);
            form.SetWhereClause_NoSheet(chosen);
            QStringList companies;
            for (chosen.Open(); !chosen.Eof(); chosen.Next()) companies.append(chosen.Field(0)->AsString());
            companies.sort();
            return companies.join(u' ');
        };
        // Only the end is typed, since the range already starts with the clerk's own company, 01.
        form.sirket2->SetText(u"02"_s);
        form.KolayKisitlar();
        const QString ofRange = read();
        // Takes the range away too, so from here on only the clerk's rights can keep a company
        // out.
        form.ClearRestrictions();
        EXPECT_EQ(read(), ofRange) << "without any restriction";
        // The second restriction is joined with or, because no row belongs to both companies.
        for (const QString& company : {u"01"_s, u"02"_s})
            Restrict(form, {(*form.SahaLB->Items())[0], IsEqual, {company}, false, company == u"02"});
        EXPECT_EQ(read(), ofRange) << "by restrictions of his own";
        // The caller changes the rights between its calls, so each call opens a form of its own.
        form.Close();
        return ofRange;
    }
};

}  // namespace

TEST_F(HeadOffice, AClerkReadsTheCompaniesInWhichHeMayOpenTheProgram) {
    for (const int program : {64, 70, 140, 141, 251}) {
        SCOPED_TRACE(program);
        Allow(program, {.view = u'E'});
        AllowIn(u"02"_s, program, {.view = u'E'});
        EXPECT_EQ(ReadSelectedCompanies(program), u"01 02");
        AllowIn(u"02"_s, program, {});
        EXPECT_EQ(ReadSelectedCompanies(program), u"01");
    }
    // The loop ended by taking this right away. It is given back so that the other name is the
    // only thing that can keep company 02 out.
    AllowIn(u"02"_s, 64, {.view = u'E'});
    Change(u"UPDATE TBLKULLANP SET KULLANICI_ISIM = 'BAŞKA' WHERE ISYERI = '02' AND KULLANICI_NO = 1"_s);
    EXPECT_EQ(ReadSelectedCompanies(64), u"01") << "his number is somebody else's there";
    // An administrator reads company 02 although the user's number still has another name there.
    Company->SetAdminMi(true);
    EXPECT_EQ(ReadSelectedCompanies(64), u"01 02");
}

TEST_F(HeadOffice, AClerkIsToldWhichCompaniesAReportLacks) {
    Allow(140, {.view = u'E'});
    AllowIn(u"02"_s, 140, {});
    auto& form = Open<TZuvuOnSorguFormEk>(140);
    form.sirket2->SetText(u"02"_s);
    // The answer to the message has to be waiting before the report runs.
    User.Box(mrOk);
    const QStringList rows = RowsOf(RunReport(form));
    EXPECT_EQ(User.Shown.last(), u"Yetkiniz olmadığı için şu işyerleri işleme alınmadı: 02");
    // The columns of a row are joined with a bar, which has to be escaped in the expression. One
    // total row is left, that of company 01.
    EXPECT_EQ(rows.filter(QRegularExpression(u"^Toplam\\|"_s)).size(), 1);
}

// Company 02 is passive, or already in February.
TEST_F(HeadOffice, RunNamesPassiveCompaniesAndThoseInAnotherMonth) {
    const auto note = [&](TZuvuOnSorguFormEk& form, const QString& change) {
        Change(change);
        form.sirket2->SetText(u"02"_s);
        User.Box(mrOk);
        // The count from before the run shows that exactly one message came, and not one for each
        // reason or company.
        const qsizetype before = User.Shown.size();
        RunReport(form);
        EXPECT_EQ(User.Shown.size(), before + 1);
        return User.Shown.last();
    };
    const QString passive = u"UPDATE TBLSIRKET SET CP_YEDEK2 = 'P' WHERE ISYERI = '02'"_s;
    // Makes the company active again, or the passive note would come instead. Its employees' rows
    // move along with it, while company 01 stays in January.
    const QString inFebruary =
        u"UPDATE TBLSIRKET SET CP_YEDEK2 = 'A', SIMDIKIAY = 2 WHERE ISYERI = '02'; "
        "UPDATE TBLSICILAY SET AY = 2 WHERE ISYERI = '02'"_s;
    const QString passiveNote = u"Pasif olduğu için şu işyerleri işleme alınmadı: 02"_s;
    const QString monthNote = u"Açık ayı Ocak 2025 olmadığı için şu işyerleri işleme alınmadı: 02"_s;
    for (const int program : {70, 140, 259}) EXPECT_EQ(note(Open<TZuvuOnSorguFormEk>(program), passive), passiveNote);
    EXPECT_EQ(note(*TfrmBEMTahsilatRapor::Create(MirMainForm, StatusQuery), passive), passiveNote);
    EXPECT_EQ(note(Open<TZuvuOnSorguFormEk>(259), inFebruary), monthNote);
    EXPECT_EQ(note(*TfrmBEMTahsilatRapor::Create(MirMainForm, StatusQuery), inFebruary), monthNote);

    User.Form([&](TForm& dialog) {
        auto& form = dynamic_cast<TfrmTopMirTran&>(dialog);
        form.sirket2->SetText(u"02"_s);
        form.yeniisyeri->SetText(u"02"_s);
        // Two boxes are answered: the note about the company, and then a question that gets a no.
        User.Box(mrOk).Box(mrNo);
        ClickOn(*form.RaporBtn1);
    });
    MirMainForm->RunProgram(*FindProgram(250));
    // The question came last, so the note is the message before it.
    EXPECT_EQ(User.Shown.value(User.Shown.size() - 2), monthNote);

    // Company 02 was given up in February 2020, when its employees left.
    Change(passive);
    // Company 02 is now passive and also in another month, so either note could apply. Its
    // employees left almost five years before January 2025, so the report lacks nobody and no
    // answer is prepared.
    Change(
        u"UPDATE TBLSIRKET SET SIMDIKIYIL = 2020 WHERE ISYERI = '02'; UPDATE TBLSICILAY SET YIL = 2020 WHERE ISYERI = "
        "'02'; UPDATE TBLSICIL SET GIRISTAR = '2019-01-01', CIKISTAR = '2020-02-29' WHERE ISYERI = '02'"_s);
    auto& afterwards = Open<TZuvuOnSorguFormEk>(140);
    afterwards.sirket2->SetText(u"02"_s);
    RunReport(afterwards);  // without a message
}

// Company 02 is still in January, in which its employee 1003 has worked two weeks. Company 01 is in February.
TEST_F(HeadOffice, EmployeesAreSelectedByTheirCompanysOwnMonth) {
    // The two exits lie on either side of the rule. Employee 1003 left on 14 January, within the
    // open month of his company, and must be found. Employee 1009 left on 31 January, the day
    // before his company's February, and must not.
    Change(
        u"UPDATE TBLSICIL SET CIKISTAR = '2025-01-14' WHERE ISYERI = '02' AND SICILNO = '1003'; "
        "UPDATE TBLSICIL SET CIKISTAR = '2025-01-31' WHERE ISYERI = '01' AND SICILNO = '1009'; "
        "UPDATE TBLSICILAY SET AY = 2 WHERE ISYERI = '01'; UPDATE TBLSIRKET SET SIMDIKIAY = 2 WHERE ISYERI = '01'"_s);
    MirMainForm->CallWhenFormCreated();
    auto& form = Open<TZuvuOnSorguFormEk>(140);
    const auto employeesOf = [&](const QString& first, const QString& last) {
        form.sirket1->SetText(first);
        form.sirket2->SetText(last);
        form.KolayKisitlar();
        return ReadSelectedEmployees(form);
    };
    const QStringList own = employeesOf(u"01"_s, u"01"_s);
    EXPECT_FALSE(own.contains(u"01 1009"));
    // The last restriction says that the entry date is at most the end of the month. For company
    // 01 this is 28 February, and below, for company 02 alone, it is 31 January.
    EXPECT_EQ(Restrictions(form).last(), u"14 2 '2025-02-28'");
    const QStringList other = employeesOf(u"02"_s, u"02"_s);
    EXPECT_THAT(other, ElementsAre(u"02 1001"_s, u"02 1002"_s, u"02 1003"_s));
    EXPECT_EQ(Restrictions(form).last(), u"14 2 '2025-01-31'");
    // With both companies chosen, one common month would lose 1003 or bring 1009 back. The result
    // must be what the two companies give one by one, in whatever order.
    EXPECT_THAT(employeesOf(u"01"_s, u"02"_s), UnorderedElementsAreArray(own + other));
}

TEST_F(HeadOffice, RestrictionLookUpHidesValuesOfForbiddenCompanies) {
    Allow(140, {.view = u'E'});
    AllowIn(u"02"_s, 140, {});
    auto& form = Open<TZuvuOnSorguFormEk>(140);
    form.OnSorguPCont->SetActivePage(form.KisitTabSheet);
    // Field 0 is the company. It is moved into the restrictions and opened for editing, so that
    // the look-up button offers its values.
    form.SahaLB->SetItemIndex(0);
    ClickOn(*form.IncBtn1);
    ClickOn(*form.btnKisitDuzelt);
    QStringList shown;
    // Reads the list and picks nothing. Row 0 is left out, as the values start in row 1.
    User.Form([&](TForm& lookup) {
        const TStringGrid& list = *dynamic_cast<TLookupWindow&>(lookup).Liste;
        for (int row = 1; row < list.RowCount(); ++row) shown.append(list.Cells(0, row).trimmed());
    });
    ClickOn(*form.RehBtn1);
    EXPECT_THAT(shown, ElementsAre(u"01"_s));
}

TEST_F(SelectionForms, ReplaceTheirQuickFiltersEachTimeThePageIsLeft) {
    auto& form = Open<TZuvuOnSorguFormEk2>();
    // These restrictions stay when the page is empty. The last two choose who was employed in the
    // month: the exit date is at least its first day, and the entry date at most its last.
    const auto plain = ElementsAre(u"!30 7 0"_s, u"14 4 '2024-02-01'"_s, u"13 2 '2024-02-29'"_s);
    form.Kolaykisitlar();
    EXPECT_THAT(Restrictions(form), plain);

    // Real key presses are needed here, because the end of the range is filled when the focus
    // leaves its start.
    form.sicilno1->SetFocus();
    Type(u"0001"_s);
    Press("Tab");
    EXPECT_EQ(form.sicilno2->Text(), u"0001");
    form.sicilno2->SetText(u"0010"_s);
    // The blanks are cut off and the quote is doubled for SQL, so " M'1 " becomes 'M''1'.
    form.heskod->SetText(u" M'1 "_s);
    form.OnSorguPCont->SetActivePage(form.KisitTabSheet);  // leaving the page makes the restrictions
    EXPECT_THAT(Restrictions(form), ElementsAre(u"0 5 '0001' AND '0010'"_s, u"3 6 'M''1'"_s, u"!30 7 0"_s,
                                                u"14 4 '2024-02-01'"_s, u"13 2 '2024-02-29'"_s));

    // Empty fields must take their restrictions away again, and not leave those of the last time.
    for (TZelEdit* edit : {form.sicilno1, form.sicilno2, form.heskod}) edit->SetText({});
    form.Kolaykisitlar();
    EXPECT_THAT(Restrictions(form), plain);
    EXPECT_THAT(Order(form), ElementsAre(u"SICILNO"_s));
    form.Siralama->SetItemIndex(4);
    form.Kolaykisitlar();
    EXPECT_THAT(Order(form), ElementsAre(u"EMEKLINO"_s));
    // The look-up of codes is held to the same company and month as the form.
    EXPECT_EQ(form.heskod_rehber->LURestriction, u" isyeri = '01' and yil = 2024 and ay = 2 and ayici = 0");
}

TEST_F(SelectionForms, KeepTheEndOfARangeWhenItsStartIsLeftUnchanged) {
    auto& form = Open<TZuvuOnSorguFormEk>();
    // Moves the focus out of the number fields, which is when the start may be copied to the end,
    // and then reads the end.
    const auto leave = [&] {
        form.heskod->SetFocus();
        return form.sicilno2->Text();
    };
    form.sicilno1->SetFocus();
    Type(u"0001"_s);
    Press("Tab");
    form.sicilno2->SetFocus();
    Type(u"0010"_s);
    // The start is entered and left with the same text, so the 0010 typed as the end must survive.
    form.sicilno1->SetFocus();  // where the focus also is after each report
    EXPECT_EQ(leave(), u"0010");
    // Now the start changes while it has the focus, so it replaces the end, although the end
    // wasn't empty.
    SetControlText(form.sicilno1, u"0002"_s);
    EXPECT_EQ(leave(), u"0002") << "picked in the look-up";
    form.sicilno1->SetFocus();
    // Both fields change while the focus is in the start. The end has got a new value of its own,
    // which must win over the copy.
    for (TZelEdit* edit : {form.sicilno1, form.sicilno2}) edit->SetText(edit == form.sicilno1 ? u"0003"_s : u"0009"_s);
    EXPECT_EQ(leave(), u"0009") << "brought by a template";
}

TEST_F(SelectionForms, KeepTheClerksOwnRestrictionsBelowTheQuickFilters) {
    auto& form = Open<TZuvuOnSorguFormEk2>();
    // The fourth value negates the restriction, which is why it is listed below with a "!".
    Restrict(form, {(*form.SahaLB->Items())[1], IsEqual, {u"AYŞE"_s}, true});
    const auto chooseAndLeave = [&](const QString& number) {
        form.OnSorguPCont->SetActivePage(form.OnSorgu);
        form.sicilno1->SetFocus();
        form.sicilno1->SetText(number);
        form.OnSorguPCont->SetActivePage(form.KisitTabSheet);
        return Restrictions(form);
    };
    // The typed 7 was copied to the end of the range when the focus left the field. The clerk's
    // own restriction comes after the quick filters, although he made it first.
    const auto chosen = ElementsAre(u"0 5 '7' AND '7'"_s, u"!30 7 0"_s, u"14 4 '2024-02-01'"_s, u"13 2 '2024-02-29'"_s,
                                    u"!1 0 'AYŞE'"_s);
    EXPECT_THAT(chooseAndLeave(u"7"_s), chosen);
    EXPECT_THAT(chooseAndLeave(u"7"_s), chosen) << "once";

    form.KisitLB->SetItemIndex(4);
    form.ExcBtn1->Click();
    EXPECT_EQ(chooseAndLeave(u"8"_s).size(), 4) << "what he removed stays away";
}

TEST_F(SelectionForms, ApplyTheClerksOrRestrictionOnlyWithinTheQuickFilters) {
    // Gives company 02 a copy of the employee of company 01, so that a condition which lets
    // another company through finds two rows and not one.
    for (const QString& table : {u"TBLSIRKET"_s, u"TBLSICIL"_s})
        CopyRows(Driver(), table, u"ISYERI"_s, u"'02'"_s, u"ISYERI = '01'"_s);
    Company.Database.LogIn(u"01"_s, true);
    Company->MerkezMi = true;
    auto& form = Open<TZuvuOnSorguFormEk>();
    form.KolayKisitlar();
    const QString group = (*form.SahaLB->Items())[5];
    Change(u"UPDATE TBLSICIL SET GRUP = 'A'"_s);
    // The employee is in group A, so only the second restriction finds him. The condition must
    // read as company 01 and (B or A). Without the brackets, "or A" would stand beside the company
    // and bring in the copy from 02.
    Restrict(form, {group, IsEqual, {u"B"_s}});
    Restrict(form, {group, IsEqual, {u"A"_s}, false, true});
    TXQuery chosen(nullptr);
    chosen.SQL()->SetText(u"SELECT ISYERI FROM SICILAYOTR"_s);
    form.SetWhereClause_NoSheet(chosen);
    chosen.Open();
    EXPECT_EQ(chosen.RecordCount(), 1);
    EXPECT_EQ(chosen.Field(0)->AsString(), u"01");

    // The clerk's first own restriction is joined with or to the group that he typed on the page.
    for (int row = form.KisitLB->Items()->Count() - 1; form.GetAddedByUser(row); --row) {
        // Works upwards from the last line, so that a removal doesn't move the lines still to
        // come. The loop stops at the first line that the clerk didn't add.
        form.KisitLB->SetItemIndex(row);
        form.ExcBtn1->Click();
    }
    form.grupkod->SetText(u"B"_s);
    form.KolayKisitlar();
    Restrict(form, {group, IsEqual, {u"A"_s}, false, true});
    chosen.Close();
    // Starts again from the plain SELECT, so that the condition of the first half isn't part of
    // it.
    chosen.SQL()->SetText(u"SELECT ISYERI FROM SICILAYOTR"_s);
    form.SetWhereClause_NoSheet(chosen);
    chosen.Open();
    EXPECT_EQ(chosen.RecordCount(), 1);
}

TEST_F(SelectionForms, KeepTheClerksOwnSortingUntilHePicksAnother) {
    auto& form = Open<TZuvuOnSorguFormEk>();
    // Sorts by field 4 and asks for sums at its changes, which GetOrderSum reports for level 0.
    SortBy(form, {{(*form.OrderSahaLB->Items())[4], true}});
    const auto chooseAndLeave = [&](int sorting) {
        form.OnSorguPCont->SetActivePage(form.OnSorgu);
        form.Siralama->SetItemIndex(sorting);
        form.OnSorguPCont->SetActivePage(form.KisitTabSheet);
        return Order(form);
    };
    EXPECT_THAT(chooseAndLeave(0), ElementsAre(u"HESAPKODU"_s));
    EXPECT_TRUE(form.GetOrderSum(0));
    // Another sorting replaces his own one completely, and its sums go with it.
    EXPECT_THAT(chooseAndLeave(2), ElementsAre(u"ISYERI"_s, u"SOYADI"_s));
    EXPECT_FALSE(form.GetOrderSum(0));
}

TEST_F(SelectionForms, UseTheCurrentMonthWhenThereIsNoLeaveMonth) {
    // Month 0 stands for no leave month. The year 2023 must not be used either, so the last day is
    // that of February 2024, the payroll month.
    Change(u"UPDATE TBLSIRKET SET IZINYIL = 2023, IZINAY = 0"_s);
    auto& form = Open<TZuvuOnSorguFormEk2>();
    form.Kolaykisitlar();
    EXPECT_EQ(Restrictions(form).last(), u"13 2 '2024-02-29'");
}

TEST_F(SelectionForms, NameTheColumnsOfTheirQuery) {
    auto& ofCompany = Open<TZuvuOnSorguFormEk2>();
    // Restrictions and sorting store a field as its number, which counts in the list of names as
    // well as in the query. If the two differed in length or order, a clerk would restrict another
    // column than the one he picked.
    EXPECT_EQ(ofCompany.SahaLB->Items()->Count(), 40);
    EXPECT_EQ(ofCompany.stquery->GetFieldCount(), 40);
    EXPECT_EQ(ofCompany.GetColumnNames(13), u"sicilayotr.GIRISTARIHI");
    EXPECT_EQ((*ofCompany.SahaLB->Items())[13], u"Giriş Tarihi");
    auto& ofAll = Open<TZuvuOnSorguFormEk>();
    EXPECT_EQ(ofAll.OrderSahaLB->Items()->Count(), 47);
    EXPECT_EQ(ofAll.stquery->GetFieldCount(), 47);
    EXPECT_EQ(ofAll.GetColumnNames(35), u"sicilayotr.DURUM");
    EXPECT_EQ((*ofAll.SahaLB->Items())[35], u"Durumu");
}

TEST_F(SelectionForms, RestrictToTheChosenRangeOfCompanies) {
    Company->MerkezMi = true;
    auto& form = Open<TZuvuOnSorguFormEk>();
    EXPECT_EQ(Screen().ActiveControl(), form.sicilno1);
    KeepPicture(form, "employee_selection");
    // The company loses its blanks, while the employee number keeps the one in front, as ' 7'
    // below shows. The start of the numbers is empty, so only an upper bound is made.
    form.sirket2->SetText(u" 05 "_s);
    form.sicilno2->SetText(u" 7"_s);
    form.NEGorev->SetText(u"USTA"_s);
    form.KolayKisitlar();
    EXPECT_THAT(Restrictions(form), ElementsAre(u"0 5 '01' AND '05'"_s, u"1 2 ' 7'"_s, u"30 6 'USTA'"_s, u"!34 7 0"_s,
                                                u"35 7 'A'"_s, u"15 4 '2024-02-01'"_s, u"14 2 '2024-02-29'"_s));
    EXPECT_THAT(Order(form), ElementsAre(u"ISYERI"_s, u"SICILNO"_s));

    // Ticking sirkum takes the company out of the sorting, so SOYADI stands alone below.
    form.sirkum->SetChecked(true);
    form.Siralama->SetItemIndex(2);
    // Leaves out the restrictions of the entry and exit dates, so five of the seven remain. The
    // empty start turns the range of companies into an upper bound, which still counts as one.
    form.GirCikKisitAt = false;
    form.sirket1->SetText({});
    form.KolayKisitlar();
    EXPECT_EQ(Restrictions(form).size(), 5);
    EXPECT_THAT(Order(form), ElementsAre(u"SOYADI"_s));
    EXPECT_EQ(form.IsyeriKisit(), u" ISYERI <= '05'");

    Company->MerkezMi = false;
    EXPECT_FALSE(Open<TZuvuOnSorguFormEk>().sirket1->Visible());
}

TEST_F(SelectionForms, ApplyTheRestrictionsThatAReportAdds) {
    auto& form = Open<TZuvuOnSorguFormEk>();
    // The fourth value false joins with or, and the fifth false negates, so the first gets a "|"
    // and the second a "!". As the first is about field 15, it takes the place of the form's own
    // restriction of the exit date.
    form.Rapor_bazinda_kisitlar[0] = {15, IsAtLeast, u"'2023-01-01'"_s, false, true, 594};
    form.Rapor_bazinda_kisitlar[1] = {22, IsEqual, u"'1'"_s, true, false, 601};
    form.KolayKisitlar();
    EXPECT_THAT(Restrictions(form).mid(3),
                ElementsAre(u"|15 4 '2023-01-01'"_s, u"!22 0 '1'"_s, u"14 2 '2024-02-29'"_s));

    // The years lie just outside the accepted range and the months just outside 1 to 12. Each call
    // must leave the restriction as it was.
    const std::pair<int, int> refused[] = {{2080, 1}, {1899, 1}, {2023, 0}, {2023, 13}};
    for (const auto& [year, month] : refused) form.FarkYilAyKisitAyar(year, month);
    EXPECT_EQ(Restrictions(form)[3], u"|15 4 '2023-01-01'");
    // The last month that is accepted. Only the date is replaced, while the join with or stays.
    form.FarkYilAyKisitAyar(2079, 12);
    EXPECT_EQ(Restrictions(form)[3], u"|15 4 '2079-12-01'");
}

TEST_F(SelectionForms, PutTheCompanyAtTheHeadOfEachReportOnce) {
    auto& form = Open<TZuvuOnSorguFormEk>();
    // Restores the global text at the end of the test, so that later tests don't see this company.
    const QScopedValueRollback header(CompanyHeaderText, u"DENEME A.Ş."_s);
    // Starts on another page, so that the return to the first page and its number field can be
    // seen.
    form.OnSorguPCont->SetActivePage(form.genel_kisit);
    ClickOn(*form.RaporBtn1);
    // The second click would double the heading if it were added to the old one.
    ClickOn(*form.RaporBtn1);
    EXPECT_EQ(form.HeaderStr, u"DENEME A.Ş.");
    EXPECT_EQ(form.OnSorguPCont->ActivePage(), form.OnSorgu);
    EXPECT_EQ(Screen().ActiveControl(), form.sicilno1);
}

TEST_F(SelectionForms, LookUpEmployeesAndCodes) {
    auto& form = Open<TZuvuOnSorguFormEk>();
    const auto pickFirst = [](TForm& lookup) { lookup.ModalResult = mrOk; };
    // The look-ups take their answers in this order: the two buttons first, then the F2 key.
    User.Form(pickFirst).Form(pickFirst).Form(pickFirst);
    ClickOn(*form.sicilno1_rehber);
    EXPECT_EQ(form.sicilno1->Text(), u"1001");
    ClickOn(*form.heskod_rehber);
    EXPECT_FALSE(form.heskod->Text().isEmpty());
    // Emptied so that the 1001 below can only come from the look-up.
    form.sicilno2->SetText({});
    form.sicilno2->SetFocus();
    Press("F2");
    EXPECT_EQ(form.sicilno2->Text(), u"1001");
}

TEST_F(SelectionForms, OpenWithTheirProgramAndReportId) {
    // Must exist before Find, which looks the form up by the name of its class.
    const ProgramForm<TZuvuOnSorguFormEk2> registration;
    TForm* opened = (*ProgramForms::Find(u"TZuvuOnSorguFormEk2"_s))(
        {.owner = MirMainForm, .module = PayrollModule, .program = 140, .reportId = u"822DAA3C"_s});
    auto& form = dynamic_cast<TZuvuOnSorguFormEk2&>(*opened);
    EXPECT_EQ(form.ZelPrgNo(), 140);
    EXPECT_EQ(form.ReportUnqId(), u"822DAA3C");
}

// The employee comes back in March, and his new entry is already recorded in February.
TEST_F(SelectionForms, SelectAReturningEmployeeOnlyForMonthsHeWorkedIn) {
    // The employee's main record already has the entry in March, so a selection by it alone would
    // miss him in February. His earlier time is only in TBLGIRCIK, where each case below sets its
    // end.
    Change(
        u"UPDATE TBLSICIL SET GIRISTAR = '2024-03-04'; DELETE FROM TBLGIRCIK; INSERT INTO TBLGIRCIK (ISYERI, SICILNO, "
        "GIRISTAR, CIKISTAR) VALUES ('01', '1001', '2020-01-01', NULL), ('01', '1001', '2024-03-04', NULL)"_s);
    auto& ofCompanies = Open<TZuvuOnSorguFormEk>();
    auto& ofCompany = Open<TZuvuOnSorguFormEk2>();
    auto& ofEntries = Open<TZuvuOnSorguFormEk2>(177);
    const struct {
        QString exit;
        int countInFebruary, countWithDifferenceOfJanuary;
    } cases[] = {{u"2024-02-10"_s, 1, 1}, {u"2024-01-31"_s, 0, 1}, {u"2023-12-31"_s, 0, 0}};
    // February begins on the 1st, so an exit on 10 February counts and one on 31 January doesn't.
    // With the difference of January, the exit may go back to 1 January: 31 January then counts,
    // and 31 December still doesn't.
    for (const auto& [exit, countInFebruary, countWithDifferenceOfJanuary] : cases) {
        SCOPED_TRACE(exit.toStdString());
        Change(Sql(u"UPDATE TBLGIRCIK SET CIKISTAR = %1 WHERE GIRISTAR = '2020-01-01'", exit));
        for (TZuvuOnSorguForm* form : std::initializer_list<TZuvuOnSorguForm*>{&ofCompanies, &ofCompany, &ofEntries}) {
            const bool isAboutEntries = form == &ofEntries;
            // The quick filters are made anew in each case, since the call for January below has
            // moved the exit date of the case before. The forms spell the method differently, so
            // each is called by its own type.
            if (form == &ofCompanies) ofCompanies.KolayKisitlar();
            if (form == &ofCompany) ofCompany.Kolaykisitlar();
            if (isAboutEntries) ofEntries.Kolaykisitlar();
            EXPECT_EQ(ReadSelectedEmployees(*form).size(), isAboutEntries ? 0 : countInFebruary);
            form->FarkYilAyKisitAyar(2024, 1);
            EXPECT_EQ(ReadSelectedEmployees(*form).size(), isAboutEntries ? 0 : countWithDifferenceOfJanuary);
            // Only the start moves to January, while the entry date keeps the end of February. The
            // field's number is cut off because it differs between the forms.
            EXPECT_EQ(Restrictions(*form).last().section(u' ', 1), u"2 '2024-02-29'");
        }
    }
}

TEST_F(SelectionForms, RefuseAndCloseAfterAColleagueHasMovedTheMonth) {
    // These pointers turn null when their forms are deleted, so the checks at the end can ask for
    // a form that is gone.
    const QPointer<TZuvuOnSorguFormEk> form = &Open<TZuvuOnSorguFormEk>(140);
    const QPointer<TRaporForm> report = &RunReport(*form);
    // Changes the month in the database only, while the open form still works with February.
    Change(u"UPDATE TBLSIRKET SET SIMDIKIAY = 3"_s);
    User.Box(mrOk);
    ClickOn(*form->RaporBtn1);
    EXPECT_TRUE(User.Shown.last().startsWith(u"Başka bir kullanıcı işyerinin dönemini değiştirdi"));
    PayrollDesktop::Run(24);
    EXPECT_FALSE(form);
    EXPECT_TRUE(report) << "it says of which month it is";
}

TEST_F(SelectionForms, CompareEmployeeNumbersAsNumbersNotAsTexts) {
    // The numbers are chosen so that the order of texts would fail: "10" and "100" come before "4"
    // there, and "40" lies between "4" and "9". Company 99 keeps them apart from the other
    // employees.
    for (const QStringView number : {u"4", u"9", u"9-1", u"10", u"40", u"40A", u"58", u"100", u"A5"})
        Change(Sql(u"INSERT INTO TBLSICIL (ISYERI, SICILNO) VALUES ('99', %1)", number));
    // A number with something after it follows the plain number: 9-1 comes after 9 and before 10,
    // and 40A after 40 and before 58. So "4 to 9" leaves 9-1 out, and "greater than 40" takes 40A
    // in. A5, which begins with a letter, comes after all the numbers.
    const struct {
        TKisitTuru kind;
        QString value;
        const char* found;
    } cases[] = {{IsBetween, u"'4' AND '58'"_s, "4 9 9-1 10 40 40A 58"},
                 {IsBetween, u"'4' AND '9'"_s, "4 9"},
                 {IsBetween, u"'9' AND '50'"_s, "9 9-1 10 40 40A"},
                 {IsAtLeast, u"'40'"_s, "40 40A 58 100 A5"},
                 {IsGreater, u"'40'"_s, "40A 58 100 A5"},
                 {IsAtMost, u"'10'"_s, "4 9 9-1 10"},
                 {IsLess, u"'10'"_s, "4 9 9-1"},
                 {IsEqual, u"'10'"_s, "10"},
                 {IsBetween, u"'A1' AND 'A9'"_s, "A5"}};
    for (const auto& [kind, value, found] : cases)
        EXPECT_THAT(Rows(Sql(u"SELECT SICILNO FROM TBLSICIL WHERE ISYERI = '99' AND (%1)",
                             Raw(ColumnCondition(u"TBLSICIL.SICILNO"_s, kind, value)))),
                    UnorderedElementsAreArray(QString::fromLatin1(found).split(u' ')))
            << kind << ' ' << value.toStdString();
}
