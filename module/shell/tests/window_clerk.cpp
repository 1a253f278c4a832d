/*
 * Carries out the clerk's work on real Qt windows: clicks are sent to the window and keys to
 * whatever has the focus, and Settle lets the program react in between. To work through a form,
 * take its Pages, go to one with TurnTo, and only then ask for its Fields, since these must be
 * visible. Alter or Paste changes a field and ValueOf reads it back. Messages and modal forms that
 * open meanwhile come to MessageBox and ShowModal, which answer from the members set beforehand.
 */
#include "module/shell/tests/window_clerk.h"

#include <gtest/gtest.h>

#include <QApplication>
#include <QMessageBox>
#include <QRegularExpression>
#include <QTest>

#include "framework/controls/lookup_window.h"
#include "framework/forms/basis_zel_form.h"
#include "framework/forms/zelvar_form_navigator.h"
#include "platform/controls/clipboard.h"
#include "platform/controls/standard.h"
#include "platform/data_controls/data_bound.h"
#include "tests/support/user.h"

namespace {

// Sent to the window and not to a widget, so that Qt itself finds what lies under the point.
void ClickWindow(QWidget& window, QPoint at, TMouseButton button) {
    QTest::mouseClick(window.windowHandle(), button == TMouseButton::Right ? Qt::RightButton : Qt::LeftButton, {}, at);
    Settle();
}

// Finds the innermost page around the control, starting at its parent, so a page is never its own
// surrounding page.
TTabSheet* PageAround(const TControl& control) {
    for (TWinControl* around = control.Parent(); around; around = around->Parent())
        if (auto* page = dynamic_cast<TTabSheet*>(around)) return page;
    return nullptr;
}

bool IsField(const TWinControl& control) {
    return dynamic_cast<const TCustomEdit*>(&control) || dynamic_cast<const TCustomComboBox*>(&control) ||
           dynamic_cast<const TCheckBox*>(&control) || dynamic_cast<const TCustomRadioGroup*>(&control);
}

}  // namespace

void WindowClerk::Click(TControl& control, TMouseButton button) {
    constexpr int intoTheBox = 8;  // hits the box of a check box, too
    QWidget& window = *control.Widget()->window();
    // Aims 8 pixels from the left at half the height, in window coordinates: a control 20 high is
    // hit at 10 below its top.
    ClickWindow(window, control.Widget()->mapTo(&window, QPoint(intoTheBox, control.Height() / 2)), button);
}

void WindowClerk::ClickBesideTheFields(TForm& form, TMouseButton button) {
    ClickWindow(*form.Widget(), QPoint(form.Width() - 1, form.Height() - 1), button);
}

// Clicks only the first visible button of this kind that has a handler, and does nothing if there
// is none. The form must be a TBasisZelForm, or the cast throws.
void WindowClerk::ClickTool(TForm& form, int kind) {
    const TZelvarFormNavigator* bar = dynamic_cast<TBasisZelForm&>(form).FormNavigator();
    for (int i = 0; bar && i < bar->ComponentCount(); ++i) {
        auto* button = dynamic_cast<TToolButton*>(bar->Component(i));
        if (button && button->OnClick && button->Tag == kind && button->Widget()->isVisible()) return Click(*button);
    }
}

void WindowClerk::CloseMenus(TForm& form) {
    while (QWidget* popup = QApplication::activePopupWidget()) popup->close();
    // Without a visible screen, the closed list or menu would keep the keyboard focus.
    form.BringToFront();
    Settle();
    // With no focused widget, the active window is checked instead.
    const QWidget* const focus = QApplication::focusWidget();
    EXPECT_EQ(focus ? focus->window() : QApplication::activeWindow(), form.Widget()) << "Keys would go nowhere";
}

std::vector<TTabSheet*> WindowClerk::Pages(TForm& form) {
    std::vector<TTabSheet*> pages = {nullptr};
    for (TWinControl* control : form.TabControls())
        if (auto* page = dynamic_cast<TTabSheet*>(control); page && page->TabVisible()) pages.push_back(page);
    return pages;
}

// Turns the outer pages first, since an inner page cannot be seen before them; null ends the
// recursion. The page control may refuse, so the result is read back from it.
bool WindowClerk::TurnTo(TTabSheet* page) {
    if (!page) return true;
    if (!TurnTo(PageAround(*page))) return false;
    page->PageControl()->SetActivePage(page);
    Settle();
    return page->PageControl()->ActivePage() == page;
}

