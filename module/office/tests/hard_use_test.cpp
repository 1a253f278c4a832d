// Random keys and clicks in every program: nothing may crash or show a database error, and a user who may only look
// must change nothing. HARD_USE_STEPS sets the number of steps, and another HARD_USE_SEED gives other steps.

#include <gmock/gmock.h>

#include <QApplication>
#include <QRandomGenerator>
#include <QTabBar>
#include <QTemporaryDir>
#include <QTest>
#include <QWidget>
#include <QWindow>
#include <QScopedValueRollback>

#include "framework/data/sql.h"
#include "module/shell/program_table.h"
#include "platform/components/guarded.h"
#include "platform/controls/dialogs.h"
#include "platform/controls/menu.h"
#include "platform/controls/page_control.h"
#include "platform/controls/standard.h"
#include "platform/controls/string_grid.h"
#include "platform/controls/tool_bar.h"
#include "platform/data/embedded/database_file.h"
#include "platform/data/embedded/engine_values.h"
#include "platform/grids/cx_grid.h"
#include "tests/support/opened_documents.h"
#include "tests/support/payroll_desktop.h"
#include "tests/support/report_user.h"
#include "tests/support/spooled_jobs.h"

namespace {

// A variable that is set but holds no number counts as 0, not as the default.
int ReadVariableOr(const char* variable, int defaultValue) {
    return qEnvironmentVariableIsSet(variable) ? qEnvironmentVariableIntValue(variable) : defaultValue;
}

// Plays the user and also answers the dialogs that its own actions open. A step can therefore run
// inside another step, through ShowModal, and all of them draw from one random sequence and write
// to one list.
class Fumbler : public DialogAnswers {
public:
    // The same seed and program give the same sequence, so a failure can be repeated. Seed 2 and
    // program 134 give 2134, and other programs keep their own sequence as long as their numbers
    // stay below 1000.
    explicit Fumbler(int program) : random_(quint32(ReadVariableOr("HARD_USE_SEED", 0) * 1000 + program)) {}

    // False when no window is left to work in.
    bool Step(TForm* form) {
        if (!form || !form->Visible()) return false;
        // When the window lacks the kind of control that was drawn, another kind is drawn, so that each step does
        // something.
        for (bool acted = false; !acted;) {
            // Of 20 throws, 5 fill a field, 4 press a button, 2 click anywhere, 2 work in a grid,
            // 1 turns a page, 2 use a menu and 4 press a key. PressRandomKey succeeds in any
            // window, so the loop comes to an end.
            const int dice = random_.bounded(20);
            acted = dice < 5    ? Fill(*form)
                    : dice < 9  ? Click(*form, true)
                    : dice < 11 ? Click(*form, false)
                    : dice < 13 ? WorkInGrid(*form)
                    : dice < 14 ? TurnPage(*form)
                    : dice < 16 ? Choose(*form)
                                : PressRandomKey();
        }
        while (QWidget* popup = QApplication::activePopupWidget()) popup->close();
        // Within a dialog the step that opened it is still running, so reports are awaited after
        // the outermost step.
        if (depth_ == 0) AwaitReports();
        return true;
    }

    // Done has every logged action in order, while Read has just the full texts of messages, which
    // Fumble searches for errors.
    QStringList Done, Read;
    std::map<std::string, int> ActionCounts;  // the number of actions of each kind

private:
    // Prints each action at once, since after a crash the list would be lost.
    void LogAction(const QString& deed) {
        Done.append(deed);
        // Static, so the variable is looked up once for the whole run.
        static const bool tells = qEnvironmentVariableIsSet("HARD_USE_TELLS");
        if (tells) std::fprintf(stderr, "%s\n", qPrintable(deed));
    }

