/*
 * Tests sending mails and notifications, from scripts and directly, against a local SMTP server.
 * Mail prepares a company that may send and a main window that records notifications;
 * MailWithConsents adds records of who agreed to or refused mails. A mail leaves traces in three
 * places that the tests compare: the server, the table TBLEPOSTALOG and the notifications to the
 * host. Windows and message boxes are answered by handlers given to user before the call that
 * shows them.
 */
#include <QFile>

#include "framework/controls/form_link.h"
#include "framework/forms/host_messages.h"
#include "framework/foundation/messages.h"
#include "framework/messaging/eposta.h"
#include "framework/messaging/iletisim_izin_kontrol.h"
#include "framework/messaging/mail_list.h"
#include "framework/messaging/mail_results_window.h"
#include "framework/messaging/notification_message.h"
#include "framework/messaging/tests/messaging_company.h"
#include "platform/controls/standard.h"
#include "platform/runtime/handles.h"
#include "platform/services/json.h"
#include "platform/web/trusted_certificate.h"
#include "tests/support/local_smtp_server.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::ThrowsMessage;

namespace {

// Plays the main window and keeps the notifications sent to it, in order of arrival. Other
// messages are ignored.
class NotifiedHost : public TForm {
public:
    std::vector<Json> notifications;

    void WndProc(TMessage& message) override {
        if (message.Msg == HostMessage::Notification && message.WParam == 1)
            notifications.push_back(ParseJson(ObjectOf<TNotificationMessage>(qint32(message.LParam))->Serialize()));
    }
};

struct Mail : MessagingCompany {
    explicit Mail(TZelvarProgram line = npMirvalen) : MessagingCompany(line) {
        company->SetEPosta_Uygulamasi(u'E');
        company->SetSMTPServerName(server.Host());
        company->SetSMTPUserName(u"ik"_s);
        company->SetSMTPUserPassword(u"gizli şifre"_s);
        // The members are complete when the constructor's body runs, so host can be used here
        // although it is declared last.
        company->SetMainFormHandle(HandleOf(&host));
    }

    // Subject and text are fixed, so a test varies only the recipients and the sender.
    static bool Send(const QString& to, const QString& cc = {}, int user = SessionUser, const QString& from = {}) {
        return SendEPostaMail(to, cc, u"Konu"_s, {}, u"Metin"_s, true, false, user, from);
    }
    // Returns the full path, as attachments need it. An incomplete write fails the test.
    QString WriteFile(const QString& name, const QByteArray& content) const {
        QFile file(home.FilePath(name));
        EXPECT_TRUE(file.open(QIODevice::WriteOnly) && file.write(content) == content.size());
        return file.fileName();
    }

    const LocalSmtpServer server{LocalSmtpServer::OffersTls};
    // The server offers TLS, so its certificate is made trusted for the duration of a test.
    const TrustedCertificate trusted{LocalServer::Certificate()};
    NotifiedHost host;
};

struct MailWithConsents : Mail {
    MailWithConsents() : Mail(npProf) {
        Sql(u"INSERT INTO KVKKPARAM (EPOSTAIZIN, EPOSTAUYARI) VALUES ('E', 'E')"_s);
        // In IZIN_TIPI, E concerns mail, so the T record doesn't count. Y and y refuse, V agrees.
        // The tests run on 31 May 2023, which is the last day of one period and the first of
        // another, so both ends must count as inside. A record may list several addresses, with or
        // without a blank after the semicolon.
        Sql(u"INSERT INTO ILETISIMGONDERIKONTROL (IZIN_TIPI, IZIN_DURUMU, EMAIL_TELNO, BASLANGIC_TARIHI, BITIS_TARIHI) "
            "VALUES ('E', 'Y', 'iki1@x', '2023-01-01', '2023-12-31'), ('E', 'V', 'iki1@x;iki2@x', '2023-01-01', "
            "'2023-12-31'), ('E', 'y', 'iki2@x; ali@x', '2023-05-31', '2023-05-31'), "
            "('E', 'V', 'dun@x;yeni@x', '2023-01-01', '2023-05-30'), ('E', 'V', 'yeni@x;evet@x', '2023-05-31', "
            "'2024-01-01'), ('E', 'Y', 'eski@x', '2022-01-01', '2022-12-31'), "
            "('T', 'Y', 'evet@x', '2023-01-01', '2023-12-31')"_s);
    }
};

}  // namespace

