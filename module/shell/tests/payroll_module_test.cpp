/*
 * Drives the payroll module from outside, through the functions its library exports, against a
 * test company in a database of its own. InitDll creates or refreshes the main form,
 * ProgramCalistir opens a program by its number, and ModulKapat ends the module after each fixture
 * test. The tests then look at MirMainForm, the screen, the database and the messages sent to the
 * host. Start has to come before anything that uses MirMainForm, and answers to dialogs have to be
 * queued before the call that shows them.
 */
#include <gmock/gmock.h>

#include "framework/database/sample_company.h"
#include "framework/forms/host_messages.h"
#include "framework/forms/program_forms.h"
#include "framework/forms/program_menu.h"
#include "framework/foundation/library_slots.h"
#include "framework/foundation/lookups.h"
#include "module/common/payroll_session.h"
#include "module/common/payroll_text.h"
#include "module/shell/mir_main_form.h"
#include "module/shell/pzel_form.h"
#include "platform/components/form_reader.h"
#include "platform/controls/menu.h"
#include "platform/controls/screen.h"
#include "platform/controls/tool_bar.h"
#include "platform/runtime/handles.h"
#include "tests/support/company_session.h"
#include "tests/support/payroll_desktop.h"
#include "tests/support/printers.h"
#include "tests/support/recording_host.h"
#include "tests/support/user.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Acts as the host: calls the exported functions by their names.
class PayrollModuleTest : public testing::Test {
protected:
    // The caller spells out the signature, and it must match the exported function exactly: a
    // lookup by name cannot check it, and a wrong one would pass the arguments incorrectly.
    template <class Signature, class... Arguments>
    auto Call(const char* name, Arguments... arguments) {
        return FindExport<Signature>(library_, name)(arguments...);
    }

    // The period reaches the company through the callback that creates its tables, so a derived
    // fixture can choose another year and month. The approved major version 9 decides which menu
    // items show, as MenuFollowsYearAndVersion demonstrates.
    explicit PayrollModuleTest(int year = 2025, int month = 1)
        : company_([=](SqlDriver& driver) { CreateTestCompany(driver, year, month); }) {
        company_->SetIsYeri(u"01"_s);
        company_->SetMainFormHandle(HandleOf(&host_));
        company_->OnayliVer().SetMajor(9);
        company_.Database.LogIn(u"01"_s, true);
    }
    // The body of a destructor runs before the members are destroyed, so the module closes while
    // the session, the database and the host still exist.
    ~PayrollModuleTest() override { Call<void()>("ModulKapat"); }

    DataGlobal Global() { return MakeDataGlobal(&*company_, nullptr, 0, nullptr); }
    void Start() { Call<void(DataGlobal, int)>("InitDll", Global(), PayrollModule); }
    void Run(int program) {
        Call<void(DataGlobal, int, int, bool)>("ProgramCalistir", Global(), PayrollModule, program, false);
        Settle();
    }
    // Also shows the programs that are hidden for this company.
    void ShowAllPrograms() {
        // Rows with number 0 have no program to show and are passed over. The cast to a reference
        // throws if a component is not a menu item.
        for (const ProgramRow& row : ProgramTable())
            if (row.number) dynamic_cast<TMenuItem&>(*MirMainForm->FindComponent(row.ItemName())).SetVisible(true);
    }
    // Needs a started module, because it reads the item from the main form, and a number that the
    // program table contains.
    bool IsVisible(int program) {
        return dynamic_cast<TMenuItem&>(*MirMainForm->FindComponent(FindProgram(program)->ItemName())).Visible();
    }

    // Members are destroyed in reverse order, so the library handle, being first, outlasts the
    // session and the host. Keep it at the top.
    const LibraryHandle library_ = LoadOutsideLibrary(u"libmodule.so"_s);
    Answers user_;
    CompanySession<TPG_VClass> company_;
    RecordingHost host_;
};

class NewYear : public PayrollModuleTest {
protected:
    // February of a leap year, so that the last day of the period is the 29th.
    NewYear() : PayrollModuleTest(2024, 2) {}
};

}  // namespace

