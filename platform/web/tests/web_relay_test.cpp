#include "platform/web/web_relay.h"

#include <gmock/gmock.h>

#include <QDir>
#include <QTemporaryDir>
#include <QTest>

#include "tests/support/local_http_server.h"
#include "tests/support/relay_browser.h"

using namespace std::chrono_literals;
using testing::IsEmpty;

namespace {

struct Relay : testing::Test {
    WebRelay::Settings Settings() const {
        return {.site = site.Address({}),
                .files = {{u"page"_s, {200, u"text/html"_s, "gizli"}}},
                .folder = folder.path() + u'/'};
    }
    QStringList Files() const { return QDir(folder.path()).entryList(QDir::Files); }

    QTemporaryDir folder;
    LocalHttpServer site{[this](const HeardRequest& request) -> HttpResponse {
        if (request.Path == u"/login")
            return {.Status = 302, .Location = site.Address(u":443/home"_s), .Cookies = {u"oturum=7"_s}};
        if (request.Path == u"/busy") return {503};
        return {200, u"text/html"_s, "<a href='" + site.Address(u"/next"_s).toLatin1() + "'>"};
    }};
};

TEST_F(Relay, KeepsSiteCookiesAndReplacesSiteAddresses) {
    const WebRelay relay(Settings());
    const RelayBrowser browser(relay.EntranceFile());
    EXPECT_EQ(browser.Ask(u"/_relay/page"_s).Body, "gizli");
    const HttpResponse login =
        browser.Ask(u"/login"_s, {.Method = u"POST"_s, .Headers = {u"Content-Type: a/b"_s}, .Body = "ad=\xFD"});
    EXPECT_EQ(login.Location, browser.Origin + u"/home"_s);
    EXPECT_EQ(login.Cookies.size(), 1);  // only the relay's own cookie
    EXPECT_EQ(browser.Ask(u"/home?a=%20"_s).Body, "<a href='" + browser.Origin.toLatin1() + "/next'>");

    const std::vector<HeardRequest> heard = site.Requests();
    EXPECT_EQ(heard.at(0).Body, "ad=\xFD");
    EXPECT_EQ(heard[0].Headers.at(u"content-type"_s), u"a/b");
    EXPECT_EQ(heard.at(1).Path, u"/home?a=%20");
    EXPECT_EQ(heard[1].Headers.at(u"cookie"_s), u"oturum=7");
}

TEST_F(Relay, AdmitsOnlyOneBrowser) {
    const WebRelay relay(Settings());
    EXPECT_FALSE(QFile::permissions(relay.EntranceFile()) & (QFile::ReadGroup | QFile::ReadOther));
    EXPECT_FALSE(ReadWholeFile(relay.EntranceFile()).contains("gizli"));
    const RelayBrowser browser(relay.EntranceFile());
    EXPECT_THAT(Files(), IsEmpty());
    for (const QString& address :
         {browser.Entrance, QString(browser.Origin + u"/_relay/page"_s), QString(browser.Origin + u"/home"_s)})
        EXPECT_EQ(SendHttp({.Address = address}).Status, 403);
    for (const QString& header : {u"Host: 127.0.0.1"_s, u"Sec-Fetch-Site: same-site"_s})
        EXPECT_EQ(browser.Ask(u"/home"_s, {.Headers = {header}}).Status, 403);
    EXPECT_THAT(site.Requests(), IsEmpty());
}

TEST_F(Relay, EndsWhenPageIsLeftAndDeletesEntranceFile) {
    WebRelay::Settings settings = Settings();
    settings.timeToReload = 0ms;
    const WebRelay left(settings);
    const RelayBrowser browser(left.EntranceFile());
    browser.Ask(u"/_relay/gone"_s);
    settings.longestSilence = 50ms;
    const WebRelay neverOpened(settings);
    EXPECT_TRUE(QTest::qWaitFor([&] { return left.HasEnded() && neverOpened.HasEnded(); }));
    EXPECT_THROW(browser.Ask(u"/_relay/page"_s), EServerNotReached);
    { const WebRelay dropped(Settings()); }
    EXPECT_THAT(Files(), IsEmpty());
}

TEST_F(Relay, Status503MeansSiteWasNotReached) {
    WebRelay::Settings settings = Settings();
    {
        const WebRelay relay(settings);
        EXPECT_EQ(RelayBrowser(relay.EntranceFile()).Ask(u"/busy"_s).Status, 502);
    }
    settings.site = u"https://127.0.0.1:1"_s;
    const WebRelay relay(settings);
    EXPECT_EQ(RelayBrowser(relay.EntranceFile()).Ask(u"/home"_s).Status, 503);
}

}  // namespace
