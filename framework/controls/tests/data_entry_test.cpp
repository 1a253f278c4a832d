// Entry controls that are bound to the fields of a data set.

#include <QApplication>

#include <gtest/gtest.h>

#include "framework/controls/db_date_time.h"
#include "framework/controls/db_number.h"
#include "framework/controls/dbn_edit.h"
#include "framework/controls/tests/entry_form.h"
#include "framework/controls/zel_combo_box.h"
#include "framework/controls/zel_edit.h"
#include "framework/controls/zel_mask_edit.h"
#include "framework/foundation/amounts.h"
#include "framework/foundation/lookups.h"
#include "platform/controls/clipboard.h"
#include "platform/data/client_dataset.h"
#include "platform/runtime/clock.h"
#include "tests/support/printers.h"

namespace {

// Holds a data set with one record and a clock that stands at 26.12.2026, from which incomplete
// dates take their missing parts. The entry date of the record stays null until a test sets it.
class DataEntry : public testing::Test, public EntryForm {
protected:
    DataEntry() {
        sicil_.FieldDefs = {{u"SICILNO"_s, ftWideString, 8},
                            {u"UCRETI"_s, ftFloat},
                            {u"GUN"_s, ftInteger},
                            {u"GIRISTAR"_s, ftDateTime},
                            {u"TAHSILI"_s, ftWideString, 4}};
        sicil_.Open();
        // The field exists only after Open(), so its mask can't be set earlier.
        sicil_.FieldByName(u"GIRISTAR")->EditMask = u"!00/00/0000;1;_"_s;
        source_.SetDataSet(&sicil_);
        sicil_.Append();
        // The quotation mark is there for the quick view test, which expects it doubled in a
        // condition.
        sicil_.FieldByName(u"SICILNO")->SetAsString(u"O'1"_s);
        sicil_.FieldByName(u"UCRETI")->SetAsFloat(1234.5);
        sicil_.FieldByName(u"GUN")->SetAsInteger(30);
        sicil_.FieldByName(u"TAHSILI")->SetAsString(u"L"_s);
        sicil_.Post();
    }

    template <class Control>
    Control& AddBound(const QString& field) {
        Control& control = Add<Control>();
        control.SetDataSource(&source_);
        control.SetDataField(field);
        return control;
    }
    TField& Field(QStringView name) { return *sicil_.FieldByName(name); }

    TClientDataSet sicil_;
    TDataSource source_;
    const FrozenClock clock_{EncodeDate(2026, 12, 26)};
};

}  // namespace

// Follows one amount through its two forms: with separators and fixed decimals while the focus is
// elsewhere, and plain while it is being edited.
TEST_F(DataEntry, AmountIsGroupedOnlyWithoutFocus) {
    auto& amount = AddBound<TDBNEdit>(u"UCRETI"_s);
    // Gives Tab a place to go. A value is written to its field only when the focus leaves the
    // edit.
    Add<TZelEdit>();
    amount.ZDSType = zdstTutar;
    Form.Decimals[zdstTutar] = 2;
    // Loaded() is protected. The using declaration makes it accessible under the name of the
    // derived struct, while the member pointer still fits a TDBNEdit.
    struct Loading : TDBNEdit {
        using TDBNEdit::Loaded;
    };
    (amount.*&Loading::Loaded)();
    EXPECT_EQ(amount.Text(), u"1.234,50"_s);
    // Showing the form focuses the first control, so the separators and the filled-up zero
    // disappear.
    Show();
    EXPECT_EQ(amount.Text(), u"1234,5"_s);
    Type(u"-2500,75"_s);
    Type(u"-"_s);  // refused, because a minus is allowed only in front
    Press("Tab");
    EXPECT_EQ(amount.Text(), u"-2.500,75"_s);
    EXPECT_EQ(Field(u"UCRETI").AsFloat(), -2500.75);
    amount.SetFocus();
    // The plus key appends three zeros, so 5 becomes 5000.
    Type(u"5+"_s);
    Press("Tab");
    EXPECT_EQ(Field(u"UCRETI").AsFloat(), 5000);
    amount.SetFocus();
    Type(u"7"_s);
    // Brings back the last entered value, 5000, in place of the 7.
    Press("Ctrl+Right");
    EXPECT_EQ(Field(u"UCRETI").AsFloat(), 5000);
}