TEST_F(Mail, ScriptSendsMailThroughServerOfCompany) {
    const QString files = WriteFile(u"Mayıs bordrosu.pdf"_s, "%PDF") + u';' + WriteFile(u"not.txt"_s, "1");
    script->ExecuteStatement(
        uR"vb(
        gitti = ZelvarCore.ZelLibEMail.EPostaGonder("a@ornek.example; b@ornek.example;", "c@ornek.example", _
            "Ücret pusulası", "<b>Şükrü</b>" & vbTab & "D'Işık" & vbCrLf & "son", "%1"))vb"_s.arg(files));
    EXPECT_EQ(Value(u"gitti"_s), u"True");

    HeardMail mail = server.Mails().at(0);
    EXPECT_THAT(server.Logins(), ElementsAre(u"ik:gizli şifre"));
    // The semicolon at the end of the list adds no empty recipient, and the copy's address is a
    // recipient like the others.
    EXPECT_THAT(mail.Recipients, ElementsAre(u"a@ornek.example", u"b@ornek.example", u"c@ornek.example"));
    EXPECT_EQ(mail.Headers[u"from"_s], u"AYŞE IŞIK <ayse@ornek.example>");
    EXPECT_EQ(mail.Headers[u"subject"_s], u"Ücret pusulası");
    EXPECT_EQ(mail.BodyType, u"text/html");
    // The tab from the script arrives as a blank, while the line break is kept.
    EXPECT_EQ(mail.Body, u"<b>Şükrü</b> D'Işık\r\nson");
    EXPECT_EQ(mail.Attachments,
              (std::map<QString, QByteArray>{{u"Mayıs bordrosu.pdf"_s, "%PDF"}, {u"not.txt"_s, "1"}}));

    // A mail that was sent is logged with GONDERIMDURUM 1 and no error.
    EXPECT_THAT(Rows(u"SELECT KIMDEN, KOPYA, KONU, MODNO, PRGNO, GONDERIMDURUM, HATA FROM TBLEPOSTALOG"_s),
                ElementsAre(u"ayse@ornek.example|c@ornek.example|Ücret pusulası|301|24|1|NULL"));
    Json told = host.notifications.at(0);
    // The GUID can't be predicted, so it is removed before the comparison.
    told.erase("MESSAGEGUID");
    EXPECT_EQ(told.dump(),
              R"({"ID":0,"TITLE":"E-posta gönderildi",)"
              R"("MESSAGE":"Ücret pusulası\r\na@ornek.example; b@ornek.example;","TYPE":205,)"
              R"("RELEASEDATE":"2023-05-31 09:00:00","SSOUSERID":7,"COMPANY":"","YUZONOTIFICATIONID":0,)"
              R"("EXTERNALID":0,"SILENT":false,"RECIPENTS":[{"ID":0,"NOTIFICATIONID":0,"SSOUSERID":7,"BRANCHCODE":0}],)"
              R"("ATTACMENTS":[],"EXTERNALOBJECT":null})");
}

