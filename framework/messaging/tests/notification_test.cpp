/*
 * Tests notifications from input window to delivery, over the web service or as a message to the
 * main window. The fixture registers a host form as main window, and that form keeps a copy of
 * each notification it gets. Answers to windows, file dialogs and message boxes are queued before
 * the action that opens them, because ShowUI returns only after the window has been dealt with.
 * Tests then compare what the host or the local server received with what was entered.
 */
#include <QFileInfo>

#include "framework/controls/form_link.h"
#include "framework/controls/rehber_btn.h"
#include "framework/controls/tag_editor.h"
#include "framework/controls/zel_edit.h"
#include "framework/forms/host_messages.h"
#include "framework/foundation/library_slots.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/settings.h"
#include "framework/messaging/lookup_user_ex.h"
#include "framework/messaging/notification_input.h"
#include "framework/messaging/tests/service_company.h"
#include "platform/controls/clipboard.h"
#include "platform/controls/date_time_picker.h"
#include "platform/controls/dialogs.h"
#include "platform/controls/standard.h"
#include "platform/runtime/handles.h"
#include "platform/services/whole_file.h"
#include "platform/web/http_client.h"
#include "tests/support/opened_documents.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

struct Host : TForm {
    std::vector<std::unique_ptr<TNotificationMessage>> received;

    // LParam carries a handle, which is resolved to the sender's object. Serializing and reading
    // back gives the host a copy of its own, which stays valid after the sender changes or frees
    // its notification.
    void WndProc(TMessage& message) override {
        if (message.Msg != HostMessage::Notification) return;
        auto* notification = ObjectOf<TNotificationMessage>(qint32(message.LParam));
        received.push_back(TNotificationMessage::Deserialize(notification->Serialize()));
    }
};

struct Notifications : ServiceCompany {
    // The base constructor has already created the session, and the host member exists before this
    // body runs, so its handle can be registered here.
    Notifications() { company->SetMainFormHandle(HandleOf(&host)); }

    // Call this before the window opens. The cast is to a reference, so a form of another type
    // raises std::bad_cast instead of passing unnoticed.
    void HandleNextWindow(std::function<void(TfrmNotificationInput&)> work) {
        user.Form([work](TForm& form) { work(dynamic_cast<TfrmNotificationInput&>(form)); });
    }
    // Writes the file into the temporary home first, then queues the answer to the open dialog, so
    // the chosen path exists when the form reads it.
    void ChooseFile(const QString& name, const QByteArray& content) {
        WriteWholeFile(home.FilePath(name), content);
        user.Dialog([path = home.FilePath(name)](TCommonDialog& dialog) {
            dynamic_cast<TOpenDialog&>(dialog).FileName = path;
            return true;
        });
    }
    // With nothing received, size() - 1 wraps round to the largest value and at() throws, so a
    // notification that never arrived fails the test instead of reading outside the vector.
    std::vector<int> RecipientsOfLast() const {
        std::vector<int> users;
        for (const TNotificationRecipient& recipient : host.received.at(host.received.size() - 1)->RecipentList)
            users.push_back(recipient.SSOUserId);
        return users;
    }

    Host host;
    TNotificationMessage message;
};

TEST_F(Notifications, WebServiceGetsKeyAndItsRefusalRaisesError) {
    // The server's handler reads this by reference while the test changes it, hence the atomic.
    // The same server can so accept the first request and refuse the second.
    std::atomic<int> status = 200;
    const LocalHttpServer service([&](const HeardRequest&) { return HttpResponse{status}; },
                                  LocalHttpServer::Enciphered);
    SetProgramParameter(u"NOTIFICATION"_s, u"HOST"_s, service.Host().section(u':', 0, 0));
    // The stored port is one below the one the service listens on, for example 8442 for 8443, and
    // the request must still arrive.
    SetProgramParameter(u"NOTIFICATON"_s, u"PORT"_s, QString::number(service.Host().section(u':', 1).toInt() - 1));
    message.Protocol = useWebApi;
    message.Title = u"Bilgi"_s;
    message.Msg = u"Deneme"_s;
    message.SsoUserID = 7;
    message.Company = u"DEMO"_s;
    message.MsgGuid = u"G"_s;
    message.AddNewRecipient().SSOUserId = 9;
    message.DoSend();

    HeardRequest heard = service.Requests().at(0);
    EXPECT_EQ(heard.Path, u"/api/Notification/Post");
    EXPECT_FALSE(heard.Headers[u"trustedkey"_s].isEmpty());
    EXPECT_EQ(heard.Body,
              R"({"ID":0,"TITLE":"Bilgi","MESSAGE":"Deneme","TYPE":200,"RELEASEDATE":"2023-05-31 09:00:00",)"
              R"("SSOUSERID":7,"COMPANY":"DEMO","YUZONOTIFICATIONID":0,"MESSAGEGUID":"G","EXTERNALID":0,)"
              R"("SILENT":false,"RECIPENTS":[{"ID":0,"NOTIFICATIONID":0,"SSOUSERID":9,"BRANCHCODE":0}],)"
              R"("ATTACMENTS":[],"EXTERNALOBJECT":null})");
    status = 500;
    EXPECT_THROW(message.DoSend(), EWebError);
    // Without the key, sending stops with a warning before any request is made: the count below
    // stays at 2, one accepted and one refused.
    SetInstallationSetting(u"ServisAnahtari"_s, {});
    EXPECT_THROW(message.DoSend(), EZelvarWarning);
    EXPECT_EQ(service.Requests().size(), 2);
}

