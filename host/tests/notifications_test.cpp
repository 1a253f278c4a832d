/*
 * Plays a user who sends, reads, changes and deletes notifications through the desktop's windows,
 * then checks captions, list lines and table counts. The fixture starts logged in with a module
 * open, and a test changes sides by logging in as another account. Replies to windows and dialogs
 * are queued in user_ before the click that brings them up. A message therefore travels from the
 * queued form handler through the database to the recipient's caption and list.
 */
#include <gmock/gmock.h>

#include "framework/controls/tag_editor.h"
#include "framework/controls/zel_edit.h"
#include "framework/data/conn_transactions.h"
#include "framework/data/sql.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/settings.h"
#include "framework/messaging/notification_input.h"
#include "host/desktop_form.h"
#include "host/host_library.h"
#include "host/host_session.h"
#include "platform/controls/date_time_picker.h"
#include "platform/controls/dialogs.h"
#include "platform/controls/standard.h"
#include "platform/runtime/clock.h"
#include "platform/services/whole_file.h"
#include "tests/support/opened_documents.h"
#include "tests/support/temporary_home.h"
#include "tests/support/user.h"

namespace {

class Colleagues : public testing::Test {
protected:
    Colleagues() {
        OpenDatabase();
        LogInAs(u"AYŞE"_s);
    }
    // The body runs before the members are destroyed, so the module closes while the session, the
    // library and the home still exist.
    ~Colleagues() override { desktop_->CloseModule(); }

    // Switches accounts by building a new desktop on the same session. The first call comes from
    // the constructor, when desktop_ is still empty; later calls must close the old module before
    // the session changes its user.
    void LogInAs(const QString& name) {
        if (desktop_) desktop_->CloseModule();
        session_.LogIn({ProposeLogin(ReadAccounts(), name)});
        desktop_.reset(CreateComponent<TDesktopForm>());
        desktop_->Show();
        desktop_->OpenModule(session_, u"libmodule.so"_s, 301);
        Settle();
    }
    // The reference cast throws if another form came to the front, so a test stops here rather
    // than working on the wrong window.
    TNotificationsForm& OpenList() {
        ClickOn(*desktop_->Bildirimler);
        return dynamic_cast<TNotificationsForm&>(*Screen().ActiveForm());
    }
    // Queues the work for the next form and returns at once. The lambda holds its own copy of work
    // because it runs later, when a click opens the window.
    void AnswerMessageWindow(std::function<void(TfrmNotificationInput&)> work) {
        user_.Form([work](TForm& form) { work(dynamic_cast<TfrmNotificationInput&>(form)); });
    }
    // The prefix reads from the shared ZELVAR database, not the company's. The table name is
    // joined in as it stands, so pass fixed names.
    static int Count(const QString& table) { return int(ReadNumber(u"SELECT COUNT(*) FROM ZELVAR.."_s + table)); }

