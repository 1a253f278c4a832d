/*
 * Drives the controls of a gallery form with keys, clicks, drags and calls from code, and checks
 * texts, focus and the order of events. Each test starts with a new form that the Controls fixture
 * has already shown. Handlers made by Log(what) collect words, and Log() hands them over as one
 * string for comparison. Message boxes and dialogs are answered through user, so an answer has to
 * be prepared before the action that asks for it.
 */
#include <gtest/gtest.h>

#include <QApplication>
#include <QComboBox>
#include <QFileDialog>
#include <QKeyEvent>
#include <QLineEdit>
#include <QScopeGuard>
#include <QTemporaryDir>
#include <QTest>
#include <QTimer>

#include "platform/controls/dialogs.h"
#include "platform/controls/standard.h"
#include "platform/controls/tests/gallery.h"
#include "platform/controls/tests/gallery_frame.h"
#include "platform/runtime/exceptions.h"
#include "tests/support/user.h"

namespace {

// GoogleTest builds a new fixture for each test, so handlers, texts and pages changed in one test
// don't affect the next.
class Controls : public testing::Test {
protected:
    Answers user;
    std::unique_ptr<TGalleryForm> form{CreateComponent<TGalleryForm>()};
    QStringList log;

    Controls() {
        form->Show();
        Settle();
    }
    // Returns a handler that adds a word to the log. It keeps only the pointer and converts it
    // when the event fires, so the argument must live as long as the handler, as a literal does.
    TNotifyEvent Log(const char* what) {
        return [=, this](TObject*) { log += QString::fromLatin1(what); };
    }
    // Hands over the words and empties the log, so each check sees only what was logged since the
    // previous one.
    QString Log() { return std::exchange(log, {}).join(u' '); }
};

TEST_F(Controls, EventsCallHandlersNamedInResource) {
    EXPECT_EQ(form->SicilNo->ClassChain().first(5).join(u' '), u"TEdit TCustomEdit TWinControl TControl TComponent");
    Press("Tab");
    ClickOn(*form->Kaydet);
    // This is the form's own log, not that of the fixture. Its first word was written while the
    // form was created, before the test body ran.
    EXPECT_EQ(form->log.join(u' '), u"create exit save");
    // The page shows the field but doesn't own it. FindComponent goes by ownership, so the form
    // finds the field and the page doesn't.
    EXPECT_EQ(form->Kimlik->FindComponent(u"SicilNo"), nullptr);
    EXPECT_EQ(form->FindComponent(u"SicilNo"), form->SicilNo);
}

TEST_F(Controls, FrameOwnsItsControlsInsideTheForm) {
    // The frame's page has to be shown first, because a control on a page that isn't shown can't
    // take the focus.
    form->Sayfalar->SetActivePage(form->Agac);
    TGalleryFrame& frame = *form->Aralik;
    EXPECT_EQ(frame.Bas->Text(), u"01.01.2024");
    EXPECT_EQ(frame.Bas->ParentForm(), form.get());
    EXPECT_EQ(frame.Bas->Owner(), &frame);
    frame.Bas->SetFocus();
    Press("Tab");
    EXPECT_TRUE(frame.Son->Focused());
    EXPECT_EQ(frame.Son->Text(), u"01.01.2024");
}

TEST_F(Controls, OnlyTheClickedControlFiresOnClick) {
    // The page listens too, which would reveal a click that is passed on from a control to its
    // parent.
    form->Kimlik->OnClick = Log("page");
    form->Notlar_L->OnClick = Log("label");
    form->Notlar_L->OnDblClick = Log("twice");
    form->Dogum->OnClick = Log("edit");
    ClickOn(*form->Notlar_L);
    ClickOn(*form->Dogum);
    // The third click hits a disabled field. Neither the field nor the page behind it may report
    // it, so the log ends after two words.
    form->Dogum->SetEnabled(false);
    ClickOn(*form->Dogum);
    EXPECT_EQ(Log(), u"label edit");
    // Of the two presses only the first counts as a click. The second fires OnDblClick instead.
    DoubleClickAt(*form->Notlar_L, 5, 5);
    EXPECT_EQ(Log(), u"label twice");
}

TEST_F(Controls, MaskEditCompletesAndChecksDate) {
    TMaskEdit& date = *form->Dogum;
    // The same empty date in two forms: EditText has an underscore for each missing digit, Text
    // has a space.
    EXPECT_EQ(date.EditText(), u"__.__.____");
    EXPECT_EQ(date.Text(), u"  .  .    ");
    date.SetFocus();
    // Either separator ends a part that is too short, and the part gets a leading zero: 3/ becomes
    // 03 and 5, becomes 05.
    Type(u"3/5,2024"_s);
    Press("Tab");
    EXPECT_EQ(date.Text(), u"03.05.2024");

    date.SetText(u"12.1"_s);
    date.SetFocus();
    // Leaving the field with 12.1 opens a message box, so its answer is prepared before Tab. The
    // month is completed to 01 and only the year is reported as missing.
    user.Box(mrOk);
    Press("Tab");
    EXPECT_TRUE(date.Focused());
    EXPECT_EQ(user.Shown, QStringList{u"Eksik değer: 12.01.____"_s});
    // An empty date may be left, unlike one that is partly filled.
    date.Clear();
    Press("Tab");
    EXPECT_FALSE(date.Focused());

    struct Case {
        const char16_t *mask, *typed, *text;
    };
    // The middle part of a mask decides whether Text contains the separators. With 1, 8.30 becomes
    // 08:30, where the typed dot stands for the colon. With 0, the date stays 15032024, without
    // slashes.
    for (const auto& [mask, typed, text] : {Case{u"0000;1;_", u"2024", u"2024"}, Case{u"!90:00;1;_", u"8.30", u"08:30"},
                                            Case{u"!99/99/0000;0;_", u"15032024", u"15032024"}}) {
        TMaskEdit edit(form.get());
        edit.SetParent(form.get());
        edit.SetEditMask(QString::fromUtf16(mask));
        edit.SetFocus();
        Type(QString::fromUtf16(typed));
        form->Kaydet->SetFocus();
        EXPECT_EQ(edit.Text(), QString::fromUtf16(text));
    }
}

TEST_F(Controls, HandlersCanRefuseAnotherPage) {
    TPageControl& pages = *form->Sayfalar;
    form->SicilNo->OnExit = Log("-edit");
    form->Kimlik->OnExit = Log("-page");
    form->Kazanc->OnEnter = Log("+page");
    pages.OnChange = Log("changed");
    pages.SetActivePage(form->Kazanc);
    // The inner control is left before its page, and OnChange comes last, when the new page has
    // been entered.
    EXPECT_EQ(Log(), u"-edit -page +page changed");
    EXPECT_TRUE(form->Liste->Focused());

    pages.OnChanging = [](TObject*, bool& allowed) { allowed = false; };
    pages.SetActivePage(form->Kimlik);
    EXPECT_EQ(pages.ActivePage(), form->Kazanc);
    EXPECT_TRUE(form->Liste->Focused());
    // This handler refuses and also moves the focus. The page control must not put the focus back
    // to where it was before the attempt.
    pages.OnChanging = [this](TObject*, bool& allowed) {
        allowed = false;
        form->Secim->SetFocus();
    };
    pages.SetActivePage(form->Kimlik);
    EXPECT_TRUE(form->Secim->Focused()) << "where the refusal led";
    form->Liste->SetFocus();
    // Cleared so that only the exit handler below can stop the change.
    pages.OnChanging.Clear();
    // Abort in an exit handler has the same effect as a refusal: both the page and the focus stay.
    form->Liste->OnExit = [](TObject*) { Abort(); };
    pages.SetActivePage(form->Kimlik);
    EXPECT_EQ(pages.ActivePage(), form->Kazanc);
    EXPECT_TRUE(form->Liste->Focused());
    // Without this the handler would stop the page changes below as well.
    form->Liste->OnExit.Clear();

    // A hidden page is skipped but keeps its index. If the shown page is hidden, another one is shown.
    form->Agac->SetTabVisible(false);
    pages.SelectNextPage(true);
    EXPECT_EQ(pages.ActivePage(), form->Kimlik);
    EXPECT_EQ(form->Gizli->PageIndex(), 3);
    form->Kimlik->SetTabVisible(false);
    EXPECT_EQ(pages.ActivePage(), form->Kazanc);
}

// In 1964 Istanbul's clocks went from 23:59 to 1:00, so 15 May had no midnight.
TEST_F(Controls, DatePickerAcceptsDayWithoutMidnight) {
    // The time zone belongs to the whole process, so the old one is kept for the tests that
    // follow.
    const QByteArray here = qgetenv("TZ");
    const auto setZone = [](const QByteArray& zone) {
        // qgetenv returns an empty array for a variable that isn't set, so an empty zone removes
        // TZ again. The C library reads the new value in tzset.
        zone.isEmpty() ? qunsetenv("TZ") : qputenv("TZ", zone);
        tzset();
    };
    // Declared before the picker, so the zone is put back after the picker is gone, and also if
    // the test is left early.
    const auto back = qScopeGuard([&] { setZone(here); });
    setZone("Europe/Istanbul");
    const TDateTime day = EncodeDate(1964, 5, 15);
    TDateTimePicker picker(form.get());
    picker.SetParent(form.get());
    picker.SetDate(day);
    EXPECT_EQ(DateToText(picker.Date()), u"15.05.1964");
    // Starting from 16 May, typing 15 has to reach the day without midnight by the keyboard too.
    picker.SetDate(day + 1);
    picker.SetFocus();
    Type(u"15"_s);
    EXPECT_EQ(DateToText(picker.Date()), u"15.05.1964");
}

// Clicks behind the third letter as people do: the mouse moves a little while its button is down.
void ClickByHand(TControl& control, int times = 1, int slip = 10, int aside = 0) {
    QWidget& window = *control.Widget()->window();
    const int letter = control.Widget()->fontMetrics().horizontalAdvance(u'0');
    const QPoint at = control.Widget()->mapTo(&window, QPoint(3 * letter + aside, control.Height() / 2));
    for (; times > 0; --times) {
        // The events go to the window and not to the control, so Qt itself finds the control under
        // the mouse and recognises double clicks from the time between presses.
        QTest::mousePress(window.windowHandle(), Qt::LeftButton, {}, at);
        QTest::mouseMove(window.windowHandle(), at + QPoint(slip, 0));
        QTest::mouseRelease(window.windowHandle(), Qt::LeftButton, {}, at + QPoint(slip, 0));
        // QTest moves its clock on by this interval after each release to keep clicks apart.
        // Taking it back joins them into a double or triple click.
        if (times > 1) QTest::lastMouseTimestamp -= QTest::mouseDoubleClickInterval;  // the next click follows at once
    }
    Settle();
}

TEST_F(Controls, TypingAfterAnyClickReplacesWholeNumber) {
    TEdit& number = *form->SicilNo;
    for (const int times : {1, 2, 3}) {
        // The focus starts elsewhere, so it is the click that brings it to the number.
        form->Dogum->SetFocus();
        number.SetText(u"42.000"_s);
        ClickByHand(number, times);
        Type(u"66000"_s);
        EXPECT_EQ(number.Text(), u"66000") << times;
    }
    // The offsets from 0 to 7 shift the click across a letter, so a slip of 3 pixels can pass the
    // border between two letters. Even then nothing may be selected.
    for (int aside = 0; aside < 8; ++aside) {  // after typing, a click only places the caret
        ClickByHand(number, 1, 3, aside);
        EXPECT_EQ(number.SelText(), u"");
    }

    number.SelectAll();  // as when another record is shown
    ClickByHand(number);
    EXPECT_EQ(number.SelText(), u"66000");
    // A key lies between this click and the previous one. Without it the second click would give
    // up the selection, as the last two lines of the test show.
    Press("F5");
    ClickByHand(number);
    EXPECT_EQ(number.SelText(), u"66000");
    QWidget other;
    other.show();
    // Returning from another window counts as entering the field anew, so the next click keeps the
    // whole number selected, and only the one after that doesn't.
    QApplication::setActiveWindow(&other);
    Settle();
    QApplication::setActiveWindow(form->Widget());
    ClickByHand(number);
    EXPECT_EQ(number.SelText(), u"66000");
    ClickByHand(number);
    EXPECT_NE(number.SelText(), u"66000");
}

TEST_F(Controls, FirstClickSelectsWholeDateAndNextClickAPart) {
    form->Dogum->SetText(u"29.12.2026"_s);
    form->Giris->SetDate(EncodeDate(2026, 12, 29));
    const auto date = [](TWinControl& control) {
        // The two controls have no common way to read a date. A control that is neither a picker
        // nor a mask edit makes the cast to a reference throw.
        const auto* const picker = dynamic_cast<TDateTimePicker*>(&control);
        return picker ? DateToText(picker->Date()) : dynamic_cast<TMaskEdit&>(control).Text();
    };
    for (TWinControl* control : std::initializer_list<TWinControl*>{form->Dogum, form->Giris}) {
        for (const int times : {1, 2, 3}) {
            ClickByHand(*control, times, 3);
            Type(u"30042025"_s);
            EXPECT_EQ(date(*control), u"30.04.2025") << times;
            if (times > 1) continue;
            // This click falls behind the third character, in the month, so 05 turns 30.04.2025
            // into 30.05.2025.
            ClickByHand(*control);
            Type(u"05"_s);
            EXPECT_EQ(date(*control), u"30.05.2025");
        }
    }
}

TEST_F(Controls, BackspaceInDatePickerRestoresOldDigits) {
    TDateTimePicker& picker = *form->Giris;
    // Each case starts from 31.10.2026. In 28<9 Backspace removes only the 8, which gives 29, and
    // 28<< brings back 31. A day too large for its month is reduced, but not forgotten: .02 gives
    // 28.02, and after .02<<12 the day is 31 again. The year counts as well, so 3102 gives
    // 28.02.2026 but 31022024 gives 29.02.2024.
    const struct {
        const char16_t *typed, *date;  // "<" stands for Backspace
    } cases[] = {
        {u"28<9", u"29.10.2026"},           {u"28<<", u"31.10.2026"},   {u".02", u"28.02.2026"},
        {u".02<<12", u"31.12.2026"},        {u"5.<7", u"07.10.2026"},   {u"<15", u"15.10.2026"},
        {u"30042025<4", u"30.04.2024"},     {u"3102", u"28.02.2026"},   {u"31022024", u"29.02.2024"},
        {u"..2027", u"31.10.2027"},         {u"15..27", u"15.10.2027"}, {u"15.9.27", u"15.09.2027"},
        {u"0102<<<<<<0302", u"03.02.2026"},
    };
    for (const auto& [typed, date] : cases) {
        form->Dogum->SetFocus();
        picker.SetDate(EncodeDate(2026, 10, 31));
        picker.SetFocus();
        // With everything selected, typing starts at the day, and a dot moves on to the next part.
        Press("Ctrl+A");
        for (const QChar key : QString::fromUtf16(typed)) key == u'<' ? Press("Backspace") : Type(key);
        EXPECT_EQ(DateToText(picker.Date()), QString::fromUtf16(date)) << QString::fromUtf16(typed).toStdString();
    }
    // The picker still holds 03.02.2026 from the last case, so day and month of the next result
    // come from there.
    form->Dogum->SetFocus();
    picker.SetFocus();
    Press("End");
    Press("Backspace");  // nothing was typed yet, so this only selects the year
    Type(u"2027"_s);
    EXPECT_EQ(DateToText(picker.Date()), u"03.02.2027");
    // The year stays the current part, but its digits start afresh, so 2027 is read as a whole
    // year and joins the new day and month.
    picker.SetDate(EncodeDate(2026, 10, 31));  // another record is shown while a part of the date was typed
    Type(u"2027"_s);
    EXPECT_EQ(DateToText(picker.Date()), u"31.10.2027");
}

TEST_F(Controls, TypingReplacesDateChosenInCalendar) {
    form->Giris->SetDate(EncodeDate(2026, 10, 31));
    form->Giris->SetFocus();
    Press("Alt+Down");
    ASSERT_TRUE(QApplication::activePopupWidget());
    // The calendar is a window of its own, so the keys are sent to its focused widget. Left goes
    // back one day, from 31 to 30, and Return chooses it.
    QTest::keyClick(QApplication::activePopupWidget()->focusWidget(), Qt::Key_Left);
    QTest::keyClick(QApplication::activePopupWidget()->focusWidget(), Qt::Key_Return);
    Settle();
    ASSERT_FALSE(QApplication::activePopupWidget());
    EXPECT_EQ(DateToText(form->Giris->Date()), u"30.10.2026");
    // After a choice typing starts at the day again: 05 is the day, 11 the month, and the year
    // stays.
    Type(u"0511"_s);
    EXPECT_EQ(DateToText(form->Giris->Date()), u"05.11.2026");
}

TEST_F(Controls, AltIPressesButtonWithDottedLetter) {
    // Only the caption changes. The button keeps its handler, so save is still the word to expect.
    form->Kaydet->SetCaption(u"&İptal"_s);
    Press("Alt+I");
    QTest::qWait(150);  // Qt shows the button pressed for a moment
    EXPECT_EQ(form->log.join(u' '), u"create save");
}

TEST_F(Controls, PageChangesWhileAnotherWindowIsActive) {
    form->SicilNo->SetFocus();
    QWidget message;
    message.show();
    message.activateWindow();
    Settle();
    // If the form were still active, the rest would pass without testing anything.
    ASSERT_FALSE(form->Widget()->isActiveWindow());
    form->Sayfalar->SetActivePage(form->Kazanc);
    EXPECT_EQ(form->Sayfalar->ActivePage(), form->Kazanc);
    // Set while the form is inactive, the focus must be remembered and take effect once the form
    // is active again.
    form->Liste->SetFocus();
    message.close();
    form->Widget()->activateWindow();
    Settle();
    EXPECT_TRUE(form->Liste->Focused());
}

TEST_F(Controls, ChoicesByCodeFireOnClick) {
    form->Emekli->OnClick = Log("check");
    form->Emekli->SetChecked(true);  // it is checked already, so nothing fires
    form->Emekli->SetChecked(false);
    form->Ucret->OnClick = Log("group");
    // A choice made by code fires once, just like the click on a button below.
    form->Ucret->SetItemIndex(2);
    EXPECT_EQ(Log(), u"check group");
    ClickOn(*form->Ucret->Button(1));
    EXPECT_EQ(Log(), u"group");
    EXPECT_EQ(form->Ucret->ItemIndex(), 1);
    form->Ucret->SetItemIndex(-1);
    EXPECT_FALSE(form->Ucret->Button(1)->Checked());
    // The lines are replaced, so the index must now mark the button that belongs to the new second
    // line.
    form->Ucret->Items()->Clear();
    form->Ucret->Items()->Append({u"Evet"_s, u"Hayır"_s});
    form->Ucret->SetItemIndex(1);
    EXPECT_TRUE(form->Ucret->Button(1)->Checked());
}

TEST_F(Controls, ComboBoxTextAlwaysMatchesItsChoice) {
    TComboBox& list = *form->Ogrenim;
    list.OnChange = Log("change");
    EXPECT_EQ(list.Text(), u"Üniversite");
    list.SetItemIndex(0);
    EXPECT_EQ(list.Text(), u"İlkokul");
    // A text that matches no line leaves no choice, hence -1. None of these changes by code fires
    // OnChange, whereas the Down key below does.
    list.SetText(u"yok"_s);
    EXPECT_EQ(list.ItemIndex(), -1);
    EXPECT_EQ(Log(), u"");
    list.SetFocus();
    Press("Down");
    EXPECT_EQ(list.ItemIndex(), 0);
    EXPECT_EQ(Log(), u"change");
    list.Items()->Set(0, u"Primary school"_s);
    EXPECT_EQ(list.Text(), u"Primary school") << "another language, the same choice";
    list.SetDroppedDown(true);
    Press("Down");
    Press("Tab");
    EXPECT_FALSE(list.DroppedDown() || list.Focused());
    EXPECT_EQ(list.ItemIndex(), 1) << "what was marked is chosen";
    list.SetFocus();
    list.Items()->Append({u"IBAN - İş Bankası"_s, u"IBAN - Akbank"_s});
    // Both new lines begin with the same seven characters, so only the last key decides between
    // them, provided that the blanks were taken into the search.
    for (const char* key : {"I", "B", "A", "N", "Space", "-", "Space", "A"}) Press(key);
    EXPECT_EQ(list.Text(), u"IBAN - Akbank");
    EXPECT_FALSE(list.DroppedDown()) << "within a search a blank is a letter";

    TComboBox& free = *form->Sehir;
    EXPECT_EQ(free.Text(), u"İzmir");
    EXPECT_EQ(free.ItemIndex(), -1);
    // The index follows from the text: once the list has a line equal to it, the third one here,
    // ItemIndex becomes 2.
    free.Items()->Add(u"İzmir"_s);
    EXPECT_EQ(free.ItemIndex(), 2);
    free.CharCase = TCustomEdit::ecUpperCase;
    free.SetFocus();
    // Turkish rules apply: i becomes İ and ı becomes I. The general Unicode rule would turn both
    // into I.
    Type(u"ıği"_s);
    EXPECT_EQ(free.Text(), u"IĞİ");
}

TEST_F(Controls, TicksMoveWithTheirLines) {
    form->Sayfalar->SetActivePage(form->Kazanc);
    TCheckListBox& list = *form->Secim;
    EXPECT_TRUE(list.Checked(1));
    // The tick follows its line from 1 to 2 when a line is inserted above, and then to 0 when the
    // line is moved.
    list.Items()->Insert(0, u"000 Genel"_s);
    EXPECT_TRUE(list.Checked(2));
    list.MoveItem(2, 0);
    EXPECT_TRUE(list.Checked(0));
    list.CheckAll(true);
    EXPECT_FALSE(list.Checked(3)) << "that line is closed";
    list.OnClickCheck = Log("tick");
    // CheckAll has ticked this line, so Space takes the tick away and OnClickCheck fires once.
    list.SetItemIndex(1);
    list.SetFocus();
    Press("Space");
    EXPECT_FALSE(list.Checked(1));
    EXPECT_EQ(Log(), u"tick");
}

TEST_F(Controls, LinesCanBeDragged) {
    form->Sayfalar->SetActivePage(form->Kazanc);
    TCheckListBox& list = *form->Secim;
    list.DragMode = TControl::dmAutomatic;
    list.OnDragOver = [&](TObject*, TObject* source, int, int, bool& accept) { accept = source == &list; };
    list.OnDragDrop = [&](TObject*, TObject*, int x, int y) {
        // ItemAtPos gives a negative index where there is no line, and a line dropped there goes
        // to the end.
        const int target = list.ItemAtPos(x, y);
        list.MoveItem(list.ItemIndex(), target < 0 ? list.Items()->Count() - 1 : target);
    };
    DragTo(list, QPoint(60, 30), list, QPoint(60, 150));
    EXPECT_EQ((*list.Items())[2], u"002 Şube Ümraniye");
    EXPECT_TRUE(list.Checked(2));
    // Dropped on another control, the line doesn't reach the handler of its own list, so the order
    // stays, and the drag must still have ended.
    DragTo(list, QPoint(60, 10), *form->Liste, QPoint(10, 10));
    EXPECT_EQ((*list.Items())[0], u"001 Merkez");
    EXPECT_FALSE(list.Dragging());
}

TEST_F(Controls, PastingByKeyCallsPasteFromClipboard) {
    class TCareful : public TEdit {
    public:
        using TEdit::TEdit;
        // Ctrl+V has to go through this override and not straight to Qt's own paste, or the dot in
        // 1.234 would remain.
        void PasteFromClipboard() override {
            TEdit::PasteFromClipboard();
            SetText(Text().remove(u'.'));
        }
    };
    TCareful edit(form.get());
    edit.SetParent(form.get());
    Clipboard().SetAsText(u"1.234"_s);
    edit.SetFocus();
    Press("Ctrl+V");
    EXPECT_EQ(edit.Text(), u"1234");
    edit.OnKeyPress = [](TObject*, QChar& key) {
        // Ctrl+V arrives as character 22, V being the 22nd letter. Clearing it stops the paste.
        if (key == QChar(22)) key = QChar();
    };
    Press("Ctrl+V");
    EXPECT_EQ(edit.Text(), u"1234");
}

TEST_F(Controls, MemoTextAndLinesStayEqual) {
    TMemo& memo = *form->Notlar;
    EXPECT_EQ(memo.Lines()->Count(), 2);
    // The two kinds of line ends both separate lines, and Text returns them all as \r\n.
    memo.SetText(u"bir\niki\r\nüç"_s);
    EXPECT_EQ((*memo.Lines())[2], u"üç");
    memo.Lines()->Add(u"dört"_s);
    EXPECT_EQ(memo.Text(), u"bir\r\niki\r\nüç\r\ndört");
    // The limit also cuts a text set by code.
    memo.SetMaxLength(5);
    memo.SetText(u"123456789"_s);
    EXPECT_EQ(memo.Text(), u"12345");
    memo.SetFocus();
    memo.SetSelStart(0);
    Press("Return");  // starts a line in the memo instead of pressing the default button
    EXPECT_EQ(memo.Lines()->Count(), 2);
    // The form's log has no save, which shows that the default button wasn't pressed.
    EXPECT_EQ(form->log.join(u' '), u"create exit");
}

TEST_F(Controls, GridSkipsHiddenColumnsAndRefusedRows) {
    form->Sayfalar->SetActivePage(form->Kazanc);
    TStringGrid& grid = *form->Tablo;
    grid.SetColWidths(2, -1);
    grid.OnSelectCell = [](TObject*, int, int row, bool& can) { can = row != 3; };
    grid.SetFocus();
    grid.MoveTo(1, 1);
    Press("Right");
    EXPECT_EQ(grid.Col(), 3) << "a hidden column is passed over";
    // The first Down goes from row 1 to row 2. The second is refused by the handler, so the row
    // stays 2.
    Press("Down");
    Press("Down");
    EXPECT_EQ(grid.Row(), 2) << "the cell below refuses";
    grid.OnSelectCell.Clear();
    grid.SetRowCount(200);
    // Making row 150 current also scrolls to it, so row 5 is out of view and its rectangle is
    // empty.
    grid.SetRow(150);
    EXPECT_FALSE(grid.CellRect(3, 150).isEmpty());
    EXPECT_TRUE(grid.CellRect(3, 5).isEmpty());
    const QRect cell = grid.CellRect(0, grid.TopRow());
    // The click also makes column 0 current, which is why the edited text is read from there at
    // the end.
    ClickAt(grid, cell.center().x(), cell.center().y());
    EXPECT_EQ(grid.Row(), grid.TopRow());
    grid.SetOptions(TCustomGrid::goEditing);
    Press("Ctrl+1");  // a command, so it opens no editor
    // The 7 opens the editor and is its first character. The 5 must be added to it and not replace
    // it. Return closes the editor, which stores 75 through SetEditedText.
    Type(u"7"_s);
    Type(u"5"_s);
    Press("Return");
    EXPECT_EQ(grid.Cells(0, grid.Row()), u"75");
}

TEST_F(Controls, MenuCommandsRunByShortCutAndClick) {
    auto* menu = new TMainMenu(form.get());
    const auto add = [&](TMenuItem* parent, const char16_t* caption, const char* what) {
        auto* item = new TMenuItem(form.get());
        item->SetCaption(QString::fromUtf16(caption));
        item->OnClick = Log(what);
        parent->Add(item);
        return item;
    };
    TMenuItem* records = add(menu->Items(), u"&Kayıt", "open");
    TMenuItem* save = add(records, u"&Kaydet", "save");
    add(records, u"-", "line");
    TMenuItem* monthly = add(records, u"Aylık", "monthly");
    TMenuItem* daily = add(records, u"Günlük", "daily");
    save->ShortCut = u"Ctrl+S"_s;
    // Both items belong to one radio group, but only daily checks itself when clicked. That also
    // takes the check from monthly.
    monthly->RadioItem = daily->RadioItem = daily->AutoCheck = true;
    monthly->SetChecked(true);
    form->SetMenu(menu);

    Press("Ctrl+S");
    // A disabled item reacts neither to its shortcut nor to Click, so save is logged only once.
    save->SetEnabled(false);
    Press("Ctrl+S");
    save->Click();
    // Find ignores case: the caption is Günlük.
    records->Find(u"günlük")->Click();
    EXPECT_EQ(Log(), u"save daily");
    EXPECT_TRUE(daily->Checked());
    EXPECT_FALSE(monthly->Checked());
    // A deleted item leaves its parent by itself. Of four items, counting the line, three remain,
    // and daily moves from 3 to 2.
    delete monthly;
    EXPECT_EQ(records->Count(), 3);
    EXPECT_EQ(records->IndexOf(daily), 2);
    KeepPicture(*form, "menu");
}

TEST_F(Controls, FileNameWithoutExtensionGetsThatOfChosenType) {
    struct RealDialog : TSaveDialog {
        using TSaveDialog::Ask;
    } dialog;
    const QTemporaryDir folder;
    dialog.InitialDir = folder.path();
    dialog.Filter = u"Metin|*.txt|Excel|*.xls;*.xlsx"_s;
    dialog.DefaultExt = u"txt"_s;
    for (const QString& expected : {u"a.txt"_s, u"a.xls"_s}) {
        // Ask returns only when the dialog is closed, so the timer is started first and fires
        // while the dialog is open.
        QTimer::singleShot(0, [&] {
            auto& asked = dynamic_cast<QFileDialog&>(*QApplication::activeModalWidget());
            auto* const kinds = asked.findChild<QComboBox*>(u"fileTypeCombo"_s);
            QKeyEvent down(QEvent::KeyPress, Qt::Key_Down, Qt::NoModifier);
            // Down moves from the text type to the Excel type, whose first pattern then gives
            // a.xls although DefaultExt is txt.
            if (expected == u"a.xls") QApplication::sendEvent(kinds, &down);
            asked.findChild<QLineEdit*>()->setText(u"a"_s);
            // QFileDialog makes done protected, but it can be called through QDialog, and being
            // virtual it still runs the override.
            static_cast<QDialog&>(asked).done(QDialog::Accepted);
        });
        EXPECT_TRUE(dialog.Ask());
        EXPECT_EQ(QFileInfo(dialog.FileName).fileName(), expected);
        // Otherwise the second round would start with the name from the first.
        dialog.FileName.clear();
    }
}

TEST_F(Controls, PreparedAnswersReplaceDialogs) {
    TSaveDialog dialog(form.get());
    // The function plays the user: it fills in the dialog, and what it returns becomes the result
    // of Execute.
    user.Dialog([](TCommonDialog& asked) {
        static_cast<TSaveDialog&>(asked).FileName = u"bordro.xlsx"_s;
        return true;
    });
    EXPECT_TRUE(dialog.Execute());
    EXPECT_EQ(dialog.FileName, u"bordro.xlsx");
    user.Box(mrYes);
    EXPECT_EQ(Application().MessageBox(u"Silinsin mi?"_s, {}, TApplication::Question, TApplication::YesNo), mrYes);
}

}  // namespace
