#include "platform/web/soap_client.h"

#include <gmock/gmock.h>

#include <future>

#include "platform/runtime/code_page.h"
#include "platform/web/trusted_certificate.h"
#include "tests/support/local_http_server.h"
#include "tests/support/printers.h"

using testing::HasSubstr;
using testing::ThrowsMessage;

namespace {

LocalHttpServer::Answer Always(const HttpResponse& response) {
    return [response](const HeardRequest&) { return response; };
}

const SoapElement Request{u"Ara"_s, {}, {{u"kisi"_s, {}, {{u"ad"_s, u"Işık <&> \x01"_s}}}, {u"bos"_s}}};

}  // namespace

TEST(HttpClient, SendsWholeRequestAndReturnsAnyStatus) {
    const LocalHttpServer server(Always({404, u"application/json"_s, "{}"}));
    const HttpResponse response = SendHttp({.Address = server.Address(u"/a?b=1"_s),
                                            .Headers = {u"Anahtar: 7"_s},
                                            .Body = QByteArray("a\0b", 3),
                                            .UserName = u"ali"_s,
                                            .Password = u"gizli"_s});
    EXPECT_EQ(response.Status, 404);
    EXPECT_EQ(response.ContentType, u"application/json");
    EXPECT_EQ(response.Body, "{}");
    HeardRequest heard = server.Requests().at(0);
    EXPECT_EQ(heard.Method + heard.Path, u"GET/a?b=1");
    EXPECT_EQ(heard.Body, QByteArray("a\0b", 3));
    EXPECT_EQ(heard.Headers[u"anahtar"_s], u"7");
    EXPECT_EQ(heard.Headers[u"authorization"_s], u"Basic YWxpOmdpemxp");
}

TEST(HttpClient, RefusesOtherProtocolsAndForgedHeaders) {
    const LocalHttpServer server(Always({200}));
    EXPECT_THROW(SendHttp({.Address = u"file:///etc/hostname"_s}), EWebError);
    EXPECT_THROW(SendHttp({.Address = server.Address(), .Headers = {u"A: 1\r\nB: 2"_s}}), EWebError);
    EXPECT_TRUE(server.Requests().empty());
}

TEST(HttpClient, RefusesServerWithoutTrustedCertificate) {
    const LocalHttpServer server(Always({200}), LocalHttpServer::Enciphered);
    const auto isUntrusted = ThrowsMessage<EWebError>(HasSubstr("kimliği doğrulanamadı"));
    EXPECT_THAT([&] { SendHttp({.Address = server.Address()}); }, isUntrusted);
    const TrustedCertificate trusted(LocalServer::Certificate());
    EXPECT_THAT([&] { SendHttp({.Address = server.Address().replace(u"127.0.0.1"_s, u"localhost"_s)}); }, isUntrusted);
    EXPECT_TRUE(server.Requests().empty());
    EXPECT_TRUE(SendHttp({.Address = server.Address()}).IsSuccess());
}

TEST(HttpClient, StopsWaitingAfterTimeLimit) {
    std::promise<void> done;
    const LocalHttpServer server([&](const HeardRequest&) {
        done.get_future().wait();
        return HttpResponse{200};
    });
    EXPECT_THAT([&] { SendHttp({.Address = server.Address(), .TimeLimit = std::chrono::milliseconds(50)}); },
                ThrowsMessage<EWebError>(HasSubstr("zamanında yanıt vermedi")));
    done.set_value();
}

TEST(HttpClient, UnfinishedTlsHandshakeCountsAsNotReached) {
    const LocalServer server([](ServerLine& line) { line.Read(1 << 20); });
    const auto mayHaveHeard = [&](const QString& scheme) {
        try {
            SendHttp({.Address = scheme + server.Host(), .TimeLimit = std::chrono::milliseconds(300)});
        } catch (const EServerNotReached&) {
            return false;
        } catch (const EWebError&) {
        }
        return true;
    };
    EXPECT_FALSE(mayHaveHeard(u"https://"_s));
    EXPECT_TRUE(mayHaveHeard(u"http://"_s));
}

