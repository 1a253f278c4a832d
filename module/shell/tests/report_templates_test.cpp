// Tests that a template restores the options of every selection form in the program table.

#include <gmock/gmock.h>

#include "framework/reports/templates/form_state.h"
#include "framework/reports/templates/rapor_taslak_engine.h"
#include "framework/reports/templates/taslak_secim_form.h"
#include "module/common/payroll_text.h"
#include "module/shell/program_table.h"
#include "platform/components/guarded.h"
#include "platform/controls/standard.h"
#include "platform/data_controls/data_bound.h"
#include "platform/runtime/clock.h"
#include "tests/support/payroll_desktop.h"
#include "tests/support/report_user.h"
#include "tests/support/template_user.h"

namespace {

// Saves a template, and cancels all messages: reports refuse some of the values that the tests try.
class TemplateSaver : public DialogAnswers {
    TModalResult MessageBox(const QString&, TApplication::TMessageButtons) override { return mrCancel; }
    bool Execute(TCommonDialog&) override { return false; }
    // Cancel is set first, so that it stays the result of a form that nothing else answers. On the
    // form that asks for the template's description, the text is entered before the click, which
    // saves with it.
    void ShowModal(TForm& form) override {
        form.ModalResult = mrCancel;
        auto* const information = dynamic_cast<TRaporTaslakBilgiGirisiForm*>(&form);
        if (!information) return;
        information->Aciklama->SetText(u"Deneme"_s);
        information->Kaydet->Click();
    }
};

// Null when the control is of another kind, so callers can try one kind after another.
template <class Kind>
Kind* As(TWinControl* control) {
    return dynamic_cast<Kind*>(control);
}

// Returns all controls in which the user can set something, on any page.
std::vector<TWinControl*> Options(TOnSorguForm& form, TWinControl& parent) {
    std::vector<TWinControl*> options;
    for (TControl* child : parent.Controls()) {
        // Children without a window of their own are passed over. The pages for restrictions and
        // sorting are left out with everything on them, because skipping a control also skips its
        // children.
        auto* const control = dynamic_cast<TWinControl*>(child);
        if (!control || !control->Enabled() || control == form.KisitTabSheet || control == form.SiralamaTabSheet)
            continue;
        // A page that is not in front is itself invisible, so pages are judged by their tab.
        // Otherwise only the options of the active page would be found.
        if (const auto* page = As<TTabSheet>(control); page ? !page->TabVisible() : !control->Visible()) continue;
        // Controls bound to a data source show a record and not an option of the report.
        if (const TFieldDataLink* link = DataLinkOf(control); link && link->DataSource()) continue;
        options.push_back(control);
        // A radio group counts as one option, read by its item index. Going into it would list its
        // buttons a second time. Elsewhere a parent comes before its children, so equal forms give
        // equal lists.
        if (!As<TCustomRadioGroup>(control)) std::ranges::copy(Options(form, *control), std::back_inserter(options));
    }
    return options;
}

// Changes an option to another value where it can. A control of no known kind, a read-only edit
// and a list with fewer than two choices stay as they are.
void Alter(TWinControl* control) {
    if (auto* edit = As<TCustomEdit>(control); edit && !edit->ReadOnly()) {
        const auto* const masked = As<TCustomMaskEdit>(control);
        // Passwords get a word that can be searched for in the saved template. A mask with a slash
        // needs a whole date. Other texts are treated as numbers that stay positive: 12 becomes 11
        // and 2 becomes 1, while 1, an empty text or a word becomes 2.
        edit->SetText(!edit->PasswordChar().isEmpty()               ? u"gizli"_s
                      : masked && masked->EditMask().contains(u'/') ? u"17.02.2024"_s
                      : edit->Text().toInt() > 1                    ? QString::number(edit->Text().toInt() - 1)
                                                                    : u"2"_s);
    }
    if (auto* box = As<TCheckBox>(control)) box->SetChecked(!box->Checked());
    if (auto* button = As<TRadioButton>(control)) button->SetChecked(true);
    // No month is longer than 31 days, so 40 days back is always in another month: 5 March 2025
    // becomes 24 January 2025.
    if (auto* picker = As<TDateTimePicker>(control)) picker->SetDateTime(picker->DateTime() - 40);
    if (auto* combo = As<TCustomComboBox>(control); combo && combo->Items()->Count() > 1) {
        // Wraps around: with three entries, index 2 goes to 0, and -1 for no choice also goes to
        // 0. OnChange is called here so that the form reacts to the new choice.
        combo->SetItemIndex((combo->ItemIndex() + 1) % combo->Items()->Count());
        combo->OnChange(combo);
    }
    if (auto* group = As<TCustomRadioGroup>(control); group && group->Items()->Count() > 1) {
        const int next = (group->ItemIndex() + 1) % group->Items()->Count();
        // If the next button is disabled or hidden, the group keeps its choice, since a user could
        // not click that button.
        if (group->Button(next)->Enabled() && group->Button(next)->Visible()) group->SetItemIndex(next);
    }
    // Entries 0, 2, 4 and so on are flipped if they are enabled: checked gives true != true, which
    // is unchecked. For a disabled entry the comparison with false returns its old state. Odd
    // entries stay, so a list with both kinds of entries does not change uniformly.
    if (auto* list = As<TCheckListBox>(control))
        for (int i = 0; i < list->Items()->Count(); i += 2)
            list->SetChecked(i, list->Checked(i) != list->ItemEnabled(i));
}

// Describes the form as lines of name and value, which can be compared before and after loading a
// template. Without a second argument all options are listed; true keeps only the date controls
// and false only the others.
QStringList Shown(TOnSorguForm& form, std::optional<bool> dates = {}) {
    QStringList shown;
    for (TWinControl* control : Options(form, form)) {
        if (dates && *dates != IsDateControl(*control)) continue;
        const auto add = [&](const Variant& value) { shown += control->Name() + u'=' + value.ToText(); };
        // Passwords are left out because a template does not bring them back, so the lists could
        // never match.
        if (auto* edit = As<TCustomEdit>(control); edit && edit->PasswordChar().isEmpty()) add(edit->Text());
        if (auto* box = As<TCheckBox>(control)) add(box->Checked());
        if (auto* button = As<TRadioButton>(control)) add(button->Checked());
        if (auto* picker = As<TDateTimePicker>(control)) add(picker->Date());
        if (auto* combo = As<TCustomComboBox>(control)) add(combo->Text());
        if (auto* group = As<TCustomRadioGroup>(control)) add(group->ItemIndex());
        // Each checked entry adds its own line in list order, so a changed order of the entries is
        // noticed as well as a changed check mark.
        if (auto* list = As<TCheckListBox>(control))
            for (int i = 0; i < list->Items()->Count(); ++i)
                if (list->Checked(i)) add((*list->Items())[i]);
    }
    return shown;
}

// Collects the program numbers that the tests run with. A row that names a form is taken only if
// that form is registered; a row without a form name is kept and can be opened only by running the
// program.
std::vector<int> ReportPrograms() {
    std::vector<int> programs;
    for (const ProgramRow& row : ProgramTable())
        if ((row.kind == ProgramRow::Report || row.kind == ProgramRow::Message) &&
            (row.form.isEmpty() || ProgramForms::Find(row.form.toString())))
            programs.push_back(row.number);
    return programs;
}

class ReportTemplate : public testing::TestWithParam<int>, protected PayrollDesktop {
protected:
    // Closes the open form and opens the program's form anew, with the values it proposes by
    // itself. Returns null if no form opens or the active one is not a pre-query form. Callers
    // must go on with the returned pointer, not with an earlier one.
    TOnSorguForm* OpenAgain() {
        MirMainForm->CloseOpenedForm();
        const ProgramRow& row = *FindProgram(GetParam());
        if (!row.Has(ProgramRow::Modal)) PayrollDesktop::Run(row.number);
        // Modal forms, and those that the menu shows only in other years, are opened here.
        if (const auto* make = ProgramForms::Find(row.form.toString()); make && MirMainForm->OpenFormList().empty()) {
            // Shown with Show even if the program is modal, so that control comes back at once and
            // the form stays open for the test.
            TForm* form = (*make)({.owner = MirMainForm,
                                   .module = PayrollModule,
                                   .program = row.number,
                                   .reportId = row.argument.toString()});
            if (!form) return nullptr;  // it refused to open
            form->Show();
            Settle();
        }
        return dynamic_cast<TOnSorguForm*>(Screen().ActiveForm());
    }
};
// Each program becomes a test of its own, named by its number: program 140 would end in /140.
INSTANTIATE_TEST_SUITE_P(Program, ReportTemplate, testing::ValuesIn(ReportPrograms()),
                         testing::PrintToStringParamName());

TEST_P(ReportTemplate, RestoresAllOptionsButNoPassword) {
    const TemplateSaver saver;
    TOnSorguForm* form = OpenAgain();
    if (!form || !form->btnSakla->Showing()) GTEST_SKIP() << "no pre-query form";
    // The controls are collected before the first change, while Shown looks for them afresh.
    // Options that a change reveals or hides are therefore compared as they are at saving.
    for (TWinControl* control : Options(*form, *form)) Guarded([control] { Alter(control); });
    const QStringList saved = Shown(*form);
    Guarded([form] { form->btnSakla->Click(); });
    const int number = form->ReportIncKeyNo;
    // The form holds the number of the saved template, so a number that is not positive means that
    // nothing was saved.
    ASSERT_GT(number, 0);
    // This is the word that Alter types into password fields.
    EXPECT_FALSE(TRaporTaslakEngine::FindRaporTaslakBilgi(number)->RapForDataOnSorgu().contains("gizli"));

    form = OpenAgain();
    // Makes sure that the comparison below means something: if the new form already showed the
    // altered values, loading the template would prove nothing.
    EXPECT_NE(Shown(*form), saved);
    form->TaslakIDForRaporCalistir(number);
    EXPECT_THAT(Shown(*form), testing::ContainerEq(saved));
}

// A template that was saved with the proposed month uses the month that the report proposes later, also when it is the
// user's default template. Its dates stay as they were saved.
TEST_P(ReportTemplate, UnchangedMonthFollowsCompanyMonth) {
    const TemplateSaver saver;
    TOnSorguForm* form = OpenAgain();
    if (!form || !form->btnSakla->Showing()) GTEST_SKIP() << "no pre-query form";
    // Nothing is altered here, so the template is saved with exactly what the report proposed. The
    // dates are noted before the company month moves.
    const QStringList dates = Shown(*form, true);
    Guarded([form] { form->btnSakla->Click(); });
    const int number = form->ReportIncKeyNo;
    ASSERT_GT(number, 0);

    MirMainForm->CloseOpenedForm();
    // The order counts: the month changes in the table, the main form reads it, and only then is
    // the form opened that proposes values from it.
    Change(u"UPDATE TBLSIRKET SET SIMDIKIYIL = 2025, SIMDIKIAY = 6 WHERE ISYERI = '01'"_s);
    MirMainForm->ReadParametersAgain();
    form = OpenAgain();
    // Taken before loading, so these are the proposals for the new month. Loading the template
    // must leave them alone and bring back only the earlier dates.
    const QStringList proposed = Shown(*form, false);
    form->TaslakIDForRaporCalistir(number);
    EXPECT_THAT(Shown(*form, false), testing::ContainerEq(proposed));
    EXPECT_THAT(Shown(*form, true), testing::ContainerEq(dates));
}

class RegisterTemplate : public testing::Test, protected PayrollDesktop {
protected:
    // Finds a page by its component name; null if there is no such component or it is not a tab
    // sheet.
    static TTabSheet* Page(TOnSorguForm& form, QStringView name) {
        return dynamic_cast<TTabSheet*>(form.FindComponent(name));
    }
};

// Saves a template in one month and loads it in a later one. The limit that the form proposes must
// move with the month, while the user's own restriction, the column order and the chosen layout
// stay.
TEST_F(RegisterTemplate, CoversNewEmployeesOfNextMonth) {
    auto* form = &Open<TOnSorguForm>(140);
    form->OnSorguPCont->SetActivePage(Page(*form, u"genel_kisit"));
    auto& columns = dynamic_cast<TCheckListBox&>(*form->FindComponent(u"cblbAlanlar"));
    columns.SetItemIndex(0);
    columns.SetFocus();
    // Works on the first column by keyboard, as a user would. The order is read after the key
    // press, and this is what the template must bring back.
    Press("Ctrl+Down");
    const QStringList order = columns.Items()->ToList();
    Restrict(*form, {(*form->SahaLB->Items())[14], IsAtLeast, {u"01.01.2020"_s}});
    // The restriction just added is the last line, and the proposed entry limit stands right
    // before it. With five lines, entryLimit is 3 and own is 4.
    const int entryLimit = form->KisitLB->Items()->Count() - 2, own = entryLimit + 1;
    const QString ownValue = form->GetSelectInfoDetail(own);
    SaveTemplate(*form, User, u"Aylık"_s);

    Change(u"UPDATE TBLSIRKET SET SIMDIKIYIL = 2025, SIMDIKIAY = 6 WHERE ISYERI = '01'"_s);
    MirMainForm->CloseOpenedForm();
    MirMainForm->ReadParametersAgain();
    form = &Open<TOnSorguForm>(140);
    // The answer must be ready before the click on btnOku, because the list of templates opens
    // during that click.
    User.Form([](TForm& list) { ClickOn(*dynamic_cast<TTaslakSecimForm&>(list).Sec); });
    ClickOn(*form->btnOku);
    // The limit is now the last day of the new company month, 30 June 2025.
    EXPECT_TRUE(form->GetSelectInfoDetail(entryLimit).startsWith(u"'2025-06-30'"));
    EXPECT_EQ(form->GetSelectInfoDetail(own), ownValue);
    EXPECT_EQ(form->Baslik->Text(), u"6/2025 ÜCRET BORDROSU"_s);
    EXPECT_EQ(dynamic_cast<TCheckListBox&>(*form->FindComponent(u"cblbAlanlar")).Items()->ToList(), order);

    form->OnSorguPCont->SetActivePage(Page(*form, u"OnSorgu"));
    const TRaporForm& report = RunReport(*form);
    // Line numbers start at 0, so own + 1 is the count when no line was added twice or lost: with
    // own at 4 the report has five.
    EXPECT_EQ(report.SelectCount, own + 1);
    EXPECT_EQ(report.GetSelectInfoDetail(own), ownValue) << "the first page makes only its own lines anew";
}

TEST_F(RegisterTemplate, KeepsSortingAndSubtotals) {
    auto* form = &Open<TOnSorguForm>(140);
    dynamic_cast<TRadioGroup&>(*form->FindComponent(u"Siralama")).SetItemIndex(2);
    form->OnSorguPCont->SetActivePage(Page(*form, u"genel_kisit"));
    // Sorts by the entry at index 4 of the sort fields. The report must later have this one order
    // and return 4 as its break.
    SortBy(*form, {{(*form->OrderSahaLB->Items())[4], true}});
    const int number = SaveTemplate(*form, User, u"Hesap koduna göre"_s);
    MirMainForm->CloseOpenedForm();
    form = &Open<TOnSorguForm>(140);
    form->TaslakIDForRaporCalistir(number);
    // The report is started from the first page, so its settings and the loaded sorting have to
    // work together.
    form->OnSorguPCont->SetActivePage(Page(*form, u"OnSorgu"));
    const TRaporForm& report = RunReport(*form);
    EXPECT_EQ(report.OrderCount, 1);
    EXPECT_EQ(report.GetBreakInfo(0), 4);
}

TEST_F(RegisterTemplate, RelativeDateReachesReport) {
    auto* form = &Open<TOnSorguForm>(140);
    const RaporTaslak taslak = TRaporTaslakEngine::FindRaporTaslakBilgi(SaveTemplate(*form, User, u"Geçen ay"_s));
    // Hands the template to the form, which fills in its dynamic dates. Without this, value()
    // below would throw on an empty optional.
    form->Perform(TOnSorguForm::WMGETONSORGUKISITINFO, HandleOf(taslak.get()));
    // A reference into the template, used until the last line, so taslak has to stay alive and its
    // list of dates must not be changed.
    TRaporTaslakDinamikTarih& enteredBy = taslak->DinamikTarih.value().back();
    // Together these mean the first day of the month minus one day: on 5 December 2024 that is 1
    // December less one, 30 November 2024.
    enteredBy.SetDatePolicy(dtpFirstDayofMonth);
    enteredBy.SetDayPolicy(dpNegative);
    enteredBy.SetConstValue(1);
    // As the default template it is applied when the form opens, so nothing is loaded by hand
    // below.
    taslak->VarsayilanTaslak = true;
    ASSERT_TRUE(taslak->SaveToDB());

    MirMainForm->CloseOpenedForm();
    // Set before the form opens and kept to the end of the test, so that the relative date is
    // worked out from this day.
    const FrozenClock clock(EncodeDate(2024, 12, 5));
    form = &Open<TOnSorguForm>(140);
    EXPECT_EQ(RunReport(*form).GetSelectInfoDetail(enteredBy.KisitLbIndx),
              Sql(u"%1", SqlDate(EncodeDate(2024, 11, 30))));
}

}  // namespace