    // `items` must not be empty, and the callers check that first. The result is a copy of the
    // element.
    template <class Items>
    auto AnyOf(const Items& items) {
        return *std::next(std::begin(items), random_.bounded(int(std::size(items))));
    }
    const char* Any(std::initializer_list<const char*> items) { return AnyOf(items); }
    // The step before may have closed the window, so the key is pressed only if a window is active.
    void Key(const char* key) {
        // Logged even when no window is left to take the key.
        LogAction(QString::fromUtf8(key));
        if (QApplication::activeWindow()) Press(key);
    }
    void TypeRandomText() {
        // Repeated entries are drawn more often, so 1001 comes up in 2 of 17 draws. The last text
        // has a letter outside ASCII, a quote, a per cent sign and markup characters, which would
        // show text put into SQL or formats unescaped.
        const QString text = QString::fromUtf8(Any({"1001", "1001", "1002", "1", "1", "2", "4", "6", "01", "2025",
                                                    "15042025", "AYLIK", "0", "-1", "12,5", "999999999999", "Ş'%<&"}));
        LogAction(text);
        // The focus is looked up again for each letter, because the one before may have moved it
        // or closed the window. The letter travels as text, so it needs no key code of its own.
        for (const QChar letter : text)
            if (QWidget* focus = QApplication::focusWidget())
                QTest::sendKeyEvent(QTest::Click, focus, Qt::Key_unknown, letter, Qt::NoModifier);
        Settle();
    }
    bool PressRandomKey() {
        ++ActionCounts["keys"];
        // F5 stands here three times, so it comes up in 3 of 23 draws and entries get saved more
        // often.
        Key(Any({"Tab",       "Shift+Tab", "Return", "Down",    "Up",     "PgDown",   "PgDown", "PgUp",
                 "Ctrl+Home", "Ctrl+End",  "Space",  "Del",     "F2",     "F5",       "F5",     "F5",
                 "F6",        "F7",        "F8",     "Ctrl+F8", "Ctrl+F", "Ctrl+Tab", "Esc"}));
        return true;
    }

    template <class Wanted>
    static void Collect(TWinControl& parent, Wanted wanted, std::vector<TControl*>& found) {
        for (TControl* control : parent.Controls()) {
            // A hidden or disabled control is skipped together with everything inside it, as a
            // user could not reach that either.
            if (!control->Widget() || !control->Widget()->isVisible() || !control->Widget()->isEnabled()) continue;
            if (wanted(control)) found.push_back(control);
            if (auto* inner = dynamic_cast<TWinControl*>(control)) Collect(*inner, wanted, found);
        }
    }
    // Returns null, and logs nothing, when the window has no such control. Otherwise each one
    // found is equally likely, and its name is logged before anything is done to it, so that a
    // crash can be traced to it.
    template <class Wanted>
    TControl* Pick(TForm& form, Wanted wanted) {
        std::vector<TControl*> found;
        Collect(form, wanted, found);
        if (found.empty()) return nullptr;
        TControl* const control = AnyOf(found);
        LogAction(form.ClassName() + u'.' + control->Name());
        return control;
    }

    void ClickInto(TControl& control, bool twice = false) {
        QWidget& window = *control.Widget()->window();
        // The upper bound is exclusive: a width of 80 gives 0 to 79. The minimum of 1 keeps the
        // range from being empty for a control without size.
        const QPoint inside(random_.bounded(std::max(control.Width(), 1)),
                            random_.bounded(std::max(control.Height(), 1)));
        ClickAt(window, control.Widget()->mapTo(&window, inside), twice);
    }
    static void ClickAt(QWidget& window, QPoint at, bool twice) {
        // A press may destroy the window, and the guarded pointer then turns null, which skips the
        // release and ends the loop.
        const QPointer<QWindow> handle = window.windowHandle();
        for (int click = twice ? 2 : 1; click > 0 && handle; --click) {
            QTest::mousePress(handle, Qt::LeftButton, {}, at);
            // The first release of a double click gets a delay of 0, which keeps the two clicks
            // together; the others use the default.
            if (handle) QTest::mouseRelease(handle, Qt::LeftButton, {}, at, twice && click == 2 ? 0 : -1);
        }
        Settle();
    }

    bool Fill(TForm& form) {
        TControl* const edit =
            Pick(form, [](TControl* any) { return dynamic_cast<TCustomEdit*>(any) && any->Width() > 0; });
        if (!edit) return false;
        ++ActionCounts["fields"];
        ClickInto(*edit);
        // Selects the old content so that the typed text replaces it. Tab then leaves the field,
        // which sets off whatever the program does on leaving it, and in one case of four F5
        // follows.
        Key("Ctrl+A");
        TypeRandomText();
        Key("Tab");
        if (random_.bounded(4) == 0) Key("F5");
        return true;
    }

    bool Click(TForm& form, bool onButton) {
        // With onButton unset, any visible and enabled control will do. Speed buttons are asked
        // for separately, since they do not descend from TCustomButton.
        TControl* const control = Pick(form, [onButton](TControl* any) {
            return !onButton || dynamic_cast<TCustomButton*>(any) || dynamic_cast<TSpeedButton*>(any);
        });
        if (!control) return false;
        ++ActionCounts[onButton ? "buttons" : "clicks"];
        ClickInto(*control);
        if (QApplication::activePopupWidget()) ChooseInOpenList();
        return true;
    }