TEST_F(DataEntry, GroupingCutsNoDigitAtTheMaximumLength) {
    auto& number = AddBound<TDBNEdit>(u"UCRETI"_s);
    // The limit counts digits only: 2.004 has five characters and must still be shown in full.
    number.SetMaxLength(4);
    sicil_.Edit();
    Field(u"UCRETI").SetAsFloat(2004);
    EXPECT_EQ(number.Text(), u"2.004"_s);
}

TEST_F(DataEntry, TheNumberEditGroupsWhileTyping) {
    auto& amount = AddBound<TDBNumber>(u"UCRETI"_s);
    amount.Decimal = 2;
    Add<TZelEdit>();
    Show();
    EXPECT_EQ(amount.Text(), u"1.234,5"_s);
    // The whole text is selected on entry, so the digit replaces it. Escape and Ctrl+Z both bring
    // back the value of the field.
    Type(u"9"_s);
    EXPECT_EQ(amount.Text(), u"9"_s);
    Press("Escape");
    EXPECT_EQ(amount.Text(), u"1.234,5"_s);
    Type(u"98"_s);
    Press("Ctrl+Z");
    EXPECT_EQ(amount.Text(), u"1.234,5"_s);
    Press("Ctrl+A");
    // With two decimals the third one is not taken. The value is cut and not rounded, so ,987
    // gives ,98.
    Type(u"7654321,987"_s);
    EXPECT_EQ(amount.Text(), u"7.654.321,98"_s);
    Press("Tab");
    EXPECT_EQ(Field(u"UCRETI").AsFloat(), 7654321.98);
    // The edit has lost the focus by now, so the restored value is shown with both decimals.
    sicil_.Cancel();
    EXPECT_EQ(amount.Text(), u"1.234,50"_s);
}

TEST_F(DataEntry, DigitsAreReplacedRegardlessOfThousandSeparators) {
    auto& amount = AddBound<TDBNumber>(u"UCRETI"_s);
    amount.SetMaxLength(12);
    Add<TZelEdit>();
    Show();
    // The caret counts separators as characters. For 36900, shown as 36.900, caret 3 is just
    // behind the point. Backspace there takes the 6 and not the point, and typing 7 gives 37900.
    // With caret 2, Delete skips the point and takes the 9. In the last case 123.456.789,12 has 14
    // characters, but only 12 without its points.
    const struct {
        double before;
        int caret;
        const char* deletes;
        QString typed;
        double after;
    } cases[] = {{40000, 1, "Backspace", u"5"_s, 50000},
                 {36900, 3, "Backspace", u"7"_s, 37900},
                 {36900, 2, "Delete", u"7"_s, 36700},
                 {-1234567, 2, "Backspace", u"9"_s, -9234567},
                 {123456789, 11, "End", u",12"_s, 123456789.12}};  // separators don't count for MaxLength
    for (const auto& [before, caret, deletes, typed, after] : cases) {
        sicil_.Edit();
        Field(u"UCRETI").SetAsFloat(before);
        sicil_.Post();
        amount.SetFocus();
        amount.SetSelStart(caret);
        // Right and Left bring the caret back to its place, so the deletion below starts where the
        // case says.
        Press("Right");
        Press("Left");
        EXPECT_EQ(sicil_.State(), TDataSetState::Browse);  // moving the caret changes nothing
        Press(deletes);
        Type(typed);
        Press("Tab");
        EXPECT_EQ(Field(u"UCRETI").AsFloat(), after);
        // Drops the entered value and leaves the editing state before the next case.
        sicil_.Cancel();
    }
}

TEST_F(DataEntry, PartlyTypedDateIsCompletedFromToday) {
    // Missing parts come from the fixed day, so "15" gets month 12 and year 2026. Years of two
    // digits can fall into either century: 75 becomes 2075, but 80 becomes 1980. Points, blanks or
    // nothing may separate the parts.
    const struct {
        QString typed;
        QString date;
    } cases[] = {{u"15"_s, u"15.12.2026"_s},       {u"1503"_s, u"15.03.2026"_s},     {u"15.03.24"_s, u"15.03.2024"_s},
                 {u"5.3.1998"_s, u"05.03.1998"_s}, {u"5"_s, u"05.12.2026"_s},        {u"150375"_s, u"15.03.2075"_s},
                 {u"150380"_s, u"15.03.1980"_s},   {u"15032024"_s, u"15.03.2024"_s}, {u"05 02 1985"_s, u"05.02.1985"_s},
                 {u" 5 2 2025"_s, u"05.02.2025"_s}};
    auto& bound = AddBound<TDBNEdit>(u"GIRISTAR"_s);
    auto& plain = Add<TZelMaskEdit>();
    plain.SetEditMask(BuildDateEditMask());
    Add<TZelEdit>();
    Show();
    for (const auto& [typed, date] : cases) {
        // Emptied for each case, since the date of the previous one is still in it. The bound edit
        // gets its turn first, and Tab then leads to this one.
        plain.SetText({});
        bound.SetFocus();
        Type(typed);
        Press("Tab");
        EXPECT_EQ(Field(u"GIRISTAR").AsString(), date) << typed.toStdString();
        Type(typed);
        Press("Tab");
        EXPECT_EQ(plain.Text(), date) << typed.toStdString();
    }
}

