/*
 * Tests the HTTP layer under the messaging services: Base64 conversion, the JSON client, and the
 * configurable source that turns answers into dataset rows. Each test starts a local server with a
 * fixed answer, sends real requests to it and then inspects what the server heard. Requests are
 * checked by position, so the order of the calls matters. Failures are told apart by exception
 * type, status and content type.
 */
#include <gtest/gtest.h>

#include <thread>

#include "framework/messaging/rest/base64_ansi.h"
#include "framework/messaging/rest/y_rest_client.h"
#include "framework/messaging/rest/yr_client.h"
#include "platform/services/command_line.h"
#include "tests/support/local_http_server.h"
#include "tests/support/printers.h"

namespace {

// The lambda captures by value, so the answer stays valid after the arguments of this call are
// gone.
LocalHttpServer::Answer AlwaysAnswer(int status, const QByteArray& body, const QString& type = u"application/json"_s) {
    return [=](const HeardRequest&) { return HttpResponse{status, type, body}; };
}

TEST(Base64Ansi, DecodingIgnoresOtherCharacters) {
    EXPECT_EQ(Base64EncodeAnsi("Man\xFD"), "TWFu/Q==");
    // Blanks, line breaks and padding are skipped, and missing padding is accepted. A single
    // left-over character, as in "TWFuT", holds too few bits for a byte and is dropped. "TQ==TQ=="
    // is therefore read as "TQTQ", which gives the three bytes 4D 04 D0 and not "M" twice.
    const std::pair<QByteArray, QByteArray> cases[] = {
        {"", ""}, {"TW Fu\r\n/Q", "Man\xFD"}, {"TWFuT", "Man"}, {"TQ==TQ==", "M\x04\xD0"}};
    for (const auto& [text, bytes] : cases) EXPECT_EQ(Base64DecodeAnsi(text), bytes) << text.toStdString();
}

TEST(RestClient, SendsEachVerbWithItsBodyAndHeaders) {
    LocalHttpServer server(AlwaysAnswer(200, R"({"ad":"Ayşe"})"));
    YRestClient client;
    client.CustomHeaders = {u"Trustedkey:abc"_s};
    EXPECT_EQ(client.POST2JSON(server.Address(), u"{\"a\":\"ğ\"}"_s).value()["ad"], "Ayşe");
    // Headers given with a call replace CustomHeaders for it, so this request carries no
    // Trustedkey. They don't linger either: the sixth request has no "Other".
    client.GET2JSON(server.Address(), u"Other:1"_s, u"{}"_s);
    client.PUT2JSON(server.Address(), u"1"_s);
    client.PATCH2JSON(server.Address(), u"2"_s);
    client.DELETE2JSON(server.Address(), u"3"_s);
    client.GET2JSONStrHeader(server.Address(), {u"A:1"_s, u"B:2"_s});
    MultipartFormData form;
    // The quote in the file name would end the header value early, so it is sent as %22.
    form.AddFile(u"ek"_s, u"a\".txt"_s, "içerik");
    client.POST2JSONFormData(server.Address(), form);

    auto heard = server.Requests();
    QStringList verbs;
    for (size_t i = 0; i < 5; ++i) verbs += heard.at(i).Method + u' ' + QString::fromUtf8(heard[i].Body);
    EXPECT_EQ(verbs.join(u'|'), u"POST {\"a\":\"ğ\"}|GET {}|PUT 1|PATCH 2|DELETE 3"_s);
    EXPECT_EQ(heard[0].Headers[u"trustedkey"_s], u"abc"_s);
    EXPECT_EQ(heard[0].Headers[u"content-type"_s], u"application/json; charset=utf-8"_s);
    EXPECT_FALSE(heard[1].Headers.contains(u"trustedkey"_s));
    EXPECT_EQ(heard.at(5).Headers[u"b"_s], u"2"_s);
    EXPECT_FALSE(heard[5].Headers.contains(u"other"_s));
    // The client chooses the boundary, so it is taken from the header before the body is compared.
    const QByteArray boundary = heard.at(6).Headers[u"content-type"_s].section(u'=', 1).toLatin1();
    EXPECT_EQ(heard[6].Body, "--" + boundary +
                                 "\r\nContent-Disposition: form-data; name=\"ek\"; filename=\"a%22.txt\"\r\n"
                                 "Content-Type: application/octet-stream\r\n\r\niçerik\r\n--" +
                                 boundary + "--\r\n");
}

TEST(RestClient, DistinguishesInvalidAnswerRefusalAndTimeout) {
    YRestClient client;
    // Status 200 with an empty or non-JSON body gives no value, but raises nothing. The temporary
    // server lives until the end of the full expression, long enough for the request.
    for (const char* body : {"", "<html>"})
        EXPECT_FALSE(client.GET2JSON(LocalHttpServer(AlwaysAnswer(200, body)).Address()));

    for (const bool isJson : {true, false}) {
        // Both rounds send the same body; only the content type decides whether the refusal counts
        // as a service error with readable data. The response code is available either way.
        LocalHttpServer refusing(
            AlwaysAnswer(403, R"({"neden":"yok"})", isJson ? u"application/json"_s : u"text/plain"_s));
        try {
            client.POST2JSON(refusing.Address(), u"{}"_s);
            ADD_FAILURE();
        } catch (const EHttpProtocolError& error) {
            QString text;
            EXPECT_EQ(client.IsRestException(error, text), isJson);
            const Json detail = client.ExceptionDetail(error);
            EXPECT_EQ(detail["ResponseCode"], 403);
            EXPECT_EQ(detail.value("ResponseData", Json()), (isJson ? Json{{"neden", "yok"}} : Json()));
        }
    }

    LocalHttpServer stalling([](const HeardRequest&) {
        std::this_thread::sleep_for(std::chrono::milliseconds(300));
        return HttpResponse{200};
    });
    // The limit of 50 ms ends the wait well before the server's 300 ms are over.
    client.TimeLimit = std::chrono::milliseconds(50);
    EXPECT_THROW(client.GET2JSON(stalling.Address()), EWebError);
    // The status is 0 and not the 403 of the earlier refusal, so a timeout leaves no old answer
    // behind.
    EXPECT_EQ(client.Response().Status, 0);
}

TEST(RestClient, UsesDebuggingProxyOnlyWithSwitch) {
    LocalHttpServer server(AlwaysAnswer(200, "{}"));
    {
        // A longer word that merely begins with the switch has no effect. The block ends this
        // command line before the next one is set.
        const GivenCommandLine line({u"/debugfiddlerX"_s});
        EXPECT_TRUE(YRestClient().GET2JSON(server.Address()));
    }
    // Case and surrounding blanks are ignored, and a dash works as the mark. The request then
    // fails without reaching the server, whose count stays at 1.
    const GivenCommandLine line({u" -DebugFiddler "_s});
    EXPECT_THROW(YRestClient().GET2JSON(server.Address()), EWebError);
    EXPECT_EQ(server.Requests().size(), 1u);
}

TEST(RestSource, SendsCredentialsOfEachAuthorizationMethod) {
    struct Case {
        TAuthorizationMethod method;
        QStringList parameters;
        QString where, expected;
    };
    // For an API key the third parameter picks the place: 0 the cookie, 1 the query, 3 a header
    // named after the key. In the amOA1 row the signature is both secrets joined by an encoded
    // "&". For amOA2 the prefix and the token are joined without a blank.
    const Case cases[] = {
        {amApiKey, {"k", "v", "0"}, "cookie", "k=v"},
        {amApiKey, {"k", "v", "1"}, "", "/x?a=1&k=v"},
        {amApiKey, {"k", "v", "3"}, "k", "v"},
        {amBearer, {"t"}, "authorization", "Bearer t"},
        {amBasic, {"ali", "veli"}, "authorization", "Basic YWxpOnZlbGk="},
        {amOA1, {"", "ck", "cs", "t", "ts"}, "authorization", "oauth_signature=\"cs%26ts\""},
        {amOA2, {"t", "Token"}, "authorization", "Tokent"},
    };
    for (const Case& row : cases) {
        LocalHttpServer server(AlwaysAnswer(200, "[]"));
        TYRClient client;
        client.BaseUrl = server.Address(u"/x?a=1"_s);
        int i = 0;
        // Parameters that a row doesn't list become empty strings.
        for (QString* parameter :
             {&client.StrParam1, &client.StrParam2, &client.StrParam3, &client.StrParam4, &client.StrParam5})
            *parameter = row.parameters.value(i++);
        client.SetAuthorizationMethod(row.method);
        // Values set after SetAuthorizationMethod must not be sent, because that call has already
        // taken over the parameters.
        client.StrParam1 = client.StrParam2 = u"too late"_s;
        client.SendRequest();
        HeardRequest heard = server.Requests().at(0);
        const QString sent = row.where.isEmpty() ? heard.Path : heard.Headers[row.where];
        EXPECT_TRUE(sent.endsWith(row.expected)) << sent.toStdString();
    }
    TYRClient client;
    client.StrParam3 = u"başlık"_s;
    // The place of an API key has to be a number, and a bad one is reported here, before any
    // request.
    EXPECT_THROW(client.SetAuthorizationMethod(amApiKey), EConvertError);
}

// The example from the description of OAuth 1.0.
TEST(RestSource, OAuth1SignatureMatchesExampleOfStandard) {
    // Time and nonce are passed in, which makes the signature repeatable. The default port 80 must
    // be left out of the signed address, while the query parameters are signed.
    const OAuth1Signer signer{false, u"dpf43f3p2l4k3l03"_s, u"kd94hf93k423kf44"_s, u"nnch734d00sl2jdk"_s,
                              u"pfkkdhi9sl3r4s00"_s};
    EXPECT_TRUE(signer
                    .Authorization(u"GET"_s, u"http://photos.example.net:80/photos?file=vacation.jpg&size=original"_s,
                                   {}, 1191242096, u"kllo9940pd9333jh"_s)
                    .endsWith(u"oauth_signature=\"tR3%2BTy81lMeYAr%2FFid0kMTYa%2FWM%3D\""));
}

TEST(RestSource, AnswerBecomesRowsAndFailureRemovesThem) {
    LocalHttpServer server(
        AlwaysAnswer(200, R"({"d":{"items":[{"ad":"Can","net":1},{"ad":"Ayşegül","net":2.5,"ek":[1]}]}})"));
    TYRClient client;
    client.BaseUrl = server.Address();
    client.RootElement = u"d.items"_s;
    client.SendRequest();
    // The reference is kept for the second request, so the dataset must be emptied and not
    // replaced.
    TClientDataSet& rows = *client.ClientDataset;
    ASSERT_EQ(rows.RecordCount(), 2);
    // Columns come from all rows: the first object lacks "ek" and gets null there, and an array is
    // stored as its JSON text. "net" must hold 2.5 although it starts with the whole number 1.
    EXPECT_TRUE(rows.FieldByName(u"ek")->IsNull());
    rows.Next();
    EXPECT_EQ(rows.FieldByName(u"ad")->AsString(), u"Ayşegül"_s);
    EXPECT_EQ(rows.FieldByName(u"net")->AsFloat(), 2.5);
    EXPECT_EQ(rows.FieldByName(u"ek")->AsString(), u"[1]"_s);

    LocalHttpServer missing(AlwaysAnswer(404, "{}"));
    client.BaseUrl = missing.Address();
    try {
        client.SendRequest();
        ADD_FAILURE();
    } catch (const EWebError& error) {
        EXPECT_EQ(error.Message(), u"401 Unauthorized"_s);
    }
    EXPECT_TRUE(rows.IsEmpty());
}

}  // namespace
