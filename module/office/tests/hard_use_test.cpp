// Somebody who doesn't know what he is doing, in every program: nothing may crash or show a failure of the database,
// and as a user who may only look he changes nothing. HARD_USE_STEPS and HARD_USE_SEED make him go on, and differently.

#include <gmock/gmock.h>

#include <QApplication>
#include <QRandomGenerator>
#include <QTemporaryDir>
#include <QTest>
#include <QWidget>

#include "module/shell/program_table.h"
#include "platform/components/guarded.h"
#include "platform/controls/dialogs.h"
#include "platform/controls/menu.h"
#include "platform/controls/standard.h"
#include "platform/controls/tool_bar.h"
#include "tests/support/opened_documents.h"
#include "tests/support/payroll_desktop.h"
#include "tests/support/report_user.h"
#include "tests/support/spooled_jobs.h"

namespace {

int Asked(const char* variable, int usual) {
    return qEnvironmentVariableIsSet(variable) ? qEnvironmentVariableIntValue(variable) : usual;
}

class Fumbler : public DialogAnswers {
public:
    explicit Fumbler(int program) : random_(quint32(Asked("HARD_USE_SEED", 0) * 1000 + program)) {}

    // False when no window is left to work in.
    bool Step(TForm* form) {
        if (!form || !form->Visible()) return false;
        const int dice = random_.bounded(10);
        if (dice < 3)
            Fill(*form);
        else if (dice < 7)
            Click(*form, dice < 6);
        else if (dice < 9)
            Note(Any({"Tab", "Return", "Down", "PgDown", "PgUp", "Space", "F2", "F5", "F6", "F7", "F8", "Ctrl+Tab"}),
                 Press);
        else
            Choose(*form);
        while (QWidget* popup = QApplication::activePopupWidget()) popup->close();
        if (depth_ == 0) AwaitReports();
        return true;
    }

    bool HasWorked() const { return !Done.filter(u"."_s).isEmpty(); }

    QStringList Done, Read;

private:
    template <class Items>
    auto AnyOf(const Items& items) {
        return *std::next(std::begin(items), random_.bounded(int(std::size(items))));
    }
    const char* Any(std::initializer_list<const char*> items) { return AnyOf(items); }
    void Note(const char* text, void (*act)(const char*)) {
        Done.append(QString::fromUtf8(text));
        act(text);
    }

    template <class Wanted>
    static void Collect(TWinControl& parent, Wanted wanted, std::vector<TControl*>& found) {
        for (TControl* control : parent.Controls()) {
            if (!control->Widget() || !control->Widget()->isVisible() || !control->Widget()->isEnabled()) continue;
            if (wanted(control)) found.push_back(control);
            if (auto* inner = dynamic_cast<TWinControl*>(control)) Collect(*inner, wanted, found);
        }
    }
    template <class Wanted>
    TControl* Pick(TForm& form, Wanted wanted) {
        std::vector<TControl*> found;
        Collect(form, wanted, found);
        if (found.empty()) return nullptr;
        TControl* const control = AnyOf(found);
        Done.append(form.ClassName() + u'.' + control->Name());
        return control;
    }

    void ClickInto(TControl& control) {
        QWidget& window = *control.Widget()->window();
        const QPoint inside(random_.bounded(std::max(control.Width(), 1)),
                            random_.bounded(std::max(control.Height(), 1)));
        QTest::mouseClick(window.windowHandle(), Qt::LeftButton, {}, control.Widget()->mapTo(&window, inside));
        Settle();
    }

    void Fill(TForm& form) {
        TControl* const edit =
            Pick(form, [](TControl* any) { return dynamic_cast<TCustomEdit*>(any) && any->Width() > 0; });
        if (!edit) return;
        ClickInto(*edit);
        Press("Ctrl+A");
        Note(Any({"1001", "1001", "1002", "1", "1", "2", "6", "01", "2025", "15012025", "AYLIK", "0", "-1", "12,5",
                  "999999999999", "Ş'%<&"}),
             [](const char* text) { Type(QString::fromUtf8(text)); });
        Press("Tab");
    }

    void Click(TForm& form, bool onButton) {
        if (TControl* control = Pick(form, [onButton](TControl* any) {
                return !onButton || dynamic_cast<TCustomButton*>(any) || dynamic_cast<TSpeedButton*>(any);
            }))
            ClickInto(*control);
    }