TEST(SoapClient, WritesEachKindOfEnvelope) {
    const LocalHttpServer server(Always(SoapAnswer({})));
    SoapClient{.Address = server.Address(), .Namespace = u"urn:a"_s}.Call(Request);
    SoapClient{.Address = server.Address(),
               .Namespace = u"urn:a"_s,
               .Action = u"{operation}"_s,
               .QualifiedParameters = false,
               .AsciiOnly = true}
        .Call(Request);

    std::vector<HeardRequest> heard = server.Requests();
    EXPECT_EQ(heard.at(0).Headers[u"soapaction"_s], u"\"urn:a/Ara\"");
    EXPECT_EQ(heard[0].Headers[u"content-type"_s], u"text/xml; charset=utf-8");
    EXPECT_THAT(heard[0].Body.toStdString(),
                HasSubstr(R"(<Ara xmlns="urn:a"><kisi><ad>Işık &lt;&amp;&gt;  </ad></kisi><bos/></Ara>)"));
    EXPECT_EQ(heard.at(1).Headers[u"soapaction"_s], u"\"Ara\"");
    EXPECT_THAT(heard[1].Body.toStdString(), HasSubstr(R"(<ns:Ara xmlns:ns="urn:a"><kisi><ad>I&#351;&#305;k )"));
}

TEST(SoapClient, ReadsAnswersWithPrefixesAndTurkishCodePage) {
    HttpResponse answer = SoapAnswer(
        u"<x:AraResponse xmlns:x='urn:a'><x:ad>Işık <![CDATA[<1>]]></x:ad><no> 7 </no><no>8</no><var>true</var>"
        "</x:AraResponse>"_s);
    answer.Body = "<?xml version='1.0' encoding='ISO-8859-9'?>" + Encode(QString::fromUtf8(answer.Body));
    answer.ContentType = u"text/xml"_s;
    const LocalHttpServer server(Always(answer));
    const SoapElement result = SoapClient{.Address = server.Address()}.Call(Request);
    EXPECT_EQ(result.Name, u"AraResponse");
    EXPECT_EQ(result.Children.size(), 4u);
    EXPECT_EQ(result.Child(u"ad").Text, u"Işık <1>");
    EXPECT_EQ(result.Child(u"no").ToInt(), 7);
    EXPECT_TRUE(result.Child(u"var").ToBool());
    EXPECT_FALSE(result.Child(u"yok").Child(u"hiç").ToBool());
    EXPECT_THROW(result.Child(u"ad").ToInt(), EConvertError);
}

TEST(SoapClient, ReadsAnswersThatDeclareWrongCodePage) {
    HttpResponse utf8 = SoapAnswer(u"<r><ad>Şükrü Işık</ad></r>"_s), turkish = utf8;
    utf8.ContentType = u"text/xml; charset=ISO-8859-9"_s;
    turkish.Body = Encode(QString::fromUtf8(turkish.Body));
    for (const HttpResponse& answer : {utf8, turkish}) {
        const LocalHttpServer server(Always(answer));
        EXPECT_EQ(SoapClient{.Address = server.Address()}.Call(Request).Child(u"ad").Text, u"Şükrü Işık");
    }
}

TEST(SoapClient, FaultAndFailedCallRaiseDifferentErrors) {
    const auto call = [](const HttpResponse& answer) {
        return [answer] {
            const LocalHttpServer server(Always(answer));
            SoapClient{.Address = server.Address()}.Call(Request);
        };
    };
    EXPECT_THAT(call(SoapFaultAnswer(u"Şifre yanlış"_s)), ThrowsMessage<ESoapFault>(HasSubstr("Şifre yanlış")));
    EXPECT_THAT(call({503, u"text/html"_s, "<html/>"}), ThrowsMessage<ESOAPHTTPException>(HasSubstr("503")));
    EXPECT_THAT(call({200, u"text/html"_s, "<html/>"}), ThrowsMessage<ESOAPHTTPException>(HasSubstr("okunamadı")));
    EXPECT_THAT(call(SoapAnswer(u"<a>"_s.repeated(50000) + u"</a>"_s.repeated(50000))),
                ThrowsMessage<ESOAPHTTPException>(HasSubstr("okunamadı")));
    const SoapClient ofServerThatIsGone{.Address = LocalHttpServer(Always({})).Address()};
    EXPECT_THAT([&] { ofServerThatIsGone.Call(Request); },
                ThrowsMessage<ESOAPHTTPException>(HasSubstr("bağlanılamadı")));
}