TEST_F(Mail, BatchResultsShowFailuresFirst) {
    // Sent before the batch is opened, so it must be missing from the four results, but it counts
    // for the server and the notifications.
    EXPECT_TRUE(Send(u"once@ornek.example"_s));
    // Runs when the script closes the batch. The window puts the two failures on top: first the
    // address the server refused, then the mail whose attachment couldn't be read.
    user.Form([](TForm& form) {
        auto& results = dynamic_cast<TMailResultsWindow&>(form);
        KeepPicture(form, "mail_results");
        ASSERT_EQ(results.Liste->Count(), 4);
        EXPECT_EQ(results.Ozet->Caption(), u"2 e-posta gönderildi, 2 e-posta gönderilemedi.");
        EXPECT_EQ(results.Liste->Item(0)->SubItem(0), u"yok@ornek.example");
        EXPECT_THAT(results.Ayrinti->Text().toStdString(), HasSubstr("550 <yok@ornek.example>"));
        Press("Down");
        EXPECT_THAT(results.Ayrinti->Text().toStdString(), HasSubstr("Ek dosya okunamadı: /yok/bordro.pdf"));
        Press("Return");
        EXPECT_EQ(form.ModalResult, mrOk);
    });
    // The batch is opened again before each mail in the loop and closed twice at the end. Neither
    // may lose results or show a second window.
    script->ExecuteStatement(
        uR"vb(
        Set posta = ZelvarCore.ZelLibEMail
        posta.TopluEpostaIcinOturumAc
        For Each kime In Array("sukru.isik", "yok", "gulsen.cagdas")
            posta.TopluEpostaIcinOturumAc
            sonuc = sonuc & posta.EPostaGonder(kime & "@ornek.example", "", "Mayıs 2023 ücret pusulanız", "Ekte.", "")
        Next
        sonuc = sonuc & posta.EPostaGonder("ali@ornek.example", "", "Mayıs 2023 ücret pusulanız", "", "/yok/bordro.pdf")
        posta.TopluEpostaIcinOturumKapat
        posta.TopluEpostaIcinOturumKapat)vb"_s);
    EXPECT_EQ(Value(u"sonuc"_s), u"TrueFalseTrueFalse");
    // The early mail and two of the batch; the refused address and the unreadable file account for
    // the others.
    EXPECT_EQ(server.Mails().size(), 3u);
    EXPECT_THAT(Rows(u"SELECT KIME FROM TBLEPOSTALOG WHERE GONDERIMDURUM='0' AND HATA IS NOT NULL"_s),
                ElementsAre(u"yok@ornek.example", u"ali@ornek.example"));
    // Index 2 is the refused mail, after the early one and the first of the batch.
    EXPECT_EQ(host.notifications.at(2)["TITLE"], "E-posta gönderilemedi");
    EXPECT_THAT(host.notifications.at(2)["MESSAGE"].get<std::string>(),
                testing::AllOf(HasSubstr("\r\nyok@ornek.example\r\n"), HasSubstr("550 <yok@ornek.example>")));
}

TEST_F(Mail, FailedScriptStillShowsResultsOfItsBatch) {
    EXPECT_THROW(script->ExecuteStatement(uR"vb(
        Set posta = ZelvarCore.ZelLibEMail : posta.TopluEpostaIcinOturumAc
        posta.EPostaGonder "a@ornek.example", "", "Konu", "Metin", ""
        x = 1 / 0)vb"_s),
                 Exception);
    int shown = 0;
    user.Form([&](TForm& form) { shown = dynamic_cast<TMailResultsWindow&>(form).Liste->Count(); });
    // The division by zero kept the script from closing its batch, so the results appear only when
    // the script object is destroyed. The handler must be in place by then.
    script.reset();
    EXPECT_EQ(shown, 1);
}

TEST_F(Mail, IsNotSentWithoutRecipientOrServer) {
    // A copy alone isn't enough: without a main recipient nothing is sent.
    EXPECT_FALSE(Send({}, u"a@ornek.example"_s));
    company->SetEPosta_Uygulamasi(u'H');
    EXPECT_FALSE(Send(u"a@ornek.example"_s));
    EXPECT_THAT(host.notifications, IsEmpty());

    company->SetEPosta_Uygulamasi(u'E');
    company->SetSMTPServerName({});
    // The list has 30 times 16, so 480 characters, of which the log keeps 255. The single row also
    // shows that the two earlier refusals weren't logged.
    EXPECT_FALSE(Send(u"a@ornek.example;"_s.repeated(30)));
    EXPECT_THAT(Rows(u"SELECT LEN(KIME), HATA FROM TBLEPOSTALOG"_s),
                ElementsAre(u"255|İşyerinin e-posta sunucusu tanımlı değil. Sistem yöneticinize başvurunuz."));
    EXPECT_THAT(server.Mails(), IsEmpty());
}

