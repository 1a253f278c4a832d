/*
 * Sets states on entries of a wizard page and checks what follows for the Next button, the final
 * flag and the captions. Both tests open a form first, because the wizard's controls and the
 * linked edit live on it.
 */
#include "framework/forms/state_entry.h"

#include "framework/forms/tests/base_form_fixture.h"

using enum StateKind;
using StateEntries = BaseForm;

TEST_F(StateEntries, TooManyFaultyItemsDisableTheNextButton) {
    TStateEntryOwner wizard{.RowCount = 2};
    Open([&](TBasisZelForm& made) {
        wizard.NextButton = Add<TButton>(made);
        wizard.Page = new TTabSheet(&made);
        wizard.Page->SetParent(Add<TPageControl>(made));
    });
    TStateEntry entries[] = {{&wizard, 7}, {&wizard, 8}};
    struct Step {
        TStateEntryOwner::Mode mode;
        int entry;
        StateKind kind;
        bool goesOn;
    };
    constexpr auto one = TStateEntryOwner::NeedsOneValidItem, all = TStateEntryOwner::NeedsAllItemsValid;
    // The steps build on each other, since each entry keeps its state. Row 7 fails twice but
    // counts once, so one of two rows is still good; when row 8 fails too, the button goes off.
    const Step steps[] = {{one, 0, Faulty, true},   {one, 0, Faulty, true},    {one, 1, Faulty, false},
                          {one, 1, Skipped, false}, {one, 1, Done, true},      {all, 1, Faulty, false},
                          {all, 1, Done, false},    {all, 0, NotChecked, true}};
    for (const Step& step : steps) {
        wizard.CheckMode = step.mode;
        SetStateKind(entries[step.entry], step.kind);
        EXPECT_EQ(wizard.NextButton->Enabled(), step.goesOn) << &step - steps;
    }
    SetStateKind(entries[0], Transferred);
    EXPECT_TRUE(entries[0].IsFinal);
    ResetStateEntry(entries[0]);
    EXPECT_FALSE(entries[0].IsFinal);
    EXPECT_EQ(entries[0].Caption, u"Kontrol Edilmedi");
}

TEST_F(StateEntries, EntryIsNamedAfterTheLabelOfItsControl) {
    TEdit* edit;
    const TTestForm* form = Open([&](TBasisZelForm& made) {
        edit = Add<TEdit>(made, u"Adi"_s);
        Add<TLabel>(made, u"Adi_L"_s)->SetCaption(u"Adı"_s);
        Add<TEdit>(made, u"Soyadi"_s);
    });
    TStateEntry entry{.ControlName = u"Adi"_s};
    ResolveLinkControlCaption(*form, entry);
    EXPECT_EQ(entry.Control, edit);
    // The entry still holds the caption from the first call, which shows that a missing label does
    // not clear it.
    entry.ControlName = u"Soyadi"_s;
    ResolveLinkControlCaption(*form, entry);
    EXPECT_EQ(entry.Caption, u"Adı") << "it stays where there is no label";
}