TEST_F(Notifications, SerializedNotificationIsReadBackUnchanged) {
    // The external object has "z" before "a", so the comparison also proves that the order of
    // unknown keys survives. READDATE appears here for a read recipient, while the unread one in
    // the web service test has no such key.
    const QString text =
        uR"({"ID":5,"TITLE":"T","MESSAGE":"M","TYPE":104,"RELEASEDATE":"2023-05-31 09:00:07","SSOUSERID":7,)"
        uR"("COMPANY":"C","YUZONOTIFICATIONID":3,"MESSAGEGUID":"G","EXTERNALID":4,"SILENT":true,"RECIPENTS":[)"
        uR"({"ID":1,"NOTIFICATIONID":5,"SSOUSERID":9,"BRANCHCODE":2,"READDATE":"2023-06-01 10:11:12"}],)"
        uR"("ATTACMENTS":[{"ID":8,"NOTIFICATIONID":5,"Base64Data":"QQ==","DESCRIPTION":"a.txt","TYPE":2,)"
        uR"("FILETYPE":".txt","FILENAME":"a"}],"EXTERNALOBJECT":{"z":1,"a":[2]}})"_s;
    EXPECT_EQ(TNotificationMessage::Deserialize(text)->Serialize(), text);
    // A missing date becomes NoServiceDate.
    EXPECT_EQ(TNotificationMessage::Deserialize(u"{}"_s)->RealeseDate, NoServiceDate);
}

TEST_F(Notifications, DeliveredNotificationCannotBeDeleted) {
    Sql(u"INSERT INTO ZELVAR..TBLNOTIFICATIONS (SSOUSERID, TITLE, TYPE) VALUES (7, 'Bir', 200), (9, 'İki', 200)"_s);
    Sql(u"INSERT INTO ZELVAR..TBLRECIPIENTS (NOTIFICATIONID, SSOUSERID) VALUES (1, 9), (1, 11)"_s);
    const auto all = TNotificationMessage::GetNotificationList(u"SELECT ID FROM ZELVAR..TBLNOTIFICATIONS"_s);
    ASSERT_EQ(all.size(), 2);
    EXPECT_EQ(all[0]->UserName(), u"AYŞE IŞIK");
    // The second notification has no recipients and yields an empty list.
    EXPECT_THAT(all[1]->RecipentList, IsEmpty());
    // With fgheader the recipients are left out, although notification 1 has two of them.
    EXPECT_THAT(TNotificationMessage::GetNotificationMessageById(1, fgheader)->RecipentList, IsEmpty());
    // An unknown ID gives an object whose Id is 0, not a null pointer, so callers have to test the
    // Id.
    EXPECT_EQ(TNotificationMessage::GetNotificationMessageById(3)->Id, 0);

    // One recipient with a date is enough to block deletion, even though the other has none. The
    // second notification has no recipients and can go.
    all[0]->RecipentList.at(1).UpdateRecipientDate();
    EXPECT_THROW(all[0]->Delete(), EZelvarWarning);
    all[1]->Delete();
    EXPECT_THAT(Rows(u"SELECT TITLE FROM ZELVAR..TBLNOTIFICATIONS"_s), ElementsAre(u"Bir"));
}

// Number 12 belongs to a user in each company: in 01 it leads to 9, in 02 to 8.
TEST_F(Notifications, UserNumberIsLookedUpInOwnCompany) {
    company->SetZelvar_User(12);
    EXPECT_EQ(GetUserSsoId(), 9);
    company->SetTblWhrFNValue(u"02"_s);
    EXPECT_EQ(GetUserSsoId(), 8);
}

