/*
 * Tests what opening a form does to its controls: theme fonts, column titles and widths, button
 * glyphs, capitals, links on labels and mirroring. Each test gives Open a function that adds
 * controls to the form being made and keeps pointers to them. Where the same function is passed to
 * Open again, the pointers move on to the controls of the newest form, so the checks after it
 * concern that one.
 */
#include "framework/forms/tests/base_form_fixture.h"

#include <QScopeGuard>

#include "framework/controls/farsi_input.h"
#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_label.h"
#include "framework/grids/str_grid2.h"
#include "platform/controls/look.h"
#include "platform/services/command_line.h"

using FormLook = BaseForm;

TEST_F(FormLook, ThemeSetsTheFontExceptForControlsWithTheirOwnLook) {
    TEdit *usual, *own;
    const auto fill = [&](TBasisZelForm& made) {
        usual = Add<TEdit>(*Add<TPanel>(made));
        own = Add<TEdit>(made);
        // This keyword exempts a control from the adjustment, here of the font and in the next
        // test of the glyph.
        own->HelpKeyword = u"-999"_s;
        own->Font()->SetName(u"Courier New"_s);
    };
    Open(fill);
    EXPECT_NE(usual->Font()->Name(), u"Verdana");

    // Made before the style changes, so that it captures the menu font's present name and puts it
    // back however the test ends.
    const auto restore = qScopeGuard([face = Screen().MenuFont()->Name()] {
        Look::ActiveStyle = Look::PlainStyle.toString();
        Screen().MenuFont()->SetName(face);
    });
    Look::ActiveStyle = u"Zelvar_Red"_s;
    Open(fill);
    EXPECT_EQ(usual->Font()->Name(), u"Verdana");
    EXPECT_EQ(usual->Font()->Height(), -11);
    EXPECT_EQ(own->Font()->Name(), u"Courier New");
    company_->SetZelvar_Dil(4);
    Open(fill);
    EXPECT_EQ(usual->Font()->Name(), u"ZelvarTahoma-AZ-Win7");
}

TEST_F(FormLook, GridColumnsFitTheirTitlesAndOldGlyphsAreRemoved) {
    TStrGrid2* grid;
    TTabSheet* page;
    TBitBtn *plain, *kept;
    TZelBitButton* suite;
    bool capitals = false;
    // Captures by reference, so setting capitals later affects the next opening.
    const auto fill = [&](TBasisZelForm& made) {
        made.ForceToUpperCase = capitals;
        page = Add<TTabSheet>(*Add<TPageControl>(made));
        page->SetCaption(u"İzin bilgisi"_s);
        grid = Add<TStrGrid2>(made);
        // The widths stand for three cases: too narrow for the title, wide enough, and hidden.
        for (const auto& [title, width] :
             {std::pair(u"Kümülatif vergi matrahı"_s, 60), {u"Adı"_s, 300}, {u"Gizli"_s, 0}}) {
            TStrColumn2* column = grid->StrColumns()->Add();
            column->SetTitle(title);
            column->SetWidth(width);
        }
        suite = Add<TZelBitButton>(made);
        suite->SetZelButtonType(zbtnOk);
        plain = Add<TBitBtn>(made);
        kept = Add<TBitBtn>(made);
        kept->HelpKeyword = u"-999"_s;
        // All buttons carry the same picture, so whether it stays depends on the kind of button
        // and the keyword alone.
        for (TBitBtn* button : {plain, kept}) button->SetGlyph(suite->PngImage());
    };
    const auto column = [&](int index) -> const TStrColumn2& { return *grid->StrColumns()->Item(index); };
    TTestForm* form = Open(fill);
    // Showing the form a second time must not add the three blanks or the width again.
    form->Hide();
    form->Show();
    EXPECT_EQ(column(0).Title(), u"Kümülatif vergi matrahı   ");
    // The title measured here already ends in the three blanks, so they count towards the width.
    EXPECT_EQ(column(0).Width(), form->TextWidth(column(0).Title()) + 40);
    EXPECT_EQ(column(1).Width(), 300);
    EXPECT_LE(column(2).Width(), 0);
    EXPECT_EQ(grid->SkinName, u"Zelvar_Gri");
    EXPECT_TRUE(plain->Glyph()->Empty());
    EXPECT_FALSE(kept->Glyph()->Empty());
    EXPECT_FALSE(suite->Glyph()->Empty());

    capitals = true;
    Open(fill);
    // Capitals follow Turkish rules: i becomes İ, and ı becomes I.
    EXPECT_EQ(page->Caption(), u"İZİN BİLGİSİ");
    EXPECT_EQ(column(1).Title(), u"ADI   ");
    // 300 + 40, although the title would have fitted.
    EXPECT_EQ(column(1).Width(), 340);
    // In force while this object lives. Capitals are still asked for, yet the title keeps its case
    // and gets no blanks.
    const GivenCommandLine switches({u"NOTAPPLYRTTI"_s});
    Open(fill);
    EXPECT_EQ(column(1).Title(), u"Adı");
}

TEST_F(FormLook, LabelLinkReadsItsValuesFromTheForm) {
    TZelLabel* label;
    QString followed;
    Open([&](TBasisZelForm& made) {
        label = Add<TZelLabel>(made);
        label->SetCaption(u"Sicil No"_s);
        label->ZelFormLinkEnabled = true;
        TZelFormLink& link = *label->ZelFormLink();
        link.ModulNo = Module;
        link.ProgramNo = 24;
        // The edit is empty at this point. The text typed after opening must arrive, so the link
        // reads the control when it is followed.
        link.AddControl(u"SicNo"_s, {})->RefCtrlName = Add<TEdit>(made);
        link.SelfExecute = [&](TZelFormLink* run) { followed = run->Item(0)->CtrlValue; };
    });
    Type(u"1001"_s);
    DoubleClickAt(*label, 3, 3);
    EXPECT_EQ(followed, u"1001");
}

TEST_F(FormLook, RightToLeftSessionMirrorsTheForm) {
    company_->SetRightToLeft(true);
    company_->SetZelvarCulture(ncIran);
    TLabel* caption;
    TMaskEdit* date;
    TEdit* placed;
    TTestForm* form = Open([&](TBasisZelForm& made) {
        caption = Add<TLabel>(made);
        caption->SetCaption(u"Giriş"_s);
        date = Add<TMaskEdit>(made);
        date->SetEditMask(u"!90/90/0000;1;_"_s);
        placed = Add<TEdit>(*Add<TPanel>(made));
        placed->SetBounds(10, 5, 60, 24);
    });
    EXPECT_GT(caption->Left(), date->Left());
    // The edit was placed 10 from the left, so it must stay 10 from the right. Two widths show
    // that it follows resizing.
    for (const int width : {500, 700}) {
        form->SetWidth(width);
        Settle();
        EXPECT_EQ(placed->Left() + placed->Width() + 10, placed->Parent()->ClientWidth());
    }
    KeepPicture(*form, "right_to_left");
    // Stops the test here if there is no component, because the next line takes the first one.
    ASSERT_EQ(date->ComponentCount(), 1);
    EXPECT_TRUE(dynamic_cast<TFarsiInput&>(*date->Component(0)).Input().Showing());
}
