// The input box, the wait dialog and the navigator bar.

#include <gtest/gtest.h>

#include "framework/forms/input_box.h"
#include "framework/controls/rehber_btn.h"
#include "framework/controls/stop_watch.h"
#include "framework/controls/wait_dialog.h"
#include "framework/controls/zel_edit.h"
#include "framework/controls/zel_mask_edit.h"
#include "framework/forms/zelvar_form_navigator.h"
#include "framework/forms/bas_gfrm_dm.h"
#include "framework/forms/host_messages.h"
#include "framework/foundation/lookups.h"
#include "framework/foundation/messages.h"
#include "platform/controls/standard.h"
#include "platform/runtime/clock.h"
#include "platform/runtime/handles.h"
#include "tests/support/company_session.h"
#include "tests/support/printers.h"
#include "tests/support/user.h"

namespace {

class Dialogs : public testing::Test {
protected:
    Answers user_;
    CompanySession<> company_;
    // The fixed date makes incomplete dates predictable: a typed "15" becomes 15 December 2026.
    const FrozenClock clock_{EncodeDate(2026, 12, 26)};
};

// Records which buttons were pressed on the navigator bar.
class Module : public TBasGFrmDM {
public:
    using TBasGFrmDM::TBasGFrmDM;
    void WndProc(TMessage& message) override {
        // The click is recorded and not passed on to the base class, so pressing a button does not
        // run the real command. WParam holds the handle of the button, whose Tag is the command
        // number.
        if (message.Msg != HostMessage::NavigatorClick) return TBasGFrmDM::WndProc(message);
        pressed.push_back(int(ObjectOf<TControl>(qint32(message.WParam))->Tag));
    }
    std::vector<int> pressed;
};

Variant Item(const Variant& array, size_t index) { return array.Array().items.at(index); }

}  // namespace

TEST_F(Dialogs, TheInputBoxReturnsWhatWasEntered) {
    const auto ask = [&](TInputQuestion question, const std::function<void(TfrmInputBox&)>& answer) {
        // The answer must be registered first, since ShowInputBox returns after the box has
        // closed. For the same reason the handler can capture "answer" by reference.
        user_.Form([&](TForm& form) { answer(dynamic_cast<TfrmInputBox&>(form)); });
        return ShowInputBox(nullptr, question);
    };
    EXPECT_EQ(ask({.Caption = u"Sicil No"_s, .initValue = u"0001"_s}, [](auto&) { Press("Return"); }),
              Variant(u"0001"_s));
    // "abc" is not a whole number, so the box starts empty instead of showing it. The result is a
    // number, not the typed text.
    EXPECT_EQ(ask({.InputType = iInteger, .initValue = u"abc"_s},
                  [](TfrmInputBox& box) {
                      EXPECT_TRUE(box.edtInteger->Text().isEmpty());
                      Type(u"12345678"_s);
                      Press("Return");
                  }),
              Variant(12345678));
    EXPECT_EQ(ask({.InputType = iDate},
                  [](auto&) {
                      Type(u"15"_s);
                      Press("Return");
                  }),
              Variant::Date(EncodeDate(2026, 12, 15)));
    // Multiple asks for two values and returns them as an array. Leaving the first edit shows
    // 1234,5 as 1.234,50, with a dot for thousands, but the value returned is still 1234.5.
    const Variant pair = ask({.InputType = iFloat, .Multiple = true}, [](TfrmInputBox& box) {
        Type(u"1234,5"_s);
        Press("Tab");
        EXPECT_EQ(box.edtFloat->Text(), u"1.234,50");
        Type(u"2"_s);
        Press("Return");
    });
    EXPECT_EQ(Item(pair, 0), Variant(1234.5));
    EXPECT_EQ(Item(pair, 1), Variant(2.0));
    const Variant choice = ask({.InputType = iCombo, .Value = {u"Aylık"_s, u"Günlük"_s}}, [](auto&) {
        Press("Down");
        Press("Return");
    });
    // A choice comes back as two strings: the position counted from zero, here "1", and the text
    // of the item.
    EXPECT_EQ(Item(choice, 0), Variant(u"1"_s));
    EXPECT_EQ(Item(choice, 1), Variant(u"Günlük"_s));
}

