/*
 * Checks where controls end up when a form arranges them: in rows or columns, docked at edges,
 * anchored, placed by code or mirrored. The tests build a form in code, show it and let pending
 * events run, then compare positions and sizes. They prefer relations such as "left of" or "same
 * width" to fixed pixels, since text widths depend on the font. Exact numbers are used where the
 * test itself has set the sizes.
 */
#include <gtest/gtest.h>

#include "platform/controls/standard.h"
#include "tests/support/user.h"

namespace {

using Layout = TWinControl::TLayout;

class Arrangement : public testing::Test {
protected:
    std::unique_ptr<TForm> form{CreateComponent<TForm>()};

    // The order of the calls matters, since captions and fields are matched by it. The caption is
    // set just for types that have one, so the same helper also creates edits and memos.
    template <class T>
    T* Add(TWinControl* parent, const QString& caption = {}, bool beside = false) {
        T* control = new T(form.get());
        control->SetParent(parent);
        if (beside) control->SetBeside(true);
        if constexpr (requires { control->SetCaption(caption); }) control->SetCaption(caption);
        return control;
    }
    void Show() {
        form->Show();
        Settle();
    }
    // The first position after the control, so a neighbour that touches it has exactly this
    // Left().
    static int Right(const TControl* control) { return control->Left() + control->Width(); }
    static int Middle(const TControl* control) { return control->Top() + control->Height() / 2; }
};

TEST_F(Arrangement, CaptionsAndFieldsLineUp) {
    form->SetLayout(Layout::rows);
    auto* number = Add<TLabel>(form.get(), u"&Sicil No"_s);
    auto* numberEdit = Add<TEdit>(form.get());
    auto* name = Add<TLabel>(form.get(), u"Vergi İndirimi Başlangıç Tarihi"_s);
    auto* nameEdit = Add<TEdit>(form.get());
    auto* pick = Add<TSpeedButton>(form.get(), u"..."_s);
    // Set beside the previous control, this caption continues the row instead of starting a new
    // one.
    auto* surname = Add<TLabel>(form.get(), u"Soyadı"_s, true);
    auto* surnameEdit = Add<TEdit>(form.get());
    auto* unit = Add<TLabel>(form.get(), u"gün"_s, true);
    auto* shadow = Add<TEdit>(form.get());
    shadow->SetWidth(0);
    auto* note = Add<TMemo>(form.get());
    Show();

    EXPECT_EQ(numberEdit->Left(), nameEdit->Left());
    EXPECT_LT(Right(name), nameEdit->Left());
    EXPECT_LE(std::abs(Middle(number) - Middle(numberEdit)), 1);
    EXPECT_LT(Right(nameEdit), pick->Left());
    EXPECT_LT(Right(pick), surname->Left());
    EXPECT_EQ(surnameEdit->Top(), nameEdit->Top());
    // The unit may touch the field but not overlap it.
    EXPECT_GT(unit->Left(), Right(surnameEdit) - 1);
    // Nothing in the test links the two. The label takes the field that follows it.
    EXPECT_EQ(number->FocusControl(), numberEdit);
    EXPECT_TRUE(shadow->CanFocus());
    EXPECT_EQ(note->Left(), number->Left()) << "without a caption it has the whole line";
    EXPECT_LT(note->Top() - numberEdit->Top(), 80) << "what nobody sees takes no row";

    // Hidden controls need no room, and the memo gets the height that the window grows by.
    const int height = note->Height();
    nameEdit->SetVisible(false);
    name->SetVisible(false);
    pick->SetVisible(false);
    surname->SetVisible(false);
    surnameEdit->SetVisible(false);
    unit->SetVisible(false);
    form->SetHeight(form->Height() + 100);
    Settle();
    // More than the 100 that the window grew by, because the memo also gets the room of the hidden
    // row.
    EXPECT_GT(note->Height(), height + 100);
}

TEST_F(Arrangement, WindowCanBeLowerThanItsPage) {
    auto* panel = Add<TPanel>(form.get());
    panel->SetAlign(TControl::alClient);
    auto* pages = Add<TPageControl>(panel);
    pages->SetAlign(TControl::alClient);
    auto* page = Add<TTabSheet>(pages);
    page->SetLayout(Layout::rows);
    for (int i = 0; i < 30; ++i) Add<TEdit>(page);
    Show();
    // The thirty fields decide the first height of the window, but they must not become its
    // minimum: 400 is accepted afterwards.
    EXPECT_GT(form->Height(), 600);
    form->SetHeight(400);
    EXPECT_EQ(form->Height(), 400);
}

TEST_F(Arrangement, CaptionsAreNeverCutOff) {
    form->SetLayout(Layout::columns);
    const QString text = u"Gelir Vergisi Matrahını Yeniden Hesapla"_s;
    auto* label = Add<TLabel>(form.get(), text);
    auto* button = Add<TButton>(form.get(), text);
    auto* box = Add<TCheckBox>(form.get(), text);
    // Far too narrow for the text on purpose. The layout has to widen the controls again.
    for (TControl* control : std::initializer_list<TControl*>{label, button, box}) control->SetWidth(40);
    Show();
    const int needed = form->TextWidth(text);
    for (const TControl* control : std::initializer_list<TControl*>{label, button, box})
        EXPECT_GE(control->Width(), needed) << control->ClassName().toStdString();
    label->SetCaption(text + text);
    Settle();
    // A caption that changes while the form is shown counts too: the label grows and pushes the
    // button to the right.
    EXPECT_GE(label->Width(), 2 * needed);
    EXPECT_GE(button->Left(), Right(label));
    EXPECT_GE(form->Width(), Right(box)) << "the window has grown with it";
}

TEST_F(Arrangement, AlignedControlsDockAtEdges) {
    auto* top = Add<TPanel>(form.get());
    auto* left = Add<TListBox>(form.get());
    auto* splitter = Add<TSplitter>(form.get());
    auto* rest = Add<TMemo>(form.get());
    auto* buttons = Add<TPanel>(form.get());
    // Gets no alignment from the test, yet is expected at the bottom edge, below the button panel
    // that was added earlier.
    auto* status = Add<TStatusBar>(form.get());
    top->SetAlign(TControl::alTop);
    top->SetHeight(30);
    left->SetAlign(TControl::alLeft);
    rest->SetAlign(TControl::alClient);
    buttons->SetAlign(TControl::alBottom);
    buttons->SetLayout(Layout::buttons);
    auto* ok = Add<TButton>(buttons, u"Tamam"_s);
    auto* cancel = Add<TButton>(buttons, u"Vazgeç"_s);
    form->SetBounds(0, 0, 500, 300);
    Show();

    EXPECT_EQ(top->Width(), 500);
    EXPECT_EQ(left->Top(), 30);
    // The memo takes what is left: it starts where the splitter ends and reaches down to the
    // button panel.
    EXPECT_EQ(rest->Left(), Right(splitter));
    EXPECT_EQ(Right(rest), 500);
    EXPECT_EQ(status->Top() + status->Height(), 300);
    EXPECT_EQ(buttons->Top() + buttons->Height(), status->Top());
    EXPECT_EQ(rest->Top() + rest->Height(), buttons->Top());
    EXPECT_EQ(ok->Width(), cancel->Width());
    // Both buttons have the same width and stand 8 pixels apart.
    EXPECT_EQ(ok->Left(), cancel->Left() - ok->Width() - 8);

    const int width = left->Width();
    // The memo begins right of the splitter, so the mouse moves by at least 38 pixels. The check
    // asks for a little over 20 and leaves room for the drag to start late.
    DragTo(*splitter, QPoint(2, 50), *rest, QPoint(40, 50));
    EXPECT_GT(left->Width(), width + 20);
}

TEST_F(Arrangement, ControlsPlacedByCodeKeepTheirPosition) {
    form->SetLayout(Layout::rows);
    auto* edit = Add<TEdit>(form.get());
    auto* other = Add<TEdit>(form.get());
    // Bounds set by code take the control out of the rows, and the layout must not touch it any
    // more.
    other->SetBounds(120, 90, 55, 33);
    Show();
    EXPECT_EQ(other->Left(), 120);
    EXPECT_EQ(other->Top(), 90);
    EXPECT_EQ(other->Width(), 55);
    EXPECT_EQ(other->Height(), 33);
    EXPECT_EQ(edit->Top(), 10);
    edit->SetTop(60);
    Settle();
    // The same holds for a control that the layout had placed first. Once moved by code, it keeps
    // its place in later passes.
    EXPECT_EQ(edit->Top(), 60);
    // 90 + 33 = 123 is the lower edge of the placed field. The form must reach at least that far.
    EXPECT_GE(form->Height(), 123) << "all of it is to be seen";
}

TEST_F(Arrangement, AnchoredControlsFollowTheEdges) {
    auto* wide = Add<TEdit>(form.get());
    auto* last = Add<TButton>(form.get(), u"Kapat"_s);
    wide->SetBounds(10, 10, 200, 24);
    wide->SetAnchors(TControl::akLeft | TControl::akTop | TControl::akRight);
    last->SetBounds(150, 60, 80, 26);
    last->SetAnchors(TControl::akRight | TControl::akBottom);
    // The distances to the edges are those at this size of 300 by 200, so it is set before the
    // form grows.
    form->SetBounds(0, 0, 300, 200);
    Show();
    form->SetWidth(350);
    form->SetHeight(240);
    Settle();
    EXPECT_EQ(wide->Left(), 10);
    // The form grows by 50 and 40. Held on both sides, the field gets 50 wider, from 200 to 250.
    EXPECT_EQ(wide->Width(), 250);
    EXPECT_EQ(wide->Height(), 24);
    // Held at the right and bottom alone, the button moves and keeps its size: 150 + 50 = 200 and
    // 60 + 40 = 100.
    EXPECT_EQ(last->Left(), 200);
    EXPECT_EQ(last->Top(), 100);
    EXPECT_EQ(last->Width(), 80);
}

TEST_F(Arrangement, RightToLeftFormIsMirrored) {
    form->SetLayout(Layout::rows);
    auto* label = Add<TLabel>(form.get(), u"Adı"_s);
    auto* edit = Add<TEdit>(form.get());
    form->SetBiDiMode(TControl::bdRightToLeft);
    Show();
    // The label was added first and would normally stand left of its field.
    EXPECT_GT(label->Left(), edit->Left());
    // The mode was set on the form alone, so the field takes it over from its parent.
    EXPECT_TRUE(edit->IsRightToLeft());
}

}  // namespace
