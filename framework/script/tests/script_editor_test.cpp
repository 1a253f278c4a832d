/*
 * Operates the script editor as a user would, with keys, dialogs and the list of proposed names,
 * and then compares its source code. The fixture shows a form with the editor in focus and records
 * the keys that get through to the form. Answers to dialogs and message boxes are set up before
 * the action that opens them. Write and CodeAfterTyping serve the tests of name completion, where
 * a key can go either to the list or to the editor.
 */
#include "framework/script/zscexp.h"

#include <gtest/gtest.h>

#include <QAbstractItemView>
#include <QApplication>
#include <QDialog>
#include <QMenu>
#include <QTest>
#include <QTimer>

#include "framework/script/query_objects.h"
#include "platform/controls/edit.h"
#include "platform/controls/form.h"
#include "tests/support/company_session.h"
#include "tests/support/user.h"

namespace {

// A form with a script editor, which has the focus, and with another edit after it.
struct ScriptEditor : testing::Test {
    ScriptEditor() {
        editor->SetParent(&form);
        editor->SetAlign(TControl::alClient);
        next->SetParent(&form);
        editor->ActivateResource();
        // Records the keys that the editor passes on to the form, so a test can see which ones it
        // kept for itself.
        form.OnKeyDown = [this](TObject*, quint16& key, TShiftState) { formKeys.push_back(key); };
        form.Show();
        editor->SetFocus();
        Settle();
    }
    // Prepares the answer for the next search dialog and so must be called before Find. The texts
    // are captured by value because the dialog opens after this method has returned. Returning
    // true accepts the dialog.
    void Search(const QString& wanted, const QString& replacement = {}, bool all = false) {
        user.Dialog([=](TCommonDialog& dialog) {
            auto& search = dynamic_cast<TScriptFindDialog&>(dialog);
            search.Wanted = wanted;
            search.Replacement = replacement;
            search.All = all;
            return true;
        });
    }

    // Types a text. While the list of proposed names is open, the keys go to the list first.
    static void Write(const QString& text) {
        for (const QChar letter : text) {
            // Looked up again for every letter, since the key before may have opened or closed the
            // list. Settle below gives it time to do so.
            QWidget* const list = QApplication::activePopupWidget();
            const Qt::Key key = letter == u'\n'   ? Qt::Key_Return
                                : letter == u'\b' ? Qt::Key_Backspace
                                                  : Qt::Key_unknown;
            QTest::sendKeyEvent(QTest::Click, list ? list : QApplication::focusWidget(), key, letter, Qt::NoModifier);
            Settle();
        }
    }
    static QStringList ProposedNames() {
        const auto* const list = qobject_cast<QAbstractItemView*>(QApplication::activePopupWidget());
        // Stays empty if no list is open, because the loop then does not start.
        QStringList names;
        for (int row = 0; list && row < list->model()->rowCount(); ++row)
            names.append(list->model()->index(row, 0).data().toString());
        return names;
    }
    QString CodeAfterTyping(const QString& keys) {
        // A list left open by the previous text would catch the first keys of the new one.
        if (QWidget* const list = QApplication::activePopupWidget()) list->hide();
        editor->SetSourceCode({});
        Write(keys);
        return editor->SourceCode();
    }

    CompanySession<> company;
    Answers user;
    TForm form{nullptr};
    TZSCEXP* editor = new TZSCEXP(&form);
    TEdit* next = new TEdit(&form);
    std::vector<int> formKeys;
};

}  // namespace

TEST_F(ScriptEditor, OnlyUnusedFunctionKeysReachTheForm) {
    Press("Tab");
    Type(u"x = 1"_s);
    Press("Return");
    Type(u"y"_s);
    EXPECT_TRUE(editor->Focused());
    // Tab indents instead of moving the focus to the next edit, and the new line takes over the
    // indent of the line before.
    EXPECT_EQ(editor->SourceCode(), u"\tx = 1\r\n\ty"_s);
    Press("Escape");
    EXPECT_TRUE(formKeys.empty());
    Press("F2");
    Press("F3");
    Press("Ctrl+F3");
    // F2 is not used by the editor and F3 is recorded once, from Ctrl+F3. The plain F3 and Escape
    // stay in the editor.
    EXPECT_EQ(formKeys, (std::vector<int>{Key::F2, Key::F3})) << "F3 alone searches";
}

TEST_F(ScriptEditor, F3RepeatsTheSearchInBothDirections) {
    editor->SetSourceCode(u"gun = 1\r\nGUN = gun + 1"_s);
    Search(u"gun"_s);
    // Find selects the first gun, and two F3 lead on to GUN and to the gun after the equals sign,
    // which the typed letter replaces. Shift+F3 then goes back to GUN. The search ignores case.
    editor->Find(false);
    Press("F3");
    Press("F3");
    Type(u"a"_s);
    EXPECT_EQ(editor->SourceCode(), u"gun = 1\r\nGUN = a + 1"_s);
    Press("Shift+F3");
    Type(u"b"_s);
    EXPECT_EQ(editor->SourceCode(), u"gun = 1\r\nb = a + 1"_s);

    // The message box opens inside Find, so its answer must be ready first.
    user.Box(mrOk);
    Search(u"yok"_s);
    editor->Find(false);
    EXPECT_EQ(user.Shown, QStringList(u"Aranan ifade bulunamadı!"_s));
}

