/*
 * Tests the data controls on a real form by typing, pressing keys and clicking, then compares the
 * controls with the dataset. Each test starts from the fixture's two records with the first one
 * current.
 */
#include "platform/data_controls/data_controls.h"

#include <gtest/gtest.h>

#include "platform/data_controls/tests/card.h"
#include "platform/runtime/exceptions.h"
#include "tests/support/user.h"

namespace {

class Card : public testing::Test {
protected:
    Answers user;
    std::unique_ptr<TCardForm> form{CreateComponent<TCardForm>()};
    // Refers into the form, so it must be declared after it: members are initialized in the order
    // of declaration.
    TClientDataSet& sicil = *form->Sicil;

    Card() {
        // The two records differ only in ADI, so that field shows which record is current.
        for (const char16_t* name : {u"AYŞE", u"ALİ"}) {
            sicil.Append();
            Set(u"ADI", QString::fromUtf16(name));
            Set(u"UCRET", u"10008,5"_s);
            Set(u"DOGUM", u"05.01.1990"_s);
            Set(u"EMEKLI", u"E"_s);
            Set(u"TUR", u"G"_s);
            sicil.Post();
        }
        sicil.First();
        form->Show();
        Settle();
    }

    void Set(QStringView field, const QString& value) { sicil.FieldByName(field)->SetAsString(value); }
    QString Get(QStringView field) { return sicil.FieldByName(field)->AsString(); }
};

}  // namespace

TEST_F(Card, ControlsShowCurrentRecord) {
    EXPECT_EQ(form->Adi->Text(), u"AYŞE"_s);
    EXPECT_EQ(form->Adi->MaxLength(), 20);
    EXPECT_EQ(form->Dogum->Text(), u"05.01.1990"_s);
    EXPECT_EQ(form->Ucret->Alignment(), TControl::taRightJustify);
    EXPECT_TRUE(form->Emekli->Checked());
    EXPECT_EQ(form->Tur->ItemIndex(), 1);
    KeepPicture(*form, "data_card");
    sicil.Next();
    EXPECT_EQ(form->Adi->Text(), u"ALİ"_s);
    // Without an open dataset the value is empty, so the edit is blank and no radio item matches.
    sicil.Close();
    EXPECT_EQ(form->Adi->Text(), QString());
    EXPECT_EQ(form->Tur->ItemIndex(), -1);
}

TEST_F(Card, TypedTextReachesFieldWhenEditLosesFocus) {
    form->Adi->SetFocus();
    EXPECT_EQ(sicil.State(), TDataSetState::Browse);
    Type(u"fatma"_s);
    EXPECT_EQ(sicil.State(), TDataSetState::Edit);
    // Typing starts edit mode, but the field keeps its old value until the focus leaves the edit.
    EXPECT_EQ(Get(u"ADI"), u"AYŞE"_s);
    Press("Tab");
    EXPECT_EQ(Get(u"ADI"), u"FATMA"_s);
    Type(u"7.3.1988"_s);
    Press("Tab");
    // The day comes first, so 7.3.1988 is 7 March.
    EXPECT_EQ(sicil.FieldByName(u"DOGUM")->AsDateTime(), EncodeDate(1988, 3, 7));
    // KeyPress drops the letters, which a number field doesn't accept, so only 12,5 arrives.
    Type(u"abc12,5"_s);
    EXPECT_EQ(form->Ucret->Text(), u"12,5"_s);
    // Post has to fetch the pending text through the link, as no Exit has happened yet.
    sicil.Post();  // the edit still has the focus
    EXPECT_EQ(sicil.FieldByName(u"UCRET")->AsFloat(), 12.5);
    sicil.First();
    form->Dogum->SetFocus();
    // This leaves only the blank mask, which WriteField stores as an empty text.
    Press("Delete");
    Press("Tab");
    EXPECT_TRUE(sicil.FieldByName(u"DOGUM")->IsNull());
}

TEST_F(Card, InvalidTextKeepsFocusUntilEscapeRestoresField) {
    form->Ucret->SetFocus();
    // Each of these characters is valid in a number, so the text is refused only when it is
    // converted on leaving.
    Type(u"1-2"_s);
    // The answer must be ready before Tab, because the message box opens during that key press.
    user.Box(mrOk);
    Press("Tab");
    EXPECT_TRUE(form->Ucret->Focused());
    EXPECT_EQ(user.Shown, QStringList{u"'1-2' geçerli bir sayı değil"_s});
    // Escape drops the refused text, so the next Tab can leave the edit.
    Press("Escape");
    EXPECT_EQ(form->Ucret->Text(), u"10008,5"_s);
    Press("Tab");
    EXPECT_FALSE(form->Ucret->Focused());
    EXPECT_EQ(sicil.FieldByName(u"UCRET")->AsFloat(), 10008.5);
}

TEST_F(Card, CheckBoxAndRadioGroupStoreTheirValues) {
    ClickOn(*form->Emekli);
    ClickOn(*form->Tur->Button(2));
    Press("Tab");
    EXPECT_EQ(Get(u"EMEKLI"), u"H"_s);
    EXPECT_EQ(Get(u"TUR"), u"S"_s);
    sicil.Edit();
    Set(u"EMEKLI", {});
    // An empty text counts as unchecked only if ValueUnchecked has an empty part, as "H;" does.
    EXPECT_EQ(form->Emekli->State(), TCheckBox::cbUnchecked);
    Set(u"EMEKLI", u"?"_s);
    EXPECT_EQ(form->Emekli->State(), TCheckBox::cbGrayed);
    // A click on a gray box checks it.
    ClickOn(*form->Emekli);
    EXPECT_TRUE(form->Emekli->Checked());
}

TEST_F(Card, UserCannotChangeReadOnlyData) {
    sicil.ReadOnly = true;
    ClickOn(*form->Emekli);
    ClickOn(*form->Tur->Button(0));
    form->Adi->SetFocus();
    Type(u"x"_s);
    // Paste and Delete change the text without typing a printable character, so they test more
    // than the filter in KeyPress.
    Press("Ctrl+V");
    Press("Delete");
    EXPECT_TRUE(form->Emekli->Checked());
    EXPECT_EQ(form->Tur->ItemIndex(), 1);
    EXPECT_EQ(form->Adi->Text(), u"AYŞE"_s);
    EXPECT_EQ(sicil.State(), TDataSetState::Browse);
}

TEST_F(Card, MemoStoresItsLines) {
    form->Notlar->SetFocus();
    Type(u"bir"_s);
    Press("Return");
    Type(u"iki"_s);
    // Moving the focus makes the memo write its text, with CR LF between the lines.
    form->Adi->SetFocus();
    EXPECT_EQ(Get(u"NOTLAR"), u"bir\r\niki"_s);
}

TEST_F(Card, DataLinkOfFindsFieldOfControl) {
    ASSERT_TRUE(DataLinkOf(form->Adi));
    EXPECT_EQ(DataLinkOf(form->Adi)->Field(), sicil.FieldByName(u"ADI"));
    // The form isn't derived from DataBound, so the cast gives null.
    EXPECT_EQ(DataLinkOf(form.get()), nullptr);
}
