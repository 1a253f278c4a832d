/*
 * Tests text messages from script or bridge object through to the SOAP service and the tables
 * SMSMAS, SMSTRA and SMSLOG. The fixture runs a local encrypted server that plays the service, and
 * its answers depend on the message text and a few flags. Sending logs in, sends one request per
 * message and logs out, while the outcome of each message is recorded. Tests compare the requests
 * heard with the stored rows, since a message can be sent but not recorded, or the reverse. The
 * last tests cover progress reports, answer records and date masks.
 */
#include <atomic>

#include "framework/data/conn_transactions.h"
#include "framework/foundation/folders.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/scramblers.h"
#include "framework/messaging/service_dates.h"
#include "framework/messaging/sms_kopru.h"
#include "framework/messaging/sms_sending_form.h"
#include "framework/messaging/tests/messaging_company.h"
#include "framework/services/program_parameters.h"
#include "platform/controls/standard.h"
#include "platform/services/settings_registry.h"
#include "platform/web/trusted_certificate.h"
#include "tests/support/local_http_server.h"

using testing::AllOf;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::StartsWith;
using testing::ThrowsMessage;

namespace {

// The service refuses a message that says "ret", breaks down once at one that says "arıza", and numbers the others
// from 101.
struct Sms : MessagingCompany {
    // The server is already running here, since members are created before the constructor body,
    // so its address can be stored.
    Sms() {
        SetService(u"SmsSunucusu"_s, service.Host());
        SetService(u"SmsAdAlani"_s, u"http://posta.example"_s);
        ZelPrgParams account(piSMS);
        // Administrator rights are held only while the account is saved, so the tests themselves
        // run as an ordinary user. The password is stored scrambled, and the login request must
        // contain it in plain form.
        company->SetAdminMi(true);
        account.SaveParam(u"SMSUSERNAME"_s, u"ornek"_s);
        account.SaveParam(u"PASSWORD"_s, ScrambleTextDir(u"gizli&şifre"_s, true));
        account.SaveParam(u"DEFAULTORIGINATOR"_s, u"ORNEK GIDA"_s);
        account.SaveParam(u"MSISDN"_s, u"8501112233"_s);
        company->SetAdminMi(false);
    }

    static void SetService(const QString& name, const QString& value) {
        RegistryKey::Create(RegistryRoot::Machine, SuiteRegistryKey.toString()).WriteText(name, value);
    }

    // Imitates the service by operation name, and for sending by message text. An operation
    // without a branch of its own is treated as a message to send.
    HttpResponse Answer(const HeardRequest& request) {
        const QString operation = request.Operation();
        const auto result = [&](const QString& value, const QString& more = {}) {
            return SoapAnswer(u"<%1Response><%1Result>%2</%1Result>%3</%1Response>"_s.arg(operation, value, more));
        };
        const QString text = request.Value(u"Message");
        // The session ID is sent even when the login is refused, so the client has to look at the
        // result and not at the ID.
        if (operation == u"Login") return result(knowsLogin ? u"true"_s : u"false"_s, u"<sessionID>S-1</sessionID>"_s);
        if (operation == u"Logout") return logsOut ? result(u"true"_s) : SoapFaultAnswer(u"Oturum yok"_s);
        if (operation == u"getSMSCredit") return result(u"250"_s);
        // The report mixes IDs as number and as text, empty and zero IDs, an unreadable date and
        // an empty one, so that matching and storing are tested with each.
        if (operation == u"getSMSResult")
            return result(
                uR"([{"queueId":101,"status":-1,"deliveryDate":"2023-05-31 09:12'"},
                {"queueId":"102","status":2},{"queueId":"","status":1},{"queueId":0,"status":1},
                {"queueId":103,"status":-10,"deliveryDate":""}])"_s);
        if (text == u"ret") return result(uR"({"error":"7","message":"Numara geçersiz"})"_s);
        if (text == u"boş") return result({});
        // exchange returns the old value: the first such message finds false and gets the fault, a
        // repeated one finds true and goes on to be numbered.
        if (text == u"arıza" && !hasFailed.exchange(true)) return SoapFaultAnswer(u"Bakım var"_s);
        // The counter starts at 100 and rises only for accepted messages, so refused ones leave no
        // gap.
        return result(uR"({"error":"","message":"Tamam","queueId":%1,"messageCount":1})"_s.arg(++queue));
    }