TEST_F(DataEntry, PartOfADateCanBeCorrected) {
    // Each case starts with 15.04.2025. On entry the whole date is selected: a digit replaces all
    // of it, so "7.3" takes its year from today, 2026. A leading point keeps the day and goes on
    // to the month, so ".12" gives 15.12.2025. After Home the typed digits overwrite single
    // places, so "07.3" keeps the year 2025. A lone remaining digit of a day is filled up with a
    // zero.
    const struct {
        std::vector<const char*> keys;
        QString typed, date;
    } cases[] = {{{"Home", "Delete"}, u""_s, u"05.04.2025"_s},
                 {{"Home", "Right", "Right", "Delete"}, u""_s, u"15.04.2025"_s},
                 {{"Home", "Right", "Backspace"}, u"2"_s, u"25.04.2025"_s},
                 {{}, u".12"_s, u"15.12.2025"_s},
                 {{}, u".1.2026"_s, u"15.01.2026"_s},
                 {{}, u"...2027"_s, u"15.04.2027"_s},
                 {{}, u"7.3"_s, u"07.03.2026"_s},
                 {{}, u".2.25"_s, u"15.02.2025"_s},
                 {{}, u".12.26"_s, u"15.12.2026"_s},
                 {{}, u".1224"_s, u"15.12.2024"_s},
                 {{".", "1", "2", "Shift+/"}, u"26"_s, u"15.12.2026"_s},
                 {{"Home"}, u"07.3"_s, u"07.03.2025"_s},
                 {{"Home", "Right", "Right"}, u"0326"_s, u"15.03.2026"_s},
                 {{"End", "Left", "Left", "Left", "Left"}, u"21"_s, u"15.04.2125"_s},
                 {{"End", "Left", "Backspace", "Backspace", "Backspace", "Home", "Delete"}, u""_s, u"05.04.2025"_s},
                 {{"End"}, u"6"_s, u"15.04.2025"_s}};
    auto& plain = Add<TZelMaskEdit>();
    plain.SetEditMask(BuildDateEditMask());
    auto& bound = AddBound<TDBNEdit>(u"GIRISTAR"_s);
    Add<TZelEdit>();
    Show();
    for (const auto& [keys, typed, date] : cases) {
        // The field gets its date back for each case, because the previous one has changed it.
        sicil_.Edit();
        Field(u"GIRISTAR").SetAsDateTime(EncodeDate(2025, 4, 15));
        sicil_.Post();
        plain.SetText(u"15.04.2025"_s);
        for (TCustomMaskEdit* edit : std::initializer_list<TCustomMaskEdit*>{&plain, &bound}) {
            edit->SetFocus();
            for (const char* key : keys) Press(key);
            Type(typed);
            // Typing into the bound edit starts editing the record, while the unbound one leaves
            // it alone. The 6 at the end finds no free place, so it changes nothing and starts no
            // editing.
            EXPECT_EQ(sicil_.State() == TDataSetState::Edit, edit == &bound && typed != u"6") << date.toStdString();
            Press("Tab");
            EXPECT_EQ(edit->Text(), date) << edit->ClassName().toStdString();
        }
    }
}

