/*
 * Sends bank orders to a local server or to fake components and checks the request that arrives,
 * the row in ONLINEBANKLOG and the words shown to the clerk. Tests of the payment run go through
 * the windows: OpenOnlineOrder fills in the form and opens the online window, then Send confirms,
 * logs in and clicks. RunOrder skips these windows and hands a packet to RunBankProcess, which
 * suits the many formats near the end. Answers for boxes and forms must be queued in `User` before
 * the action that opens them. `answer_` and `serve_` decide what the bank replies.
 */
#include <QScopedValueRollback>
#include <list>
#include <QThread>

#include "framework/data/sql.h"
#include "framework/controls/db_date_time.h"
#include "framework/controls/key_edit.h"
#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_edit.h"
#include "framework/foundation/scramblers.h"
#include "framework/foundation/folders.h"
#include "module/banks/online/frm_dis_login.h"
#include "module/banks/online/frm_personel_maas_online.h"
#include "module/banks/online/frm_wait_window.h"
#include "module/banks/runs/banka_text_olustur.h"
#include "module/banks/tests/bank_desktop.h"
#include "platform/controls/dialogs.h"
#include "platform/controls/memo.h"
#include "platform/controls/standard.h"
#include "platform/services/settings_registry.h"
#include "platform/web/trusted_certificate.h"
#include "tests/support/local_http_server.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

namespace {

// Writes XML in a short form: "A(B=1 C=)" stands for <A><B>1</B><C/></A>. Xml converts it back, if no text contains a
// blank.
QString Brief(const XmlElement& element) {
    QStringList children;
    for (const XmlElement& child : element.Children()) children.append(Brief(child));
    // Attributes are dropped, and so is text that stands beside child elements, so a comparison in
    // the short form does not cover them.
    return element.Name() + (children.isEmpty() ? u'=' + element.Text() : QString(u'(' + children.join(u' ') + u')'));
}
std::string Brief(const QString& xml) { return Brief(XmlDocument::Parse(xml).Root()).toStdString(); }

// Reads three kinds of tokens: "A(" opens an element, "B=1" is a whole one, and ")" closes the one
// opened last, whose name comes from `open`. Brackets must therefore balance. A value ends at a
// blank or a closing bracket and goes in unescaped, so entities can be written in the short form.
QString Xml(const char* brief) {
    static const QRegularExpression token(uR"((\w+)\(|(\w+)=([^ )]*)|\))"_s);
    QString xml;
    QStringList open;
    for (const QRegularExpressionMatch& match : token.globalMatch(QString::fromUtf8(brief))) {
        if (match.hasCaptured(1)) open.append(match.captured(1));
        xml += match.hasCaptured(1)   ? u"<%1>"_s.arg(open.last())
               : match.hasCaptured(2) ? u"<%1>%2</%1>"_s.arg(match.captured(2), match.captured(3))
                                      : u"</%1>"_s.arg(open.takeLast());
    }
    return xml;
}

// sourceExp has to fit the order: in InvalidAnswerWarnsThatBankMayHavePaid, the same result with
// TC instead of MO is logged as errResponse.
const QString AcceptedAnswer = Xml("RESULT(errType=errNone sourceExp=MO)");

// Every bank returns `answer_`, either from a local server or from a fake component.
class OnlineBanking : public BankDesktop {
protected:
    OnlineBanking() {
        // Orders to sbAkBank carry this value and the two below as URF: X9 for salaries, C&1 for
        // cheques and O1 for payments. The ampersand shows that the value is escaped on its way
        // into the request.
        Change(u"UPDATE TBLBANKA_SUBE SET S_YEDEK1 = 'X9' WHERE BANKAKODU = '046'"_s);
        Change(Sql(u"INSERT INTO BNKONLINEPRM VALUES (%1, 'TC', 'C&1', NULL), (%1, 'TO', 'O1', NULL)",
                   Company->Isletme_Kodu));
        for (const QString& bank :
             u"Akbank Tekstilbank Denizbank Finansbank FinansbankTemel FinansbankIslem Ziraat"_s.split(u' ')) {
            Set(bank + u"Sunucusu"_s, server_.Host());
            Set(bank + u"AdAlani"_s, u"urn:banka"_s);
            Set(bank + u"Kullanicisi"_s, u"program"_s);
            Set(bank + u"Sifresi"_s, ScrambleTextDir(u"sır"_s, true));
        }
    }
    ~OnlineBanking() override {
        TFrmWaitWindow::CloseCurrent();
        Settle();
    }

    static void Set(const QString& name, const QString& value) {
        RegistryKey::Create(RegistryRoot::Machine, SuiteRegistryKey.toString()).WriteText(name, value);
    }

    void InstallComponents() {
        // Keeps what the program does with a component: a property becomes "name=value" in calls_,
        // and a call becomes its operation and arguments joined by bars. An argument that begins
        // with < goes to document_ instead, where a later one replaces it. CA_Start|||0|0|2 thus
        // stands for the arguments empty, empty, 0, 0 and 2.
        struct Engine : BankEngine {
            explicit Engine(OnlineBanking& test) : test(test) {}
            void Set(const QString& property, const Variant& value) override {
                test.calls_.append(property + u'=' + value.ToText());
            }
            QString Call(const QString& operation, const std::vector<Variant>& arguments) override {
                QStringList plain = {operation};
                for (const Variant& argument : arguments)
                    argument.ToText().startsWith(u'<') ? void(test.document_ = argument.ToText())
                                                       : plain.append(argument.ToText());
                test.calls_.append(plain.join(u'|'));
                return test.answer_;
            }
            OnlineBanking& test;
        };
        for (const QString& name : {u"TEBAllXMLs_d.dll"_s, u"disbankToZelvar.dll"_s, u"DBVB_XCHG_ONLINE.dll"_s})
            components_.emplace_back(name).Export<CreateBankEngineFunction>(
                BankEngineExport, [this](QString) { return std::make_shared<Engine>(*this); });
    }