    // Collects what the service was asked to send, including messages it then refused, in order of
    // arrival.
    QStringList SentValues(QStringView element) const {
        QStringList values;
        for (const HeardRequest& request : service.Requests())
            if (request.Operation() == u"sendSMS") values += request.Value(element);
        return values;
    }
    QStringList Operations() const {
        QStringList operations;
        for (const HeardRequest& request : service.Requests()) operations += request.Operation();
        return operations;
    }
    // Opens a message session for today and adds the texts with order numbers from 1, all to the
    // same phone number. Nothing is sent yet.
    static std::unique_ptr<SMSKopru> CreateBridge(const QStringList& texts) {
        auto bridge = std::make_unique<SMSKopru>(301, 24, u"R"_s);
        bridge->yeniMesajOturumu(Today());
        for (int order = 1; const QString& text : texts) bridge->MesajEkle(text, u"5321234567"_s, order++, {}, {});
        return bridge;
    }

    // The flags and the counter stand before the server because its handler uses them: they exist
    // before the first request and outlive the server. The flags are atomic since a test changes
    // them while the server is running.
    std::atomic<bool> knowsLogin = true, logsOut = true, hasFailed = false;
    int queue = 100;
    const TrustedCertificate trusted{LocalServer::Certificate()};
    const LocalHttpServer service{[this](const HeardRequest& request) { return Answer(request); },
                                  LocalHttpServer::Enciphered};
};

}  // namespace

TEST_F(Sms, ScriptSendsAndRecordsMessages) {
    // The five messages are an accepted one, a refused one, one without text, one without a number
    // and another accepted one. The third and fourth are skipped without a request, which leaves
    // three sendSMS calls within one login.
    script->ExecuteStatement(
        uR"vb(
        Set sms = ZelvarCore.ZelLibSMS("MAAS", Date, Date + 1)
        sms.MesajEkle "Maaşınız yattı <1> & 'iyi' günler", "05321234567", "1001", "ŞÜKRÜ D'IŞIK"
        sms.MesajEkle "ret", "+905321234567", "1002", String(60, "ğ")
        sms.MesajEkle "", "05321234567", "", ""
        sms.MesajEkle "numarasız", "", "", ""
        sms.MesajEkle "üç", "0532 123 45 67", "1003", ""
        sms.MesajlariYolla)vb"_s);

    EXPECT_THAT(Operations(), ElementsAre(u"Login", u"sendSMS", u"sendSMS", u"sendSMS", u"Logout"));
    std::vector<HeardRequest> heard = service.Requests();
    EXPECT_EQ(heard.at(0).Path, u"/earchive/PostboxService.asmx");
    EXPECT_EQ(heard[0].Value(u"passWord"), u"gizli&şifre");
    EXPECT_EQ(heard.at(1).Headers[u"soapaction"_s], u"\"http://posta.example/sendSMS\"");
    // Angle brackets and the ampersand in the text must be escaped or they would break the XML;
    // the apostrophes stay as they are.
    EXPECT_THAT(heard[1].Body.toStdString(),
                HasSubstr(R"(<sendSMS xmlns="http://posta.example"><sessionID>S-1</sessionID>)"
                          "<originator>ORNEK GIDA</originator><msisdn>8501112233</msisdn>"
                          "<GSMNumber>5321234567</GSMNumber><Message>Maaşınız yattı &lt;1&gt; &amp; 'iyi' günler"
                          "</Message><date/></sendSMS>"));

    EXPECT_THAT(
        Rows(u"SELECT ISYERI, DURUM, GONDERILECEKTARIH, GONDEREN, PACKAGEUSERNAME, YEDEK9, REFERANS FROM SMSMAS"_s),
        ElementsAre(u"01|0|NULL|ORNEK GIDA|ornek|S-1|"
                    "<MODULNO>301</MODULNO><PROGNO>24</PROGNO><REFKOD>MAAS</REFKOD>"));
    // Skipped messages still use up their order numbers, hence 1, 2 and 5. The name of 60 letters
    // is cut to 50, and an empty one is stored as null. Numbers are stored with the prefix 0090
    // but sent without it. The refused message keeps its error code and has queue ID 0.
    EXPECT_THAT(Rows(u"SELECT T.ISYERI, SIRANO, KOD, LEN(ISIM), TELNO, T.DURUM, ERRORCODE, QUEUEID FROM SMSTRA T "
                     "JOIN SMSMAS M ON M.INCKEYNO = T.MASINCKEYNO JOIN SMSLOG L ON L.TRAINCKEYNO = T.INCKEYNO"_s),
                ElementsAre(u"01|1|1001|12|00905321234567|1|NULL|101", u"01|2|1002|50|00905321234567|0|7|0",
                            u"01|5|1003|NULL|00905321234567|1|NULL|102"));
}

