// Adapts a form to the session and the desktop: dates, writing direction, fonts and the look of its grids.

#include "framework/controls/entry_control.h"
#include "framework/controls/farsi_input.h"
#include "framework/controls/rehber_btn.h"
#include "framework/controls/zel_label.h"
#include "framework/forms/basis_zel_form.h"
#include "framework/forms/desktop_theme.h"
#include "framework/forms/form_tools.h"
#include "framework/forms/host_messages.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/calendar.h"
#include "framework/foundation/command_switches.h"
#include "framework/foundation/host_library.h"
#include "framework/foundation/thread_session.h"
#include "framework/foundation/zel_profiler.h"
#include "framework/grids/str_grid2.h"
#include "framework/grids/zelvar_cx_grid.h"
#include "framework/grids/zelvar_grid.h"
#include "platform/components/type_info.h"
#include "platform/controls/standard.h"

namespace {

// Fits a form and its components to the session's language, the desktop's font and the grid skin.
// Two walks do the work: fonts and direction follow the tree of controls and their parents, while
// DoMakeUpperCase follows the tree of owners and passes what it finds to StyleForDesktop. A
// control whose help keyword is OwnLookKeyword is left out wherever AllowsDesktopRules is asked.
// In ChangeUIFontForDesktop the order of the steps counts, since later fonts replace earlier ones.
constexpr int DesktopFontHeight = -11;  // eight points
const QString AzeriFace = u"ZelvarTahoma-AZ-Win7"_s;
constexpr int Azeri = 4;
const QString GreySkin = u"Zelvar_Gri"_s;
const QString OwnLookKeyword = u"-999"_s;  // help keyword of a control that keeps its own look

// The switch turns off both DoMakeUpperCase and the Farsi date inputs, but not the font changes.
bool IsStylingEnabled() { return !HasCommandSwitch(u"NOTAPPLYRTTI"_s); }

bool AllowsDesktopRules(const TComponent& component) {
    const auto* control = dynamic_cast<const TControl*>(&component);
    // Components that are not controls have no help keyword to ask for, so the rules apply to
    // them.
    return !control || control->HelpKeyword != OwnLookKeyword;
}

void SetDesktopFont(TFont& font, const QString& face) {
    font.SetName(face);
    font.SetHeight(DesktopFontHeight);
}

// Visits a container before its contents, and never the parent passed in. ApplyFontToControl
// relies on this order.
void ForEachControl(const TWinControl& parent, const std::function<void(TControl&)>& visit) {
    for (TControl* control : parent.Controls()) {
        visit(*control);
        if (const auto* container = dynamic_cast<TWinControl*>(control)) ForEachControl(*container, visit);
    }
}

void CollectComponentsToStyle(const TComponent& owner, std::vector<TComponent*>& found) {
    for (int i = 0; i < owner.ComponentCount(); ++i) {
        TComponent* const component = owner.Component(i);
        // The continue skips a look-up button together with all that it owns. A radio group below
        // is collected itself, but not the components it owns.
        if (dynamic_cast<TRehberBtn*>(component)) continue;
        found.push_back(component);
        if (!dynamic_cast<TCustomRadioGroup*>(component)) CollectComponentsToStyle(*component, found);
    }
}

// Fills a link with the current texts of the controls to which it refers, unless it leads to this form's own program.
void FillLink(TZelFormLink& link, const TBasisZelForm& form) {
    if (link.ModulNo == form.ZelMdlNo() && link.ProgramNo == form.ZelPrgNo()) return;
    // Entries that refer to no control are passed over. A control without a published Text gives
    // an empty value, so an old one does not remain.
    for (int i = 0; i < link.Count(); ++i)
        if (TZelFormLinkControl& value = *link.Item(i); value.RefCtrlName)
            value.CtrlValue = IsPublished(value.RefCtrlName, u"Text")
                                  ? PropertyValue(value.RefCtrlName, u"Text").ToText()
                                  : QString();
}

void StyleLabel(TZelLabel& label, const TBasisZelForm& form) {
    if (label.ZelFormLinkEnabled) {
        // The keyword makes a later ApplyFontToControl pass over this label, so the font set here
        // stays.
        label.HelpKeyword = OwnLookKeyword;
        SetDesktopFont(*label.Font(), DesktopFace);
    }
    // A handler that the form has set itself is kept. The new one holds references to the label
    // and the form, so both must outlive it.
    if (!label.OnZellinkExecute)
        label.OnZellinkExecute = [&label, &form](TObject*) { FillLink(*label.ZelFormLink(), form); };
}

void StyleView(TcxGridTableView& view, const TBasisZelForm& form) {
    view.SetFilterCaseInsensitive(true);
    for (TcxGridColumn* column : view.Columns()) form.SetDesktopPropertyRules(*column);
    // Best fit would overwrite the column widths. A view with UntouchedTag keeps its own, and one
    // with automatic width arranges its columns itself.
    if (view.Tag != TBasisZelForm::UntouchedTag && !view.ColumnAutoWidth()) view.ApplyBestFit();
}

void ApplyGreySkin(TcxGrid& grid) {
    if (dynamic_cast<TZelvarCxGridBase*>(&grid)) grid.View()->SetFilterCaseInsensitive(true);
    // Both values go through the checked setter, so a grid with its own look keeps its style and
    // skin. The filter setting above does not ask for the keyword.
    TBasisZelForm::SetDesktopPropertyRules(grid, u"NativeStyle", false);
    TBasisZelForm::SetDesktopPropertyRules(grid, u"SkinName", GreySkin);
}

void StyleGrid(TStrGrid2& grid, const TBasisZelForm& form) {
    ApplyGreySkin(grid);
    for (int i = 0; i < grid.StrColumns()->Count(); ++i) {
        TStrColumn2& column = *grid.StrColumns()->Item(i);
        column.Font()->SetName(DesktopFace);
        // The title must be final before the width is worked out, because GetColWithForDeskTop
        // measures it. Each run adds three blanks more, so a grid should pass here once.
        column.SetTitle((form.ForceToUpperCase ? UpperTurkish(column.Title()) : column.Title()) + u"   "_s);
        // A column of width 0 stays at 0.
        if (column.Width() > 0) column.SetWidth(form.GetColWithForDeskTop(column.Title(), column.Width()));
    }
}

// The desktop draws the box a little to the right, so the control is moved to the left. Controls that their container
// arranges are aligned anyway.
void SetDesktopCheckBoxPropertyRules(TCheckBox& box) {
    constexpr int shift = 3;
    if (!box.HasOwnPosition() || box.Caption().trimmed().isEmpty()) return;
    // A box at 20 with a width of 100 moves to 17 and becomes 103 wide, so its right edge stays at
    // 120.
    box.SetLeft(box.Left() - shift);
    if (box.HasOwnWidth()) box.SetWidth(box.Width() + shift);
}

// Removes the image of a button. The framework's own buttons keep theirs, because these are made for the desktop.
void RemoveGlyph(TComponent& component) {
    // A published PngImage is what marks a button as one of the framework's own.
    if (!AllowsDesktopRules(component) || IsPublished(&component, u"PngImage")) return;
    if (auto* button = dynamic_cast<TBitBtn*>(&component)) button->SetGlyph(nullptr);
    if (auto* button = dynamic_cast<TSpeedButton*>(&component); button && !dynamic_cast<TToolButton*>(button))
        button->SetGlyph(nullptr);
}

}  // namespace

