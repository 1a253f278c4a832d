/*
 * Checks the life of a form: the order in which it is created, shown, activated, closed and freed,
 * how modal forms return their result, and how keys and exceptions pass through it. A form class
 * that logs its own steps writes to the fixture's log, which several forms can share, so the order
 * between two windows can be seen too. Reading the log empties it. Dialogs are answered by
 * callbacks that have to be registered before ShowModal or the click that opens them.
 */
#include <gtest/gtest.h>

#include "platform/components/messages.h"
#include "platform/controls/application.h"
#include "platform/controls/button.h"
#include "platform/controls/edit.h"
#include "platform/controls/form.h"
#include "platform/controls/screen.h"
#include "platform/runtime/exceptions.h"
#include "platform/runtime/handles.h"
#include "tests/support/user.h"

namespace {

class TLoggingForm : public TForm {
public:
    using TForm::TForm;
    // Stays null for forms that aren't made by MakeForm. Those run the same overrides but log
    // nothing.
    QStringList* log = nullptr;
    void Log(const QString& what) {
        if (log) log->append(what);
    }

protected:
    void CreateParams() override { Log(u"params"_s); }
    void CreateWindowHandle() override { Log(u"handle"_s); }
    void CreateWnd() override {
        // The base runs first and calls CreateParams and CreateWindowHandle, which is why "window"
        // comes after "params handle" in the log.
        TForm::CreateWnd();
        Log(u"window"_s);
    }
    void DoCreate() override { Log(u"create"_s); }
    void DoShow() override { Log(u"show"_s); }
    void Activate() override { Log(u"activate"_s); }
    void Deactivate() override { Log(u"deactivate"_s); }
    void DoHide() override { Log(u"hide"_s); }
    void DoDestroy() override { Log(u"destroy"_s); }
    // The action is a reference, so what the base puts into it reaches the caller.
    void DoClose(TCloseAction& action) override {
        Log(u"close"_s);
        TForm::DoClose(action);
    }
};

class Form : public testing::Test {
protected:
    Answers user;
    QStringList log;

