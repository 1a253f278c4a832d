/*
 * Tests the head and foot that THTML puts round a page, which depend on the company, its database
 * and a file, and the links that MarkLinks sets in plain text.
 */
#include "framework/messaging/html.h"

#include <gtest/gtest.h>

#include <QDir>

#include "platform/services/command_line.h"
#include "platform/services/text_file.h"
#include "tests/support/company_session.h"

TEST(Html, PageHasHeaderAndLinkOfCompany) {
    const QTemporaryDir programs;
    // Makes the temporary folder the program folder, where the logo file is looked for later.
    const GivenCommandLine line({u"/ProgramDizini="_s + programs.path()});
    CompanySession<> session;
    session->SetSirk_Adi(u"DENEME"_s);
    THTML page;
    const auto body = [&] {
        page.InitPage(u"A<B"_s);
        page.DonePage();
        // Skips the first 11 lines, so that only the part from the company's heading on is
        // compared.
        return page.Buffer().split(u"\r\n"_s).sliced(11).join(u'|');
    };
    const QString middle = u"<BR><h3>A&lt;B</h3>|</Center><HR>|<BR><HR>|<CENTER >|"_s;
    const QString end = u"</Body>|</HTML>|"_s;
    EXPECT_EQ(body(), u"<H2>DENEME</H2>|"_s + middle + end);
    EXPECT_TRUE(page.Buffer().startsWith(
        u"<HTML><HEAD> <META HTTP-EQUIV=\"Content-Type\" CONTENT=\"text/html;charset=windows-1254\"> \r\n"));

    // From here each step overrides the one before: the row in EMAILBASLIK replaces the company's
    // name, and logo.txt replaces the row. Its three lines are heading, address and link text.
    session.Database.Driver().Execute(u"INSERT INTO EMAILBASLIK VALUES (?, 'FIRIN', '', 'Sitemiz')"_s,
                                      std::vector<Variant>{session->DataBaseName()});
    EXPECT_EQ(body(), u"<H2>FIRIN</H2>|"_s + middle + end);

    QDir(programs.path()).mkdir(u"eposta"_s);
    WriteTextFile(programs.filePath(u"eposta/logo.txt"_s), u"ŞİRKET\r\nhttp://a.test\r\nBiz");
    EXPECT_EQ(body(), u"<H2>ŞİRKET</H2>|"_s + middle + u"<B><A HRef=\"http://a.test\">Biz</A>|</CENTER>|<HR>|"_s + end);

    // Drops the company's heading and link, though the file still exists.
    page.NotForEPosta = true;
    EXPECT_EQ(body(), middle + end);
}

TEST(Html, AddressesBecomeLinks) {
    const std::pair<QString, QString> cases[] = {
        {u"bak Www.a.test sonra"_s, uR"(bak <A href="http://Www.a.test">Www.a.test</A>  sonra)"_s},
        {u"http://www.a ftp.b"_s, uR"(<A href="http://www.a">http://www.a</A>  <A href="ftp://ftp.b">ftp.b</A> )"_s},
        {uR"(\\sunucu\ortak)"_s, uR"(<A href="\\sunucu\ortak">\\sunucu\ortak</A> )"_s},
        {u"www. sonra HTTP://"_s, u"www. sonra HTTP://"_s},
    };
    for (const auto& [line, marked] : cases) EXPECT_EQ(MarkLinks(line), marked);
}