    // Fills in the login window once it appears, so this must come before the action that opens
    // it. If another form appears, the cast to a reference throws.
    void LogIn() {
        User.Form([](TForm& shown) {
            auto& login = dynamic_cast<TfrmDisLogin&>(shown);
            login.neKulId->SetText(u"ayse"_s);
            login.neSifre->SetText(u"parola1"_s);
            KeepPicture(login, "bank_login");
            ClickOn(*login.btnTamam);
        });
    }
    QString RunOrder(TSupportedBank bank, const char* type, const char* content) {
        // With sbTEB no login window is expected, and a queued answer would wait for a form that
        // does not come.
        if (bank != sbTEB) LogIn();
        BankOrder order{bank, u"<ZELBANKPACKET><PACKETTYPE>%1</PACKETTYPE>%2</ZELBANKPACKET>"_s.arg(
                                  QLatin1StringView(type), Xml(content))};
        return RunBankProcess(order);
    }

    TfrmPersonelMaasOnline& OpenOnlineOrder(const QString& layout, const QString& account = u"0098765"_s,
                                            const QString& bank = u"046"_s) {
        auto& form = Open<TBankaTextOlustur>(79);
        const auto enter = [](TWinControl* edit, const QString& text) {
            edit->SetFocus();
            Press("Ctrl+A");
            Type(text);
            Press("Tab");
        };
        form.OnSorguPCont->SetActivePage(form.genel_kisit);
        enter(form.banka_kodu, bank);
        enter(form.firma_sube_kodu, u"0234"_s);
        enter(form.firma_hesap_kodu, account);
        form.BankList->SetFocus();
        form.BankList->SetItemIndex(form.BankList->Items()->IndexOf(layout));
        Press("Tab");
        if (form.banka_sifresi->Enabled()) enter(form.banka_sifresi, u"paketsifre"_s);
        form.BTEXTQ->FieldByName(u"ODEME_TAR")->SetAsDateTime(EncodeDate(2026, 7, 1));
        User.Box(mrOk);
        ClickOn(*form.RaporBtn1);
        return dynamic_cast<TfrmPersonelMaasOnline&>(*Screen().ActiveForm());
    }
    // Queues the answers in the order in which the program asks: Yes to the confirmation, the
    // login, then OK for as many `messages` as the outcome brings. Yes also accepts the warning
    // about paying twice, so a test that sends again must check that warning itself.
    void Send(TfrmPersonelMaasOnline& window, int messages = 0) {
        User.Box(mrYes);
        LogIn();
        while (messages-- > 0) User.Box(mrOk);
        window.BringToFront();
        ClickOn(*window.btnSenkronize);
    }
    QString LoggedDocument(const QString& column) {
        const QByteArray bytes = Company.Database.Value(u"SELECT %1 FROM ONLINEBANKLOG"_s.arg(column)).ToBytes();
        return QString::fromUtf16(reinterpret_cast<const char16_t*>(bytes.constData()), bytes.size() / 2);
    }
    QString LastRequestValue(QStringView element) { return server_.Requests().back().Value(element); }