TEST_F(Sms, TooLongNumberIsNotCutToAnotherNumber) {
    // Separators are dropped, and the prefixes 0, 0090 and +90 are removed where ten digits
    // remain. "9051234567" already has ten digits, so its leading 90 is not a country code. "0532
    // 123 45 678" has one digit too many and keeps all twelve, because cutting it would reach
    // somebody else.
    const std::pair<QString, QString> cases[] = {
        {u"(0532) 123-45-67"_s, u"5321234567"_s},
        {u"0090 532 123 45 67"_s, u"5321234567"_s},
        {u"+90 (0532) 1234567"_s, u"5321234567"_s},
        {u"9051234567"_s, u"9051234567"_s},
        {u"1234"_s, u"1234"_s},
        {u"+49 1532 1234567"_s, u"4915321234567"_s},
        {u"0532 123 45 678"_s, u"053212345678"_s},
    };
    const auto bridge = CreateBridge({});
    QStringList wanted;
    for (const auto& [typed, number] : cases) {
        bridge->MesajEkle(u"a"_s, typed, 1, {}, {});
        wanted += number;
    }
    // With false as the second argument nothing is recorded, as the empty tables below show, but
    // there is still an answer for each message.
    bridge->MesajlariGonder(false, false, false);
    EXPECT_EQ(SentValues(u"GSMNumber"), wanted);
    EXPECT_EQ(bridge->Answers().size(), std::size(cases));
    EXPECT_THAT(Rows(u"SELECT 1 FROM SMSMAS UNION ALL SELECT 1 FROM SMSLOG"_s), IsEmpty());
}

TEST_F(Sms, LaterSendDateIsPassedToService) {
    // "bekleyen" is added but never sent: TekMesajYolla sends only its own message and leaves the
    // waiting ones alone.
    script->ExecuteStatement(
        uR"vb(
        Set sms = ZelvarCore.ZelLibSMS("A", Date, Date)
        sms.MesajEkle "bekleyen", "5321234567", "", ""
        sms.TekMesajYolla "B", #2023-05-31 17:30:45#, Date, "akşam", "5321234567", "", ""
        sms.TekMesajYolla "C", Date - 3, Date, "hemen", "5321234567", "", "")vb"_s);
    EXPECT_THAT(SentValues(u"Message"), ElementsAre(u"akşam", u"hemen"));
    // A moment after the frozen 9:00 is passed on without its seconds. One three days ago is left
    // empty.
    EXPECT_THAT(SentValues(u"date"), ElementsAre(u"2023-05-31 17:30", u""));
    // The given end date is midnight of the same day, which lies before 17:30:45, so the end is
    // raised to the send time.
    EXPECT_THAT(Rows(u"SELECT COUNT(*) FROM SMSMAS WHERE GONDERILECEKTARIH = '2023-05-31 17:30:45' AND "
                     "SONTARIH = GONDERILECEKTARIH"_s),
                ElementsAre(u"1"));
}

TEST_F(Sms, RetryAfterFailureSendsNoMessageTwice) {
    // The first run stops at the failing second message, so "üç" isn't tried. The second run goes
    // on from the failed one and doesn't repeat "bir".
    script->ExecuteStatement(
        uR"vb(
        Set sms = ZelvarCore.ZelLibSMS("A", Date, Date)
        For Each metin In Array("bir", "arıza", "üç") : sms.MesajEkle metin, "5321234567", "", "" : Next
        ilk = sms.MesajlariYollaHataMetni
        ikinci = sms.MesajlariYollaHataMetni
        sms.MesajEkle "dört", "5321234567", "", ""
        sms.MesajlariYolla
        sms.MesajlariYolla)vb"_s);
    EXPECT_THAT(Value(u"ilk"_s).toStdString(),
                AllOf(StartsWith("Mesaj gönderimi başarısız.\r\nMesajlar Yuzo Servise'e iletilemedi. "),
                      testing::EndsWith("Mesajlar Yuzo Servis'e iletilemedi. Bakım var")));
    EXPECT_EQ(Value(u"ikinci"_s), u"");
    EXPECT_THAT(SentValues(u"Message"), ElementsAre(u"bir", u"arıza", u"arıza", u"üç", u"dört"));
    // After a completed run the numbering starts again, so "dört" has number 1.
    EXPECT_THAT(Rows(u"SELECT MESAJ, SIRANO FROM SMSTRA WHERE DURUM = 1"_s),
                ElementsAre(u"bir|1", u"arıza|2", u"üç|3", u"dört|1"));
    // The last call finds nothing left to send and doesn't even log in, so there are three logins
    // for four calls.
    EXPECT_EQ(Operations().count(u"Login"), 3);
}