    void Choose(TForm& form) {
        std::vector<TPopupMenu*> menus;
        for (int i = 0; i < form.ComponentCount(); ++i)
            if (auto* menu = dynamic_cast<TPopupMenu*>(form.Component(i))) menus.push_back(menu);
        if (menus.empty()) return;
        Guarded([this, menu = AnyOf(menus)] {
            menu->OnPopup(menu);
            TMenuItem* item = menu->Items();
            while (item->Count() > 0 && item->Visible() && item->Enabled()) item = AnyOf(item->Items());
            Done.append(item->Name());
            if (item->Visible() && item->Enabled()) item->Click();
        });
        Settle();
    }

    TModalResult MessageBox(const QString& text, TApplication::TMessageButtons buttons) override {
        Read.append(text);
        Done.append(u'"' + text.simplified().left(160) + u'"');
        return buttons == TApplication::Ok ? mrOk : random_.bounded(4) > 0 ? mrYes : mrNo;
    }
    bool Execute(TCommonDialog& dialog) override {
        auto* const file = dynamic_cast<TOpenDialog*>(&dialog);
        if (file) file->FileName = folder_.filePath(u"dosya.txt"_s);
        return file;
    }
    void ShowModal(TForm& form) override {
        constexpr int deepest = 3, stepsInDialog = 12;
        const QScopedValueRollback deeper(depth_, depth_ + 1);
        for (int step = 0; depth_ <= deepest && step < stepsInDialog && form.ModalResult == mrNone; ++step) Step(&form);
        if (form.ModalResult == mrNone) form.ModalResult = mrCancel;
    }

    QRandomGenerator random_;
    const QTemporaryDir folder_;
    int depth_ = 0;
};

std::vector<int> Programs() {
    std::vector<int> programs;
    for (const ProgramRow& row : ProgramTable())
        if (row.kind != ProgramRow::Nothing) programs.push_back(row.number);
    return programs;
}

class HardUse : public testing::TestWithParam<int>, protected PayrollDesktop {
protected:
    void Fumble() {
        const OpenedDocuments opened;
        const SpooledJobs printed;
        const ProgramRow& program = *FindProgram(GetParam());
        for (int step = Asked("HARD_USE_STEPS", 25); step > 0; --step) {
            if (!MirMainForm->OpenFormList().empty() && fumbler_.Step(Screen().ActiveForm())) continue;
            Guarded([&] { MirMainForm->RunProgram(program); });
            Settle();
            if (program.Has(ProgramRow::Modal)) step -= 8;
        }
        EXPECT_TRUE(fumbler_.HasWorked() || !fumbler_.Read.isEmpty()) << "The program never came up";
        static const QRegularExpression forProgrammers(
            u"Veritabanı işlemi tamamlayamadı|not found|out of bounds|Access violation"_s);
        EXPECT_THAT(fumbler_.Read.filter(forProgrammers), testing::IsEmpty()) << Story();
        if (qEnvironmentVariableIsSet("HARD_USE_TELLS")) std::printf("%s\n", qPrintable(fumbler_.Done.join(u'\n')));
    }
    std::string Story() const { return fumbler_.Done.join(u' ').right(3000).toStdString(); }

    // Without what only tells that he was there, and how he likes his windows and reports.
    std::map<QString, QStringList> Database() {
        static const QRegularExpression own(u"LOG|ZELSES|LAYOUT|RAPORTASLAK|sqlite_sequence"_s);
        std::map<QString, QStringList> tables;
        for (const QString& table : Rows(u"SELECT NAME FROM sys.tables"_s))
            if (!table.contains(own)) tables[table] = Rows(u"SELECT * FROM "_s + table);
        return tables;
    }

    Fumbler fumbler_{GetParam()};
};

TEST_P(HardUse, BreaksNothing) { Fumble(); }

TEST_P(HardUse, ChangesNothingWithoutTheRight) {
    Allow(GetParam(), {.view = u'E'});
    const auto before = Database();
    Fumble();
    QStringList changed;
    for (const auto& [table, rows] : Database())
        if (!before.contains(table) || rows != before.at(table)) changed.append(table);
    EXPECT_THAT(changed, testing::IsEmpty()) << Story();
}

INSTANTIATE_TEST_SUITE_P(Program, HardUse, testing::ValuesIn(Programs()), testing::PrintToStringParamName());

}  // namespace
