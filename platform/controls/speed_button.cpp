#include "platform/controls/speed_button.h"

#include <QMenu>
#include <QToolButton>

#include "platform/components/guarded.h"
#include "platform/controls/action.h"
#include "platform/controls/glyph.h"
#include "platform/controls/image_list.h"
#include "platform/controls/menu.h"
#include "platform/controls/menu_widgets.h"
#include "platform/controls/win_control.h"

namespace {
const ClassRegistration<TSpeedButton> registration;
}

TSpeedButton::TSpeedButton(TComponent* owner) : TControl(owner, new QToolButton) {
    SetBeside(true);
    Tool().setFocusPolicy(Qt::NoFocus);
    QObject::connect(&Tool(), &QToolButton::clicked, this, [this] { Guarded([this] { Click(); }); });
}

QToolButton& TSpeedButton::Tool() const { return static_cast<QToolButton&>(*Widget()); }

QString TSpeedButton::Caption() const { return Tool().text(); }
void TSpeedButton::SetCaption(const QString& caption) {
    Tool().setText(caption);
    ShowGlyph();
}

void TSpeedButton::SetGlyph(TBitmap* glyph) {
    glyph_.Assign(glyph);
    ShowGlyph();
}
void TSpeedButton::SetNumGlyphs(int count) {
    numGlyphs_ = count;
    ShowGlyph();
}
void TSpeedButton::SetLayout(TButtonLayout layout) {
    layout_ = layout;
    ShowGlyph();
}

void TSpeedButton::ShowGlyph() {
    Tool().setIcon(GlyphIcon(glyph_, numGlyphs_));
    if (!glyph_.Empty()) Tool().setIconSize(QSize(glyph_.Width() / numGlyphs_, glyph_.Height()));
    const bool across = layout_ == blGlyphLeft || layout_ == blGlyphRight;
    Tool().setToolButtonStyle(glyph_.Empty()        ? Qt::ToolButtonTextOnly
                              : Caption().isEmpty() ? Qt::ToolButtonIconOnly
                              : across              ? Qt::ToolButtonTextBesideIcon
                                                    : Qt::ToolButtonTextUnderIcon);
    Resized();
}

bool TSpeedButton::Flat() const { return Tool().autoRaise(); }
void TSpeedButton::SetFlat(bool flat) { Tool().setAutoRaise(flat); }

void TSpeedButton::SetGroupIndex(int index) {
    groupIndex_ = index;
    Tool().setCheckable(index != 0);
}

bool TSpeedButton::Down() const { return Tool().isChecked(); }

void TSpeedButton::SetDown(bool down) {
    if (!groupIndex_) return;
    Tool().setChecked(down);
    if (!down || !Parent()) return;
    for (TControl* control : Parent()->Controls())
        if (auto* other = qobject_cast<TSpeedButton*>(control);
            other && other != this && other->groupIndex_ == groupIndex_)
            other->Tool().setChecked(false);
}

void TSpeedButton::Click() {
    // The toolkit has changed its state already; the last one that is down only comes up when that is allowed.
    if (groupIndex_) SetDown(Down() || !AllowAllUp);
    TControl::Click();
}

void TSpeedButton::SetDropDownMenu(TPopupMenu* menu) {
    menu_ = menu;
    FreeNotification(menu);
    delete Tool().menu();
    if (!menu) return;
    auto* shown = new QMenu(&Tool());
    Tool().setMenu(shown);
    Tool().setPopupMode(QToolButton::MenuButtonPopup);
    QObject::connect(shown, &QMenu::aboutToShow, this, [this, shown] {
        Guarded([this] { menu_->OnPopup(menu_); });
        FillMenu(*shown, *menu_->Items(), menu_->Images());
    });
}

void TSpeedButton::ActionChanged(TAction& action) {
    TControl::ActionChanged(action);
    TImageList* const images = action.ActionList() ? action.ActionList()->Images() : nullptr;
    const TBitmap* const image = images ? images->Image(action.ImageIndex()) : nullptr;
    if (image && glyph_.Empty()) glyph_ = *image;
    SetCaption(image ? QString() : action.Caption());
    if (groupIndex_) SetDown(action.Checked());
}

void TSpeedButton::Notification(TComponent* component, Operation operation) {
    TControl::Notification(component, operation);
    if (operation == Operation::Remove && component == menu_) SetDropDownMenu(nullptr);
}

#include "moc_speed_button.cpp"