TEST_F(Mail, SenderIsGivenUserOrAddress) {
    // User 12 has an address and sends under the user's own name. In the next call the given
    // address takes precedence and stands without a name.
    EXPECT_TRUE(Send(u"x@ornek.example"_s, {}, 12));
    EXPECT_TRUE(Send(u"x@ornek.example"_s, {}, 12, u"bordro@ornek.example"_s));
    user.Box(mrOk);
    // User 13 has no address. After the warning the login name of the server, now an address
    // itself, is used with the user's name.
    company->SetSMTPUserName(u"ik@ornek.example"_s);
    EXPECT_TRUE(Send(u"x@ornek.example"_s, {}, 13));
    EXPECT_THAT(user.Shown,
                ElementsAre(u"Gönderen kullanıcının e-posta adresi tanımlı değil. Sistem yöneticinize başvurunuz."));
    QStringList senders;
    for (HeardMail mail : server.Mails()) senders += mail.Headers[u"from"_s];
    EXPECT_THAT(senders, ElementsAre(u"A <a@ornek.example>", u"bordro@ornek.example", u"ADRESSİZ <ik@ornek.example>"));
}

TEST_F(Mail, ScriptGetsErrorOfMailLibrary) {
    OfferedLibrary library(u"Mervost.DLL"_s);
    // Once the library is offered, mail goes through it, and without the export EPostaGonder the
    // mail fails without an exception.
    EXPECT_FALSE(Send(u"a@ornek.example"_s));
    library.Export<EPostaGonderExport>("EPostaGonder", [](auto...) -> bool { throw Exception(u"Bozuk"_s); });
    script->ExecuteStatement(
        uR"vb(On Error Resume Next
        ZelvarCore.ZelLibEMail.EPostaGonder "a@ornek.example", "", "", "", ""
        hata = Err.Description)vb"_s);
    EXPECT_THAT(Value(u"hata"_s).toStdString(),
                testing::AllOf(testing::StartsWith("Zelvar Eposta\r\nBozuk"), HasSubstr("Mervost.DLL")));
    // The cursor must be restored even though the library threw.
    EXPECT_EQ(Screen().Cursor(), TControl::crDefault);
}

TEST_F(Mail, ReadsContactsToNotifyOfOperation) {
    // The empty entry and the users who yield no address are left out of the recipients. The list
    // of phone numbers instead keeps an empty place for user 13.
    Sql(u"INSERT INTO KULEMAIL (ISLEMTIPI, EMAILKULID, CCMAILKULID, SMSKULID, NOTIF_SSO_USERID) "
        "VALUES ('F', '12;;13;99;15;', '2', '12;13;15', '9;11')"_s);
    TMailList list;
    GetIslemTipiMailList(icitPersonelIseGiris, list);
    EXPECT_THAT(
        (QStringList{list.ToAdr, list.CCAdr, list.PhoneNumber, list.SSOUserID}),
        ElementsAre(u"a@ornek.example;b@ornek.example;", u"ayse@ornek.example", u"05320000012;;05320000015", u"9;11"));
    // No row exists for this operation. The list from the first call is reused, so its old
    // contents must be cleared.
    GetIslemTipiMailList(icitPersonelBordro, list);
    EXPECT_TRUE((list.ToAdr + list.CCAdr + list.PhoneNumber + list.SSOUserID).isEmpty());
    // An entry that isn't a plain number raises an error.
    EXPECT_THROW(ExpandUserIdList(u"12 OR 1=1;"_s, false), EConvertError);
}

TEST_F(Mail, NotificationCarriesLinkAndRefusesLargeFile) {
    TZelFormLink link;
    link.ModulNo = 30;
    link.ProgramNo = 13;
    link.AddControl(u"SICILNO"_s, u"1001"_s);
    // Without a recipient nothing is sent, and a recipient that isn't a number raises an error, so
    // only the third call reaches the host. Its empty title becomes "Bildirim".
    SendNotification(u"Kimse"_s, {}, {}, UserNotification);
    EXPECT_THROW(SendNotification({}, {}, u"ali"_s, UserNotification), EConvertError);
    SendNotification({}, u"Bakın"_s, u"9"_s, UserNotification, &link);

    ASSERT_EQ(host.notifications.size(), 1u);
    EXPECT_EQ(host.notifications[0]["TITLE"], "Bildirim");
    const Json attached = host.notifications[0]["ATTACMENTS"].at(0);
    EXPECT_EQ(attached["FILETYPE"], ".zelvarLnk");
    // The link travels as an attachment: its JSON and a line end, in Base64.
    EXPECT_EQ(QByteArray::fromBase64(attached["Base64Data"].get<QString>().toLatin1()),
              link.ToJsonFull().toLatin1() + "\r\n");

    TNotificationAttachment file;
    // The limit is 5 * 1024 * 1024 = 5242880 bytes, which is still accepted. One byte more is
    // refused, and Data is then empty, so the file accepted before is gone too.
    file.InsertFile(WriteFile(u"tam.bin"_s, QByteArray(5242880, 'x')), Binaryfile);
    EXPECT_THAT([&] { file.InsertFile(WriteFile(u"fazla.bin"_s, QByteArray(5242881, 'x')), Binaryfile); },
                ThrowsMessage<Exception>(HasSubstr("5 MB")));
    EXPECT_TRUE(file.Data.isEmpty());
}

