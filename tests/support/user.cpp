/*
 * Plays the user by sending Qt events to widgets, and answers dialogs from queues. The mouse
 * functions use Under to find the widget that is really hit, while keys go to the focused widget.
 * After its events, each of them calls Settle so that the reactions have run before the test goes
 * on. Answers has separate queues for message boxes, common dialogs and forms. A request takes the
 * front entry of its queue, and an empty queue fails the test.
 */
#include "tests/support/user.h"

#include <gtest/gtest.h>

#include <QApplication>
#include <QDir>
#include <QTest>
#include <QWidget>

#include "platform/controls/form.h"

namespace {

Qt::MouseButton Drawn(TMouseButton button) {
    return button == TMouseButton::Right    ? Qt::RightButton
           : button == TMouseButton::Middle ? Qt::MiddleButton
                                            : Qt::LeftButton;
}

// Finds the topmost widget at this point, as the window system would, and changes `at` to its coordinates.
QWidget& Under(TControl& control, QPoint& at) {
    QWidget* const window = control.Widget()->window();
    const QPoint point = control.Widget()->mapTo(window, at);
    // Where the window has no child, the window itself is hit. For a control at (10, 20) in its
    // window, the point (5, 5) becomes (15, 25) there, and is then mapped into the widget that was
    // found.
    QWidget* const found = window->childAt(point);
    QWidget& widget = found ? *found : *window;
    at = widget.mapFrom(window, point);
    return widget;
}

template <class T>
T Next(std::vector<T>& answers) {
    // Needs a queue that isn't empty. The entry is removed before the caller runs it, so a dialog
    // that opens during the answer takes the next one.
    T answer = std::move(answers.front());
    answers.erase(answers.begin());
    return answer;
}

}  // namespace

void Settle() {
    if (QGuiApplication::platformName() != u"offscreen") QTest::qWait(120);  // a real desktop needs time to react
    // Handling an event may post further ones, hence more than one round.
    for (int i = 0; i < 3; ++i) QCoreApplication::processEvents();
}

void Press(const char* keys) {
    const QKeySequence sequence(QString::fromLatin1(keys), QKeySequence::PortableText);
    // Just the first combination of the sequence is pressed: "Shift+Tab" gives the Tab key with
    // the Shift modifier.
    const QKeyCombination key = sequence[0];
    QWidget* const focus = QApplication::focusWidget();
    QWidget* const receiver = focus ? focus : QApplication::activeWindow();
    // A failed assertion leaves this function but not the test that called it.
    ASSERT_TRUE(receiver) << "No window is active to press " << keys;
    if (key.key() == Qt::Key_Delete)  // a real keyboard also sends a character with this key
        QTest::sendKeyEvent(QTest::Click, receiver, key.key(), u"\x7f"_s, key.keyboardModifiers());
    else
        QTest::keyClick(receiver, key.key(), key.keyboardModifiers());
    Settle();
}

void Type(const QString& text) {
    for (const QChar letter : text) {
        // The focus is looked up for each letter, because the previous one may have moved it.
        ASSERT_TRUE(QApplication::focusWidget()) << "Nothing has the focus to type into";
        const Qt::Key key = letter == u' ' ? Qt::Key_Space : Qt::Key_unknown;  // some controls react to the key itself
        QTest::sendKeyEvent(QTest::Click, QApplication::focusWidget(), key, letter, Qt::NoModifier);
    }
    Settle();
}

void ClickAt(TControl& control, int x, int y, TMouseButton button) {
    QPoint at(x, y);
    QWidget& widget = Under(control, at);
    QTest::mouseClick(&widget, Drawn(button), {}, at);
    Settle();
}

void ClickOn(TControl& control, TMouseButton button) {
    // Whole-number halves: a control of 75 by 21 is clicked at (37, 10).
    ClickAt(control, control.Width() / 2, control.Height() / 2, button);
}

void DoubleClickAt(TControl& control, int x, int y) {
    QPoint at(x, y);
    QWidget& widget = Under(control, at);
    // A user's double click begins with an ordinary click, so the control gets that first.
    QTest::mouseClick(&widget, Qt::LeftButton, {}, at);
    QTest::mouseDClick(&widget, Qt::LeftButton, {}, at);
    Settle();
}

// The widget on which the mouse button was pressed receives all events until it is released.
void DragTo(TControl& from, QPoint start, TControl& to, QPoint end) {
    QWidget& widget = Under(from, start);
    // The end point is expressed in the coordinates of the pressed widget, since that one gets the
    // events. It may lie outside its borders.
    const QPoint last = widget.mapFromGlobal(to.ClientToScreen(end));
    QTest::mousePress(&widget, Qt::LeftButton, {}, start);
    // Moves half way first and then to the end: from (10, 10) to (50, 30) by way of (30, 20). No
    // button changes during a move, but the left one is reported as held.
    for (const QPoint at : {(start + last) / 2, last}) {
        QMouseEvent move(QEvent::MouseMove, at, widget.mapToGlobal(at), Qt::NoButton, Qt::LeftButton, {});
        QCoreApplication::sendEvent(&widget, &move);
    }
    QTest::mouseRelease(&widget, Qt::LeftButton, {}, last);
    Settle();
}

void KeepPicture(TForm& form, const char* name) {
    QDir().mkpath(u"build/pictures"_s);
    form.SavePicture(u"build/pictures/%1.png"_s.arg(QLatin1StringView(name)));
}

Answers::~Answers() {
    // An answer left over means that an expected dialog never came.
    EXPECT_TRUE(boxes_.empty() && dialogs_.empty() && forms_.empty()) << "Some answers were never asked for";
}

Answers& Answers::Box(TModalResult answer) {
    boxes_.push_back(answer);
    return *this;
}
Answers& Answers::Dialog(std::function<bool(TCommonDialog&)> answer) {
    dialogs_.push_back(std::move(answer));
    return *this;
}
Answers& Answers::Form(std::function<void(TForm&)> answer) {
    forms_.push_back(std::move(answer));
    return *this;
}

TModalResult Answers::MessageBox(const QString& text, TApplication::TMessageButtons buttons) {
    // Noted before an answer is sought, so Shown also has the texts that nobody answered.
    Shown.append(text);
    if (!boxes_.empty()) return Next(boxes_);
    ADD_FAILURE() << "Nobody answers: " << text.toStdString();
    return buttons == TApplication::YesNo ? mrYes : mrCancel;  // with "No" the dialog might stay open for ever
}

bool Answers::Execute(TCommonDialog& dialog) {
    if (!dialogs_.empty()) return Next(dialogs_)(dialog);
    ADD_FAILURE() << "Nobody answers a dialog";
    return false;
}

void Answers::ShowModal(TForm& form) {
    if (forms_.empty())
        ADD_FAILURE() << "Nobody answers the form " << form.Caption().toStdString();
    else
        Next(forms_)(form);
    // A result that the answer has set is kept. This also closes a form that had no answer.
    if (form.ModalResult == mrNone) form.ModalResult = mrCancel;
}