// With all four tables emptied, the start must add a row for this company and year to three of
// them, while TBLGLOB stays empty and the main form has to cope with finding nothing there.
TEST_F(NewYear, ModuleStartCreatesMissingParameterRows) {
    for (const QString& table : {u"TBLGELIR"_s, u"TBLOZGELIR"_s, u"TBLVERGIIADE"_s, u"TBLGLOB"_s})
        company_.Database.Driver().Execute(u"DELETE FROM "_s + table);
    // Drops what the host received during the setup, so that the count at the end covers the start
    // alone.
    host_.Messages.clear();
    Start();
    // The new row carries only its key; the rate stays NULL instead of becoming 0.
    EXPECT_THAT(company_.Database.Rows(u"SELECT ISYERI,YIL,ORAN1 FROM TBLGELIR"_s), ElementsAre(u"01|2024|NULL"_s));
    EXPECT_THAT(company_.Database.Rows(u"SELECT ISYERI,YIL FROM TBLOZGELIR"_s), ElementsAre(u"01|2024"_s));
    EXPECT_THAT(company_.Database.Rows(u"SELECT ISYERI,YIL FROM TBLVERGIIADE"_s), ElementsAre(u"01|2024"_s));
    EXPECT_THAT(company_.Database.Rows(u"SELECT ISYERI FROM TBLGLOB"_s), IsEmpty());
    EXPECT_EQ(MirMainForm->Gelir->FieldByName(u"YIL")->AsInteger(), 2024);
    EXPECT_FALSE(MirMainForm->glob->Found());
    // The entry date is the last day of the period: year 2024 and month 2 give 29 February 2024.
    EXPECT_EQ(company_->Ent_Kayit_Tar(), EncodeDate(2024, 2, 29));
    EXPECT_EQ(host_.Count(HostMessage::PeriodChanged), 3);
}

// Opens and closes the programs of the table one after another, comparing the numbers of
// components and forms with those taken right after the start.
TEST_F(PayrollModuleTest, EveryProgramOpensAndLeavesNothingBehind) {
    // The program for travel allowances opens only when their table has rows.
    company_.Database.Driver().Execute(u"INSERT INTO HARCIRAH (ISYERI, YIL, AY, ULKE) VALUES ('01', 2020, 1, 'TR')"_s);
    Start();
    const int components = MirMainForm->ComponentCount();
    const int forms = Screen().FormCount();
    const auto lookAt = [&](const TForm& form, const ProgramRow& row) {
        EXPECT_FALSE(form.Caption().isEmpty());
        // For these rows the table does not tell which class will open, so only the caption is
        // checked.
        const bool isChosenLater = row.form.isEmpty() || row.number == 164 || row.number == 165;
        if (!isChosenLater) EXPECT_EQ(form.ClassName(), row.form.toString());
    };
    for (const ProgramRow& row : ProgramTable()) {
        if (row.number == 0 || row.kind == ProgramRow::Nothing) continue;
        if (row.number == 61 || row.number == 62) continue;  // in no menu
        if (row.number == 52) continue;                      // a run without a window; module/period tests it
        SCOPED_TRACE(row.number);
        ShowAllPrograms();  // a change of the period hides some again
        if (row.Has(ProgramRow::Modal)) {
            // A modal window keeps Run from returning until it is closed. The look at it and the
            // Escape that closes it must therefore be registered beforehand and happen inside Run.
            user_.Form([&](TForm& form) {
                lookAt(form, row);
                Press("Escape");
            });
            Run(row.number);
        } else {
            Run(row.number);
            auto* form = dynamic_cast<TBasisZelForm*>(Screen().ActiveForm());
            ASSERT_TRUE(form);
            lookAt(*form, row);
            EXPECT_EQ(form->ZelPrgNo(), row.number);
            EXPECT_EQ(MirMainForm->GetActiveForm(), form);
            form->Close();
        }
        Settle();
        // These stop the test at the first program that leaves something behind, since the counts
        // would be wrong for every later one too. The trace above names the program.
        ASSERT_EQ(MirMainForm->ComponentCount(), components);
        ASSERT_EQ(Screen().FormCount(), forms);
        ASSERT_THAT(MirMainForm->OpenFormList(), IsEmpty());
    }
    // No answer was queued for a message box in the loop, and none may have appeared. This has to
    // be checked before program 118 adds its own message.
    EXPECT_THAT(user_.Shown, IsEmpty());

    user_.Box(mrOk);
    ShowAllPrograms();
    Run(118);
    EXPECT_THAT(user_.Shown, ElementsAre(u" OnClick is not implemented "_s));
}

