/*
 * Loads pages into a browser control from a script, once from text and once from a file, and reads
 * them back through the document object; a plain browser control must refuse the same call.
 */
#include "framework/script/web_browser_wrapper.h"

#include <gtest/gtest.h>

#include <QTemporaryFile>

#include "framework/controls/zel_web_browser.h"
#include "platform/script/script_control.h"

TEST(WebBrowserWrapper, AScriptShowsAndReadsPages) {
    TZelWebBrowser browser;
    TWebBrowser plain;
    TScriptControl script;
    script.AddObject(u"Web"_s, CreateScriptWrapper(&browser));
    script.AddObject(u"Plain"_s, CreateScriptWrapper(&plain));
    const auto text = [&](const QString& expression) { return script.Eval(expression).ToText(); };
    // There is no document until a page has been set.
    EXPECT_EQ(script.Eval(u"Web.Document Is Nothing"_s), Variant(true));

    script.ExecuteStatement(uR"(Web.SetDisplayHTML "<title>Bordro</title><body><b>Ayşe</b> Can</body>")"_s);
    EXPECT_EQ(text(u"Web.Document.title & Web.Document.body.innerText"_s), u"BordroAyşe Can"_s);
    EXPECT_EQ(text(u"Web.Document.body.innerHTML"_s), u"<b>Ayşe</b> Can"_s);

    QTemporaryFile file;
    ASSERT_TRUE(file.open());
    // The byte FE must be read as ş although the page names no character set.
    file.write("<p>Maa\xFE</p>");
    file.close();
    script.ExecuteStatement(u"Web.Navigate \"%1\""_s.arg(file.fileName()));
    // A failed call must leave the page before it in place, which the next line reads.
    EXPECT_THROW(script.ExecuteStatement(u"Web.Navigate \"%1.yok\""_s.arg(file.fileName())), Exception);
    EXPECT_EQ(text(u"Web.Document.body.innerText"_s), u"Maaş"_s);

    EXPECT_THROW(script.ExecuteStatement(u"Plain.Navigate \"about:blank\""_s), Exception);
    // Navigate works for the derived browser class only; the plain one can be wrapped but fails at
    // the cast.
    EXPECT_EQ(script.Error().Description, u"Invalid class typecast"_s);
}