// --- Dates ---

// Replaces the date masks of the form resource by the mask for the session's date format.
void TBasisZelForm::AdaptDateMasks() {
    // Looks only at components that the form owns directly. A slash is taken as the sign of a
    // date, so any mask with one is replaced.
    for (int i = 0; i < ComponentCount(); ++i)
        if (auto* edit = dynamic_cast<TCustomMaskEdit*>(Component(i)); edit && edit->EditMask().contains(u'/'))
            edit->SetEditMask(BuildDateEditMask());
}

void TBasisZelForm::AttachLocalDateInputs() {
    if (!ThreadSession || !IsFarsiRightToLeft() || !IsStylingEnabled()) return;
    // The cast is not checked at run time. IsItDateComponent must therefore accept nothing but
    // window controls.
    for (TComponent* component : GetComponents())
        if (TFarsiInput::IsItDateComponent(component)) TFarsiInput::AttachTo(static_cast<TWinControl&>(*component));
}

// --- Fonts and direction ---

bool TBasisZelForm::IsScriptEnabled() const {
    return ThreadSession && ThreadSession->ScriptSystemEnabled() && ScriptUygulanacak();
}

// Does nothing without a session. Writing direction comes first and uses the menu font as it was
// before this method changes it. The Azeri face, the desktop face and the SetMenuFont switch
// follow, and the last one that applies decides.
void TBasisZelForm::ChangeUIFontForDesktop() {
    if (!ThreadSession) return;
    if (ApplyZelvarTheme()) CallSetZelvarThemeSettings(this);
    if (IsScriptEnabled()) scriptEngine_ = AttachScriptEngine(*this);
    if (ThreadSession->RightToLeft()) DoRightToLeft(1);
    const bool isAzeri = ThreadSession->Zelvar_Dil() == Azeri;
    if (isAzeri) ChangeUIFont(*this, AzeriFace);
    if (DesktopTemaEnabled && CanDoFontChange && FormsUseDesktopFace) {
        const ProfiledSection section(u"TBasisZelForm.ChangeUIFontForDesktop");
        // ChangeUIFont leaves the form's own font alone, so it is set here. In an Azeri session
        // the form keeps its face and takes only the desktop height.
        SetDesktopFont(*Font(), isAzeri ? Font()->Name() : DesktopFace);
        Screen().MenuFont()->SetName(Font()->Name());
        if (!isAzeri) ChangeUIFont(*this, DesktopFace);
    }
    // If the desktop font was applied above, the menu font already has the form's face, and that
    // is the face spread here.
    if (HasCommandSwitch(u"SetMenuFont"_s)) ChangeUIFont(*this, Screen().MenuFont()->Name());
}

