/*
 * Checks how TZelEdit turns keys into text and numbers: grouping of thousands, decimals, refused
 * letters, paste, undo, recall and focus. The tests put edits on the form that the fixture
 * inherits, show it and press keys, which go to the focused control, and then compare the text
 * with the expected one. Number() prepares an edit for numbers. Expected texts use a dot for
 * thousands and a comma for decimals, except in the test that replaces the process format.
 */
#include "framework/controls/zel_edit.h"

#include <gtest/gtest.h>

#include <QRegularExpression>
#include <QScopedValueRollback>
#include <random>

#include "framework/controls/tests/entry_form.h"
#include "platform/controls/clipboard.h"
#include "platform/controls/label.h"
#include "tests/support/printers.h"

namespace {

// Makes Loaded() callable from the tests, which fill in the fields by hand and must call it
// themselves.
class NumberEdit : public TZelEdit {
public:
    using TZelEdit::Loaded;
    using TZelEdit::TZelEdit;
};

class ZelEdit : public testing::Test, public EntryForm {
protected:
    // The fields are set before Loaded(), so that it finds the type and the decimals already
    // chosen.
    NumberEdit& Number(TZelEdit::TTypeOfField type = TZelEdit::taDouble, int decimals = 2) {
        auto& edit = Add<NumberEdit>();
        edit.TypeOfField = type;
        edit.Comma = true;
        edit.Decimal = quint8(decimals);
        edit.Loaded();
        return edit;
    }
    // Returns the edit's text after each typed key.
    QStringList TypeAndReadTexts(TZelEdit& edit, const QString& keys) {
        QStringList texts;
        // Type() takes no edit. The key goes to whatever has the focus, so `edit` must have it
        // already.
        for (const QChar key : keys) {
            Type(key);
            texts.append(edit.Text());
        }
        return texts;
    }
};

}  // namespace

TEST_F(ZelEdit, ANumberIsGroupedWhileItIsTyped) {
    NumberEdit& amount = Number();
    TZelEdit& next = Add<TZelEdit>();
    Show();
    // The last two texts are equal: 1.234,56 already has its two decimals, so the 7 is refused.
    EXPECT_EQ(TypeAndReadTexts(amount, u"1234,567"_s), QStringList({u"1"_s, u"12"_s, u"123"_s, u"1.234"_s, u"1.234,"_s,
                                                                    u"1.234,5"_s, u"1.234,56"_s, u"1.234,56"_s}));
    Press("Backspace");
    EXPECT_EQ(amount.Text(), u"1.234,5"_s);
    // Leaving the edit fills the decimals up to two. Only the text changes, and the value stays
    // 1234.5.
    Press("Tab");
    EXPECT_TRUE(next.Focused());
    EXPECT_EQ(amount.Text(), u"1.234,50"_s);
    EXPECT_EQ(amount.AsFloat(), 1234.5);
}

TEST_F(ZelEdit, KeysEditAtTheCaret) {
    NumberEdit& amount = Number();
    Show();
    Type(u"234,5"_s);
    Press("Home");
    // The caret must stay behind the typed 1 although a separator appears next to it. Otherwise
    // the 2 would not land between the 1 and the old 2.
    EXPECT_EQ(TypeAndReadTexts(amount, u"12"_s), QStringList({u"1.234,5"_s, u"12.234,5"_s}));
    Press("Backspace");
    EXPECT_EQ(amount.Text(), u"1.234,5"_s);
    Press("Ctrl+A");
    Press("Delete");
    EXPECT_EQ(amount.Text(), QString());
}