// Covers both kinds of date edit. A wrong date is reported when the focus would leave, and the
// focus then stays where it is.
TEST_F(DataEntry, InvalidDateIsRefused) {
    Answers user;
    auto& plain = Add<TZelMaskEdit>();
    plain.SetEditMask(BuildDateEditMask());
    auto& bound = AddBound<TDBNEdit>(u"GIRISTAR"_s);
    Add<TZelEdit>();
    Show();
    Type(u"3102"_s);
    // The answer is given before the key that opens the message, because Press() returns only
    // after the message has been answered.
    user.Box(mrOk);
    Press("Tab");
    EXPECT_TRUE(plain.Focused());
    EXPECT_EQ(user.Shown, QStringList{u"Geçersiz tarih!"_s});
    Press("Ctrl+A");
    Press("Delete");
    Press("Tab");  // an empty date is accepted
    // The rest of the test types into the bound edit, so going on without the focus there would
    // make no sense.
    ASSERT_TRUE(bound.Focused());
    Press("Tab");
    EXPECT_TRUE(Field(u"GIRISTAR").IsNull());
    bound.SetFocus();
    Type(u"3102"_s);
    user.Box(mrOk);
    Press("Tab");
    EXPECT_EQ(user.Shown.last(), u"'31.02.2026' geçerli bir tarih değil");
    EXPECT_TRUE(bound.Focused());
    EXPECT_EQ(bound.Text(), u"31.02.2026");  // stays there to be corrected
    // A complete but impossible date and an incomplete year get different messages. Two digits are
    // enough for a year, but one or three are not, and the message shows the open places as
    // underscores.
    for (const auto& [typed, refused] : {std::pair{u"31.4.25"_s, u"'31.04.2025' geçerli bir tarih değil"_s},
                                         {u"20.1.5"_s, u"Eksik değer: 20.01.5___"_s},
                                         {u"20.1.198"_s, u"Eksik değer: 20.01.198_"_s}}) {
        Press("Ctrl+A");
        Type(typed);
        user.Box(mrOk);
        Press("Tab");
        EXPECT_EQ(user.Shown.last(), refused);
        EXPECT_TRUE(bound.Focused());
    }
    // An empty date isn't allowed from here on, so leaving the empty edit fills in today's date.
    plain.AllowNullDate = false;
    // Gives up the refused date, which would otherwise hold the focus.
    Press("Escape");
    plain.SetFocus();
    Press("Tab");
    EXPECT_EQ(plain.Text(), u"26.12.2026"_s);
}

TEST_F(DataEntry, YearBefore1900AsksTheUserForTheCentury) {
    Answers user;
    auto& plain = Add<TZelMaskEdit>();
    plain.SetEditMask(BuildDateEditMask());
    Add<TZelEdit>();
    Show();
    user.Box(mrYes);
    // The eight digits give the year 0023. With the answer yes it is taken as 2023.
    Type(u"15030023"_s);
    Press("Tab");
    EXPECT_EQ(plain.Text(), u"15.03.2023"_s);
}

// Items() holds what the user sees and Values() what is stored, matched by position.
TEST_F(DataEntry, ComboBoxStoresTheValueOfTheChosenItem) {
    auto& school = AddBound<TZelComboBox>(u"TAHSILI"_s);
    Add<TZelEdit>();
    school.Items()->Append({u"İ-İlkokul"_s, u"L-Lise"_s, u"Ü-Üniversite"_s});
    school.Values()->Append({u"İ"_s, u"L"_s, u"Ü"_s});
    // The lists were filled after the box was bound, so the field has to be read again to find its
    // item.
    school.DataLink().Reset();
    EXPECT_EQ(school.Text(), u"L-Lise"_s);
    EXPECT_EQ(school.ItemIndex(), 1);
    Show();
    Press("Down");
    Press("Tab");
    EXPECT_EQ(Field(u"TAHSILI").AsString(), u"Ü"_s);
    // A value outside the list is shown as it is, without a chosen item. Passing through the box
    // with Tab must not overwrite it.
    Field(u"TAHSILI").SetAsString(u"X"_s);
    EXPECT_EQ(school.Text(), u"X"_s);
    EXPECT_EQ(school.ItemIndex(), -1);
    school.SetFocus();
    Press("Tab");
    EXPECT_EQ(Field(u"TAHSILI").AsString(), u"X"_s);
    sicil_.Post();
    // The arrow keys do nothing in a read-only data set unless Key_UPDOWN_enable is set. Then they
    // only browse: on leaving, the box returns to the stored value.
    sicil_.ReadOnly = true;
    school.SetFocus();
    Press("Up");
    EXPECT_EQ(school.Text(), u"X"_s);
    school.Key_UPDOWN_enable = true;
    Press("Down");
    EXPECT_EQ(school.Text(), u"İ-İlkokul"_s);
    Press("Tab");
    // Joins the shown text and the field, so one comparison checks that both are X.
    EXPECT_EQ(school.Text() + Field(u"TAHSILI").AsString(), u"XX"_s);
}