TEST_F(Sms, ScriptGetsErrorTextOfEachFailure) {
    // Puts the text into a script call that returns the error text, which is empty on success.
    const auto failure = [&](const QString& text) {
        return Value(
                   uR"vb(ZelvarCore.ZelLibSMS("A", Date, Date).TekMesajYollaHataMetni( _
                           "B", Date, Date, "%1", "5321234567", "", ""))vb"_s.arg(text))
            .toStdString();
    };
    EXPECT_EQ(failure(u"ret"_s), "Mesaj gönderimi başarısız.\r\n5321234567: Numara geçersiz (7)");
    EXPECT_THAT(failure(u"boş"_s), HasSubstr("yanıt vermedi"));
    // The flag stays off from here on. A failed logout is no failure of sending, because the
    // message has been accepted by then.
    logsOut = false;
    EXPECT_EQ(failure(u"iyi"_s), "");

    knowsLogin = false;
    EXPECT_THAT(failure(u"girişsiz"_s), HasSubstr("şifreyi kabul etmedi"));
    SetService(u"SmsSunucusu"_s, {});
    EXPECT_THAT(failure(u"adressiz"_s), HasSubstr("tanımlı değil"));
    // Without a login or a server address no message is sent, and no row is written for it either:
    // the last two attempts appear in neither list.
    EXPECT_THAT(SentValues(u"Message"), ElementsAre(u"ret", u"boş", u"iyi"));
    EXPECT_THAT(Rows(u"SELECT DURUM FROM SMSTRA"_s), ElementsAre(u"0", u"0", u"1"));
}

TEST_F(Sms, IsNotSentWhenItCannotBeRecorded) {
    {
        TXQuery query(nullptr);
        query.OpenForTestConnection();
        // The transaction ends without being committed, so the record disappears with it although
        // the service has already received "a".
        const ConnTransaction undone;
        CreateBridge({u"a"_s})->MesajlariGonder(true, true, false);
    }
    EXPECT_THAT(Rows(u"SELECT 1 FROM SMSMAS"_s), IsEmpty());

    Sql(u"INSERT INTO SMSTRA (INCKEYNO) VALUES (9223372036854775807)"_s);  // the highest key: the next insert fails
    // The details can't be stored, so the message is held back and its SMSMAS row is undone too.
    // "b" therefore doesn't appear among the sent texts below.
    EXPECT_THAT([] { CreateBridge({u"b"_s})->MesajlariGonder(false, true, false); },
                ThrowsMessage<EZelvarWarning>(StartsWith("Hata oluştu SMSTra before post işlemi")));
    EXPECT_THAT(Rows(u"SELECT 1 FROM SMSMAS"_s), IsEmpty());
    EXPECT_THAT(SentValues(u"Message"), ElementsAre(u"a"));
}

TEST_F(Sms, DeliveryStateIsStoredWithItsMessage) {
    // The accepted messages get 101 to 104 in turn, and "ret" gets no number.
    const auto bridge = CreateBridge({u"a"_s, u"ret"_s, u"b"_s, u"c"_s, u"d"_s});
    bridge->MesajlariGonder(false, true, false);
    QString progress;
    bridge->OnUpdatingMessage = [&](int updated, int all) { progress += u"%1/%2 "_s.arg(updated).arg(all); };
    bridge->MesajDurumSorgulaEx(Today() - 1, Today() + 1);

    // The refused message has queue ID 0, and the reports with an empty or zero ID must not be
    // matched to it. The unreadable date is stored as text, apostrophe included. State 2 leaves
    // "b" at 1, and "d" has no report and stays as it was.
    EXPECT_THAT(Rows(u"SELECT DURUM, ILETILMETARIHI FROM SMSTRA"_s),
                ElementsAre(u"-1|2023-05-31 09:12'", u"0|NULL", u"1|NULL", u"-10|NULL", u"1|NULL"));
    EXPECT_EQ(progress, u"1/5 2/5 3/5 4/5 ");
    // Index 8 follows from login, five messages and logout, which are 0 to 6, and the second login
    // at 7.
    const HeardRequest asked = service.Requests().at(8);
    EXPECT_EQ(asked.Value(u"startDate") + u' ' + asked.Value(u"endDate"), u"2023-05-30 2023-06-01");
}

