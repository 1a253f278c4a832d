/*
 * Drives a small form with simulated keys, clicks and window switches, and checks which control
 * ends up with the focus and which enter and exit handlers ran on the way. The fixture's handlers
 * write to one shared log: a minus and the control that is active by then for an exit, a plus for
 * an entry. Reading the log empties it, so a check sees just what happened since the last reading.
 * Answers to messages and dialogs are prepared before the step that opens them, because that step
 * doesn't return until the window is closed.
 */
#include <gtest/gtest.h>

#include <QApplication>
#include <QLabel>
#include <QMenu>
#include <QTabBar>
#include <QTest>

#include "platform/components/messages.h"
#include "platform/controls/application.h"
#include "platform/controls/button.h"
#include "platform/controls/check_box.h"
#include "platform/controls/edit.h"
#include "platform/controls/field_note.h"
#include "platform/controls/form.h"
#include "platform/controls/group_box.h"
#include "platform/controls/label.h"
#include "platform/controls/memo.h"
#include "platform/controls/menu.h"
#include "platform/controls/page_control.h"
#include "platform/controls/panel.h"
#include "platform/controls/screen.h"
#include "platform/runtime/exceptions.h"
#include "tests/support/user.h"

namespace {

// The form has two fields in a panel, a field and a button below it, and an invisible field.
class Focus : public testing::Test {
protected:
    Answers user;
    // Must stay above the controls: members are initialised in the order of their declaration, and
    // the controls need the form as owner.
    std::unique_ptr<TForm> form{CreateComponent<TForm>()};
    TPanel* head = Add<TPanel>(form.get(), "Head");
    TEdit* number = Add<TEdit>(head, "Number");
    TEdit* name = Add<TEdit>(head, "Name");
    TEdit* amount = Add<TEdit>(form.get(), "Amount");
    TButton* save = Add<TButton>(form.get(), "Save");
    TEdit* shadow = Add<TEdit>(form.get(), "Shadow");
    QStringList log;

    Focus() {
        form->SetLayout(TWinControl::TLayout::rows);
        head->SetLayout(TWinControl::TLayout::rows);
        save->SetCaption(u"&Kaydet"_s);
        // With no width the field can't be seen, yet it still counts as visible and can take the
        // focus.
        shadow->SetWidth(0);
        for (TWinControl* control : std::initializer_list<TWinControl*>{head, number, name, amount, save, shadow}) {
            // The pointer is captured by value because the loop variable is gone when the handler
            // runs. A test that assigns its own handler replaces this one, and that event then no
            // longer appears in the log.
            control->OnEnter = [=, this](TObject*) { log += u"+"_s + control->Name(); };
            // Active() is asked during the exit, so "-Number>Name" means that Name was already the
            // active control while Number's handler ran.
            control->OnExit = [=, this](TObject*) { log += u"-"_s + control->Name() + u">"_s + Active(); };
        }
        form->Show();
        Settle();
        // Showing the form enters its first field, which isn't part of what a test did.
        log.clear();
    }