    // The date decides which logged orders count as recent: 30 June is the day itself, and 31 May,
    // used below, lies 30 days back, outside two weeks.
    const FrozenClock clock_{EncodeDate(2026, 6, 30)};
    QString answer_ = AcceptedAnswer, document_;
    // The usual result is XML carried as text, so it is escaped. dispatchOnlineProcess puts that
    // text in one more element, and HavaleEftYap takes the XML as it is. Tests may replace this
    // function, since server_ looks it up anew for each request.
    std::function<HttpResponse(const HeardRequest&)> serve_ = [this](const HeardRequest& request) {
        const QString name = request.Operation(), text = answer_.toHtmlEscaped();
        const QString result = name == u"dispatchOnlineProcess" ? u"<islemSonuc>%1</islemSonuc>"_s.arg(text)
                               : name == u"HavaleEftYap"        ? answer_
                                                                : text;
        return SoapAnswer(u"<%1Response><%1Result>%2</%1Result></%1Response>"_s.arg(name, result));
    };
    QStringList calls_;
    std::list<OfferedLibrary> components_;
    const TrustedCertificate trust_{LocalServer::Certificate()};
    // Declared last and so destroyed first, before serve_ and answer_, which its handler uses. The
    // handler goes through serve_ instead of copying it, so a test can change the reply while the
    // server runs.
    LocalHttpServer server_{[this](const HeardRequest& request) { return serve_(request); },
                            LocalHttpServer::Enciphered};
};

TEST_F(OnlineBanking, AkbankGetsThePaymentRunToTheCent) {
    // The third decimal must not reach the bank: 20500.504 is sent as 2050050 hundredths, and the
    // total 3750262 is the sum of that and 1700212.
    Pay(1002, u"20500.504, 0, 0, 0"_s);
    // The branch is sent without leading zeros, so 00144 gives the same 144 as the 0144 of 1001;
    // the firm's 0234 becomes 234.
    UpdateCard(1002, u"SUBE_1='00144'"_s);
    answer_ = Xml("XMLPacket(sonuc=1)");
    auto& window = OpenOnlineOrder(u"Online - Akbank"_s);
    Send(window);
    KeepPicture(window, "online_salaries");
    EXPECT_EQ(server_.Requests().back().Headers.at(u"soapaction"_s),
              u"\"urn:banka/IslemBankaciligi/AkbankAffliateWS_Zelvar/MaasOdemeDosyasi\""_s);
    EXPECT_EQ(
        Brief(LastRequestValue(u"inputString")),
        "XMLPacket(TYPE=MOD URF=X9 MODBaslik(GUID= gecerlilikTarihi=260701 aciklamaKodu=0 subeKodu=234 hesapTipi=000 "
        "hesapNo=0098765 hesapSiraNo=00 gondermeTarihi=260630 meblag=3750262 toplamHareketSayisi=2) MODDetaylar("
        "MODDetay(gecerlilikTarihi=260701 aciklamaKodu=0 subeKodu=144 hesapTipi=000 hesapNo=123456 hesapSiraNo=00 "
        "gondermeTarihi=260630 meblag=1700212 toplamHareketSayisi=00000) "
        "MODDetay(gecerlilikTarihi=260701 aciklamaKodu=0 subeKodu=144 hesapTipi=000 hesapNo=7654321 hesapSiraNo=00 "
        "gondermeTarihi=260630 meblag=2050050 toplamHareketSayisi=00000)))");
    EXPECT_EQ(window.memoResult->Text(), u"MO işlemi başarı ile tamamlandı"_s);
    EXPECT_THAT(Rows(u"SELECT HATATIPKOD FROM ONLINEBANKLOG"_s), ElementsAre(u"errNone"_s));

    // The log now has these salaries as sent, so a second click must warn first. No leaves the
    // number of requests at 1.
    User.Box(mrNo);
    ClickOn(*window.btnSenkronize);
    EXPECT_THAT(User.Shown.last().toStdString(), HasSubstr("iki kez ödenebilir"));
    EXPECT_EQ(server_.Requests().size(), 1u);
}

TEST_F(OnlineBanking, SendingPaymentsAgainWithinTwoWeeksWarnsClerk) {
    Send(OpenOnlineOrder(u"Online - Tekstil Bank"_s, u"77-12"_s));
    const auto warns = [this] {
        auto& window = OpenOnlineOrder(u"Online - Tekstil Bank"_s, u"77-12"_s);
        User.Box(mrNo);
        ClickOn(*window.btnSenkronize);
        return User.Shown.last().contains(u"iki kez ödenebilir");
    };
    // 1002 now gets a different amount. That leaves one payment equal to a logged one, that of
    // 1001, and one that goes to an account paid within two weeks, which the message counts
    // separately.
    Pay(1002, u"100, 0, 0, 0"_s);
    Change(u"UPDATE ONLINEBANKLOG SET ISLETME_KODU = 9"_s);  // sent from another company
    EXPECT_TRUE(warns()) << "the other one would get his salary again";
    EXPECT_THAT(
        User.Shown.last().toStdString(),
        testing::AllOf(HasSubstr("1 tanesi bankaya"), HasSubstr("1 tanesinin gideceği hesaba son iki haftada")));
    // After errSecurity nothing counts as paid, so the clerk may send again without a warning.
    Change(u"UPDATE ONLINEBANKLOG SET HATATIPKOD = 'errSecurity'"_s);
    EXPECT_FALSE(warns());
    // After these results, the bank may have paid at least some of the payments.
    for (const QString& type : {u"errRecInsert"_s, u"errValue"_s, u"errPending"_s}) {
        Change(Sql(u"UPDATE ONLINEBANKLOG SET HATATIPKOD = %1", type));
        EXPECT_TRUE(warns()) << type.toStdString();
    }
    Change(u"UPDATE ONLINEBANKLOG SET KAYITTARIHI = '2026-05-31'"_s);
    EXPECT_FALSE(warns());
}

TEST_F(OnlineBanking, SecondClerkCannotSendSamePayments) {
    auto& window = OpenOnlineOrder(u"Online - Akbank"_s);
    Send(window);
    // Moves the first order out of the two weeks, so the check at the click finds nothing and the
    // clerk is asked the ordinary question.
    Change(u"UPDATE ONLINEBANKLOG SET KAYITTARIHI = '2026-05-31'"_s);
    User.Box(mrYes);
    // The login window is the gap between that check and the sending. The date is set back here,
    // as if a colleague had sent the payments meanwhile, so a second check after the login must
    // stop the order.
    User.Form([this](TForm& login) {
        Change(u"UPDATE ONLINEBANKLOG SET KAYITTARIHI = '2026-06-30'"_s);  // another clerk has just sent them
        ClickOn(*dynamic_cast<TfrmDisLogin&>(login).btnTamam);
    });
    // Called directly, so that the exception arrives here. It takes the place of the question
    // about paying twice, which the next line rules out.
    EXPECT_THROW(window.btnSenkronizeClick(nullptr), EZelvarWarning);
    EXPECT_THAT(User.Shown.last().toStdString(), Not(HasSubstr("iki kez")));
    EXPECT_EQ(server_.Requests().size(), 1u);
}

TEST_F(OnlineBanking, AnAnswerIsLoggedWithItsOwnOrder) {
    auto& window = OpenOnlineOrder(u"Online - Akbank"_s);
    Send(window);
    // Another order of the same user, from the same minute, is still waiting for its answer.
    Change(
        u"INSERT INTO ONLINEBANKLOG (ISLETME_KODU, SUBE_KODU, HATATIPKOD, KAYITYAPANKUL, KAYITTARIHI) SELECT "
        "ISLETME_KODU, SUBE_KODU, 'errPending', KAYITYAPANKUL, KAYITTARIHI FROM ONLINEBANKLOG"_s);
    // The new order gets the third row. Its answer must change that row and not the pending one,
    // although company, user and time agree, so these are not enough to find the row.
    Send(window);
    EXPECT_EQ(Rows(u"SELECT HATATIPKOD FROM ONLINEBANKLOG"_s).join(u' '), u"errNone errPending errNone"_s);
}

TEST_F(OnlineBanking, AkbankPaysNoAccountOfAnotherBank) {
    // The run is opened for bank 0999, where 1001 now has his account, but with a layout that
    // sends to Akbank. The button must stay disabled, because Akbank cannot pay that account as
    // one of its own.
    UpdateCard(1001, u"BANKA_1='0999'"_s);
    User.Box(mrOk);
    EXPECT_FALSE(OpenOnlineOrder(u"Online - Akbank"_s, u"0098765"_s, u"0999"_s).btnSenkronize->Enabled());
    EXPECT_THAT(User.Shown.last().toStdString(), HasSubstr("1001 ALİ DEMİR: personelin hesabı Akbank'ta değil"));
}

TEST_F(OnlineBanking, TekstilbankGetsDecimalPointsUnderEitherSeparator) {
    // Characters with a meaning in XML must arrive unchanged; Brief shows them as A&B and <Ş>
    // after parsing.
    UpdateCard(1001, u"ADI='A&B', SOYADI='<Ş>'"_s);
    // Both settings of the program's number format must give 17002.12. The two separators are set
    // as a pair, since the same character for both would make numbers ambiguous, and the old ones
    // return after each pass.
    for (const QChar separator : u",."_s) {
        const QScopedValueRollback decimal(MutableProcessFormat().decimalSeparator, separator);
        const QScopedValueRollback thousands(MutableProcessFormat().thousandSeparator,
                                             QChar(separator == u',' ? u'.' : u','));
        Send(OpenOnlineOrder(u"Online - Tekstil Bank"_s, u"77-12"_s));
        EXPECT_THAT(Brief(LastRequestValue(u"veri")),
                    HasSubstr("MUSTERINO=77 HESAPNO=77-12 ODEMETARIH=01072026 ODEMESAAT=) MAASLIST(MAAS(PERSONELNO=1 "
                              "HEDEFBANKA=046 HEDEFSUBE=0144 HEDEFHESAP=123456 PARAKODU=TRY TUTAR=17002.12 "
                              "ACIKLAMA=A&B <Ş> MAAŞ ÖDEMESİ FIRMREF=1001) MAAS(PERSONELNO=2"));
        EXPECT_EQ(XmlDocument::Parse(LastRequestValue(u"veri")).Root().Descendants(u"TOPLAM")[0].Text(), u"37502.62"_s);
        EXPECT_EQ(LastRequestValue(u"sifre"), u"parola1"_s);
    }
}

TEST_F(OnlineBanking, InvalidAnswerWarnsThatBankMayHavePaid) {
    // Shortens the wait for the bank to 1.5 seconds; the last case answers after 1.7 and so comes
    // too late.
    const QScopedValueRollback limit(BankTimeLimit, std::chrono::milliseconds(1500));
    // A copy, because serve_ is replaced below; a case that called serve_ itself would call itself
    // without end.
    const auto usual = serve_;
    // The order has reached the server in each case, but the answer does not settle what happened:
    // it is empty, breaks off, declares an entity, reports a connection error, belongs to another
    // kind of order, is no SOAP at all, or comes too late. `messages` is the number of boxes to
    // close, two for the last two.
    const struct {
        QString answer;
        std::function<HttpResponse(const HeardRequest&)> serve;
        int messages;
    } cases[] = {{{}, usual, 1},
                 {u"<RESULT><errType>errNone</errType>"_s, usual, 1},
                 {uR"(<!DOCTYPE R [<!ENTITY e SYSTEM "file:///etc/passwd">]><R>&e;</R>)"_s, usual, 1},
                 {Xml("RESULT(errType=errConn sourceExp=urlerr)"), usual, 1},
                 {Xml("RESULT(errType=errNone sourceExp=TC)"), usual, 1},
                 {{},
                  [](auto&) {
                      return HttpResponse{200, {}, "<html>"};
                  },
                  2},
                 {{}, [&](auto& request) { return QThread::msleep(1700), usual(request); }, 2}};
    auto& window = OpenOnlineOrder(u"Online - Akbank"_s);
    for (const auto& [answer, serve, messages] : cases) {
        answer_ = answer;
        serve_ = serve;
        Send(window, messages);
        EXPECT_THAT(User.Shown.last().toStdString(), HasSubstr("yapmış olabilir")) << answer.toStdString();
    }
    // Gives the late answer and a possible repeated request time to arrive before the requests are
    // counted. One per case means that no order was sent twice.
    QThread::msleep(400);
    EXPECT_EQ(server_.Requests().size(), std::size(cases));
    EXPECT_EQ(Rows(u"SELECT HATATIPKOD FROM ONLINEBANKLOG"_s).join(u' '),
              u"errResponse errResponse errResponse errConn errResponse errResponse errResponse"_s);
}

TEST_F(OnlineBanking, OrderThatNeverReachedBankIsReportedAsUnpaid) {
    // Neither a refusal with 401 nor a host where nobody listens lets the order through to the
    // bank, so here the clerk may be told that nothing was paid.
    serve_ = [](auto&) { return HttpResponse{401}; };
    auto& window = OpenOnlineOrder(u"Online - Akbank"_s);
    for (const QString& host : {server_.Host(), u"127.0.0.1:1"_s}) {
        Set(u"AkbankSunucusu"_s, host);
        Send(window, 1);
        EXPECT_THAT(window.memoResult->Text().toStdString(), HasSubstr("ödeme yapılmadı"));
    }
    // An order logged as errNotSent does not bring up the warning about paying twice, so the
    // second one goes out without it.
    EXPECT_THAT(User.Shown.join(u' ').toStdString(), Not(HasSubstr("iki kez")));
    EXPECT_EQ(Rows(u"SELECT HATATIPKOD FROM ONLINEBANKLOG"_s).join(u' '), u"errNotSent errNotSent"_s);
}

TEST_F(OnlineBanking, BankRefusalIsShownAndUnloggedOrderIsNotSent) {
    // The reasons of both refused payments must be shown, the first with its entity turned back
    // into <. The advice follows because the bank may have paid the others.
    answer_ = Xml("XMLPacket(H(durumKodu=1 durumAciklama=Bakiye&lt;0) H(durumKodu=2 durumAciklama=Hesap))");
    auto& window = OpenOnlineOrder(u"Online - Akbank"_s);
    Send(window);
    EXPECT_EQ(window.memoResult->Text().simplified(),
              u"Bakiye<0 Hesap Bankanın reddetmediği ödemeler yapılmış olabilir. Yeniden göndermeden önce "
              "bankaya sorunuz."_s);

    // Without a row in the log, a later order could not warn about these payments. So an order
    // that cannot be logged must not be sent, and the count stays at 1.
    Break(u"INSERT INTO ONLINEBANKLOG"_s);
    User.Box(mrYes);
    LogIn();
    EXPECT_THROW(window.btnSenkronizeClick(nullptr), EZelvarWarning);
    EXPECT_EQ(server_.Requests().size(), 1u);
}

TEST_F(OnlineBanking, OnlyTheBankSeesThePacketsPassword) {
    auto& window = OpenOnlineOrder(u"Online - HSBC"_s);
    User.Box(mrYes);
    LogIn();
    EXPECT_THROW(window.btnSenkronizeClick(nullptr), EZelvarWarning);
    EXPECT_THAT(Rows(u"SELECT HATATIPKOD FROM ONLINEBANKLOG"_s), IsEmpty());

    InstallComponents();
    // The bank repeats the password in its answer, so the answer must be masked as well as the
    // order.
    answer_ = Xml("RESULT(errType=errNone SIFRE=paketsifre)");
    Send(window);
    EXPECT_THAT(calls_, ElementsAre(u"UPLD||ayse|parola1|"_s));
    // The component itself gets the password in the clear; it is hidden in the copies collected
    // below.
    EXPECT_THAT(Brief(document_), HasSubstr("ODEMETARIH=01072026 ODEMESAAT= SIFRE=paketsifre"));
    QStringList seen = {window.webBrowser->Text(), window.WebBrowserCevap->Text(), LoggedDocument(u"SEND_XML"_s),
                        LoggedDocument(u"RESPONSE_XML"_s)};
    for (const int choice : {0, 1}) {
        window.rgXMLChoose->SetItemIndex(choice);
        User.Dialog([&](TCommonDialog& dialog) {
            dynamic_cast<TSaveDialog&>(dialog).FileName = folder.filePath(u"a.xml"_s);
            return true;
        });
        ClickOn(*window.btnSakla);
        seen.append(Content(folder.filePath(u"a.xml"_s)));
        EXPECT_EQ(seen.last().contains(u"errNone"), choice == 1);
    }
    for (const QString& text : seen) EXPECT_THAT(text.toStdString(), HasSubstr("<SIFRE>********</SIFRE>"));
}

// Several values are longer than the bank fields, to show where each bank cuts. From the bank code
// 00321, sbTEB and sbDisBank keep 0032; from the account 1234567890, sbTEB keeps 12345678; and
// from the 26 letters of the title, sbDisBank keeps 25.
const char* const Salaries =
    "PERMAAS(GONDEREN(UNVAN=ABCDEFGHIJKLMNOPQRSTUVWXYZ BANKA=00321 SUBE=123456 MUSTERINO=7 HESAPNO=1234567890 "
    "ODEMETARIH=01.07.2026 ODEMESAAT= SIFRE=s) MAASLIST(MAAS(PERSONELNO=1 HEDEFBANKA=0032 HEDEFSUBE=01 "
    "HEDEFHESAP=0123456789 PARAKODU=TL TUTAR=10,5 ACIKLAMA=a FIRMREF=r)) MAASTRAIL(ADET=1 TOPLAM=10,5))";
// Some codes lose their front here: sbTEB shortens the bank 0062 to 062 and the branch 01234 to
// 1234. CEKVKN, with 11 digits, loses its last one at sbDisBank.
const char* const Cheques =
    "TAHCEK(GONDEREN(UNVAN=u BANKA=0062 SUBE=01234 TAHHESAP=h TARIH=05.03.2024 BORDRO=9) TAHCEKLIST(CEK(CEKNO=1234567 "
    "CEKBANKA=0010 CEKSUBE=00020 CEKHESAP=123456789 CEKVADE=06.03.2024 CEKTUTAR=2,25 CEKBORCLU=b CEKREFNO=r "
    "CEKKESYER=y "
    "CEKVKN=12345678901)) CEKTRAIL(ADET=1 TOPLAM=2,25))";
// Each part of the account numbers is a run of one letter, so a request shows where the number was
// split: sbAkBank gets AAAA as bank, BBBBB as branch, CCCCCCC as account and the Ds as ozelAlan.
// The H at the end is surplus and must be cut off.
const char* const Payments =
    "ODEMEDETAY(MUSTERI(UNVAN=u BILGI=b BANKA=1 SUBE=2 MUSTERINO=3 HESAPNO=AAAABBBBBCCCCCCCDDDDDDDDDD "
    "ODEMETAR=05.03.2024 "
    "ODEMESAAT= KURUSHESABI=k) ODEMELIST(ODEME(HEDEFBANKA=4 HEDEFSUBE=5 HEDEFHESAP=EEEEFFFFFGGGGGGGGGGGGGGGGGH "
    "PARAKODU=USD "
    "TUTAR=12,75 ACIKLAMA=a FIRMREF=r ALICIUNVAN=n ALICIADRES=d ALICITELNO=t ALICIVERGINO=12345678901 ALICIVERGID=v "
    "ALICIEMAIL=e)) ODEMETRAIL(ADET=1 TOPLAM=12,75))";
// The branch 0012 is sent as 012 to sbDisBank and as 12 to sbTEB. sbTEB gets the dates with dots,
// sbDisBank and sbHSBC without.
const char* const Query = "SORGU(TARIH1=05.03.2024 TARIH2=06.03.2024 BANKA= SUBE=0012 HESAPNO=77)";

TEST_F(OnlineBanking, EachBankGetsRequestInItsOwnFormat) {
    // `call` is the whole recorded call for a bank with a component, and "operation/argument" for
    // one with a web service. `request` is a part of the request in the short form, or of the raw
    // body if no argument is named. Dates and amounts show the differences: sbTEB keeps 01.07.2026
    // and 10,5, which become 01072026 and 10.5 for sbDisBank.
    const struct {
        TSupportedBank bank;
        const char *type, *content, *call, *request;
    } cases[] = {
        {sbTEB, "MaasOdemeleri", Salaries, "CA_Start|||0|0|2",
         "MA(GONDEREN(UNVAN=ABCDEFGHIJKLMNOPQRSTUVWXYZ BANKA=0032 SUBE=12345 MUSTERINO=7 HESAPNO=12345678 "
         "ODEMETARIH=01.07.2026 ODEMESAAT=) DETAY(MAAS(PERSONELNO=1 HEDEFBANKA=0032 HEDEFSUBE=01 HEDEFHESAP=01234567 "
         "PARAKODU=TL TUTAR=10,5 ACIKLAMA=a FIRMREF=r)) SONUC(ADET=1 TOPLAM=10,5))"},
        {sbTEB, "TahsilCekleri", Cheques, "CA_Start|||0|0|1",
         "TC(GONDEREN(UNVAN=u BANKA=062 SUBE=1234 TAHHESAP=h TARIH=05.03.2024 BORDRO=9) DETAY(CEK(CEKNO=1234567 "
         "CEKBANKA=0010 CEKSUBE=00020 CEKHESAP=12345678 CEKVADE=06.03.2024 CEKTUTAR=2,25 CEKBORCLU=b CEKREFNO=r)) "
         "SONUC(ADET=1 TOPLAM=2,25))"},
        {sbTEB, "OdemeDetaylari", Payments, "CA_Start|||0|0|4",
         "ALICIVERGINO=1234567890 ALICIVERGID=v EMAIL=e)) SONUC("},
        {sbDisBank, "MaasOdemeleri", Salaries, "runPersonelMaas",
         "ZELBANKPACKET(PACKETTYPE=MaasOdemeleri PERMAAS(GONDEREN(UNVAN=ABCDEFGHIJKLMNOPQRSTUVWXY BANKA=0032 "
         "SUBE=12345 "
         "MUSTERINO=7 HESAPNO=1234567890 ODEMETARIH=01072026 ODEMESAAT= SIFRE=s) MAASLIST(MAAS(PERSONELNO=1 "
         "HEDEFBANKA=0032 "
         "HEDEFSUBE=01 HEDEFHESAP=0123456789 PARAKODU=TL TUTAR=10.5 ACIKLAMA=a FIRMREF=r)) MAASTRAIL(ADET=1 "
         "TOPLAM=10.5)))"},
        {sbDisBank, "TahsilCekleri", Cheques, "runTahsilCek",
         "CEKVADE=06032024 CEKTUTAR=2.25 CEKBORCLU=b CEKREFNO=r CEKKESYER=y CEKVKN=1234567890)) CEKTRAIL(ADET=1 "
         "TOPLAM=2.25)"},
        {sbDisBank, "OdemeDetaylari", Payments, "runOdeme",
         "HEDEFHESAP=EEEEFFFFFGGGGGGGGGGGGGGGGG PARAKODU=TRL TUTAR=12.75"},
        {sbHSBC, "TahsilCekleri", Cheques, "UPLD||ayse|parola1|", "CEKVADE=06032024 CEKTUTAR=2,25"},
        {sbHSBC, "OdemeAkibet", Query, "DWNLD||ayse|parola1|", "TARIH1=05032024 TARIH2=06032024"},
        {sbAkBank, "OdemeDetaylari", Payments, "TOSOdemeDosyasi/inputString",
         "XMLPacket(TYPE=TOD TODBaslik(URF=O1 dosyaTarihi=30062026 GUID=) TODDetaylar(TODDetay(bankaKodu=AAAA "
         "subeKodu=BBBBB "
         "hesapNo=CCCCCCC ozelAlan=DDDDDDDDDD farkSubeKodu=00 farkHesapNo=00 aliciVergiNo=12345678901 "
         "karsiBankaKodu=EEEE "
         "karsiSubeKodu=FFFFF karsiHesapNo=GGGGGGGGGGGGGGGGG saticiMusteriNo= aliciAdi=n aliciAdres=d aliciTelefon=t "
         "aliciVergiDaire=v aliciBabaAdi= aciklama=a referans=r parametre= tutar=12.75 paraBirimi=TRL "
         "islemTarihi=05032024 "
         "islemKodu=00 durumKodu=00 alacakliIban=EEEEFFFFFGGGGGGGGGGGGGGGGG)) TODToplam(toplamAdet=1))"},
        {sbAkBank, "TahsilCekleri", Cheques, "CekDosyaYukleme/inputString",
         "XMLPacket(TYPE=TCD URF=C&1 GUID= TCTDetaylar(TCTDetay(bankaAnahtari=062-1234 bankaHesapNo=h sirketKodu= "
         "maliYil= "
         "belgeNo= kalemNo= bordroNo=9 kayitTarihi= vadeTarihi=06032024 portfoyKodu= hesapNo=123456789 musteriKodu= "
         "bankaKodu=010 subeKodu=0020 manyetikHesapNo=123456789 cekNo=1234567 cekRefNo=r tutar=2.25 paraBirimi= "
         "cekSayisi=0 "
         "kesideYeri=y bankaBordroNo= tahsilatTarihi= durumKodu=)))"},
        {sbTekstilBank, "OdemeDetaylari", Payments, "islem/veri", "ODEMETAR=05032024"},
        {sbDenizBank, "MaasOdemeleri", Salaries, "SendRequestStr/str", Salaries},
        {sbFinansBank, "MaasOdemeleri", Salaries, "dispatchOnlineProcess/data", Salaries},
        {sbZiraatBank, "OdemeDetaylari", Payments, "HavaleEftYap/", "<PARAKODU>USD</PARAKODU>"},
    };
    InstallComponents();
    for (const auto& [bank, type, content, call, request] : cases) {
        SCOPED_TRACE(call);
        EXPECT_THAT(Brief(RunOrder(bank, type, content)), HasSubstr("errType=errNone"));
        const QString expected = QString::fromLatin1(call), argument = expected.section(u'/', 1);
        if (EngineNames[bank] != WebService) {
            EXPECT_EQ(calls_.last(), expected);
            EXPECT_THAT(Brief(document_), HasSubstr(request));
            continue;
        }
        const HeardRequest heard = server_.Requests().back();
        EXPECT_EQ(heard.Operation(), expected.section(u'/', 0, 0));
        EXPECT_THAT(argument.isEmpty() ? heard.Body.toStdString() : Brief(heard.Value(argument)), HasSubstr(request));
    }
    EXPECT_TRUE(calls_.contains(u"Password=parola1"_s) && calls_.contains(u"isLogOpen=False"_s));
}

TEST_F(OnlineBanking, AnswersOfEachBankAreConvertedToPackets) {
    // `answer` is what the bank returns and `packet` a part of the converted result. In the first
    // case status 02 becomes a TCEK of 10,5 and 04 a KCEK of 2,25; 09 is dropped, so CEKAKTRAIL
    // counts 2 with 10,5 + 2,25 = 12,75. An answer of sbTEB with errType=errQuery comes back
    // unconverted.
    const struct {
        TSupportedBank bank;
        const char *type, *answer, *packet;
    } cases[] = {
        {sbAkBank, "CekAkibet",
         "X(portfoyHesabi=AAAABBBBBCCCCCCCDDDDDDDDDD baslangicTarih=05.03.2024 bitisTarih= TCTDetaylar("
         "TCTDetay(durumKodu=02 cekNo=1 bankaKodu=b subeKodu=s tutar=10.5 vadeTarihi=05032024 tahsilatTarihi= "
         "bankaBordroNo=o cekRefNo=r kesideYeri=y) "
         "TCTDetay(durumKodu=04 cekNo=2 bankaKodu= subeKodu= tutar=2.25 vadeTarihi= tahsilatTarihi= bankaBordroNo= "
         "cekRefNo= kesideYeri=) "
         "TCTDetay(durumKodu=09)))",
         "CA CEKAKIBET(ALAN(UNVAN= BANKA=AAAA SUBE=BBBBB HESAPNO=CCCCCCC OZELALAN=DDDDDDDDDD BASLANGICTARIH=05032024 "
         "BITISTARIH=) TCEK(TCEKNO=1 TCEKBANKA=b TCEKSUBE=s TCEKHESAP= TCEKTUTAR=10,5 TCEKVADE=05.03.2024 "
         "TCEKSONUCTAR= "
         "TCEKMUSBRD=o TCEKMUSREF=r TCEKKESIDECI=y) KCEK(KCEKNO=2 KCEKBANKA= KCEKSUBE= KCEKHESAP= KCEKTUTAR=2,25 "
         "KCEKVADE= "
         "KCEKSONUCTAR= KCEKMUSBRD= KCEKMUSREF= KCEKKESIDECI=) KCEKTRAIL(ADET=1 TOPLAM=2,25) TCEKTRAIL(ADET=1 "
         "TOPLAM=10,5) "
         "MCEKTRAIL(ADET=0 TOPLAM=0) CEKAKTRAIL(ADET=2 TOPLAM=12,75))"},
        {sbAkBank, "FirmaCekleri",
         "XMLPacket(TCEToplam(kayitSayisi=1 tutarToplami=5.5) TCDEDetaylar(D(hesapNo=AAAABBBBBC kesideTarihi=05032024 "
         "cekNo=1 cekHesapNo=EEEEFFFFFG vadeTakasTarihi= tutar=5.5)))",
         "FC FIRCEKROOT(FIRCEK(GONDEREN(UNVAN= CARIKOD= BANKA=AAAA SUBE=BBBBB TAHHESAP=C OZELALAN= TARIH=05.03.2024 "
         "TAHSILNO=) "
         "FIRCEKLIST(CEK(CEKNO=1 CEKBANKA=EEEE CEKBANKAADI= CEKSUBE=FFFFF CEKHESAP=G CEKMICR= CEKVADE= CEKTUTAR=5,5 "
         "CEKBORCLU= "
         "CEKPLASIYERKODU= PROJEKODU= AC= ALACAKLIIBAN=EEEEFFFFFG)) CEKTRAIL(ADET=1 TOPLAM=5.5)))"},
        {sbAkBank, "OdemeAkibet",
         "X(TOABaslik(dosyaTarihi=05032024) TOADetay(subeKodu=12 hesapNo=ABCDEFG bankaKodu=0046 karsiSubeKodu=123 "
         "karsiHesapNo=12345678901234567 karsiBankaKodu=0046 paraBirimi=TL tutar=1.5 aciklama=a referans=r "
         "durumKodu=01 "
         "islemTarihi=06032024) TOAToplam(toplamAdet=1))",
         "OA ODEMEAKIBET(MUSTERI(UNVAN= BANKA=0012 SUBE=ABCDE HESAPNO=ABCDEFG OZELALAN= OLUSTAR=05.03.2024) "
         "ODEME(HEDEFBANKA=0123 HEDEFSUBE=12345 HEDEFHESAP=12345678901234567 PARAKODU=TL TUTAR=1,5 ACIKLAMA=a "
         "FIRMREF=r "
         "ODEMEDUR=1 ISLEMTAR=06.03.2024 ALACAKLIIBAN=00460012312345678901234567) ODETRAIL(ADET=1 TOPLAM=1,5))"},
        {sbTEB, "CekAkibet",
         "X(ALAN(UNVAN=u BANKA=b SUBE=s HESAP=h BASLANGICTARIH=1 BITISTARIH=2) SONUC(DURUM=Karşılıksız ADET=1 "
         "TOPLAM=2) SONUC(DURUM=x))",
         "CA CEKAKIBET(ALAN(UNVAN=u BANKA=b SUBE=s HESAP=h BASLANGICTARIH=1 BITISTARIH=2) KCEKTRAIL(ADET=1 TOPLAM=2))"},
        {sbTEB, "EFTSorgu",
         "X(BANKA(BANKAKODU=1 BANKAADI=a SUBELER(SUBEKODU=2 SUBEADI=b SUBEILKODU=34)) BANKA(BANKAKODU=3 BANKAADI=c))",
         "EFTSorgu EFTBANKALAR(BANKA(BANKAKODU=1 BANKAADI=a SUBELER(SUBE(KODU=2 ADI=b ILKODU=34 ILADI=))) "
         "BANKA(BANKAKODU=3 BANKAADI=c))"},
        {sbTEB, "FirmaCekleri",
         "X(FC(GONDEREN(UNVAN= CARIKOD= BANKA= SUBE= TAHHESAP= TARIH= TAHSILNO=) CEK(CEKNO= CEKBANKA= CEKBANKAADI= "
         "CEKSUBE= "
         "CEKHESAP= CEKMICR= CEKVADE= CEKTUTAR= CEKBORCLU= PLASIYERKODU= PROJEKODU= KC=K) SONUC(ADET=1 TOPLAM=2)))",
         "PROJEKODU= AC=A)) CEKTRAIL(ADET=1 TOPLAM=2)))"},
        {sbTEB, "OdemeAkibet", "X(MUSTERI(UNVAN=u BANKA= SUBE= HESAPNO= OLUSTAR=t) SONUC(ADET=0 TOPLAM=0))",
         "OA ODEMEAKIBET(MUSTERI(UNVAN=u BANKA= SUBE= HESAPNO= OLUSTAR=t) ODETRAIL(ADET=0 TOPLAM=0))"},
        {sbTEB, "OtomatikOdeme", "X(MUSTERI(UNVAN=u BANKA= SUBE= MUSTERINO=m HESAPNO=))",
         "OTOD OTOMATIKODEME(MUSTERI(UNVAN=u"},
        {sbTEB, "KurumSorgula", "X(KURUM(AD=a KOD=1))", "KS KURUMSORGULA(KURUMLAR(KURUM(KOD=1 AD=a)))"},
        {sbTEB, "KurumSorgula", "X(errType=errQuery KURUM(AD=a KOD=1))", "X(errType=errQuery KURUM(AD=a KOD=1))"},
        {sbDisBank, "CekAkibet",
         "X(CEKAKIBET(ALAN(UNVAN= BANKA= SUBE= HESAP= BASLANGICTARIH=05032024 BITISTARIH=) MCEK(MCEKNO=1 MCEKBANKA= "
         "MCEKSUBE= "
         "MCEKHESAP= MCEKTUTAR=1.5 MCEKVADE=06032024 MCEKSONUCTAR= MCEKMUSBRD= MCEKMUSREF= MCEKKESIDECI=) "
         "MCEKTRAIL(ADET=1 TUTAR=1.5)))",
         "BASLANGICTARIH=05.03.2024 BITISTARIH=) MCEK(MCEKNO=1 MCEKBANKA= MCEKSUBE= MCEKHESAP= MCEKTUTAR=1,5 "
         "MCEKVADE=06.03.2024 "
         "MCEKSONUCTAR= MCEKMUSBRD= MCEKMUSREF= MCEKKESIDECI=) MCEKTRAIL(ADET=1 TOPLAM=1,5))"},
        {sbDisBank, "EFTSorgu",
         "X(EFTBANKA(BANKA(BANKAKODU=1 BANKAADI=a SUBELER(SUBE(SUBEKODU=2 SUBEADI=b SUBEILKODU=34 SUBEILADI=i)))))",
         "SUBELER(SUBE(KODU=2 ADI=b ILKODU=34 ILADI=i))"},
        {sbDisBank, "OdemeAkibet",
         "X(ODEMEAKIBET(MUSTERI(UNVAN= BANKA= SUBE= HESAPNO= ISLEMTAR=05032024) ODEME(HEDEFBANKA= HEDEFSUBE= "
         "HEDEFHESAP= PARAKODU= "
         "TUTAR=1.5 ACIKLAMA= FIRMREF= ODEMEDUR=1 ISLEMTARIHI=06032024) ODETRAIL(ADET=1 TUTAR=1.5)))",
         "OLUSTAR=05.03.2024) ODEME(HEDEFBANKA= HEDEFSUBE= HEDEFHESAP= PARAKODU= TUTAR=1,5 ACIKLAMA= FIRMREF= "
         "ODEMEDUR=1 "
         "ISLEMTAR=06.03.2024) ODETRAIL(ADET=1 TOPLAM=1,5))"},
    };
    InstallComponents();
    for (const auto& [bank, type, answer, packet] : cases) {
        answer_ = Xml(answer);
        EXPECT_THAT(Brief(RunOrder(bank, type, Query)), HasSubstr(packet)) << int(bank) << type;
    }
    // The last case went to sbDisBank, so document_ still holds its query. It is compared as raw
    // text, because the short form would hide the IBAN attribute and the blanks. BANKA, empty in
    // the query, is left out.
    EXPECT_EQ(
        document_,
        uR"(<ZELBANKPACKET IBAN="1">   <PACKETTYPE>OdemeAkibet</PACKETTYPE>  <SORGU>     <TARIH1>05032024</TARIH1>    )"
        "<TARIH2>06032024</TARIH2>    <SUBE>012</SUBE>    <HESAPNO>77</HESAPNO>  </SORGU></ZELBANKPACKET>"_s);
    EXPECT_TRUE(calls_.contains(u"CA_Start|05.03.2024|06.03.2024|12|77|5"_s));
}

// An order can be turned down in three ways here: by a warning that is thrown, by an answer packet
// with the reason, or by a box followed by EAbort. In none of them may a request reach the server,
// which the last line checks for all together.
TEST_F(OnlineBanking, OrderThatBankCannotAcceptIsNotSent) {
    EXPECT_THROW(RunOrder(sbAkBank, "Extre", Query), EZelvarWarning);
    EXPECT_THAT(Brief(RunOrder(sbZiraatBank, "MaasOdemeleri", Salaries)), HasSubstr("alınamadi"));
    // Cuts the cheque number to six digits; the blank in the pattern keeps the longer numbers that
    // begin alike unchanged.
    EXPECT_THAT(Brief(RunOrder(sbAkBank, "TahsilCekleri", QByteArray(Cheques).replace("=1234567 ", "=123456 "))),
                HasSubstr("Çek No değeri 7 haneli olmalıdır."));
    // The date loses its dots, so that the amount is the fault that is reported. replace changes
    // each 10,5, so the amount and the total both have three decimals and still agree.
    EXPECT_THAT(Brief(RunOrder(sbAkBank, "MaasOdemeleri",
                               QByteArray(Salaries).replace("01.07.", "0107").replace("10,5", "10,567"))),
                HasSubstr("virgülden sonra"));
    Set(u"DenizbankSunucusu"_s, {});
    EXPECT_THROW(RunOrder(sbDenizBank, "MaasOdemeleri", Salaries), EZelvarWarning);
    // S_YEDEK1 supplies the URF of salary orders, so without it the order cannot be built.
    Change(u"UPDATE TBLBANKA_SUBE SET S_YEDEK1 = NULL"_s);
    User.Box(mrOk);
    EXPECT_THROW(RunOrder(sbAkBank, "MaasOdemeleri", Salaries), EAbort);
    EXPECT_THAT(server_.Requests(), IsEmpty());
}

}  // namespace
