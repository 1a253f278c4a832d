/*
 * Puts a Qt tool button behind the control's properties: glyph, caption, group state and drop-down
 * menu. Caption, Flat and Down live in the Qt widget, while the glyph data, layout, group index
 * and menu are kept here. Changes to the caption, glyph or layout go through ShowGlyph, and a
 * click passes through Click, which settles the group before the base class handles it.
 */
#include "platform/controls/speed_button.h"

#include <QMenu>
#include <QToolButton>

#include "platform/components/guarded.h"
#include "platform/controls/glyph.h"
#include "platform/controls/image_list.h"
#include "platform/controls/menu.h"
#include "platform/controls/menu_widgets.h"
#include "platform/controls/win_control.h"

namespace {

const ClassRegistration<TSpeedButton> registration;

QToolButton& Tool(const TControl& button) { return static_cast<QToolButton&>(*button.Widget()); }

}  // namespace

TSpeedButton::TSpeedButton(TComponent* owner) : TControl(owner, new QToolButton) {
    SetBeside(true);
    Tool(*this).setFocusPolicy(Qt::NoFocus);
    QObject::connect(&Tool(*this), &QToolButton::clicked, this, [this] { Guarded([this] { Click(); }); });
}

QString TSpeedButton::Caption() const { return Tool(*this).text(); }
void TSpeedButton::SetCaption(const QString& caption) {
    Tool(*this).setText(caption);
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
    Tool(*this).setIcon(GlyphIcon(glyph_, numGlyphs_));
    // The bitmap holds its glyphs side by side, so one icon is only a part of its width: 32 by 16
    // pixels with two glyphs give an icon of 16 by 16.
    if (!glyph_.Empty()) Tool(*this).setIconSize(QSize(glyph_.Width() / numGlyphs_, glyph_.Height()));
    const bool across = layout_ == blGlyphLeft || layout_ == blGlyphRight;
    Tool(*this).setToolButtonStyle(glyph_.Empty()        ? Qt::ToolButtonTextOnly
                                   : Caption().isEmpty() ? Qt::ToolButtonIconOnly
                                   : across              ? Qt::ToolButtonTextBesideIcon
                                                         : Qt::ToolButtonTextUnderIcon);
    ReportSizeChange();
}

bool TSpeedButton::Flat() const { return Tool(*this).autoRaise(); }
void TSpeedButton::SetFlat(bool flat) { Tool(*this).setAutoRaise(flat); }

void TSpeedButton::SetGroupIndex(int index) {
    groupIndex_ = index;
    // Only a checkable button can stay down, so a button without a group springs back after each
    // click.
    Tool(*this).setCheckable(index != 0);
}

bool TSpeedButton::Down() const { return Tool(*this).isChecked(); }

void TSpeedButton::SetDown(bool down) {
    if (!groupIndex_) return;
    Tool(*this).setChecked(down);
    // Releasing a button leaves the others as they are. Pressing one releases the rest of its
    // group, which is looked for only among the controls of the same parent.
    if (!down || !Parent()) return;
    for (TControl* control : Parent()->Controls())
        if (auto* other = qobject_cast<TSpeedButton*>(control);
            other && other != this && other->groupIndex_ == groupIndex_)
            Tool(*other).setChecked(false);
}

void TSpeedButton::Click() {
    // Qt has already changed the button's state. If no other button of the group is down, it stays down unless
    // AllowAllUp is set.
    if (groupIndex_) SetDown(Down() || !AllowAllUp);
    // The base class comes last, so that Down() already has its final value when it handles the
    // click.
    TControl::Click();
}

void TSpeedButton::SetDropDownMenu(TPopupMenu* menu) {
    menu_ = menu;
    FreeNotification(menu);
    // Removes the menu of an earlier call together with its connection, whose handler reads menu_.
    // Deleting null does nothing.
    delete Tool(*this).menu();
    if (!menu) return;
    auto* shown = new QMenu(&Tool(*this));
    Tool(*this).setMenu(shown);
    Tool(*this).setPopupMode(QToolButton::MenuButtonPopup);
    // The entries are filled in just before the menu opens and after OnPopup, so changes that the
    // handler makes to the items are shown.
    QObject::connect(shown, &QMenu::aboutToShow, this, [this, shown] {
        Guarded([this] { menu_->OnPopup(menu_); });
        FillMenu(*shown, *menu_->Items(), menu_->Images());
    });
}

void TSpeedButton::Notification(TComponent* component, Operation operation) {
    TControl::Notification(component, operation);
    // Clears menu_ and deletes the Qt menu, which would otherwise use the removed component when
    // it opens.
    if (operation == Operation::Remove && component == menu_) SetDropDownMenu(nullptr);
}

#include "moc_speed_button.cpp"