    // The form owns the control whatever its parent is, so tests can keep plain pointers.
    template <class T>
    T* Add(TWinControl* parent, const char* controlName) {
        T* control = new T(form.get());
        control->SetName(QString::fromLatin1(controlName));
        control->SetParent(parent);
        return control;
    }
    static QString Active() { return Screen().ActiveControl() ? Screen().ActiveControl()->Name() : u"none"_s; }
    QString Log() { return std::exchange(log, {}).join(u' '); }
};

TEST_F(Focus, KeysBeforeActivationReplaceTextOfFirstField) {
    const std::unique_ptr<TForm> next(CreateComponent<TForm>());
    auto* rate = new TEdit(next.get());
    rate->SetParent(next.get());
    rate->SetText(u"30"_s);
    next->Show();
    // The keys come before Settle, so the window may not be active yet. The field must take them
    // as if its text were selected: "30" becomes "35", not "3530" or "3035".
    QTest::keyClicks(rate->Widget(), u"35"_s);
    Settle();
    EXPECT_EQ(rate->Text(), u"35");
}

TEST_F(Focus, NumberStaysSelectedWhenWindowsSwitch) {
    number->SetText(u"1001"_s);
    number->SelectAll();
    QWidget other;
    other.show();
    QApplication::setActiveWindow(&other);
    Settle();
    QApplication::setActiveWindow(form->Widget());
    // Leaves the form again without a Settle in between, so the work that follows an activation
    // may still be pending. The selection must survive that too, or typing would add to "1001"
    // instead of replacing it.
    QApplication::setActiveWindow(&other);
    Settle();
    QApplication::setActiveWindow(form->Widget());
    Settle();
    Type(u"1002"_s);
    EXPECT_EQ(number->Text(), u"1002");
}

// After a message the window system needs a while to make the window active again. Code that refused an input may ask
// for the active control in that time.
TEST_F(Focus, SetFocusWorksWhileWindowIsInactive) {
    QWidget other;
    other.show();
    QApplication::setActiveWindow(&other);
    amount->SetFocus();
    // The answer must be right at once, before the form's window is active again.
    EXPECT_EQ(form->ActiveControl(), amount);
    QApplication::setActiveWindow(form->Widget());
    Settle();
    // Number and Head are left once, towards Amount. The window switches themselves add no exits
    // or entries.
    EXPECT_EQ(Log(), u"-Number>Amount -Head>Amount +Amount");
}

TEST_F(Focus, RadioGroupFocusesItsChosenButton) {
    auto* kinds = Add<TRadioGroup>(form.get(), "Kinds");
    kinds->Items()->Append({u"Brüt"_s, u"Net"_s});
    kinds->SetItemIndex(1);
    Settle();
    kinds->SetFocus();
    // The group hands the focus on to the button of its index. That must not change the choice, so
    // the index is checked as well.
    EXPECT_TRUE(kinds->Button(1)->Focused());
    EXPECT_EQ(kinds->ItemIndex(), 1);
    kinds->SetItemIndex(0);  // as when another record is shown
    Settle();
    // The focus has to move along with the choice, otherwise it would stay on a button that is no
    // longer chosen.
    EXPECT_TRUE(kinds->Button(0)->Focused());
}

TEST_F(Focus, MovingFocusCallsExitAndEnterOfContainers) {
    EXPECT_EQ(Active(), u"Number");
    Press("Tab");
    // Both fields lie in Head, so the panel is neither left nor entered.
    EXPECT_EQ(Log(), u"-Number>Name +Name");
    Press("Tab");
    // Exits run from the inside out, the field before its panel. On the way back the panel is
    // entered before the field.
    EXPECT_EQ(Log(), u"-Name>Amount -Head>Amount +Amount");
    Press("Shift+Tab");
    EXPECT_EQ(Log(), u"-Amount>Name +Head +Name");
    ClickOn(*amount);
    EXPECT_EQ(Log(), u"-Name>Amount -Head>Amount +Amount");
}

// Sends a key event to the active window, as a screen does.
void SendKeyEvent(QEvent::Type type, Qt::Key key, quint64 time, bool isMarked = false) {
    // Enter carries "\r" as its text. For the digits used here the key code equals the character
    // code, so Key_5 gives "5".
    QKeyEvent event(type, key, {}, key == Qt::Key_Return ? u"\r"_s : QString(QChar(key)), isMarked);
    event.setTimestamp(time);
    // Marks the event as coming from the window system, as real input is.
    QSpontaneKeyEvent::setSpontaneous(&event);
    // The event goes to the window rather than to the focused widget, so it takes the whole way
    // that a typed key takes. Without an active window nothing is sent.
    if (const QWidget* window = QApplication::activeWindow()) qApp->notify(window->windowHandle(), &event);
    Settle();
}

// Repeats Enter as a held key does: it is released and pressed at the same moment. Qt doesn't always mark that as a
// repetition.
void HoldEnter(quint64 from) {
    // The middle pair lacks the mark. Starting from 1500, the pairs come at 1500, 1530 and 1560,
    // and the final release at 1590.
    for (const bool isMarked : {true, false, true}) {
        SendKeyEvent(QEvent::KeyRelease, Qt::Key_Return, from, isMarked);
        SendKeyEvent(QEvent::KeyPress, Qt::Key_Return, from, isMarked);
        from += 30;
    }
    SendKeyEvent(QEvent::KeyRelease, Qt::Key_Return, from);
}

TEST_F(Focus, HeldEnterPressesButtonOnlyOnce) {
    int saved = 0;
    save->OnClick = [&](TObject*) { ++saved; };
    save->SetFocus();
    SendKeyEvent(QEvent::KeyPress, Qt::Key_Return, 1000);
    HoldEnter(1500);
    // One press and three repetitions give one click. The next press, at 1700, comes 110 after the
    // last release and therefore counts as a new one.
    EXPECT_EQ(saved, 1);
    SendKeyEvent(QEvent::KeyPress, Qt::Key_Return, 1700);
    SendKeyEvent(QEvent::KeyRelease, Qt::Key_Return, 1760);
    EXPECT_EQ(saved, 2);

    auto* note = Add<TMemo>(form.get(), "Note");
    Settle();
    note->SetFocus();
    SendKeyEvent(QEvent::KeyPress, Qt::Key_Return, 2000);
    HoldEnter(2500);
    // Here the repetitions do count: one press and three repeats make four line breaks.
    EXPECT_EQ(note->Text(), u"\r\n\r\n\r\n\r\n") << "who writes lines gets them all";

    // Keys that were typed while the screen was stuck arrive at the same moment, but each of them counts.
    save->SetFocus();
    // All eight events have the same time and the repeat mark. Both Enters must still press the
    // button, which takes the count from 2 to 4.
    for (const Qt::Key key : {Qt::Key_5, Qt::Key_Return, Qt::Key_Return, Qt::Key_7})
        for (const QEvent::Type type : {QEvent::KeyPress, QEvent::KeyRelease}) SendKeyEvent(type, key, 5000, true);
    EXPECT_EQ(saved, 4);
}

TEST(FocusAndOtherWindows, HeldEnterDoesNotCloseMessage) {
    const DialogAnswers::Pause userAnswersHimself;
    bool wasOpen = false;
    // Has to be queued first, since MessageBox returns only after the box is closed. The held key
    // must leave the box open, and the fresh press at 2000 closes it.
    Queue([&] {
        Settle();
        HoldEnter(1500);
        wasOpen = QApplication::activeModalWidget();
        SendKeyEvent(QEvent::KeyPress, Qt::Key_Return, 2000);
    });
    Application().MessageBox(u"İşlem tamamlandı."_s);
    EXPECT_TRUE(wasOpen);
}

// Uses the real message box and the real menu, which is freed while the dialog of its command is open.
TEST(FocusAndOtherWindows, EnterAnswersQuestionFromMenuWithNo) {
    const DialogAnswers::Pause userAnswersHimself;
    const std::unique_ptr<TForm> form(CreateComponent<TForm>());
    auto* edit = new TEdit(form.get());
    edit->SetParent(form.get());
    // Neither the menu nor the dialog may count as leaving the field.
    edit->OnExit = [](TObject*) { ADD_FAILURE() << "The field was left"; };
    auto* menu = new TPopupMenu(form.get());
    auto* item = new TMenuItem(form.get());
    item->SetCaption(u"Sil"_s);
    menu->Items()->Add(item);
    form->Show();
    Settle();

    bool menuIsBusy = false;
    TModalResult answer = mrNone;
    item->OnClick = [&](TObject*) {
        // The command must run after the mouse click has been fully handled, not from inside it.
        // The flag is set just for the duration of the click.
        EXPECT_FALSE(menuIsBusy);
        Queue([] {
            Settle();
            // No button is chosen first, so the answer mrNo shows which one Enter presses by
            // default.
            Press("Return");
        });
        answer = Application().MessageBox(u"Silinsin mi?"_s, {}, TApplication::Question, TApplication::YesNo);
    };
    QCursor::setPos(0, 0);  // a menu ignores clicks of a mouse that never moved
    ClickAt(*form, form->Width() - 1, form->Height() - 1);
    menu->Popup(QPoint(20, 20));
    // The cast to a reference throws if the open popup is some other kind of widget, so a wrong
    // popup can't go unnoticed.
    auto& popup = dynamic_cast<QMenu&>(*QApplication::activePopupWidget());
    menuIsBusy = true;
    QTest::mouseClick(&popup, Qt::LeftButton, {}, popup.actionGeometry(popup.actions().first()).center());
    menuIsBusy = false;
    Settle();
    EXPECT_EQ(answer, mrNo);
}

TEST_F(Focus, AbortInExitKeepsFocusWithoutMessage) {
    number->OnExit = [](TObject*) { Abort(); };
    Press("Tab");
    EXPECT_TRUE(number->Focused());
    EXPECT_EQ(Active(), u"Number");

    // A click on a button that doesn't get the focus doesn't press it either.
    bool saved = false;
    save->OnClick = [&](TObject*) { saved = true; };
    ClickOn(*save);
    EXPECT_TRUE(number->Focused());
    EXPECT_FALSE(saved);

    number->OnExit.Clear();
    ClickOn(*save);
    EXPECT_TRUE(saved);
    // Abort stops the move of the focus silently. An ordinary exception would have shown a
    // message.
    EXPECT_TRUE(user.Shown.isEmpty());
}

// The click moves the focus to the button. The exit handler opens a window, and when that closes, the form gets the
// focus back.
TEST_F(Focus, ButtonWorksAfterExitHandlerOpenedWindow) {
    // The temporary pointer keeps the form alive until ShowModal returns and then frees it.
    number->OnExit = [](TObject*) { std::unique_ptr<TForm>(CreateComponent<TForm>())->ShowModal(); };
    int saved = 0;
    save->OnClick = [&](TObject*) { ++saved; };
    user.Form([](TForm& shown) { shown.Close(); });
    ClickOn(*save);
    EXPECT_TRUE(save->Focused());
    // Starts the count anew, so that what is checked is the second click, made after the focus has
    // settled on the button.
    saved = 0;
    ClickOn(*save);
    EXPECT_EQ(saved, 1);
}

TEST_F(Focus, ContainerCanRefuseToLoseFocus) {
    head->OnExit = [](TObject*) { throw Exception(u"Sicil No boş olamaz"_s); };
    Press("Tab");
    // The first Tab went from Number to Name inside Head and so didn't call the panel's handler.
    // The second one would leave the panel and is refused.
    Log();
    user.Box(mrOk);
    Press("Tab");
    EXPECT_TRUE(name->Focused());
    EXPECT_EQ(user.Shown, QStringList{u"Sicil No boş olamaz"_s});
}

TEST_F(Focus, TabChangesPageOnceFieldAllowsIt) {
    auto* pages = Add<TPageControl>(form.get(), "Pages");
    auto* first = Add<TTabSheet>(pages, "First");
    auto* second = Add<TTabSheet>(pages, "Second");
    first->SetCaption(u"Genel"_s);
    second->SetCaption(u"Ek"_s);
    auto* rate = Add<TEdit>(first, "Rate");
    rate->OnExit = [](TObject*) { throw Exception(u"Oran boş olamaz"_s); };
    Settle();
    rate->SetFocus();
    // Index 1 is the tab of the second page.
    const QRect tab = pages->Widget()->findChild<QTabBar*>()->tabRect(1);
    user.Box(mrOk);
    ClickAt(*pages, tab.center().x(), tab.center().y());
    // The page may change only after the field has agreed to be left. The exception keeps both the
    // field and its page.
    EXPECT_EQ(pages->ActivePage(), first);
    rate->OnExit.Clear();
    ClickAt(*pages, tab.center().x(), tab.center().y());
    EXPECT_EQ(pages->ActivePage(), second);
}

TEST_F(Focus, ExitHandlerCanMoveFocusElsewhere) {
    number->OnExit = [this](TObject*) { amount->SetFocus(); };
    Press("Tab");
    EXPECT_TRUE(amount->Focused());
    // There is no "+Name": the handler's choice replaces the target of the Tab key. Number's own
    // exit is missing because its logging handler was replaced.
    EXPECT_EQ(Log(), u"-Head>Amount +Amount");
}

TEST_F(Focus, InvisibleTabStopIsReachedOnlyByTab) {
    save->SetFocus();
    Log();
    // Replaces the logging handler, so "posted" stands where "+Shadow" would be. The handler then
    // sends the focus on to the first field.
    shadow->OnEnter = [this](TObject*) {
        log += u"posted"_s;
        number->SetFocus();
    };
    Press("Tab");
    EXPECT_EQ(Log(), u"-Save>Shadow posted -Shadow>Number +Head +Number");
    Press("Shift+Tab");
    // Going backwards passes over the invisible field. Otherwise its handler would send the focus
    // straight back to Number, and Save could never be reached this way.
    EXPECT_EQ(Active(), u"Save");
    Log();
    save->SetEnabled(false);  // another control must get the focus, but not the invisible one
    Settle();
    EXPECT_EQ(Active(), u"Number");
    // No "-Save" appears, because a control that loses the focus by being disabled isn't asked for
    // its exit.
    EXPECT_EQ(Log(), u"+Head +Number");
}

TEST_F(Focus, TabSkipsControlsThatCannotHaveFocus) {
    // Name now comes before Number, so Tab leads from Name to Number.
    name->SetTabOrder(0);
    amount->SetEnabled(false);
    save->TabStop = false;
    name->SetFocus();
    Press("Tab");
    EXPECT_EQ(Active(), u"Number");
    EXPECT_FALSE(amount->CanFocus());
    amount->SetFocus();
    // A request for a disabled control is ignored and leaves the focus where it was.
    EXPECT_EQ(Active(), u"Number");
    head->SetVisible(false);
    // Number itself is still visible and enabled, but a hidden parent is enough to rule it out.
    EXPECT_FALSE(number->CanFocus());
}

TEST_F(Focus, TabStopsAtOneRadioButtonOfGroup) {
    auto* monthly = Add<TRadioButton>(head, "Monthly");
    auto* daily = Add<TRadioButton>(head, "Daily");
    name->SetFocus();
    Press("Tab");
    // While no button is checked, the first one stands for the group. The next Tab passes over
    // Daily.
    EXPECT_EQ(Active(), u"Monthly");
    Press("Tab");
    EXPECT_EQ(Active(), u"Amount");
    daily->SetChecked(true);
    Press("Shift+Tab");
    // Coming from behind, Tab also goes to the checked button, not to the nearest or the first.
    EXPECT_EQ(Active(), u"Daily");
    Press("Up");
    EXPECT_EQ(Active(), u"Monthly");
    // An arrow key moves the choice together with the focus.
    EXPECT_TRUE(monthly->Checked());
}

TEST_F(Focus, DeletingFocusedControlFocusesNextOne) {
    // The pointer is invalid from here on, so the check asks for the active control by name.
    delete number;
    Settle();
    EXPECT_EQ(Active(), u"Name");
}

TEST_F(Focus, EnterPressesDefaultAndEscCancelButton) {
    QStringList pressed;
    save->SetDefault(true);
    save->OnClick = [&](TObject*) { pressed += u"save"_s; };
    auto* cancel = Add<TButton>(form.get(), "Close");
    cancel->SetCancel(true);
    cancel->OnClick = [&](TObject*) { pressed += u"cancel"_s; };
    Press("Return");
    Press("Escape");
    // A focused button takes Enter for itself, ahead of the default button. This gives the second
    // "cancel".
    cancel->SetFocus();
    Press("Return");
    EXPECT_EQ(pressed.join(u' '), u"save cancel cancel");
}

TEST_F(Focus, NoteAtFieldStaysUntilNextKey) {
    // The note must be shown before Abort, which throws and ends the handler.
    name->OnExit = [this](TObject*) {
        ShowNoteAt(*name, u"Adı boş geçilemez."_s);
        Abort();
    };
    name->SetFocus();
    amount->SetFocus();
    Settle();
    EXPECT_EQ(Active(), u"Name");
    EXPECT_EQ(NoteAt(*name), u"Adı boş geçilemez.");
    // The note is a direct child of the form's widget, so the field's position has to be mapped to
    // the form before the two can be compared.
    const auto* const note = form->Widget()->findChild<QLabel*>(QString(), Qt::FindDirectChildrenOnly);
    ASSERT_TRUE(note && note->isVisible());
    EXPECT_GT(note->geometry().top(), name->Widget()->mapTo(form->Widget(), QPoint()).y());
    // Sent to the window rather than to the field, since the note must vanish with a key however
    // it arrives.
    QTest::keyClick(form->Widget()->windowHandle(), Qt::Key_A);
    EXPECT_EQ(NoteAt(*name), u"");
}

}  // namespace
