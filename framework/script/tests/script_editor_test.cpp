#include "framework/script/zscexp.h"

#include <gtest/gtest.h>

#include <QApplication>
#include <QKeyEvent>
#include <QWidget>

#include "framework/script/query_objects.h"
#include "platform/controls/edit.h"
#include "platform/controls/form.h"
#include "tests/support/user.h"

namespace {

// A form whose editor has the focus, and an edit behind it.
struct ScriptEditor : testing::Test {
    ScriptEditor() {
        editor->SetParent(&form);
        editor->SetAlign(TControl::alClient);
        next->SetParent(&form);
        editor->ActivateResource();
        form.OnKeyDown = [this](TObject*, quint16& key, TShiftState) { formKeys.push_back(key); };
        form.Show();
        editor->SetFocus();
        Settle();
    }
    void Search(const QString& wanted, const QString& replacement = {}, bool all = false) {
        user.Dialog([=](TCommonDialog& dialog) {
            auto& search = dynamic_cast<TScriptFindDialog&>(dialog);
            search.Wanted = wanted;
            search.Replacement = replacement;
            search.All = all;
            return true;
        });
    }

    Answers user;
    TForm form{nullptr};
    TZSCEXP* editor = new TZSCEXP(&form);
    TEdit* next = new TEdit(&form);
    std::vector<int> formKeys;
};

}  // namespace

TEST_F(ScriptEditor, KeysAreItsOwnUpToTheFunctionKeys) {
    Press("Tab");
    Type(u"x = 1"_s);
    Press("Return");
    Type(u"y"_s);
    EXPECT_TRUE(editor->Focused());
    EXPECT_EQ(editor->SourceCode(), u"\tx = 1\r\ny"_s);
    Press("Escape");
    EXPECT_TRUE(formKeys.empty());
    Press("F2");
    Press("F3");
    Press("Ctrl+F3");
    EXPECT_EQ(formKeys, (std::vector<int>{Key::F2, Key::F3})) << "F3 alone searches";
}

TEST_F(ScriptEditor, F3RepeatsTheSearchInBothDirections) {
    editor->SetSourceCode(u"gun = 1\r\nGUN = gun + 1"_s);
    Search(u"gun"_s);
    editor->Find(false);
    Press("F3");
    Press("F3");
    Type(u"a"_s);
    EXPECT_EQ(editor->SourceCode(), u"gun = 1\r\nGUN = a + 1"_s);
    Press("Shift+F3");
    Type(u"b"_s);
    EXPECT_EQ(editor->SourceCode(), u"gun = 1\r\nb = a + 1"_s);

    user.Box(mrOk);
    Search(u"yok"_s);
    editor->Find(false);
    EXPECT_EQ(user.Shown, QStringList(u"Aranan ifade bulunamadı!"_s));
}

TEST_F(ScriptEditor, ReplacesOneAfterTheOtherOrAll) {
    editor->SetSourceCode(u"a = a + aa"_s);
    Search(u"a"_s, u"ba"_s);
    editor->Find(true);
    Press("F3");
    EXPECT_EQ(editor->SourceCode(), u"ba = a + aa"_s);
    user.Box(mrOk);
    Search(u"a"_s, u"aa"_s, true);
    editor->Find(true);
    EXPECT_EQ(editor->SourceCode(), u"baa = aa + aaaa"_s) << "what was put in is not looked at again";
    EXPECT_TRUE(user.Shown.value(0).endsWith(u" 4"_s));
    Press("Ctrl+Z");
    EXPECT_EQ(editor->SourceCode(), u"ba = a + aa"_s) << "all at once";
}

TEST_F(ScriptEditor, CompletesTheMembersOfItsObjects) {
    editor->AddDispatch(u"Satirlar"_s, std::make_shared<TZelIntStrings>());
    EXPECT_TRUE(editor->NamesAfter(u"SATIRLAR"_s).contains(u"Add"_s));
    EXPECT_TRUE(editor->NamesAfter(u"ZelvarCore"_s).contains(u"ZelLibDB"_s));
    EXPECT_TRUE(editor->NamesAfter(u"baska"_s).isEmpty());
    Type(u"satirlar.ad"_s);
    ASSERT_TRUE(QApplication::activePopupWidget());
    QKeyEvent enter(QEvent::KeyPress, Qt::Key_Return, Qt::NoModifier);
    QApplication::sendEvent(QApplication::activePopupWidget(), &enter);
    EXPECT_EQ(editor->SourceCode(), u"satirlar.Add"_s);
}

TEST_F(ScriptEditor, SpeaksTheLanguageOfTheSession) {
    ASSERT_EQ(editor->LangResource().size(), 55) << "54 lines, each with its end";
    EXPECT_EQ(editor->LangResource().front(), u"&Dosya"_s);
    EXPECT_EQ(editor->LangResource()[53], u"Kod Tamamlama"_s);
    EXPECT_TRUE(editor->LangResource().back().isEmpty());
}
