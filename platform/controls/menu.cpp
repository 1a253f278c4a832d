/*
 * Keeps menus as trees of items and builds Qt menus from them when they are needed. Each TMenu has
 * a hidden root item whose children are the top entries; a change to one of them reaches the
 * menu's ItemsChanged. Fill turns one level of the tree into Qt actions, and a submenu is filled
 * again each time it opens, so deeper changes need no message. Clicks and shortcuts both end in
 * TMenuItem::Click.
 */
#include "platform/controls/menu.h"

#include <QIcon>
#include <QKeySequence>
#include <QMenu>
#include <QMenuBar>
#include <algorithm>

#include "platform/components/guarded.h"
#include "platform/components/messages.h"
#include "platform/controls/image_list.h"
#include "platform/controls/menu_widgets.h"
#include "platform/runtime/exceptions.h"
#include "platform/runtime/handles.h"

namespace {

const ClassRegistration<TMenuItem> menuItem;
const ClassRegistration<TMainMenu> mainMenu;
const ClassRegistration<TPopupMenu> popupMenu;

QString RemoveKeyMarks(QString caption) { return caption.remove(u'&'); }

}  // namespace

// The children go first; each takes itself out of this item's list while the list still exists.
TMenuItem::~TMenuItem() {
    Clear();
    if (parent_) parent_->Remove(this);
}

// Only a root item has menu_ set, so just the items directly below it report. Those further down
// are read afresh when their submenu opens.
void TMenuItem::Changed() {
    if (parent_ && parent_->menu_) parent_->menu_->ItemsChanged();
}

void TMenuItem::SetCaption(const QString& caption) {
    caption_ = caption;
    Changed();
}

void TMenuItem::SetEnabled(bool enabled) {
    enabled_ = enabled;
    Changed();
}

void TMenuItem::SetVisible(bool visible) {
    visible_ = visible;
    Changed();
}

void TMenuItem::SetChecked(bool checked) {
    checked_ = checked;
    // Radio items under the same parent form one group. Unchecking one doesn't check another.
    if (!checked || !RadioItem || !parent_) return;
    for (TMenuItem* other : parent_->items_)
        if (other != this && other->RadioItem) other->checked_ = false;
}

void TMenuItem::Click() {
    if (!enabled_) return;
    // A radio item stays checked when it is clicked again, others toggle. This comes before
    // OnClick, so the handler sees the new state.
    if (AutoCheck) SetChecked(RadioItem || !checked_);
    OnClick(this);
}

TMenuItem* TMenuItem::Item(int index) const {
    if (index < 0 || index >= Count()) throw EListError(u"List index out of bounds (%1)"_s.arg(index));
    return items_[size_t(index)];
}

int TMenuItem::IndexOf(const TMenuItem* item) const {
    const auto found = std::find(items_.begin(), items_.end(), item);
    return found == items_.end() ? -1 : int(found - items_.begin());
}

void TMenuItem::Insert(int index, TMenuItem* item) {
    // An index equal to Count is allowed and appends the item.
    if (index < 0 || index > Count()) throw EListError(u"List index out of bounds (%1)"_s.arg(index));
    if (item->parent_) throw EComponentError(u"The menu item %1 is in a menu already"_s.arg(item->Caption()));
    items_.insert(items_.begin() + index, item);
    // Must be set before Changed, which finds the menu through the parent.
    item->parent_ = this;
    item->Changed();
}

void TMenuItem::Remove(TMenuItem* item) {
    if (item->parent_ != this) return;
    std::erase(items_, item);
    // Called between the two steps: the list no longer holds the item, so a rebuilt menu leaves it
    // out, but the parent is still needed to reach the menu. The item itself isn't deleted.
    item->Changed();
    item->parent_ = nullptr;
}

// The destructor of each item removes it from items_, which is what ends the loop.
void TMenuItem::Clear() {
    while (!items_.empty()) delete items_.back();
}

// Looks only at direct children and ignores the key marks on both sides, so "Open" finds "&Open".
TMenuItem* TMenuItem::Find(QStringView caption) const {
    const QString wanted = RemoveKeyMarks(caption.toString());
    for (TMenuItem* item : items_)
        if (CompareTurkishIgnoringCase(RemoveKeyMarks(item->caption_), wanted) == 0) return item;
    return nullptr;
}

TComponent* TMenuItem::ParentComponent() const {
    // The root is an internal part of its menu, so items directly below it name the menu as their
    // parent.
    return parent_ && parent_->menu_ ? static_cast<TComponent*>(parent_->menu_) : parent_;
}