// Random keys must edit the number like a plain text with a caret. The thousand separators are only shown.
TEST_F(ZelEdit, RandomKeysEditANumberLikePlainText) {
    // A model of the edit without separators. `caret` is the end of the selection that moves and
    // `otherEnd` the one that stays. They are equal if nothing is selected.
    struct PlainText {
        QString text;
        qsizetype caret = 0, otherEnd = 0;

        qsizetype Start() const { return std::min(caret, otherEnd); }
        QString SelectedText() const { return text.mid(Start(), std::abs(caret - otherEnd)); }
        void Replace(qsizetype from, qsizetype length, const QString& by) {
            text.replace(from, length, by);
            caret = otherEnd = from + by.size();
        }
        void Press(const QString& key) {
            const bool marks = key.startsWith(u"Shift+");
            const bool isMarked = caret != otherEnd;
            // Takes what follows the last plus sign: "Shift+Left" gives "Left", and "Home" stays
            // "Home".
            const QString move = key.section(u'+', -1);
            if (move == u"Backspace" || move == u"Delete") {
                if (isMarked) return Replace(Start(), SelectedText().size(), {});
                // Backspace at the start gives -1 and Delete at the end gives the text's size.
                // Both fail the range check below, so nothing is removed.
                const qsizetype from = move == u"Delete" ? caret : caret - 1;
                if (from >= 0 && from < text.size()) Replace(from, 1, {});
                return;
            }
            if (move == u"Home") caret = 0;
            if (move == u"End") caret = text.size();
            if (move == u"Left") caret = std::max(caret - 1, qsizetype(0));
            if (move == u"Right") caret = std::min(caret + 1, text.size());
            // Without Shift the other end follows the caret, which drops the selection. With Shift
            // it stays, so the selection grows or shrinks.
            if (!marks) otherEnd = caret;
        }
        void Type(QChar letter) {
            const qsizetype length = SelectedText().size();
            const QString rest = QString(text).remove(Start(), length);
            // Both limits look at the text without its selection. A comma may therefore replace a
            // selected comma, and a full text of 12 letters still accepts a digit in place of a
            // selected one.
            if ((letter != u',' || !rest.contains(u',')) && rest.size() < 12) Replace(Start(), length, letter);
        }
    };
    // Matches the empty places that have a digit before them and a multiple of three digits after
    // them up to the end, so 1234567 becomes 1.234.567.
    static const QRegularExpression beforeThousands(u"(?<=\\d)(?=(\\d{3})+$)"_s);
    const char* const moves[] = {"Backspace", "Backspace",  "Delete",      "Home",       "End",      "Left",
                                 "Right",     "Shift+Left", "Shift+Right", "Shift+Home", "Shift+End"};
    // For taDouble, 0 decimals means that their number is not limited, so the model needs no rule
    // for them.
    NumberEdit& amount = Number(TZelEdit::taDouble, 0);
    amount.SetMaxLength(12);
    Show();
    PlainText plain;
    // The fixed seed gives the same keys in each run, so a failure can be repeated.
    std::mt19937 chance(65);
    QStringList pressed;
    for (int i = 0; i < 5000 && !HasFailure(); ++i) {
        // Of the 24 choices, 0 to 10 press a key from `moves`, 11 to 22 type a digit and 23 types
        // a comma. Backspace is listed twice and so comes twice as often as the others.
        if (const auto choice = chance() % 24; choice < std::size(moves)) {
            pressed.append(QString::fromLatin1(moves[choice]));
            plain.Press(pressed.last());
            Press(moves[choice]);
        } else {
            const QChar letter = choice == 23 ? u',' : QChar(u'0' + int(chance() % 10));
            pressed.append(letter);
            plain.Type(letter);
            Type(letter);
        }
        // Only the part before the comma is grouped. 1234,5 is split into 1234 and ,5 and is
        // expected as 1.234,5.
        const QString whole = plain.text.section(u',', 0, 0);
        const QString expected = QString(whole).replace(beforeThousands, u"."_s) + plain.text.mid(whole.size());
        const auto digits = [](QString text) { return text.remove(u'.'); };
        SCOPED_TRACE(pressed.last(std::min(pressed.size(), qsizetype(12))).join(u' ').toStdString());
        EXPECT_EQ(amount.Text(), expected);
        // SelStart() counts the shown separators and the model does not. In 1.234 a start of 3 has
        // "1.2" before it, which is place 2 in the model.
        EXPECT_EQ(digits(amount.Text().first(amount.SelStart())).size(), plain.Start());
        EXPECT_EQ(digits(amount.SelText()), plain.SelectedText());
    }
}

TEST_F(ZelEdit, ADecimalPointWorksAsTheCommaDoes) {
    // The format belongs to the whole process. The rollback restores it at the end, or later tests
    // would expect the wrong separators.
    const QScopedValueRollback english(MutableProcessFormat(), {.decimalSeparator = u'.', .thousandSeparator = u','});
    NumberEdit& amount = Number();
    Show();
    EXPECT_EQ(TypeAndReadTexts(amount, u"1234.5,"_s),
              QStringList({u"1"_s, u"12"_s, u"123"_s, u"1,234"_s, u"1,234."_s, u"1,234.5"_s, u"1,234.5"_s}));
    EXPECT_EQ(amount.AsFloat(), 1234.5);
}