TEST_F(Sms, TestCustomerUsesTestServiceInTestDomain) {
    SetService(u"SmsTestSunucusu"_s, u"127.0.0.1:1"_s);
    SetService(u"SmsTestMusterisi"_s, u"42"_s);
    SetService(u"SmsTestEtkiAlani"_s, u"YAZILIM"_s);
    company->SetCustomerId(u"42"_s);
    // The customer number alone isn't enough: outside the test domain the ordinary service is
    // asked.
    EXPECT_EQ(CreateBridge({})->KontorSayisiAl(), 250);
    EXPECT_THAT(Operations(), ElementsAre(u"Login", u"getSMSCredit", u"Logout"));

    // Now both conditions hold, and the domain is compared without regard to case. The test
    // address has no listener, so the connection error proves that it was used.
    qputenv("USERDOMAIN", "yazilim");
    EXPECT_THAT([] { CreateBridge({})->KontorSayisiAl(); },
                ThrowsMessage<Exception>(StartsWith("Kredi bilgileri sorgulama sırasında hata oluştu.\r\n"
                                                    "e-Yuzo Web Servisi ile bağlantı kurulamadı.\r\n")));
    // The variable belongs to the whole process and would otherwise affect later tests.
    qunsetenv("USERDOMAIN");
}

TEST_F(Sms, ReportsProgressOfSending) {
    SMS3Bridge client;
    std::vector<int> told;
    client.OnMessageSending = [&](int underWay, int) { told.push_back(underWay); };
    // Five messages in buckets of 2 make steps of 2, 2 and 1. The callback is told the running
    // total, so the last value is 5 and not 6.
    client.WriteMessage({2, std::vector<TSMSBucketElement>(5)}, {}, {});
    EXPECT_THAT(told, ElementsAre(2, 4, 5));

    const int forms = Screen().FormCount();
    CreateBridge({u"a"_s})->MesajlariGonder(false, false, true);
    // The progress window opened for sending must be gone afterwards, so the number of forms is
    // unchanged.
    EXPECT_EQ(Screen().FormCount(), forms);

    const auto window = TfrmSMSSending::Open(1250);
    window->SendMessage(1249, 1250);
    EXPECT_EQ(window->lblSending->Caption(), u"Mesaj(lar) gönderiliyor...  1249/1250");
    KeepPicture(*window, "sms_sending");
}

TEST(SmsRecords, SingleDeliveryReportUsesReasonAsCode) {
    // The reason comes as text and becomes the numeric response code, while the whole answer is
    // kept as the response text with its quotes escaped.
    const QString text = uR"({"reason":"17","queueId":5})"_s;
    const TSMSReportData record = TSMSResponseDataFactory::GetSMSReportData(text);
    EXPECT_EQ(record.QueueId, 5);
    EXPECT_EQ(record.ToAsJson(), uR"({"ResponseText":"{\"reason\":\"17\",\"queueId\":5}","ResponseCode":17})"_s);
}

TEST(ServiceDates, AreParsedByMask) {
    // Two-digit years depend on the current date, so the clock is fixed: 23 becomes 2023, but 99
    // becomes 1999.
    const FrozenClock clock(EncodeDate(2023, 5, 31));
    // Day and month names are read in Turkish, both full and shortened. "05:10 pm" becomes 17:10,
    // while "12 p" is noon and stays 12.
    const std::tuple<QString, QString, QString> cases[] = {
        {u"yyyy-mm-ddThh:nn:ss"_s, u"2023-05-31T17:30:45"_s, u"2023-05-31T17:30:45"_s},
        {u"dddd dd mmmm yy hh:nn ampm"_s, u"Cumartesi 01 Nisan 23 05:10 pm"_s, u"2023-04-01T17:10:00"_s},
        {u"dd-mmm-yy hh ap"_s, u"28-Şub-99 12 p"_s, u"1999-02-28T12:00:00"_s},
    };
    for (const auto& [mask, text, moment] : cases)
        EXPECT_EQ(FormatIsoDateTime(ParseDateTimeByMask(mask, text)), moment);
    // A month of 13 or an hour of 25 gives 0 instead of an exception, so callers have to test for
    // it.
    EXPECT_EQ(ParseDateTimeByMask(u"yyyy-mm-dd"_s, u"2023-13-01"_s), 0);
    EXPECT_EQ(ParseDateTimeByMask(u"yyyy-mm-dd hh"_s, u"2023-12-01 25"_s), 0);
}