// Fields on a nested page belong to that page only. Since hidden controls are left out, TurnTo has
// to come first.
std::vector<TWinControl*> WindowClerk::Fields(TForm& form, const TTabSheet* page) {
    std::vector<TWinControl*> fields;
    for (TWinControl* control : form.TabControls())
        if (IsField(*control) && PageAround(*control) == page && !control->IsInvisibleTabStop() &&
            control->Widget()->isVisible() && control->Widget()->isEnabled())
            fields.push_back(control);
    return fields;
}

void WindowClerk::Alter(TWinControl& field) {
    const QString before = ValueOf(field);
    // Index 0 leads to button 1, and any other index, also -1 for no choice, to button 0.
    if (auto* group = dynamic_cast<TCustomRadioGroup*>(&field)) return Click(*group->Button(group->ItemIndex() == 0));
    if (dynamic_cast<TCheckBox*>(&field)) return Click(field);
    field.SetFocus();
    Settle();
    // A field that does not take the focus stays unchanged, because the keys would go elsewhere.
    if (!field.Focused()) return;
    // Goes up from any entry after the first, otherwise down, so there is always an entry to move
    // to.
    if (auto* combo = dynamic_cast<TCustomComboBox*>(&field); combo && combo->Items()->Count() > 1)
        return Press(combo->ItemIndex() > 0 ? "Up" : "Down");
    Press("Ctrl+A");
    const auto* masked = dynamic_cast<TCustomMaskEdit*>(&field);
    // Replaces the selected text. A masked edit gets only the digits of a date. Otherwise 7 is
    // typed, or 8 if the old value began with 7, so 750 becomes 8 and not 7.
    Type(masked && masked->IsMasked() ? u"02022020"_s : before.startsWith(u'7') ? u"8"_s : u"7"_s);
}

void WindowClerk::Paste(TWinControl& field, const QString& text) {
    Clipboard().SetAsText(text);
    field.SetFocus();
    Press("Ctrl+A");
    Press("Ctrl+V");
}

QString WindowClerk::ValueOf(TWinControl& field) {
    // Both 12,00 and 12 are read as 12, while 12,50 stays as it is.
    static const QRegularExpression zeroDecimals(u",0*$"_s);  // shown or hidden depending on the focus
    if (const auto* edit = dynamic_cast<TCustomEdit*>(&field)) return edit->Text().remove(zeroDecimals);
    if (const auto* combo = dynamic_cast<TCustomComboBox*>(&field)) return combo->Text();
    if (const auto* box = dynamic_cast<TCheckBox*>(&field)) return QString::number(box->State());
    // The cast throws for a control that IsField would not accept.
    return QString::number(dynamic_cast<TCustomRadioGroup&>(field).ItemIndex());
}

// A field bound to a column follows its data link. Of the others, only an edit can be read-only.
bool WindowClerk::IsReadOnly(TWinControl& field) {
    if (ColumnOf(field)) return !DataLinkOf(&field)->CanModify();
    const auto* edit = dynamic_cast<TCustomEdit*>(&field);
    return edit && edit->ReadOnly();
}

TField* WindowClerk::ColumnOf(TWinControl& field) {
    const TFieldDataLink* link = DataLinkOf(&field);
    return link ? link->Field() : nullptr;
}

// Really shows a message box, so that the window loses the focus to it as on a screen.
TModalResult WindowClerk::MessageBox(const QString& text, TApplication::TMessageButtons buttons) {
    Read.append(text);
    // Without an active window there is no focus to lose, and the message is only recorded.
    if (QWidget* const asking = QApplication::activeWindow()) {
        QMessageBox box(QMessageBox::Question, {}, text, QMessageBox::Ok, asking);
        box.show();
        box.activateWindow();
        Settle();
        box.hide();
        asking->activateWindow();
        Settle();
    }
    // A message with only an OK button is not a question, so it is neither counted nor given
    // Answer.
    if (buttons == TApplication::Ok) return mrOk;
    ++QuestionCount;
    return Answer;
}

void WindowClerk::ShowModal(TForm& form) {
    if (NextDialog) {
        // Emptied before the call, so that the function serves one window only and can itself set
        // the answer for the next.
        std::exchange(NextDialog, {})(form);
    } else if (PicksFromLookups && dynamic_cast<TLookupWindow*>(&form)) {
        Press("Down");
        Press("Return");
    }
    // Keeps a result that the steps above have set; a window left without one is cancelled.
    if (form.ModalResult == mrNone) form.ModalResult = mrCancel;
}