TEST_F(ZelEdit, KeysThatMakeNoNumberAreRefused) {
    // A minus is accepted only at the start. A plus appends three zeros to a taDouble, is refused
    // in a taInteger and is an ordinary letter in a taString.
    const struct {
        TZelEdit::TTypeOfField type;
        int decimals;
        QString keys, text;
    } cases[] = {
        {TZelEdit::taDouble, 2, u"a1b2 3.4"_s, u"1.234"_s},
        {TZelEdit::taDouble, 2, u"-5-6"_s, u"-56"_s},
        {TZelEdit::taDouble, 2, u"5-"_s, u"5"_s},
        {TZelEdit::taDouble, 2, u"5+"_s, u"5.000"_s},
        {TZelEdit::taDouble, 0, u"1,2,34567"_s, u"1,234567"_s},
        {TZelEdit::taInteger, 0, u"12,5+"_s, u"125"_s},
        {TZelEdit::taString, 0, u"M'1 ş+"_s, u"M'1 ş+"_s},
    };
    for (const auto& [type, decimals, keys, text] : cases) {
        // Each case gets a form of its own, so that the keys reach the edit of that case and not
        // an earlier one.
        EntryForm page;
        auto& edit = page.Add<NumberEdit>();
        edit.TypeOfField = type;
        edit.Comma = true;
        edit.Decimal = quint8(decimals);
        edit.Loaded();
        page.Show();
        Type(keys);
        EXPECT_EQ(edit.Text(), text) << keys.toStdString();
    }
}

TEST_F(ZelEdit, ReadsNumbersOutOfAnyText) {
    NumberEdit& amount = Number();
    const struct {
        QString text;
        double value;
        int whole;
    } cases[] = {{u"1.234,5"_s, 1234.5, 1234}, {{}, 0, 0}, {u"abc"_s, 0, 0}, {u"-2,7"_s, -2.7, -2}};
    // A text that is no number reads as 0, and AsInteger() cuts the decimals off instead of
    // rounding: -2,7 gives -2.
    for (const auto& [text, value, whole] : cases) {
        amount.SetText(text);
        EXPECT_EQ(amount.AsFloat(), value);
        EXPECT_EQ(amount.AsInteger(), whole);
    }
    // MaxLength limits what is typed, not what code sets.
    NumberEdit& count = Number(TZelEdit::taInteger);
    // Number() sets no length, so the 7 comes from the edit itself. The text below shows nine
    // characters, because separators are added to the seven digits.
    EXPECT_EQ(count.MaxLength(), 7);
    count.SetText(u"1234567"_s);
    EXPECT_EQ(count.Text(), u"1.234.567"_s);
}

TEST_F(ZelEdit, AmountHasTheDecimalsThatTheUserChose) {
    Form.Decimals[zdstTutar] = 3;
    OfferedLibrary library(u"ZorpDB.DLL"_s);
    int decimalKind = 0;
    // The function reads `decimalKind` by reference, so the assignment further down changes its
    // answer without a new export.
    library.Export<int(DataGlobal, int, int, int)>("GetZDSOndalikTipi", [&](auto...) { return decimalKind; });
    // Makes a new edit for each text, so that Loaded() runs again after `decimalKind` has changed.
    // Decimal is left alone, and the three decimals come from the ZDSType.
    const auto shown = [&](const QString& text) {
        auto& edit = Add<NumberEdit>();
        edit.TypeOfField = TZelEdit::taDouble;
        edit.Comma = true;
        edit.ZDSType = zdstTutar;
        edit.Loaded();
        edit.SetText(text);
        return edit.Text();
    };
    EXPECT_EQ(shown(u"1234,5"_s), u"1.234,500"_s);
    EXPECT_EQ(shown(u"1234"_s), u"1.234,000"_s);
    // With kind 0 the decimals were filled up to three. With kind 1 the text keeps just the
    // decimals it has.
    decimalKind = 1;
    EXPECT_EQ(shown(u"1234,5"_s), u"1.234,5"_s);
    EXPECT_EQ(shown(u"1234"_s), u"1.234"_s);
}