TEST_F(Notifications, AttachmentsOpenNoProgramAndStayInTempFolder) {
    OpenedDocuments opened;
    // The check must see through a missing dot, upper case, a double extension and blanks inside
    // the extension.
    for (const auto* extension : {u".exe", u"EXE", u".pdf.Bat", u".e x e ", u".desktop"})
        EXPECT_THROW((TNotificationAttachment{Binaryfile, u"QQ=="_s, {}, {}, QString::fromUtf16(extension)}.Execute()),
                     EZelvarWarning);
    // A hyperlink may not lead to a local file or a network share either. The empty target list
    // below shows that each refusal came before anything was opened.
    for (const auto* address : {u"file:///bin/sh", u"\\\\sunucu\\a.exe", u"/bin/sh"})
        EXPECT_THROW((TNotificationAttachment{HyperLink, QString::fromUtf16(address)}.Execute()), EZelvarWarning);
    EXPECT_THAT(opened.targets, IsEmpty());

    // The path parts in the extension must not move the file: it still lands directly in the temp
    // folder with the suffix "pdf", holding the decoded byte "A".
    TNotificationAttachment{Binaryfile, u"QQ=="_s, {}, {}, u"/../../pdf"_s}.Execute();
    const QFileInfo file(opened.targets.value(0));
    EXPECT_EQ(file.absolutePath() + u'/', GetTempFolder());
    EXPECT_EQ(file.suffix(), u"pdf");
    EXPECT_EQ(ReadWholeFile(file.filePath()), "A");
}

TEST_F(Notifications, AreSentToUsersWhoseTagsRemain) {
    // ALİ is user 12 with SSO number 9, and BANU is user 15 with 11. Number 99 has no tag, so no
    // key can remove it. Backspace right after typing takes only the last tag, whereas Delete or
    // Ctrl+X after focusing the field again takes both. Pasting twice brings each back once.
    const std::pair<std::vector<const char*>, std::vector<int>> cases[] = {
        {{}, {99, 9, 11}},
        {{"Backspace", "Escape"}, {99, 9}},
        {{"Escape", "Delete"}, {99}},
        {{"Escape", "Ctrl+X"}, {99}},
        {{"Escape", "Ctrl+X", "Ctrl+V", "Ctrl+V"}, {99, 9, 11}},
    };
    for (const auto& [keys, recipients] : cases) {
        message.RecipentList = {{.SSOUserId = 99}};  // a user whom this company doesn't know
        HandleNextWindow([&keys](TfrmNotificationInput& form) {
            form.tagEdit->SetFocus();
            // Each blank ends a name. The unknown "kimse" and the second "ali" leave no tag.
            Type(u"ali kimse banu ali "_s);
            EXPECT_THAT(form.tagEdit->Tags()->ToList(), ElementsAre(u"ALİ", u"BANU"));
            // "Escape" in the table is not pressed; it stands for giving the field the focus
            // again.
            for (const char* key : keys) key == std::string("Escape") ? form.tagEdit->SetFocus() : Press(key);
            ClickOn(*form.btnSend);
        });
        message.ShowUI(false);
        EXPECT_EQ(RecipientsOfLast(), recipients) << keys.size();
    }
}

TEST_F(Notifications, LookupReplacesRecipients) {
    message.RecipentList = {{.SSOUserId = 99}, {.SSOUserId = 9}};
    // The answer for the lookup is queued inside the first handler, before the click that opens
    // it, because the outer window takes the first answer.
    HandleNextWindow([&](TfrmNotificationInput& form) {
        user.Form([](TForm& lookup) {
            KeepPicture(lookup, "user_lookup");
            dynamic_cast<TfrmLookupUserEx&>(lookup).mnSe1->Click();
            lookup.ModalResult = mrOk;
        });
        form.rehKullaniciBtn->Click();
        ClickOn(*form.btnSend);
    });
    message.ShowUI(false);
    // The picked users replace the list: 99 is gone, and 9 appears once although it was there
    // before. User 8 of the other company is included.
    EXPECT_THAT(RecipientsOfLast(), testing::UnorderedElementsAre(7, 8, 9, 10, 11));
}