TEST_F(DataEntry, LastValueIsRecalledOnlyIfOneWasEntered) {
    auto& date = AddBound<TDBNEdit>(u"GIRISTAR"_s);
    auto& next = Add<TZelEdit>();
    sicil_.Edit();
    Field(u"GIRISTAR").SetAsString(u"15.03.2024"_s);
    Show();
    // Nothing is written without a last value, but the focus still moves on to the next control.
    date.SonDegerYaz();  // as the navigator's button does; there is no last value yet
    Settle();
    EXPECT_TRUE(next.Focused());
    EXPECT_EQ(Field(u"GIRISTAR").AsString(), u"15.03.2024");
    date.SetFocus();
    Press("Ctrl+A");
    // An emptied date doesn't count as the last value, so Ctrl+Right below brings back the date
    // from before.
    Press("Delete");
    Press("Tab");
    date.SetFocus();
    Press("Ctrl+Right");
    Settle();
    EXPECT_EQ(Field(u"GIRISTAR").AsString(), u"15.03.2024");
}

TEST_F(DataEntry, ClickingAnEmptyDatePutsTheCaretAtItsBeginning) {
    Add<TZelEdit>();
    auto& date = AddBound<TDBNEdit>(u"GIRISTAR"_s);
    Show();
    // The click lands inside the blank mask. If the caret stayed there, the eight digits would not
    // all find a place.
    ClickAt(date, date.Width() / 3, date.Height() / 2);
    Type(u"31011990"_s);
    Press("Tab");
    EXPECT_EQ(Field(u"GIRISTAR").AsString(), u"31.01.1990");
}

// A first click selects numbers and dates as a whole, so that typing replaces them, while in words
// it places the caret.
TEST_F(DataEntry, FirstClickSelectsAWholeNumberOrDate) {
    auto& name = Add<TZelEdit>();
    name.SetText(u"Ali Veli"_s);
    auto& rate = Add<TZelEdit>();
    rate.TypeOfField = TZelEdit::taDouble;
    rate.SetText(u"0"_s);
    auto& days = AddBound<TDBNumber>(u"GUN"_s);
    auto& wage = AddBound<TDBNEdit>(u"UCRETI"_s);
    auto& entry = AddBound<TDBNEdit>(u"GIRISTAR"_s);
    Show();
    sicil_.Edit();
    Field(u"GIRISTAR").SetAsString(u"26.12.2026"_s);
    // Clicks into a third of the width, types, and returns the resulting text. A replaced value
    // equals what was typed; anything longer shows that the caret was only placed.
    const auto typeInto = [](TCustomEdit& edit, const QString& text) {
        ClickAt(edit, edit.Width() / 3, edit.Height() / 2);
        Type(text);
        return edit.Text();
    };
    EXPECT_EQ(typeInto(rate, u"5"_s), u"5");
    EXPECT_EQ(typeInto(days, u"7"_s), u"7");
    EXPECT_EQ(typeInto(wage, u"500"_s), u"500");
    EXPECT_EQ(typeInto(entry, u"14042025"_s), u"14.04.2025");
    // Focus set by the program doesn't use up the first click: the 7 is still replaced by 3.
    days.SetFocus();
    EXPECT_EQ(typeInto(days, u"3"_s), u"3");
    EXPECT_EQ(typeInto(days, u"1"_s), u"13");     // a second click places the caret
    // Only the length is compared, eight letters and the x, because the place of the caret depends
    // on the font.
    EXPECT_EQ(typeInto(name, u"x"_s).size(), 9);  // in words, the first click already places the caret
    wage.SetFocus();
    Press("End");  // after a key has moved the caret, a click only places it
    EXPECT_EQ(typeInto(wage, u"1"_s).size(), 4);

    rate.SetText(u"42.000"_s);
    // Must select the number across its separator. If only the part on one side of the point were
    // selected, the other part would remain next to 43000.
    DoubleClickAt(rate, 8, rate.Height() / 2);
    Type(u"43000"_s);
    EXPECT_EQ(rate.Text(), u"43000");
}