TEST_F(MailWithConsents, RefusalWinsAndExpiredConsentDoesNotCount) {
    const std::tuple<QString, bool, bool> cases[] = {
        // address, whether it is permitted, and whether it still is if a consent record is required
        {u"iki1@x"_s, false, false}, {u"iki2@x"_s, false, false},    {u"ALI@X"_s, false, false},
        {u"dun@x"_s, false, false},  {u"yeni@x"_s, true, true},      {u"evet@x"_s, true, true},
        {u"eski@x"_s, true, false},  {u"kayitsiz@x"_s, true, false},
    };
    // An address is permitted if the check returns it unchanged.
    const auto isPermitted = [](const QString& to) { return CheckKvkkIzin(to, {}, {}, {}, {}).To == to; };
    // A refusal outweighs an agreement for iki1@x, and ALI@X matches in spite of its case. An
    // expired agreement blocks dun@x, but an expired refusal no longer blocks eski@x.
    for (const auto& [to, usually, _] : cases) EXPECT_EQ(isPermitted(to), usually) << to.toStdString();
    company->PrgParam()->AddPrgItem(u"KVKK"_s, u"ILETISIM_IZNI_ZORUNLU"_s, {});
    // Now an address needs a valid agreement, so eski@x and the unrecorded kayitsiz@x are refused
    // as well.
    for (const auto& [to, _, strictly] : cases) EXPECT_EQ(isPermitted(to), strictly) << to.toStdString();
    // Switches the check off altogether, even with the stricter parameter still set.
    Sql(u"UPDATE KVKKPARAM SET EPOSTAIZIN='H'"_s);
    EXPECT_TRUE(isPermitted(u"iki1@x"_s));
}

TEST_F(MailWithConsents, WithholdsMailFromAddressesWithoutConsent) {
    user.Box(mrOk);
    // The copies are separated by a blank instead of a semicolon. As ali@x stands in both lists,
    // it is reported and logged twice, and the others still get the mail.
    EXPECT_TRUE(Send(u"ali@x;evet@x"_s, u"yeni@x ali@x"_s));
    EXPECT_THAT(user.Shown.at(0).toStdString(),
                testing::EndsWith("e-posta gönderilmeyecek, çünkü adres sahiplerinin izni yok :\r\nali@x;ali@x"));
    Sql(u"UPDATE KVKKPARAM SET EPOSTAUYARI='H'"_s);
    // With warnings off no box is shown. The only main recipient is withheld, so the permitted
    // copy gets nothing either.
    EXPECT_FALSE(Send(u"dun@x"_s, u"evet@x"_s));
    // Addresses in notations that the filter can't read get no mail.
    EXPECT_FALSE(Send(u"evet@x,ali@x"_s));
    EXPECT_FALSE(Send(u"<ali@x>"_s));

    ASSERT_EQ(server.Mails().size(), 1u);
    EXPECT_THAT(server.Mails()[0].Recipients, ElementsAre(u"evet@x", u"yeni@x"));
    EXPECT_THAT(Rows(u"SELECT KIME, GONDERIMDURUM FROM TBLEPOSTALOG WHERE HATA='Gönderim izni yok'"_s),
                ElementsAre(u"ali@x|0", u"ali@x|0", u"dun@x|0"));
}