    // Chooses an item in the open list of a box, or in the menu that a button has opened.
    void ChooseInOpenList() {
        ++ActionCounts["lists"];
        // Counts down to 0, pressing Down one to five times and then Return: a draw of 3 gives
        // Down, Down, Down, Return. The list is looked up before each key because it may have
        // closed.
        for (int down = random_.bounded(1, 6); down >= 0; --down)
            if (QWidget* list = QApplication::activePopupWidget())
                QTest::keyClick(list->focusWidget() ? list->focusWidget() : list, down ? Qt::Key_Down : Qt::Key_Return);
        Settle();
    }

    // Clicks in the upper part of a grid, where its few rows are.
    bool WorkInGrid(TForm& form) {
        TControl* const grid =
            Pick(form, [](TControl* any) { return dynamic_cast<TCustomGrid*>(any) || dynamic_cast<TcxGrid*>(any); });
        if (!grid) return false;
        ++ActionCounts["grids"];
        constexpr int rowsHeight = 110;
        QWidget& window = *grid->Widget()->window();
        // A grid 400 high is clicked at 0 to 109, and one 60 high at 0 to 59.
        const QPoint inside(random_.bounded(std::max(grid->Width(), 1)),
                            random_.bounded(std::clamp(grid->Height(), 1, rowsHeight)));
        const bool twice = random_.bounded(2);
        ClickAt(window, grid->Widget()->mapTo(&window, inside), twice);
        // Text is typed after a single click, while a double click is followed by the key alone.
        if (!twice) TypeRandomText();
        Key(Any({"Return", "Down", "Tab", "Space", "Ins", "Ctrl+Del", "F5"}));
        return true;
    }

    bool TurnPage(TForm& form) {
        TControl* const pages = Pick(form, [](TControl* any) { return dynamic_cast<TPageControl*>(any); });
        const auto* tabs = pages ? pages->Widget()->findChild<QTabBar*>() : nullptr;
        // Without tabs there is nothing to draw from, so Step has to draw another kind of action.
        if (!tabs || tabs->count() == 0) return false;
        ++ActionCounts["pages"];
        QWidget& window = *tabs->window();
        ClickAt(window, tabs->mapTo(&window, tabs->tabRect(random_.bounded(tabs->count())).center()), false);
        return true;
    }

    bool Choose(TForm& form) {
        std::vector<TPopupMenu*> menus;
        // Popup menus are components without a widget, so Collect would not find them.
        for (int i = 0; i < form.ComponentCount(); ++i)
            if (auto* menu = dynamic_cast<TPopupMenu*>(form.Component(i))) menus.push_back(menu);
        if (menus.empty()) return false;
        // The handlers are called directly here and not through an event, so Guarded has to stand
        // around them. OnPopup comes first, as it may decide which items are visible or enabled.
        // The walk then goes down submenus until it reaches an item without children, or one that
        // a user could not choose.
        Guarded([this, menu = AnyOf(menus)] {
            menu->OnPopup(menu);
            TMenuItem* item = menu->Items();
            while (item->Count() > 0 && item->Visible() && item->Enabled()) item = AnyOf(item->Items());
            LogAction(item->Name());
            if (!item->Visible() || !item->Enabled()) return;
            ++ActionCounts["menu items"];
            item->Click();
        });
        Settle();
        return true;
    }

