#pragma once

#include "platform/components/component.h"

class QPoint;
class TImageList;
class TMenu;

// A command in a menu. If it has items of its own, these open as a menu beside it.
class TMenuItem : public TComponent {
    Q_OBJECT
    Q_PROPERTY(QString Caption READ Caption WRITE SetCaption)
    Q_PROPERTY(QString Hint MEMBER Hint)
    Q_PROPERTY(QString ShortCut MEMBER ShortCut)
    Q_PROPERTY(int ImageIndex MEMBER ImageIndex)
    Q_PROPERTY(bool Enabled READ Enabled WRITE SetEnabled)
    Q_PROPERTY(bool Visible READ Visible WRITE SetVisible)
    Q_PROPERTY(bool Checked READ Checked WRITE SetChecked)
    Q_PROPERTY(bool AutoCheck MEMBER AutoCheck)
    Q_PROPERTY(bool RadioItem MEMBER RadioItem)
    Q_PROPERTY(TNotifyEvent OnClick MEMBER OnClick)

public:
    explicit TMenuItem(TComponent* owner = nullptr) : TComponent(owner) {}
    ~TMenuItem() override;

    // "&" marks the letter that chooses the item. The caption "-" makes a line between other items.
    const QString& Caption() const { return caption_; }
    void SetCaption(const QString& caption);
    bool IsSeparator() const { return caption_ == u"-"; }
    QString Hint;
    QString ShortCut;  // "Ctrl+S"; the order is Ctrl, Alt, Shift
    int ImageIndex = -1;
    bool Enabled() const { return enabled_; }
    void SetEnabled(bool enabled);
    bool Visible() const { return visible_; }
    void SetVisible(bool visible);
    bool Checked() const { return checked_; }
    // Of the radio items in one menu, only one is checked.
    void SetChecked(bool checked);
    bool AutoCheck = false;  // a click changes Checked before it fires OnClick
    bool RadioItem = false;

    // Does the same as a click by the user: nothing happens while the item is disabled.
    void Click();
    TNotifyEvent OnClick;

    int Count() const { return int(items_.size()); }
    TMenuItem* Item(int index) const;  // raises EListError
    const std::vector<TMenuItem*>& Items() const { return items_; }
    int IndexOf(const TMenuItem* item) const;  // -1 for none
    void Add(TMenuItem* item) { Insert(Count(), item); }
    void Insert(int index, TMenuItem* item);
    void Remove(TMenuItem* item);  // doesn't free the item
    void Clear();                  // frees all items
    // Finds an item directly below this one by its caption, with or without the "&" marks.
    TMenuItem* Find(QStringView caption) const;
    TMenuItem* Parent() const { return parent_; }

    // For an item on the first level this is the menu.
    TComponent* ParentComponent() const override;
    void SetParentComponent(TComponent* parent) override;
    std::vector<TComponent*> ChildComponents() const override { return {items_.begin(), items_.end()}; }

private:
    friend class TMenu;

    void Changed();

    QString caption_;
    bool enabled_ = true;
    bool visible_ = true;
    bool checked_ = false;
    TMenuItem* parent_ = nullptr;
    TMenu* menu_ = nullptr;  // set only in the root item of a menu
    std::vector<TMenuItem*> items_;
};

class TMenu : public TComponent {
    Q_OBJECT
    Q_PROPERTY(TImageList* Images READ Images WRITE SetImages)

public:
    TMenuItem* Items() { return &root_; }
    const TMenuItem* Items() const { return &root_; }
    TImageList* Images() const { return images_; }
    void SetImages(TImageList* images);

    // Clicks the item that has this shortcut. Returns false when there is none.
    bool PressShortCut(const QString& shortCut);
    std::vector<TComponent*> ChildComponents() const override { return root_.ChildComponents(); }

protected:
    friend class TMenuItem;

    explicit TMenu(TComponent* owner);
    // Called when an item on the first level was added, removed or changed.
    virtual void ItemsChanged() {}
    void Notification(TComponent* component, Operation operation) override;

private:
    TMenuItem root_;
    TImageList* images_ = nullptr;
};

// The menu of a form: see TForm::Menu.
class TMainMenu : public TMenu {
    Q_OBJECT

public:
    explicit TMainMenu(TComponent* owner = nullptr) : TMenu(owner) {}

protected:
    void ItemsChanged() override;

private:
    friend class TForm;
    std::function<void()> changed_;
};

class TPopupMenu : public TMenu {
    Q_OBJECT
    Q_PROPERTY(bool AutoPopup MEMBER AutoPopup)
    Q_PROPERTY(TNotifyEvent OnPopup MEMBER OnPopup)

public:
    explicit TPopupMenu(TComponent* owner = nullptr) : TMenu(owner) {}

    bool AutoPopup = true;                 // opens on a right click
    TComponent* PopupComponent = nullptr;  // the component for which the menu was opened
    // Called before the menu opens, so that a handler can enable, hide and rename items.
    TNotifyEvent OnPopup;

    void Popup(QPoint screenPoint);
};