TEST_F(DataEntry, AltWithALetterWritesNothing) {
    auto& name = Add<TZelEdit>();
    Show();
    name.SetFocus();
    // The combination must not leave its letter in the text, so only the a typed afterwards is
    // there.
    Press("Alt+B");
    Type(u"a"_s);
    EXPECT_EQ(name.Text(), u"a");
}

TEST_F(DataEntry, MovingToARecordSelectsTheFocusedValue) {
    const std::vector<TCustomEdit*> edits = {&AddBound<TDBNEdit>(u"GUN"_s), &AddBound<TDBNumber>(u"GUN"_s)};
    Show();
    for (TCustomEdit* edit : edits) {
        edit->SetFocus();
        // Removes the selection, so that only the move to the record can have restored it. Without
        // that, 20 would be added behind the 30.
        Press("End");
        sicil_.First();
        Type(u"20"_s);
        EXPECT_EQ(edit->Text(), u"20");
        sicil_.Cancel();
    }
}

TEST_F(DataEntry, PlusKeyAppendsThreeZerosToAnAmount) {
    auto& amount = AddBound<TDBNumber>(u"UCRETI"_s);
    Show();
    amount.SetFocus();
    Press("Ctrl+A");
    Press("Del");
    // There is nothing to multiply in an empty edit, so it must not become 000.
    Type(u"+"_s);
    EXPECT_EQ(amount.Text(), u"");
    Type(u"25+"_s);
    EXPECT_EQ(amount.AsFloat(), 25000);
}

TEST_F(DataEntry, OnlyANumberIsPastedIntoAnAmount) {
    Answers user;
    auto& unbound = Add<TZelEdit>();
    unbound.TypeOfField = TZelEdit::taDouble;
    const std::vector<TCustomEdit*> edits = {&unbound, &AddBound<TDBNEdit>(u"UCRETI"_s),
                                             &AddBound<TDBNumber>(u"UCRETI"_s)};
    Show();
    for (TCustomEdit* edit : edits) {
        edit->SetFocus();
        // A line break at the end, as copied cells have it, is dropped. The unit and the decimal
        // point make the other two texts invalid, and the amount from the first paste must survive
        // them.
        for (const QString& pasted : {u"25.000,50\r\n"_s, u"25.000,75 TL"_s, u"1500.75"_s}) {
            // Just the two refused texts contain 75, so only for them is a message expected.
            if (pasted.contains(u"75")) user.Box(mrOk);
            Clipboard().SetAsText(pasted);
            Press("Ctrl+A");
            Press("Ctrl+V");
            // Compared as numbers, because the edits may show the same amount differently.
            EXPECT_EQ(TextToFloat(edit->Text()), 25000.5) << edit->ClassName().toStdString() << pasted.toStdString();
        }
    }
    Press("Tab");
    EXPECT_EQ(Field(u"UCRETI").AsFloat(), 25000.5);
}

TEST_F(DataEntry, OnlyADateIsPastedIntoADate) {
    Answers user;
    auto& unbound = Add<TZelMaskEdit>();
    unbound.SetEditMask(BuildDateEditMask());
    const std::vector<TCustomMaskEdit*> edits = {&unbound, &AddBound<TDBNEdit>(u"GIRISTAR"_s)};
    Show();
    for (TCustomMaskEdit* edit : edits) {
        edit->SetFocus();
        // Three ways to write one day end in the same text. The last entry is no date, is
        // reported, and leaves the earlier one in place.
        for (const QString& pasted : {u"05.11.2012\r\n"_s, u"2012-11-05"_s, u"5/11/2012"_s, u"yok"_s}) {
            if (pasted == u"yok") user.Box(mrOk);
            Clipboard().SetAsText(pasted);
            Press("Ctrl+A");
            Press("Ctrl+V");
            EXPECT_EQ(edit->Text(), u"05.11.2012") << edit->ClassName().toStdString() << pasted.toStdString();
        }
    }
}