// Checks which values the windows get from the program table when they are opened.
TEST_F(PayrollModuleTest, ProgramsStartWithValuesOfProgramTable) {
    std::vector<std::pair<QString, ProgramStart>> starts;
    const QStringList forms = {u"TGrupGiris"_s,
                               u"TMirSabitForm"_s,
                               u"TBordroZarfi"_s,
                               u"TYatay_bordro"_s,
                               u"TfrmRVIade"_s,
                               u"TF_GenIndBord"_s,
                               u"TKanun5510Madde80AylikPrimBilFrm"_s,
                               u"TViziteListe"_s};
    std::map<QString, ProgramForms::Maker> real;  // put back at the end, since later tests open them
    // Copies the real makers, because adding another one under the same name takes their place.
    for (const QString& name : forms)
        if (const auto* make = ProgramForms::Find(name)) real[name] = *make;
    // These makers only record what they are given and return no form, so no window opens. The
    // name is captured by value, as the loop variable is gone by the time a maker runs.
    for (const QString& name : forms)
        ProgramForms::Add(name, [&starts, name](const ProgramStart& start) -> TForm* {
            starts.emplace_back(name, start);
            return nullptr;
        });
    // Emptying the list on each call makes the first entry belong to the program just run. If no
    // maker was called, at(0) throws and the test fails.
    const auto started = [&](int program) {
        ShowAllPrograms();
        Run(program);
        return std::exchange(starts, {}).at(0);
    };
    Start();
    {
        const auto [form, start] = started(219);
        EXPECT_EQ(form, u"TGrupGiris");
        EXPECT_EQ(start.table, u"EKSIKKOD");
        EXPECT_EQ(start.caption, u"Eksik Gün Kod Girişi");
        EXPECT_THAT(start.columnTitles, ElementsAre(u"Eksik Gün Açıklama"_s, u"Eksik Gün Kodu"_s));
    }
    EXPECT_EQ(started(4).second.caption, u"Kod1 Girişi");
    EXPECT_EQ(started(140).second.reportId, u"822DAA3C-4C37-47B4-A85F-E801D22CA5CD");
    EXPECT_TRUE(started(22).second.hasControlRules);
    {
        const auto [form, start] = started(113);
        EXPECT_EQ(form, u"TBordroZarfi");
        // Checks year and month in one number: 2025 * 100 + 1 = 202501.
        EXPECT_EQ(start.year * 100 + start.month, 202501);
    }
    EXPECT_EQ(started(221).first, u"TKanun5510Madde80AylikPrimBilFrm");
    EXPECT_EQ(company_->Zelvar_Program(), 221);
    EXPECT_EQ(started(173).second.reportId, u"92E6D889-F49C-4D83-BCF6-512A3E03B33F");
    EXPECT_EQ(started(165).first, u"TfrmRVIade");
    // The year alone decides the report of program 165 here, so it is changed in the database and
    // the main form is made to read it again before the program runs.
    company_.Database.Driver().Execute(u"UPDATE TBLSIRKET SET SIMDIKIYIL=2004"_s);
    MirMainForm->CallWhenFormCreated();
    EXPECT_EQ(started(165).second.reportId, u"B73CE329-6C17-4A25-B2F0-A2F6BE77899D");
    // The recording makers refer to a local variable of this test, so they must be gone before it
    // ends. Names that had no maker before stay without one.
    for (const QString& name : forms) ProgramForms::Remove(name);
    for (const auto& [name, make] : real) ProgramForms::Add(name, make);
}

TEST_F(PayrollModuleTest, F2ButtonPicksEmployee) {
    Start();
    // The employee list has to work for administrators and ordinary users alike.
    for (const bool isAdministrator : {true, false}) {
        company_->SetAdminMi(isAdministrator);
        // Without this, the value picked in the first round would let the second pass even if
        // nothing was picked.
        ThreadLastValue.clear();
        user_.Form([](TForm& form) {
            EXPECT_EQ(form.Caption(), u"Personel Rehberi");
            Press("Return");
        });
        MirMainForm->F2RehberBtn->Click();
        EXPECT_NE(ThreadLastValue, u"");
    }
    MirMainForm->parbtnClick(nullptr);
    Settle();
    EXPECT_EQ(Screen().ActiveForm()->Caption(), u"Şirket Bilgi Girişi");
}

// The right is taken away after the start, so it must be checked when a program opens. Program 22
// still opens for the same user, which shows that the refusal depends on the program.
TEST_F(PayrollModuleTest, ProgramWithoutRightDoesNotOpen) {
    Start();
    company_->SetAdminMi(false);
    user_.Box(mrOk);
    Run(1);
    EXPECT_EQ(user_.Shown.size(), 1);
    EXPECT_THAT(MirMainForm->OpenFormList(), IsEmpty());
    Run(22);
    EXPECT_EQ(MirMainForm->OpenFormList().size(), 1u);
}

// The tables change behind the running module, and opening any program must bring the new values
// into all three datasets of the main form.
TEST_F(PayrollModuleTest, OpeningProgramReadsParametersAgain) {
    Start();
    company_.Database.Driver().Execute(
        u"UPDATE TBLGELIR SET ORAN1 = 17; UPDATE TBLGLOB SET ASG_UCRET = 30000; UPDATE TBLSIRKET SET GUNLUK_SAAT = 8"_s);
    Run(206);
    EXPECT_EQ(MirMainForm->Gelir->FieldByName(u"ORAN1")->AsFloat(), 17);
    EXPECT_EQ(MirMainForm->glob->FieldByName(u"ASG_UCRET")->AsFloat(), 30000);
    EXPECT_EQ(MirMainForm->xqPerGenel->FieldByName(u"GUNLUK_SAAT")->AsFloat(), 8);
}