    // Members are destroyed in reverse order: desktop_ goes first, then the session and library it
    // was opened with, and home_ last.
    const TemporaryHome home_;
    // With the day held at 7 April 2025, Today() + 1 is 8 April whenever the tests run.
    const FrozenClock clock_{EncodeDate(2025, 4, 7) + EncodeTime(9, 30, 15)};
    Answers user_;
    const HostLibrary library_;
    HostSession session_;
    std::unique_ptr<TDesktopForm> desktop_;
};

TEST_F(Colleagues, NotificationWithFileReachesOnlyItsRecipient) {
    // The length is needed because the content starts with a null byte, where a plain C string
    // would end: 1 + 4 + 1 = 6 bytes.
    const QByteArray content("\0%PDF\xFF", 6);
    WriteWholeFile(home_.FilePath(u"İzin listesi.pdf"_s), content);
    user_.Dialog([&](TCommonDialog& dialog) {
        dynamic_cast<TOpenDialog&>(dialog).FileName = home_.FilePath(u"İzin listesi.pdf"_s);
        return true;
    });
    AnswerMessageWindow([](TfrmNotificationInput& form) {
        // Goes to the control that has the focus when the window opens. The space ends the name,
        // and the lower-case dotless letters must still find the account IŞIK.
        Type(u"ışık "_s);
        form.EdTitle->SetText(u"Nisan'ın izinleri"_s);
        form.EdMessage->SetText(u"Şunlara\r\nbakar mısın?"_s);
        form.mnAttachFile->Click();
        ClickOn(*form.btnSend);
    });
    ClickOn(*OpenList().Yeni);

    // A third account must see neither an unread caption nor a line in the list.
    LogInAs(u"YÖNETİCİ"_s);
    EXPECT_EQ(desktop_->Okunmamis->Caption(), QString());
    EXPECT_EQ(OpenList().Liste->Count(), 0);

    LogInAs(u"IŞIK"_s);
    EXPECT_EQ(desktop_->Okunmamis->Caption(), u"1 okunmamış bildiriminiz var.");
    TNotificationsForm& list = OpenList();
    KeepPicture(list, "notifications");
    ASSERT_EQ(list.Liste->Count(), 1);
    EXPECT_EQ(list.Liste->Item(0)->SubItem(1), u"AYŞE YILMAZ");
    // Has to exist before the file button is clicked, as its targets tell which copy of the
    // attachment was opened.
    OpenedDocuments opened;
    AnswerMessageWindow([](TfrmNotificationInput& form) {
        EXPECT_EQ(form.EdMessage->Text(), u"Şunlara\r\nbakar mısın?");
        EXPECT_FALSE(form.btnSend->Enabled());
        ClickOn(*form.btnOpenFile);
    });
    ClickOn(*list.Ac);
    EXPECT_EQ(ReadWholeFile(opened.targets.value(0)), content);
    EXPECT_EQ(desktop_->Okunmamis->Caption(), QString());
    // The current user is the recipient here, and deleting the message is refused with a warning.
    EXPECT_THROW(DeleteNotification(1, GetUserSsoId()), EZelvarWarning);
}

TEST_F(Colleagues, NotificationForTomorrowCanBeChangedOrDeleted) {
    AnswerMessageWindow([](TfrmNotificationInput& form) {
        form.tagEdit->SetFocus();
        Type(u"ayşe ışık "_s);
        form.edRelease->SetDate(Today() + 1);
        ClickOn(*form.btnSend);
    });
    TNotificationsForm& list = OpenList();
    ClickOn(*list.Yeni);
    // The sender is a recipient too, yet the list stays empty because the release date is
    // tomorrow. The other choice in Kutu brings the message up below.
    EXPECT_EQ(list.Liste->Count(), 0);

    list.Kutu->SetItemIndex(1);
    list.List();
    AnswerMessageWindow([](TfrmNotificationInput& form) {
        form.tagEdit->Tags()->Delete(1);
        ClickOn(*form.btnSend);
    });
    ClickOn(*list.Ac);
    // Two recipients less the deleted tag leave one. A single notification row shows that sending
    // again changed the message instead of adding another.
    EXPECT_EQ(std::pair(Count(u"TBLNOTIFICATIONS"_s), Count(u"TBLRECIPIENTS"_s)), std::pair(1, 1));
    user_.Box(mrYes);
    ClickOn(*list.Sil);
    // Counts cannot be negative, so a sum of 0 means that both tables are empty.
    EXPECT_EQ(Count(u"TBLNOTIFICATIONS"_s) + Count(u"TBLRECIPIENTS"_s), 0);
}

TEST_F(Colleagues, NotificationSentInATransactionIsStoredAfterIt) {
    {
        // Ends at the closing brace with nothing confirming it. The notification sent meanwhile
        // must outlive it, and the refresh inside the block must not use the message up.
        const ConnTransaction undone;
        ExecuteSql(u"UPDATE TBLSIRKET SET UNVAN='X'"_s);
        SendNotification(u"E-posta gönderildi"_s, {}, QString::number(GetUserSsoId()), MailResultNotification);
        desktop_->Notifications().Refresh();
    }
    desktop_->Notifications().Refresh();
    EXPECT_EQ(desktop_->Okunmamis->Caption(), u"1 okunmamış bildiriminiz var.");
    ClickOn(*OpenList().Okundu);
    EXPECT_EQ(desktop_->Okunmamis->Caption(), QString());
}

TEST_F(Colleagues, ReloadedListKeepsTheSelectedLine) {
    for (const QString& title : {u"Bir"_s, u"İki"_s})
        SendNotification(title, {}, QString::number(GetUserSsoId()), MailResultNotification);
    TListView& list = *OpenList().Liste;
    ASSERT_EQ(list.Count(), 2);
    // The second line is chosen because a reload that fell back to the first would otherwise go
    // unnoticed.
    list.Item(1)->SetSelected(true);
    OpenList();
    EXPECT_FALSE(list.Item(0)->Selected());
    EXPECT_TRUE(list.Item(1)->Selected());
}

TEST_F(Colleagues, UserWithDeletedAccountCannotOpenWindows) {
    // The account disappears while its user is still logged in, so the refusal has to come from a
    // check made when a window is opened. The form count of 1 leaves just the desktop.
    ExecuteSql(u"DELETE FROM TBLKULLANP WHERE KULLANICI_NO=2"_s);
    user_.Box(mrOk);
    desktop_->RunProgram(22);
    Settle();
    EXPECT_THAT(user_.Shown.value(0).toStdString(), testing::HasSubstr("oturumu aktif değildir"));
    EXPECT_EQ(Screen().FormCount(), 1);
}

}  // namespace