TEST_F(DataEntry, PastedCellIsStoredWithoutLineBreaks) {
    const std::vector<TWinControl*> fields = {&AddBound<TDBNEdit>(u"SICILNO"_s), &AddBound<TZelComboBox>(u"SICILNO"_s)};
    Show();
    for (TWinControl* field : fields) {
        field->SetFocus();
        // The tab between the words becomes a blank and the line break at the end disappears.
        Clipboard().SetAsText(u"NUR\tEDA\r\n"_s);
        Press("Ctrl+A");
        Press("Ctrl+V");
        Press("Tab");
        EXPECT_EQ(Field(u"SICILNO").AsString(), u"NUR EDA") << field->ClassName().toStdString();
        sicil_.Cancel();
    }
    fields[0]->SetFocus();
    Press("Ctrl+A");
    // The first text replaces everything and the second one follows it. One blank remains between
    // the numbers and none at either end.
    for (const QString& pasted : {u" 12 "_s, u" 34"_s}) {
        Clipboard().SetAsText(pasted);
        Press("Ctrl+V");
    }
    EXPECT_EQ(static_cast<TDBNEdit*>(fields[0])->Text(), u"12 34") << "blanks stay inside a text, not around it";
}

TEST_F(DataEntry, ErrorInAnExitHandlerIsShownAndKeepsTheFocus) {
    Answers user;
    auto& days = AddBound<TDBNEdit>(u"GUN"_s);
    Add<TZelEdit>();
    // The exception must not get past the handling of the key. Its text is shown as a message, and
    // the edit is not left.
    days.OnExit = [](TObject*) { throw Exception(u"Gün fazla"_s); };
    Show();
    user.Box(mrOk);
    Press("Tab");
    EXPECT_EQ(user.Shown, QStringList{u"Gün fazla"_s});
    EXPECT_TRUE(days.Focused());
}

TEST_F(DataEntry, QuickViewInsertsTheValueIntoItsCondition) {
    OfferedLibrary library(u"ZorpDB.DLL"_s);
    TQuickView shown;
    // Keeps the request instead of showing a window, so that the finished condition can be
    // compared.
    library.Export<void(TQuickView, DataGlobal)>("QuickView", [&](TQuickView view, DataGlobal) { shown = view; });
    const auto conditionFor = [&](const QString& field, const QString& condition) {
        auto& edit = AddBound<TDBNEdit>(field);
        edit.QTables = u"SICIL"_s;
        edit.QSuppState = condition;
        Show();
        edit.SetFocus();
        // Emptied first, so that the condition of an earlier call can't pass for the new one.
        shown = {};
        Press("Ctrl+Down");
        return shown.condition;
    };
    // The blanks around the condition go and those inside stay. The mark in O'1 is doubled, as a
    // text inside SQL quotation marks needs it. The place holder is found in either case, and a
    // number is inserted as it is.
    EXPECT_EQ(conditionFor(u"SICILNO"_s, u" WHERE SICILNO = '$val'  AND "_s), u"WHERE SICILNO = 'O''1'  AND"_s);
    EXPECT_EQ(conditionFor(u"GUN"_s, u"GUN = $VAL"_s), u"GUN = 30"_s);
}

TEST_F(DataEntry, DatePickerShowsAndStoresItsField) {
    auto& day = AddBound<TDBDateTime>(u"GIRISTAR"_s);
    Add<TZelEdit>();
    // A null field is shown as the date 0.
    EXPECT_EQ(day.Date(), 0);
    sicil_.Edit();
    Field(u"GIRISTAR").SetAsDateTime(EncodeDate(2024, 3, 15));
    sicil_.Post();
    EXPECT_EQ(day.Date(), EncodeDate(2024, 3, 15));
    Show();
    Press("Up");
    Press("Tab");
    EXPECT_EQ(Field(u"GIRISTAR").AsDateTime(), EncodeDate(2024, 3, 16));
    sicil_.Post();
    // One notch of the wheel, sent while the focus is on the other control. Scrolling over the
    // picker must not change its date unnoticed.
    QWheelEvent turned({5, 5}, day.Widget()->mapToGlobal(QPointF(5, 5)), {}, {0, -120}, {}, {}, Qt::NoScrollPhase,
                       false);
    QApplication::sendEvent(day.Widget(), &turned);
    EXPECT_EQ(day.Date(), EncodeDate(2024, 3, 16));
    day.SetReadOnly(true);
    day.SetFocus();
    Press("Up");
    EXPECT_EQ(day.Date(), EncodeDate(2024, 3, 16));
}

TEST_F(DataEntry, AnonymisedDataStaysDisabled) {
    auto& edit = AddBound<TDBNEdit>(u"SICILNO"_s);
    edit.SetIsKVKKAnonim(true);
    // Enabling has no effect once the edit is marked, so the order of these two calls matters for
    // the test.
    edit.SetEnabled(true);
    EXPECT_FALSE(edit.Enabled());
}
