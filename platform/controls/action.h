#pragma once

#include "platform/components/component.h"

class TActionList;

// One command behind several buttons and menu items, which show its caption, hint and state.
class TAction : public TComponent {
    Q_OBJECT
    Q_PROPERTY(QString Caption READ Caption WRITE SetCaption)
    Q_PROPERTY(QString Hint READ Hint WRITE SetHint)
    Q_PROPERTY(QString ShortCut READ ShortCut WRITE SetShortCut)
    Q_PROPERTY(int ImageIndex READ ImageIndex WRITE SetImageIndex)
    Q_PROPERTY(bool Enabled READ Enabled WRITE SetEnabled)
    Q_PROPERTY(bool Visible READ Visible WRITE SetVisible)
    Q_PROPERTY(bool Checked READ Checked WRITE SetChecked)
    Q_PROPERTY(TNotifyEvent OnExecute MEMBER OnExecute)
    Q_PROPERTY(TNotifyEvent OnUpdate MEMBER OnUpdate)

public:
    explicit TAction(TComponent* owner = nullptr) : TComponent(owner) {}

    const QString& Caption() const { return caption_; }
    void SetCaption(const QString& caption) { Change(caption_, caption); }
    const QString& Hint() const { return hint_; }
    void SetHint(const QString& hint) { Change(hint_, hint); }
    const QString& ShortCut() const { return shortCut_; }  // "Ctrl+S"
    void SetShortCut(const QString& shortCut) { Change(shortCut_, shortCut); }
    int ImageIndex() const { return imageIndex_; }
    void SetImageIndex(int index) { Change(imageIndex_, index); }
    bool Enabled() const { return enabled_; }
    void SetEnabled(bool enabled) { Change(enabled_, enabled); }
    bool Visible() const { return visible_; }
    void SetVisible(bool visible) { Change(visible_, visible); }
    bool Checked() const { return checked_; }
    void SetChecked(bool checked) { Change(checked_, checked); }

    TActionList* ActionList() const { return list_; }
    TComponent* ParentComponent() const override;
    void SetParentComponent(TComponent* parent) override;

    void Execute();  // nothing while it is disabled
    void Update() { OnUpdate(this); }

    // Who shows it hears of every change, and at once.
    using Listener = std::function<void(TAction&)>;
    void Link(const TComponent* client, Listener listener);
    void Unlink(const TComponent* client);

    // The first is for what it does, the second is asked again and again whether it may.
    TNotifyEvent OnExecute, OnUpdate;

private:
    template <class T>
    void Change(T& property, const T& value) {
        if (property == value) return;
        property = value;
        Changed();
    }
    void Changed();

    QString caption_, hint_, shortCut_;
    int imageIndex_ = -1;
    bool enabled_ = true;
    bool visible_ = true;
    bool checked_ = false;
    TActionList* list_ = nullptr;
    std::vector<std::pair<const TComponent*, Listener>> listeners_;
};

class TImageList;

class TActionList : public TComponent {
    Q_OBJECT
    Q_PROPERTY(TImageList* Images READ Images WRITE SetImages)

public:
    explicit TActionList(TComponent* owner = nullptr) : TComponent(owner) {}

    TImageList* Images() const { return images_; }
    void SetImages(TImageList* images);
    // Lets every action say whether it may run now.
    void Update();
    // Runs the one that has this key; false when there is none.
    bool PressShortCut(const QString& shortCut);

protected:
    void Notification(TComponent* component, Operation operation) override;

private:
    TImageList* images_ = nullptr;
};
