/*
 * Connects the button controls to a ButtonWidget, which itself holds the caption, wrapping, glyph
 * side and spacing. A click comes from Qt's signal into the virtual Click, which first hands
 * ModalResult to the form and then lets TWinControl go on. Setters that alter the space needed end
 * with ReportSizeChange.
 */
#include "platform/controls/button.h"

#include "platform/components/guarded.h"
#include "platform/controls/button_widget.h"
#include "platform/controls/form.h"
#include "platform/controls/glyph.h"
#include "platform/controls/menu.h"

namespace {

const ClassRegistration<TButton> button;
const ClassRegistration<TBitBtn> bitButton;

ButtonWidget& WidgetOf(const TControl& control) { return static_cast<ButtonWidget&>(*control.Widget()); }

struct KindOfButton {
    QStringView caption;
    TModalResult result;
};
// Indexed by TBitBtnKind, so the rows must keep the order of that enum: bkNo is 5 and finds
// "&Hayır" with mrNo.
constexpr KindOfButton Kinds[] = {
    {u"", mrNone},         {u"&Tamam", mrOk},      {u"&Vazgeç", mrCancel}, {u"&Yardım", mrNone},
    {u"&Evet", mrYes},     {u"&Hayır", mrNo},      {u"&Kapat", mrNone},    {u"&Durdur", mrAbort},
    {u"&Yinele", mrRetry}, {u"&Yoksay", mrIgnore}, {u"T&ümü", mrYes},
};

}  // namespace

TCustomButton::TCustomButton(TComponent* owner) : TWinControl(owner, new ButtonWidget, true) {
    // In a dialog, Qt would otherwise let a button become the default one just by getting the
    // focus.
    WidgetOf(*this).setAutoDefault(false);
    QObject::connect(&WidgetOf(*this), &QPushButton::clicked, this, [this] { Guarded([this] { Click(); }); });
}

QString TCustomButton::Caption() const { return WidgetOf(*this).text(); }
void TCustomButton::SetCaption(const QString& caption) {
    WidgetOf(*this).setText(caption);
    if (caption.contains(u"&İ")) WidgetOf(*this).setShortcut(Qt::ALT | Qt::Key_I);  // Qt reports the key İ as I
}

void TCustomButton::SetDefault(bool on) {
    default_ = on;
    WidgetOf(*this).setDefault(on);
}

bool TCustomButton::WordWrap() const { return WidgetOf(*this).wordWrap; }
void TCustomButton::SetWordWrap(bool wrap) {
    WidgetOf(*this).wordWrap = wrap;
    ReportSizeChange();
}

void TCustomButton::SetDropDownMenu(TPopupMenu* menu) {
    menu_ = menu;
    FreeNotification(menu);
    // The widget shows its arrow and reserves room for it as long as openMenu is set, so without a
    // menu this has to be empty.
    WidgetOf(*this).openMenu = nullptr;
    if (menu) WidgetOf(*this).openMenu = [this](QPoint at) { Guarded([=, this] { menu_->Popup(at); }); };
    ReportSizeChange();
}

void TCustomButton::Notification(TComponent* component, Operation operation) {
    TWinControl::Notification(component, operation);
    // Goes through the setter, because clearing menu_ alone would leave an openMenu that still
    // uses it.
    if (operation == Operation::Remove && component == menu_) SetDropDownMenu(nullptr);
}

void TCustomButton::Click() {
    // Set before the handler runs, so that the handler can still change the result.
    if (TForm* form = ParentForm(); form && ModalResult != mrNone) form->ModalResult = ModalResult;
    TWinControl::Click();
}

TBitBtn::TBitBtn(TComponent* owner) : TCustomButton(owner) {}

void TBitBtn::SetKind(TBitBtnKind kind) {
    kind_ = kind;
    // A custom button keeps its present caption, result and keys.
    if (kind == bkCustom) return;
    SetCaption(Kinds[kind].caption.toString());
    ModalResult = Kinds[kind].result;
    // Other kinds clear the flag, so a change from bkOK to bkHelp also ends the role of default
    // button.
    SetDefault(kind == bkOK || kind == bkYes);
    SetCancel(kind == bkCancel || kind == bkNo);
}

void TBitBtn::Click() {
    TCustomButton::Click();
    // bkClose has the result mrNone, so it closes the form itself, after the handler has run.
    if (kind_ == bkClose && ParentForm()) ParentForm()->Close();
}

void TBitBtn::SetGlyph(TBitmap* glyph) {
    // Copies the picture, so the caller keeps its own. Null leaves glyph_ empty.
    glyph_.Assign(glyph);
    ShowGlyph();
}

void TBitBtn::SetNumGlyphs(int count) {
    numGlyphs_ = count;
    ShowGlyph();
}

void TBitBtn::ShowGlyph() {
    WidgetOf(*this).setIcon(GlyphIcon(glyph_, numGlyphs_));
    // A strip of 32 x 16 with two glyphs gives an icon of 16 x 16.
    if (!glyph_.Empty()) WidgetOf(*this).setIconSize(QSize(glyph_.Width() / numGlyphs_, glyph_.Height()));
    ReportSizeChange();
}

TBitBtn::TButtonLayout TBitBtn::Layout() const { return TButtonLayout(WidgetOf(*this).glyphSide); }
void TBitBtn::SetLayout(TButtonLayout layout) {
    // The two enums are converted by number, so their orders have to agree.
    WidgetOf(*this).glyphSide = ButtonWidget::Side(layout);
    ReportSizeChange();
}

int TBitBtn::Spacing() const { return WidgetOf(*this).spacing; }
void TBitBtn::SetSpacing(int spacing) {
    WidgetOf(*this).spacing = spacing;
    ReportSizeChange();
}

#include "moc_button.cpp"