    // The caller owns the form. The log is set before AfterConstruction, or the steps of the
    // creation would be lost.
    TLoggingForm* MakeForm() {
        auto* form = new TLoggingForm;
        form->log = &log;
        form->AfterConstruction();
        return form;
    }
    QString Log() { return std::exchange(log, {}).join(u' '); }
};

TEST_F(Form, FiresItsEventsInFixedOrder) {
    TLoggingForm* form = MakeForm();
    EXPECT_EQ(Log(), u"params handle window create");
    form->Show();
    Settle();
    EXPECT_EQ(Log(), u"show activate");
    EXPECT_EQ(Screen().ActiveForm(), form);

    TLoggingForm* second = MakeForm();
    // Drops the creation steps of the second form, which are the same as above.
    Log();
    second->Show();
    Settle();
    // Both forms write here: the second is shown, the first deactivated, the second activated.
    EXPECT_EQ(Log(), u"show deactivate activate");
    form->Show();
    Settle();
    EXPECT_EQ(Log(), u"deactivate activate");
    delete second;
    // Deleting a form asks no close question and logs no "close". There is no "deactivate" either,
    // because the other form was active.
    EXPECT_EQ(Log(), u"hide destroy");

    form->OnClose = [](TObject*, TForm::TCloseAction& action) { action = TForm::caFree; };
    // The handle is a number that can be looked up after the form is gone, when the pointer may no
    // longer be used.
    const qint32 handle = HandleOf(form);
    form->Close();
    EXPECT_EQ(Log(), u"close deactivate hide");
    EXPECT_TRUE(ObjectOf(handle)) << "is freed only when the events under way are done";
    Settle();
    // The form closed with caFree is destroyed by a later event, so code that is still running in
    // it after Close can finish.
    EXPECT_EQ(Log(), u"destroy");
    EXPECT_FALSE(ObjectOf(handle));
}

TEST_F(Form, CloseFollowsOnCloseQueryAndOnClose) {
    const std::unique_ptr<TLoggingForm> form(MakeForm());
    form->Show();
    bool allowed = false;
    // The query comes first, and a refusal there ends the attempt. The handler reads the flag by
    // reference, so the test can change the answer later.
    form->OnCloseQuery = [&](TObject*, bool& canClose) { canClose = allowed; };
    form->Close();
    EXPECT_TRUE(form->Visible());
    allowed = true;
    // One OnClose handler serves three attempts, because it reads this variable anew at each. With
    // caNone the form stays as it is.
    TForm::TCloseAction wish = TForm::caNone;
    form->OnClose = [&](TObject*, TForm::TCloseAction& action) { action = wish; };
    form->Close();
    EXPECT_TRUE(form->Visible());
    wish = TForm::caMinimize;
    form->Close();
    EXPECT_EQ(form->WindowState(), TForm::wsMinimized);
    wish = TForm::caHide;
    form->Close();
    EXPECT_FALSE(form->Visible());
}

TEST_F(Form, ShowModalEndsWhenResultIsSet) {
    TLoggingForm below;
    below.Show();
    Settle();
    const std::unique_ptr<TLoggingForm> form(MakeForm());
    // Lives on the stack and is declared after the form, so it is destroyed first and the form
    // doesn't try to free it.
    TButton ok(form.get());
    ok.SetParent(form.get());
    ok.SetCaption(u"Tamam"_s);
    ok.ModalResult = mrOk;
    ok.OnClick = [](TObject*) { throw Exception(u"Yazılamadı"_s); };
    // The button closes the dialog although its handler raises an error.
    user.Form([&](TForm& shown) {
        EXPECT_TRUE(shown.IsModal());
        ClickOn(ok);
    });
    // Answers the message of the exception, which appears while the dialog is still being handled.
    user.Box(mrOk);
    EXPECT_EQ(form->ShowModal(), mrOk);
    EXPECT_EQ(user.Shown, QStringList{u"Yazılamadı"_s});
    Settle();
    // The form that was active before the dialog must be active again after it.
    EXPECT_EQ(Screen().ActiveForm(), &below);

    // If OnCloseQuery refuses, the dialog stays open, and the next attempt closes it.
    int asked = 0;
    form->OnCloseQuery = [&](TObject*, bool& canClose) {
        // The first question gives asked = 1 and a refusal, the second gives 2 and consent.
        canClose = ++asked == 2;
        // The new attempt is queued because this handler still runs inside the first one.
        if (!canClose) Queue([&] { form->Close(); });
    };
    user.Form([](TForm& shown) { shown.Close(); });
    // The same form is shown again. The earlier mrOk must not linger, and closing without a button
    // counts as mrCancel.
    EXPECT_EQ(form->ShowModal(), mrCancel);
    EXPECT_EQ(asked, 2);
}

TEST_F(Form, ModalFormOpensOverActiveForm) {
    const std::unique_ptr<TForm> asking(CreateComponent<TForm>());
    asking->Show();
    const QRect screen = Screen().WorkAreaRect(*asking);
    const auto open = [&](QPoint from) {
        asking->SetBounds(from.x(), from.y(), 300, 200);
        Settle();
        const std::unique_ptr<TForm> question(CreateComponent<TForm>());
        question->Position = TForm::poMainFormCenter;
        question->SetWidth(260);
        question->SetHeight(260);
        QRect place;
        // The position is read while the dialog is open, after the form has placed it.
        user.Form([&](TForm& shown) { place = shown.Widget()->geometry(); });
        question->ShowModal();
        return place;
    };
    const QPoint inside = screen.topLeft() + QPoint(120, 140);
    // Half of 300 by 200, the size given to the asking form, added to its corner.
    const QPoint middle = inside + QPoint(150, 100);
    EXPECT_LT((open(inside).center() - middle).manhattanLength(), 12) << "but for the frames";
    // Here the middle of the asking form lies about 50 from the right edge and on the bottom edge.
    // A centred dialog of 260 by 260 would stick out by about 80 and 130, so it has to be moved
    // in.
    EXPECT_TRUE(screen.contains(open(screen.bottomRight() - QPoint(200, 100)))) << "no button lies out of sight";
}

TEST_F(Form, KeyPreviewGetsKeysBeforeControls) {
    const std::unique_ptr<TForm> form(CreateComponent<TForm>());
    auto* edit = new TEdit(form.get());
    edit->SetParent(form.get());
    form->KeyPreview = true;
    form->OnKeyDown = [&](TObject*, quint16& key, TShiftState held) {
        log += u"form %1%2"_s.arg(held.ctrl ? u"Ctrl+"_s : QString()).arg(key);
        // The key is a reference. Setting it to None uses it up, and the field's handler isn't
        // called for it.
        if (key == Key::PageDown) key = Key::None;
    };
    edit->OnKeyDown = [&](TObject*, quint16& key, TShiftState) { log += u"edit %1"_s.arg(key); };
    form->OnKeyPress = [](TObject*, QChar& letter) {
        if (letter == u'x') letter = QChar();
    };
    edit->OnKeyPress = [](TObject*, QChar& letter) {
        if (letter == u',') letter = u'.';
    };
    form->Show();
    Settle();
    Press("Ctrl+F8");
    Press("PgDown");
    // Ctrl is a key of its own (17) and arrives before F8 (119). Page Down (34) reaches just the
    // form.
    EXPECT_EQ(Log(), u"form Ctrl+17 edit 17 form Ctrl+119 edit 119 form 34");
    Type(u"1x,5"_s);
    // The form drops the "x", then the field turns the comma into a point, so four typed
    // characters leave three.
    EXPECT_EQ(edit->Text(), u"1.5");
}

TEST_F(Form, ExceptionsOfHandlersAreShown) {
    const std::unique_ptr<TForm> form(CreateComponent<TForm>());
    auto* button = new TButton(form.get());
    button->SetParent(form.get());
    form->Show();
    Settle();
    button->OnClick = [](TObject*) { throw EConvertError(u"'abc' sayı değil"_s); };
    user.Box(mrOk);
    ClickOn(*button);
    EXPECT_EQ(user.Shown, QStringList{u"'abc' sayı değil"_s});

    // With this handler set, no message box appears, so no answer is prepared for the next clicks.
    Application().OnException = [&](TObject*, const Exception& error) { log += error.ClassName(); };
    ClickOn(*button);
    button->OnClick = [](TObject*) { Abort(); };
    ClickOn(*button);
    // The application object outlives the test, while the handler refers to the fixture's log. It
    // must not stay behind.
    Application().OnException.Clear();
    // One entry for two clicks: Abort doesn't reach the handler at all.
    EXPECT_EQ(Log(), u"EConvertError");
    // Code that calls Click gets the exception itself.
    EXPECT_THROW(button->Click(), EAbort);
}

}  // namespace