// Each round makes the read of another parameter table fail once. The program must stay closed
// that time, and the next attempt must read everything afresh rather than keep a half-loaded
// period.
TEST(PayrollModule, ProgramOpensAfterEarlierReadFailure) {
    PayrollDesktop desktop(CreateSampleCompany, PayrollDesktop::Recorded);
    int month = 4;
    for (const QString& table : {u"FROM PERGENEL"_s, u"FROM GLOB"_s, u"FROM GELIR"_s}) {
        // The month is raised before use, so the rounds run with 5, 6 and 7. A new month each time
        // reveals values left over from the previous round.
        desktop.Company.Database.Driver().Execute(u"UPDATE TBLSIRKET SET SIMDIKIAY=%1"_s.arg(++month));
        desktop.Break(table);
        desktop.User.Box(mrOk);
        desktop.Run(206);
        EXPECT_THAT(MirMainForm->OpenFormList(), IsEmpty());
        // Ends the failure, so the second run meets a working database.
        desktop.Recorder().AnswerNoMore();
        desktop.Run(206);
        ASSERT_EQ(MirMainForm->OpenFormList().size(), 1u) << table.toStdString();
        EXPECT_EQ(MirMainForm->glob->FieldByName(u"AY")->AsInteger(), month) << "a colleague had closed the month";
        // The next round expects an empty list of open forms.
        MirMainForm->OpenFormList().front()->Close();
        Settle();
    }
}

TEST_F(PayrollModuleTest, MenuFollowsYearAndVersion) {
    // Starting the module again is enough to recompute the menu for the changed year. The result
    // lists the visible numbers in the order of the array, each followed by a space.
    const auto visible = [&](int year) {
        company_.Database.Driver().Execute(u"UPDATE TBLSIRKET SET SIMDIKIYIL=%1"_s.arg(year));
        Start();
        QString numbers;
        for (const int program : {16, 26, 27, 164, 166, 205, 225, 236, 237, 207, 212, 241})
            if (IsVisible(program)) numbers += QString::number(program) + u' ';
        return numbers;
    };
    EXPECT_EQ(visible(2004), u"16 26 27 164 166 205 241 ");
    EXPECT_EQ(visible(2006), u"26 27 164 205 225 241 ");
    EXPECT_EQ(visible(2025), u"236 237 241 ");
    // With the year unchanged, the older major version alone swaps 241 for 212.
    company_->OnayliVer().SetMajor(4);
    EXPECT_EQ(visible(2025), u"236 237 212 ");
}

// Publishing works without InitDll: the call stores the menu as text in the registry table and
// leaves no main form behind. The second call must replace the rows, not add to them, so there are
// still two.
TEST_F(PayrollModuleTest, PublishesItsMenuForTheUser) {
    company_->SetZelvar_User(5);
    for (int i = 0; i < 2; ++i) EXPECT_EQ((Call<int(DataGlobal, int)>("GetProgramList", Global(), PayrollModule)), 1);
    EXPECT_EQ(MirMainForm, nullptr);
    const QStringList rows =
        company_.Database.Rows(u"SELECT REGKEY,REGBLOBVAL FROM ZELVAR..ZELVARREGISTRY ORDER BY REGNAME"_s);
    ASSERT_EQ(rows.size(), 2);
    EXPECT_EQ(rows[0].section(u'|', 1), u"9.0.47.2");
    EXPECT_TRUE(rows[1].startsWith(u"1\\1\\")) << rows[1].first(80).toStdString();
    // The key contains the company 01 and the user 5 set above, so each user has a menu of their
    // own.
    EXPECT_TRUE(rows[1].section(u'|', 0, 0).endsWith(u"_01_5\\DESKTOP_MENU_2_301"));
    // Takes everything after the first separator, so a separator inside the menu text does not cut
    // it short.
    const QString text = rows[1].section(u'|', 1);
    // 172 item names and 171 handler names contain the mark, 343 in all.
    EXPECT_EQ(text.count(u"__301__"), 172 + 171) << "each with its handler, but one";

    // Reading the text back proves that a host can rebuild the menu from it and find a program's
    // item with its caption and handler name.
    const std::unique_ptr<TComponent> menu(FormReader().ReadText(text));
    const TMenuItem* item = FindProgramMenuItem(dynamic_cast<TMainMenu&>(*menu), PayrollModule, 1);
    ASSERT_TRUE(item);
    EXPECT_EQ(item->Caption(), u"Şirket Bilgi Girişi");
    EXPECT_EQ(item->OnClick.HandlerName(), u"SirketBilgiGirisi__301__1Click");

    // The module that was created only to publish its menu must not be used afterwards.
    const std::unique_ptr<TPZelForm> form(CreateComponent<TPZelForm>());
    EXPECT_EQ(form->Owner(), nullptr);
}