TEST_F(ZelEdit, SelectionPasteAndUndoWorkInNumbersToo) {
    NumberEdit& amount = Number();
    Show();
    Type(u"1234,56"_s);
    Press("Ctrl+A");
    Press("Ctrl+C");
    EXPECT_EQ(Clipboard().AsText(), u"1.234,56"_s);
    Type(u",5"_s);  // replaces the whole selected number
    EXPECT_EQ(amount.Text(), u",5"_s);
    Press("Ctrl+A");
    Press("Ctrl+V");
    EXPECT_EQ(amount.Text(), u"1.234,56"_s);
    Clipboard().SetAsText(u"yok"_s);
    // The answer must be waiting before the key is pressed, because the refused paste opens a
    // message box.
    Answers user;
    user.Box(mrOk);
    Press("Ctrl+V");
    EXPECT_EQ(amount.Text(), u"1.234,56"_s);
    // One undo takes back the whole successful paste. The refused one in between left no step of
    // its own.
    Press("Ctrl+Z");
    EXPECT_EQ(amount.Text(), u",5"_s);

    Press("Ctrl+A");
    Type(u"1234"_s);
    // Undo takes back the last typed digit only, although the separators were removed and put back
    // around each key.
    Press("Ctrl+Z");
    EXPECT_EQ(amount.Text(), u"123"_s);
}

TEST_F(ZelEdit, AByteOutsideItsRangeKeepsTheFocus) {
    NumberEdit& day = Number(TZelEdit::taByte);
    TZelEdit& next = Add<TZelEdit>();
    Show();
    Type(u"256"_s);
    Answers user;
    user.Box(mrOk);
    Press("Tab");
    EXPECT_TRUE(day.Focused());
    // No key deletes the 256 first. The new digits replace it, so the refused text has to be
    // selected when the focus stays.
    Type(u"255"_s);
    Press("Tab");
    EXPECT_TRUE(next.Focused());
}

TEST_F(ZelEdit, CtrlRightRecallsTheLastValue) {
    TZelEdit& code = Add<TZelEdit>();
    TZelEdit& next = Add<TZelEdit>();
    Show();
    // No value has been left in an edit yet, so there is nothing to recall and the focus stays.
    Press("Ctrl+Right");
    EXPECT_TRUE(code.Focused());
    Type(u"0001"_s);
    Press("Tab");
    Press("Shift+Tab");
    Press("Delete");
    Press("Tab");  // an empty text does not become the last value
    Press("Shift+Tab");
    // The recall fills in the text and also moves on to the next edit.
    Press("Ctrl+Right");
    EXPECT_EQ(code.Text(), u"0001"_s);
    EXPECT_TRUE(next.Focused());
    code.SetFocus();
    Type(u"x"_s);
    // Escape brings back the text from before the typing and selects all four letters of it.
    Press("Escape");
    EXPECT_EQ(code.Text(), u"0001"_s);
    EXPECT_EQ(code.SelLength(), 4);
}

TEST_F(ZelEdit, ReadOnlyEditRefusesKeys) {
    // The label and the edit share the beginning TUTAR in their names, and the test sets no other
    // link. The label is still expected to be enabled and disabled with the edit.
    TLabel& caption = Add<TLabel>(u"TUTAR_L"_s);
    TZelEdit& edit = Add<TZelEdit>(u"TUTAR__2"_s);
    edit.SetText(u"12"_s);
    edit.SetReadOnly(true);
    Add<TZelEdit>();
    Show();
    edit.SetFocus();
    Type(u"5"_s);
    Press("Delete");
    EXPECT_EQ(edit.Text(), u"12"_s);
    Press("Tab");
    edit.SetText(u"34"_s);  // as if the next record were shown
    edit.SetFocus();
    // In a writable edit both keys would change the text. Here neither may bring back the 12 that
    // the edit held when it was left.
    Press("Ctrl+Right");
    Press("Escape");
    EXPECT_EQ(edit.Text(), u"34"_s);
    edit.SetEnabled(false);
    EXPECT_FALSE(caption.Enabled());
    edit.SetEnabled(true);
    EXPECT_TRUE(caption.Enabled());
}