    // A message with nothing but OK gets OK. Any other gets Yes in three cases of four, so that
    // most questions lead on into the work. The log is cut to 160 characters, but Read keeps the
    // whole text.
    TModalResult MessageBox(const QString& text, TApplication::TMessageButtons buttons) override {
        ++ActionCounts["messages"];
        Read.append(text);
        LogAction(u'"' + text.simplified().left(160) + u'"');
        return buttons == TApplication::Ok ? mrOk : random_.bounded(4) > 0 ? mrYes : mrNo;
    }
    // A file dialog is given a name in the temporary folder, which goes away with the Fumbler.
    // Other dialogs count as cancelled.
    bool Execute(TCommonDialog& dialog) override {
        auto* const file = dynamic_cast<TOpenDialog*>(&dialog);
        if (file) file->FileName = folder_.filePath(u"dosya.txt"_s);
        return file;
    }
    void ShowModal(TForm& form) override {
        ++ActionCounts["dialogs"];
        constexpr int deepest = 3, stepsInDialog = 12;
        // Restores the depth however the function is left.
        const QScopedValueRollback deeper(depth_, depth_ + 1);
        // Dialogs nested up to three deep get at most 12 steps each. A fourth gets none and is
        // cancelled below, which keeps dialogs that open one another from going on forever.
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

// Each test has a Fumbler of its own with the same seed, so the administrator and the viewer start
// from the same random sequence.
class HardUse : public testing::TestWithParam<int>, protected PayrollDesktop {
protected:
    void Fumble() {
        const OpenedDocuments opened;
        const SpooledJobs printed;
        const ProgramRow& program = *FindProgram(GetParam());
        // Opening the program uses up a step as well. It is opened again whenever no form is left
        // or Step finds no visible window.
        for (int step = ReadVariableOr("HARD_USE_STEPS", 25); step > 0; --step) {
            if (!MirMainForm->OpenFormList().empty() && fumbler_.Step(Screen().ActiveForm())) continue;
            Guarded([&] { MirMainForm->RunProgram(program); });
            Settle();
            // A modal program has had its steps inside ShowModal already, so a run costs 9 in all.
            // From 25 the count goes to 16, 7 and -2, which makes three runs if no form stays
            // open.
            if (program.Has(ProgramRow::Modal)) step -= 8;
        }
        EXPECT_FALSE(fumbler_.ActionCounts.empty()) << "The program never came up";
        // These texts come from the database or the runtime and not from a message meant for the
        // user.
        static const QRegularExpression forProgrammers(
            u"Veritabanı hata verdi|not found|out of bounds|Access violation"_s);
        EXPECT_THAT(fumbler_.Read.filter(forProgrammers), testing::IsEmpty()) << ListActions();
    }
    // The end of the list is kept, since the actions just before the failure matter most.
    std::string ListActions() const { return fumbler_.Done.join(u' ').right(3000).toStdString(); }

    QStringList SharedTables() {
        // The shared tables are in a database file of their own beside that of the company. Their
        // names get the prefix ZELVAR.. so that the same SELECT can read them.
        Engine family(QFileInfo(Company.Database.FileName()).path() + u"/ZELVAR.db"_s, {});
        QStringList tables;
        for (EngineStatement names(family, u"SELECT name FROM sqlite_master WHERE type='table'"_s); names.Step();)
            tables.append(u"ZELVAR.."_s + ColumnValue(names.Handle(), 0).ToText());
        return tables;
    }

    // Returns all tables, except logs, sessions, and the user's own settings for windows and reports.
    std::map<QString, QStringList> Database() {
        // Apart from the first, these patterns match anywhere in a name, so a new table whose name
        // contains LAYOUT, for example, is left out of the comparison as well.
        static const QRegularExpression own(
            u"^ZEL.*LOG|DZNBASIMLOG|EPOSTALOG|ZELSES|LAYOUT|RAPORTASLAK|RAPFORDATA|sqlite_"_s);
        std::map<QString, QStringList> tables;
        for (const QString& table : Rows(u"SELECT NAME FROM sys.tables"_s) + SharedTables())
            if (!table.contains(own)) tables[table] = Rows(u"SELECT * FROM "_s + table);
        return tables;
    }

    QStringList TablesChangedByFumbling() {
        const auto before = Database();
        Fumble();
        QStringList changed;
        // A table that did not exist before counts as changed too.
        for (const auto& [table, rows] : Database())
            if (!before.contains(table) || rows != before.at(table)) changed.append(table);
        return changed;
    }

    // Prints how often each kind of control was used. scripts/hard_use.sh adds up these lines.
    void PrintActionCounts(const char* who) const {
        if (!qEnvironmentVariableIsSet("HARD_USE_TELLS")) return;
        for (const auto& [kind, times] : fumbler_.ActionCounts)
            std::printf("Reached:%s, %s:%d\n", who, kind.c_str(), times);
    }

    Fumbler fumbler_{GetParam()};
};

TEST_P(HardUse, BreaksNothing) {
    // The right side is evaluated before the entry is created, so Fumble can still find
    // ActionCounts empty when the program never came up. An administrator may change tables, so
    // their number is recorded and not checked.
    fumbler_.ActionCounts["changed tables"] = int(TablesChangedByFumbling().size());
    PrintActionCounts("administrator");
}

TEST_P(HardUse, ChangesNothingWithoutTheRight) {
    // The right to view is given for every program and not just the one under test, since a window
    // may lead to others.
    for (const int program : Programs()) Allow(program, {.view = u'E'});
    EXPECT_THAT(TablesChangedByFumbling(), testing::IsEmpty()) << ListActions();
    PrintActionCounts("viewer");
}

// Makes one run of both tests for each program, named by its number, so a single program can be
// picked with a test filter.
INSTANTIATE_TEST_SUITE_P(Program, HardUse, testing::ValuesIn(Programs()), testing::PrintToStringParamName());

}  // namespace