TEST_F(Notifications, RemovedFilesAreNotSent) {
    // This is 5 * 1024 * 1024 bytes. A file of exactly this size is accepted, and one byte more is
    // refused.
    constexpr qsizetype limit = 5'242'880;
    message.AddAttachment({Binaryfile, u"QQ=="_s, u"eski.txt"_s});
    message.AddNewRecipient().SSOUserId = 9;
    HandleNextWindow([&](TfrmNotificationInput& form) {
        ChooseFile(u"büyük.pdf"_s, QByteArray(limit + 1, 'x'));
        user.Box(mrOk);
        form.btnAddFile->SetFocus();
        Press("Space");
        EXPECT_THAT(user.Shown, ElementsAre(u"Dosya boyutu 5 MB'tan büyük olamaz!"));
        for (const QString& name : {u"tam.pdf"_s, u"yanlış.pdf"_s}) {
            ChooseFile(name, QByteArray(limit, 'x'));
            form.mnAttachFile->Click();
        }
        form.LvFiles->SetFocus();
        // Delete takes away the file added last, so "yanlış.pdf" goes while "tam.pdf" and the
        // older attachment stay.
        Press("Delete");

        Clipboard().SetAsText(u"https://ornek.example"_s);
        // Two boxes are queued for the two refusals that follow: a clipboard text that is not a
        // link of this application, and the missing program. Together with the size warning that
        // makes 3.
        user.Box(mrOk).Box(mrOk);
        form.BalantYaptr1->Click();
        form.mnAttachZelvarLink->Click();  // no installed program accepts links
        EXPECT_EQ(user.Shown.size(), 3);
        TZelFormLink link;
        link.ModulNo = 301;
        link.ProgramNo = 22;
        link.AddControl(u"SicNo"_s, u"1001"_s);
        // A link is the prefix followed by the Base64 form of its JSON. The value of its control,
        // "1001", becomes the description of the attachment.
        Clipboard().SetAsText(u"ZelvarApp://"_s + QString::fromLatin1(link.ToJsonFull().toLatin1().toBase64()));
        form.BalantYaptr1->Click();
        KeepPicture(form, "notification_input");
        ClickOn(*form.btnSend);
    });
    message.ShowUI(false);
    QStringList names;
    for (const TNotificationAttachment& file : host.received.at(0)->AttachmentList) names += file.Description;
    EXPECT_THAT(names, ElementsAre(u"eski.txt", u"tam.pdf", u"1001"));
    // The test enters no title, so the notification goes out with this one.
    EXPECT_EQ(host.received[0]->Title, u"Bildirim");
}

TEST_F(Notifications, LinkOpensAfterNotificationWindowCloses) {
    TZelFormLink link;
    link.ModulNo = 301;
    link.ProgramNo = 22;
    link.AddControl(u"sicil_no"_s, u"1003"_s);
    message.AddAttachment({ZelvarLink, QString::fromLatin1(link.ToJsonFull().toLatin1().toBase64()), u"1003"_s});
    QStringList opened;
    OfferedLibrary bridge(u"ZelvarFormBridge.dll"_s);
    bridge.Export<void(DataGlobal, int, int, QString)>(
        "DoExecuteZelvarForm", [&](DataGlobal, int, int program, QString values) {
            // The form may open only once no modal window is left, or the notification window
            // would block it.
            EXPECT_TRUE(std::ranges::none_of(Screen().Forms(), &TForm::IsModal));
            opened += QString::number(program) + values;
        });
    HandleNextWindow([](TfrmNotificationInput& form) { ClickOn(*form.btnOpenFile); });
    message.ShowUI(true);
    EXPECT_THAT(opened, ElementsAre(u"22"_s + link.ToJson()));
}

TEST_F(Notifications, PublishedNotificationCannotBeChanged) {
    HandleNextWindow([&](TfrmNotificationInput& form) {
        form.EdTitle->SetText(u"Yarım"_s);
        user.Box(mrNo);
        // The comma expression sets ModalResult before CloseQuery runs, as a click on OK would.
        // Answering no keeps the window open.
        EXPECT_FALSE((form.ModalResult = mrOk, form.CloseQuery()));
        user.Box(mrYes);  // yes, discard the input
        form.ModalResult = mrCancel;
    });
    message.ShowUI(false);
    // Discarding the input prevents sending, but the entered title stays in the message object.
    EXPECT_EQ(message.Title, u"Yarım");

    // An Id other than 0 marks the notification as already published, so confirming a changed
    // release date is refused and only cancelling closes the window.
    message.Id = 4;
    message.AddNewRecipient().SSOUserId = 9;
    HandleNextWindow([&](TfrmNotificationInput& form) {
        form.edRelease->SetDate(Today() + 1);
        user.Box(mrOk);
        EXPECT_FALSE((form.ModalResult = mrOk, form.CloseQuery()));
        EXPECT_THAT(user.Shown.last().toStdString(), HasSubstr("Daha önceden yayımlanmış"));
        user.Box(mrYes);
        form.ModalResult = mrCancel;
    });
    message.ShowUI(false);
    EXPECT_THAT(host.received, IsEmpty());
}

}  // namespace