// The counterpart of ParentComponent: a menu stands for its root item. With any other parent the
// item is left outside all menus.
void TMenuItem::SetParentComponent(TComponent* parent) {
    if (parent_) parent_->Remove(this);
    if (auto* menu = dynamic_cast<TMenu*>(parent))
        menu->Items()->Add(this);
    else if (auto* item = dynamic_cast<TMenuItem*>(parent))
        item->Add(this);
}

TMenu::TMenu(TComponent* owner) : TComponent(owner) { root_.menu_ = this; }

void TMenu::SetImages(TImageList* images) {
    images_ = images;
    // Asks to be told when the image list is freed, so that Notification can clear the pointer
    // before it dangles.
    FreeNotification(images);
}

void TMenu::Notification(TComponent* component, Operation operation) {
    TComponent::Notification(component, operation);
    if (operation == Operation::Remove && component == images_) images_ = nullptr;
}

bool TMenu::PressShortCut(const QString& shortCut) {
    // Searches depth first and stops at the first match. A disabled or hidden item also shuts off
    // everything below it. It is a std::function because the lambda calls itself.
    const std::function<bool(TMenuItem&)> press = [&](TMenuItem& item) {
        if (!item.Enabled() || !item.Visible()) return false;
        if (SameName(item.ShortCut, shortCut)) {
            item.Click();
            return true;
        }
        return std::any_of(item.Items().begin(), item.Items().end(), [&](TMenuItem* below) { return press(*below); });
    };
    return press(root_);
}

void TMainMenu::ItemsChanged() {
    if (changed_) changed_();
}

void TPopupMenu::Popup(QPoint screenPoint) {
    // Runs before the menu is filled, so the handler can still show, hide or add items.
    OnPopup(this);
    auto* menu = new QMenu;
    menu->setAttribute(Qt::WA_DeleteOnClose);
    FillMenu(*menu, *Items(), Images());
    // An empty menu is never shown and so never closes, which means that WA_DeleteOnClose wouldn't
    // free it.
    if (menu->isEmpty())
        delete menu;
    else
        menu->popup(screenPoint);
}

namespace {

template <class Bar>
void Fill(Bar& bar, const TMenuItem& parent, TImageList* images) {
    bar.clear();
    // Clearing removes the actions but not the submenus made by addMenu, which would pile up as
    // children with every refill.
    qDeleteAll(bar.template findChildren<QMenu*>(QString(), Qt::FindDirectChildrenOnly));
    for (TMenuItem* item : parent.Items()) {
        if (!item->Visible()) continue;
        if (item->IsSeparator()) {
            bar.addSeparator();
            continue;
        }
        // An item is found again by its handle when it is clicked, since commands may have freed it.
        const qint32 handle = HandleOf(item);
        QAction* action;
        if (item->Count() == 0) {
            action = bar.addAction(item->Caption());
            QObject::connect(action, &QAction::triggered, [handle] {
                // Queued until the menu has closed, since the menu is freed while a dialog of the command is open.
                Queue([handle] {
                    if (auto* clicked = ObjectOf<TMenuItem>(handle)) Guarded([=] { clicked->Click(); });
                });
            });
        } else {
            QMenu* below = bar.addMenu(item->Caption());
            action = below->menuAction();
            // Submenus stay empty until they open. The item's OnClick runs first and can adjust
            // the entries, which are then read from the tree.
            QObject::connect(below, &QMenu::aboutToShow, [handle, below, pictures = HandleOf(images)] {
                auto* opened = ObjectOf<TMenuItem>(handle);
                if (!opened) return;
                Guarded([=] { opened->Click(); });
                // The image list is looked up by handle too, since it may be gone by the time the
                // submenu opens.
                FillMenu(*below, *opened, ObjectOf<TImageList>(pictures));
            });
        }
        action->setEnabled(item->Enabled());
        // Qt draws a check mark only for a checkable action, so an item that is checked must be
        // checkable even without AutoCheck or RadioItem.
        action->setCheckable(item->Checked() || item->AutoCheck || item->RadioItem);
        action->setChecked(item->Checked());
        // The shortcut is only shown here. The form itself finds the command that belongs to a key.
        if (!item->ShortCut.isEmpty()) {
            const QKeySequence keys(item->ShortCut, QKeySequence::PortableText);
            // Qt's menus show what follows a tab in the column for shortcuts.
            action->setText(item->Caption() + u'\t' + keys.toString(QKeySequence::NativeText));
        }
        if (const TBitmap* image = images ? images->Image(item->ImageIndex) : nullptr)
            action->setIcon(QIcon(QPixmap::fromImage(image->Image())));
    }
}

}  // namespace

void FillMenu(QMenu& menu, const TMenuItem& parent, TImageList* images) { Fill(menu, parent, images); }
void FillMenuBar(QMenuBar& bar, const TMainMenu& menu) { Fill(bar, *menu.Items(), menu.Images()); }

#include "moc_menu.cpp"