TEST_F(ScriptEditor, ReplacesOneByOneOrAllAtOnce) {
    editor->SetSourceCode(u"a = a + aa"_s);
    Search(u"a"_s, u"ba"_s);
    editor->Find(true);
    Press("F3");
    // After the dialog and one F3 only the first match has been replaced.
    EXPECT_EQ(editor->SourceCode(), u"ba = a + aa"_s);
    user.Box(mrOk);
    Search(u"a"_s, u"aa"_s, true);
    editor->Find(true);
    // The text holds four a: one in "ba", one alone and two in "aa". Each becomes "aa" once, and
    // the message ends with that count.
    EXPECT_EQ(editor->SourceCode(), u"baa = aa + aaaa"_s) << "what was put in is not looked at again";
    EXPECT_TRUE(user.Shown.value(0).endsWith(u" 4"_s));
    // A single undo must take back all four replacements.
    Press("Ctrl+Z");
    EXPECT_EQ(editor->SourceCode(), u"ba = a + aa"_s) << "all at once";
}

TEST_F(ScriptEditor, FindsTurkishLettersAndWholeNames) {
    const auto replaced = [&](const QString& text, const QString& wanted, bool wholeWord) {
        editor->SetSourceCode(text);
        user.Box(mrOk).Dialog([=](TCommonDialog& dialog) {
            auto& search = dynamic_cast<TScriptFindDialog&>(dialog);
            search.Wanted = wanted;
            search.Replacement = u"*"_s;
            search.WholeWord = wholeWord;
            // Sets the option and at the same time returns true, which accepts the dialog.
            return search.All = true;
        });
        Press("Ctrl+H");
        return editor->SourceCode();
    };
    EXPECT_EQ(replaced(u"İŞÇİ işçi ışçı"_s, u"işçi"_s, false), u"* * ışçı"_s);
    EXPECT_EQ(replaced(u"IF If if"_s, u"if"_s, false), u"* * *"_s);
    // Underscore and ü count as parts of a name, while a bracket ends it.
    EXPECT_EQ(replaced(u"gun + gun_sayisi + ssk_gun + gunü + (GUN)"_s, u"gun"_s, true),
              u"* + gun_sayisi + ssk_gun + gunü + (*)"_s);
    // Brackets are searched for as plain characters, so "a(1)" does not match "a1".
    EXPECT_EQ(replaced(u"a(1) a1"_s, u"a(1)"_s, false), u"* a1"_s);
}

TEST_F(ScriptEditor, CompletesTheMembersOfItsObjects) {
    editor->AddDispatch(u"Satirlar"_s, std::make_shared<TZelIntStrings>());
    // Enter takes the proposed name and is used up by that, so no line break follows.
    EXPECT_EQ(CodeAfterTyping(u"satirlar.ad\n"_s), u"satirlar.Add"_s);
    // The list closes during the corrections and stays closed, so here Enter breaks the line.
    EXPECT_EQ(CodeAfterTyping(u"satirlar.tx\b.\b\n"_s), u"satirlar.t\r\n"_s) << "the list does not come back by itself";
    EXPECT_EQ(CodeAfterTyping(u"ZelvarCore.ZelLibDate.ayin\n"_s), u"ZelvarCore.ZelLibDate.AyinSonGunu"_s);
    // A lone dot inside With refers to db, so the members of the object assigned to it are
    // proposed.
    CodeAfterTyping(u"Set db = ZelvarCore.ZelLibDB\nWith db\nx = ."_s);
    EXPECT_TRUE(ProposedNames().contains(u"GetNewQuery"_s));
    // Names that the script itself uses are proposed too, whatever their case. Ctrl+Space asks for
    // the list where no dot opens it.
    CodeAfterTyping(u"toplam = 1\nx = TOP"_s);
    Press("Ctrl+Space");
    EXPECT_EQ(ProposedNames(), QStringList(u"toplam"_s));
    CodeAfterTyping(u"x = datea"_s);
    Press("Ctrl+Space");
    Write(u"\n"_s);
    EXPECT_EQ(editor->SourceCode(), u"x = DateAdd"_s);
}

TEST_F(ScriptEditor, CompletionKeepsTextThatIsTypedInFull) {
    editor->AddDispatch(u"Satirlar"_s, std::make_shared<TZelIntStrings>());
    // Enter must break the line if the name is already complete, and also where a dot opens no
    // list: in a comment, in a string, after a call and after a number.
    for (const QString& text :
         {u"x = Satirlar.Text\ny"_s, u"x = Satirlar.Text & \ny"_s, u"' bak: Satirlar.\ny"_s, u"x = \"Satirlar.\ny"_s,
          u"x = f(1).\ny"_s, u"x = 5.\ny"_s, u"x = ZelvarCore.ZelLibDB\ny"_s})
        EXPECT_EQ(CodeAfterTyping(text), QString(text).replace(u"\n"_s, u"\r\n"_s));
}

TEST_F(ScriptEditor, TemplateGetsIndentOfItsLine) {
    Press("Tab");
    // The first entry of the last menu inserts the If block. The caret then stands behind "If", so
    // the letter typed next becomes the condition. The other lines repeat the tab of the first.
    editor->Widget()->actions().last()->menu()->actions().first()->trigger();
    Type(u"a"_s);
    EXPECT_EQ(editor->SourceCode(), u"\tIf a Then\r\n\t\t\r\n\tElse\r\n\t\t\r\n\tEnd If"_s);
}

TEST_F(ScriptEditor, ShowsTextsInLanguageOfSession) {
    // An assertion, because index 53 is read below. The last of the 55 entries is the empty rest
    // after the final line end.
    ASSERT_EQ(editor->LangResource().size(), 55) << "54 lines, each with its end";
    EXPECT_EQ(editor->LangResource().front(), u"&Dosya"_s);
    EXPECT_EQ(editor->LangResource()[53], u"Kod Tamamlama"_s);
    EXPECT_TRUE(editor->LangResource().back().isEmpty());
}
