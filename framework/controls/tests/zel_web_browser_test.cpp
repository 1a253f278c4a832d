/*
 * Writes a page, saves it to a file, loads it again and reads its body back as HTML and as text.
 */
#include "framework/controls/zel_web_browser.h"

#include <gtest/gtest.h>

#include <QTemporaryDir>

#include "tests/support/printers.h"

TEST(ZelWebBrowser, APageIsSavedWholeOrAsItsBody) {
    TZelWebBrowser browser;
    EXPECT_EQ(browser.SaveToString(TZelWebBrowser::wbsBodyText), QString());
    const QTemporaryDir folder;
    // The space, the # and the ü would break a file address that was put together without
    // escaping.
    const QString file = folder.filePath(u"ücret #1.html"_s);
    EXPECT_FALSE(browser.NavigateToLocalFile(file));
    browser.WriteDoc(u"<html><BODY class=a><b>Şubat</b></BODY></html>"_s);
    browser.SaveToFile(file, TZelWebBrowser::wbsAll);
    // Empties the browser, so that the body read below can only come from the file.
    browser.WriteDoc({});
    ASSERT_TRUE(browser.NavigateToLocalFile(file));
    EXPECT_EQ(browser.SaveToString(TZelWebBrowser::wbsBodyHTML), u"<b>Şubat</b>"_s);
    EXPECT_EQ(browser.SaveToString(TZelWebBrowser::wbsBodyText), u"Şubat"_s);
    // The ş becomes its two UTF-8 bytes, C5 and 9F.
    EXPECT_EQ(TZelWebBrowser::URLEncode(u"a &ş+~"_s), u"a+%26%C5%9F%2B%7E"_s);
}
