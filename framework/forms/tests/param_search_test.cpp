/*
 * Tests the search frame on forms of parameters, which finds captions by a part of their text and
 * leads to them. OpenParameters builds two pages of labelled edits and returns the frame, or null
 * if the form has none. The tests type into its combo box and then watch the list, the active page
 * and the shape that blinks around the caption.
 */
#include "framework/forms/tests/base_form_fixture.h"

#include <QApplication>
#include <QTest>

#include "framework/controls/zel_speed_button.h"
#include "framework/forms/param_search_frame.h"
#include "framework/forms/smart_combo_box.h"
#include "platform/components/timer.h"

using testing::ElementsAre;

namespace {

// Differs from TTestForm in the interface alone, and that is what brings the frame.
class TParameterForm : public TTestForm, public IParameterForm {
public:
    using TTestForm::TTestForm;
};

class ParamSearch : public BaseForm {
protected:
    template <class Form>
    TfrmParamSearchFrame* OpenParameters() {
        form_ = Open<Form>([this](TBasisZelForm& made) {
            Add<TPanel>(made, u"pnlParamSearch"_s)->SetAlign(TControl::alTop);
            pages_ = Add<TPageControl>(made);
            pages_->SetAlign(TControl::alClient);
            // The ampersand marks a shortcut key and must not show up in the list. Tavan occurs on
            // both pages, so its text alone does not tell where to go.
            AddPage(u"Vergi"_s, {u"&Damga Vergisi Oranı"_s, u"Tavan"_s});
            AddPage(u"Sigorta"_s, {u"İŞSİZLİK PRİMİ"_s, u"KISA VADELİ"_s, u"Tavan"_s});
            // The caption of a button and that of a hidden check box also contain Tavan, but
            // neither may be listed.
            Add<TButton>(*pages_->Page(1))->SetCaption(u"Tavanı Getir"_s);
            auto* hidden = Add<TCheckBox>(*pages_->Page(1));
            hidden->SetCaption(u"Eski Tavan"_s);
            hidden->Hide();
        });
        return dynamic_cast<TfrmParamSearchFrame*>(form_->FindComponent(u"frmParamSearchFrame"));
    }
    void AddPage(const QString& title, const QStringList& captions) {
        auto* page = Add<TTabSheet>(*pages_);
        page->SetCaption(title);
        page->SetLayout(TWinControl::TLayout::rows);
        for (const QString& caption : captions) {
            Add<TLabel>(*page)->SetCaption(caption);
            Add<TEdit>(*page);
        }
    }

    TBasisZelForm* form_ = nullptr;
    TPageControl* pages_ = nullptr;
};

}  // namespace

TEST_F(ParamSearch, IsOnlyForFormsOfParameters) {
    EXPECT_FALSE(OpenParameters<TTestForm>());
    EXPECT_TRUE(OpenParameters<TParameterForm>());
    EXPECT_FALSE(form_->FormNavigator());
}

TEST_F(ParamSearch, ListsTheCaptionsThatContainTheTypedText) {
    TSmartComboBox& combo = *OpenParameters<TParameterForm>()->SearchCombo;
    EXPECT_THAT(combo.Items()->ToList(),
                ElementsAre(u"Damga Vergisi Oranı"_s, u"Tavan"_s, u"İŞSİZLİK PRİMİ"_s, u"KISA VADELİ"_s, u"Tavan"_s));
    combo.SetFocus();
    // Both kinds of i count as equal, so this fits Vergisi and KISA. A plain s does not match ş,
    // so İŞSİZLİK is left out.
    Type(u"ıs"_s);
    EXPECT_TRUE(combo.DroppedDown());
    EXPECT_THAT(combo.Items()->ToList(), ElementsAre(u"Damga Vergisi Oranı"_s, u"KISA VADELİ"_s));
    // Puts the caret before the s. The text becomes ışsizs, which no caption contains, until
    // Delete takes away the last letter.
    Press("Left");
    Type(u"şsiz"_s);
    EXPECT_EQ(combo.Text(), u"ışsizs");
    EXPECT_FALSE(combo.DroppedDown());
    Press("Delete");
    EXPECT_THAT(combo.Items()->ToList(), ElementsAre(u"İŞSİZLİK PRİMİ"_s));
    Press("Return");
    EXPECT_EQ(pages_->ActivePageIndex(), 0) << "a part of a caption leads nowhere";
    EXPECT_EQ(combo.Text(), u"ışsiz");
}

TEST_F(ParamSearch, OpensThePageAndBlinksThreeTimes) {
    TfrmParamSearchFrame& search = *OpenParameters<TParameterForm>();
    search.SearchCombo->SetFocus();
    Type(u"tav"_s);
    // The two steps down reach the second Tavan, so the frame has to go by the place in the list
    // and not by the text.
    Press("Down");
    Press("Down");
    Press("Return");
    ASSERT_EQ(pages_->ActivePageIndex(), 1) << "the second of two with one caption";

    // Labels and edits alternate on the page, so the third label has index 4.
    const TControl& caption = *pages_->Page(1)->Control(4);
    QString seen;
    // The handler is called by hand, so the test need not wait. It switches the timer off itself
    // after six steps, which ends the loop.
    while (search.Timer1->Enabled()) {
        search.Timer1Timer(nullptr);
        seen += search.Shape1->Showing() ? u'*' : u'.';
        if (seen != u"*") continue;
        // The shape surrounds the caption by 2 pixels on each side, hence the offset here and the
        // 4 in the width.
        EXPECT_EQ(search.Shape1->ClientToScreen(QPoint(2, 2)), caption.ClientToScreen(QPoint(0, 0)));
        EXPECT_EQ(search.Shape1->Width(), caption.Width() + 4);
        KeepPicture(*form_, "parameter_search");
    }
    EXPECT_EQ(seen, u"*.*.*.");
}