TEST_F(Dialogs, ARefusedValueKeepsTheInputBoxOpenAndCancellingReturnsNull) {
    int asked = 0;
    user_.Form([&](TForm& form) {
        KeepPicture(form, "input_box");
        Type(u"x"_s);
        Press("Return");
        EXPECT_EQ(form.ModalResult, mrNone);
        Press("Escape");
    });
    const Variant value = ShowInputBox(nullptr, {.Caption = u"Sicil No"_s,
                                                 .UyariMetni = u"Yeni sicil numarasını giriniz"_s,
                                                 .pRehberClick = [] {},
                                                 .pValidationProcedure = [&](Variant&) { return ++asked > 1; },
                                                 .Multiple = true});
    EXPECT_EQ(asked, 1);
    // Cancelling gives a plain null even with Multiple, so a caller has to test for null before it
    // reads the array.
    EXPECT_TRUE(value.IsNull());
}

TEST_F(Dialogs, TheWaitDialogOfAThreadCanBeUpdatedFromAnywhere) {
    // No dialog is open yet, and the update must simply have no effect.
    TWaitDialog::UpdateWaitMessage(u"kimse yok"_s);
    TWaitDialog* dialog = TWaitDialog::ShowWaitDialog({}, u"Bordro hesaplanıyor"_s, true);
    EXPECT_EQ(dialog->lblHeader->Caption(), GetTextById(5412, 255));
    const int width = dialog->Width();
    KeepPicture(*dialog, "wait_dialog");
    // This text is longer than the first one, and the dialog has to grow with it.
    TWaitDialog::UpdateWaitMessage(u"Ümraniye şubesinin bütün personeli için gelir vergisi matrahları hesaplanıyor"_s);
    EXPECT_GT(dialog->Width(), width);
    // The message with 1 hides the dialog without freeing it, so the pointer can still be used on
    // the next line. It must not be used after CloseAndFree. The second CloseAndFree finds no
    // dialog and must do nothing.
    dialog->Perform(WaitDialogMessage, 1);
    EXPECT_FALSE(dialog->Visible());
    TWaitDialog::CloseAndFree();
    TWaitDialog::CloseAndFree();
}

TEST_F(Dialogs, NavigatorBarSendsClicksToTheDataModule) {
    company_->SetSirk_Adi(QString(60, u'Ş'));
    const std::unique_ptr<Module> module(CreateComponent<Module>(301));
    TForm form(module.get());
    auto* const bar = TZelvarFormNavigator::CreateInstance(&form);
    bar->Parent()->Show();
    form.Show();
    KeepPicture(form, "navigator_bar");
    // A name of 60 letters is cut to its first 50, followed by " ...".
    EXPECT_EQ(bar->NavInfo().CompanyName, QString(50, u'Ş') + u" ..."_s);
    ClickOn(*bar->ToolBtnInsert);
    // This button is disabled, so clicking it sends nothing and the module has recorded the insert
    // click alone.
    ClickOn(*bar->ToolBtnDataImport);
    EXPECT_EQ(module->pressed, std::vector<int>{NavInsert});
    EXPECT_FALSE(bar->ToolBtnDataImport->Enabled());
    // Disabling one button must leave its neighbours as they were, which the delete button shows.
    bar->SetButtonEnable(NavInsert, false);
    EXPECT_FALSE(bar->ToolBtnInsert->Enabled());
    EXPECT_TRUE(bar->ToolBtnDelete->Enabled());
}

TEST_F(Dialogs, FileDialogReportsItsBeginAndEndToTheHost) {
    struct Host : TForm {
        // Notes the state messages and drops the others, since this host is needed just as a
        // message target.
        void WndProc(TMessage& message) override {
            if (message.Msg == HostMessage::ModalState) states.push_back(int(message.WParam));
        }
        std::vector<int> states;
    } host;
    company_->SetMainFormHandle(HandleOf(&host));
    // Runs while the dialog is open: the host has been told 0 for the beginning and not yet 1 for
    // the end. Returning true makes Execute() report success.
    user_.Dialog([&](TCommonDialog&) {
        EXPECT_EQ(host.states, std::vector<int>{0});
        return true;
    });
    EXPECT_TRUE(TOpenDialog().Execute());
    EXPECT_EQ(host.states, (std::vector<int>{0, 1}));
}

TEST(StopWatch, ReadsInMilliseconds) {
    TStopWatch watch(true);
    EXPECT_TRUE(watch.IsRunning());
    watch.Stop();
    // Stop can follow the start within one tick, so zero is a valid result.
    EXPECT_GE(watch.ElapsedTicks(), 0);
    EXPECT_TRUE(watch.Elapsed().endsWith(u" ms"));
    watch.Reset();
    EXPECT_EQ(watch.ElapsedMiliseconds(), 0);
}