void TBasisZelForm::ChangeUIFont(TWinControl& WCtrl, const QString& PrmFontName) {
    ForEachControl(WCtrl, [&](TControl& control) { ApplyFontToControl(control, PrmFontName); });
}

void TBasisZelForm::ApplyFontToControl(TControl& Control, const QString& FontName, int Charset) {
    if (!AllowsDesktopRules(Control)) return;
    // The parent's font is taken over first, and a font of its own is set only if the face still
    // differs. As containers are visited first, a control inside one that already has the face can
    // go on following its parent.
    Control.SetParentFont(true);
    if (!FontName.isEmpty() && Control.Font()->Name() != FontName) SetDesktopFont(*Control.Font(), FontName);
    // A negative Charset leaves the character set as it is, just as an empty FontName leaves the
    // face.
    if (Charset >= 0) Control.Font()->Charset = Charset;
    if (const auto* grid = dynamic_cast<TZelvarGrid*>(&Control); grid && !FontName.isEmpty())
        for (int i = 0; i < grid->StrColumns()->Count(); ++i) grid->StrColumns()->Item(i)->Font()->SetName(FontName);
}

// Containers mirror the positions and anchors of their controls by themselves.
void TBasisZelForm::DoRightToLeft(int) {
    constexpr int usualCharset = 1;
    const DrawingLock lock(*this);
    SetBiDiMode(bdRightToLeft);
    // A form that answers with anything but 0 gets the reading direction only. Its fonts and
    // character sets stay untouched.
    if (Perform(FormMessage::MirrorsItself) != 0) return;
    const QString face = Screen().MenuFont()->Name();
    ForEachControl(*this, [&](TControl& control) { ApplyFontToControl(control, face, usualCharset); });
}

// --- Property rules of the desktop ---

void TBasisZelForm::SetDesktopPropertyRules(TObject& AComponent) const {
    const ProfiledSection section(u"TBasisZelForm.SetDesktopPropertyRules");
    // This form of the rule does not ask for OwnLookKeyword. A caller that must respect it has to
    // check first, as StyleForDesktop does for list views.
    if (ForceToUpperCase && IsPublished(&AComponent, u"Caption"))
        SetPropertyValue(&AComponent, u"Caption", UpperTurkish(PropertyValue(&AComponent, u"Caption").ToText()));
}

void TBasisZelForm::SetDesktopPropertyRules(TComponent& AComponent, QStringView APropName, const Variant& ANewValue) {
    const ProfiledSection section(u"TBasisZelForm.SetDesktopPropertyRulesWithValue");
    // A property that the component does not publish is passed over, so callers may name one that
    // some classes lack.
    if (AllowsDesktopRules(AComponent) && IsPublished(&AComponent, APropName))
        SetPropertyValue(&AComponent, APropName, ANewValue);
}

int TBasisZelForm::GetColWithForDeskTop(const QString& Text, int Width) const {
    const ProfiledSection section(u"TBasisZelForm.GetColWithForDeskTop");
    constexpr int marks = 40;  // room for the sort and filter marks
    // With a width of 100 and a text 90 wide, the result is the larger of 100 and 130, so 130.
    // With ForceToUpperCase the text is not measured and the result is 140.
    return ForceToUpperCase ? Width + marks : std::max(Width, TextWidth(Text) + marks);
}

void TBasisZelForm::DoMakeUpperCase() {
    const ProfiledSection section(u"TBasisZelForm.DoMakeUpperCase");
    if (!IsStylingEnabled()) return;
    std::vector<TComponent*> components;
    // The list is complete before styling starts, so components that styling creates are not
    // visited.
    CollectComponentsToStyle(*this, components);
    for (TComponent* component : components) StyleForDesktop(*component);
}

void TBasisZelForm::StyleForDesktop(TComponent& component) {
    // The order of the tests matters: a TStrGrid2 is also a TcxGrid and would otherwise get only
    // the skin, without its column titles and widths. Most branches return, so a component gets
    // one kind of styling.
    if (auto* grid = dynamic_cast<TStrGrid2*>(&component)) return StyleGrid(*grid, *this);
    if (auto* grid = dynamic_cast<TcxGrid*>(&component)) return ApplyGreySkin(*grid);
    // A view without a name fails this test and falls through to the later ones, so its filter and
    // columns stay as they are.
    if (auto* view = dynamic_cast<TcxGridTableView*>(&component); view && !view->Name().isEmpty())
        return StyleView(*view, *this);
    if (auto* grid = dynamic_cast<TStrGrid*>(&component)) return grid->ApplyBestFit();
    if (auto* label = dynamic_cast<TZelLabel*>(&component)) return StyleLabel(*label, *this);
    if (auto* box = dynamic_cast<TCheckBox*>(&component)) return SetDesktopCheckBoxPropertyRules(*box);
    if (dynamic_cast<TTabSheet*>(&component)) return SetDesktopPropertyRules(component);
    if (auto* list = dynamic_cast<TListView*>(&component); list && AllowsDesktopRules(*list))
        for (int i = 0; i < list->Columns()->Count(); ++i) SetDesktopPropertyRules(*list->Columns()->Item(i));
    RemoveGlyph(component);
}
