#pragma once

#include <new>

#include "platform/runtime/object.h"

class FormReader;

enum class Operation { Insert, Remove };

// A message to a component: a number and two values. Objects are passed as handles (platform/runtime/handles.h).
struct TMessage {
    int Msg = 0;
    qint64 WParam = 0;
    qint64 LParam = 0;
    qint64 Result = 0;
};

// An object with a name and an owner; the owner frees it. Another component that only points to it calls
// FreeNotification, and clears its pointer when Notification reports the removal.
class TComponent : public TPersistent {
    Q_OBJECT
    Q_PROPERTY(QString Name READ Name WRITE SetName)
    Q_PROPERTY(qint64 Tag MEMBER Tag)

public:
    using OwnerType = TComponent;  // the type of the owner that ClassRegistry passes to the constructor

    explicit TComponent(TComponent* owner = nullptr);
    ~TComponent() override;

    const QString& Name() const { return name_; }
    // Raises EComponentError when the owner has another component of that name, or when the name is no identifier.
    void SetName(const QString& name);
    qint64 Tag = 0;

    TComponent* Owner() const { return owner_; }
    int ComponentCount() const { return int(components_.size()); }
    TComponent* Component(int index) const;             // in the order of creation; raises EListError
    int ComponentIndex() const;                         // -1 without an owner
    TComponent* FindComponent(QStringView name) const;  // searches the owned components, ignoring case
    void InsertComponent(TComponent* component);
    void RemoveComponent(TComponent* component);

    // Asks for a call of Notification when `other` is destroyed, whoever owns it.
    void FreeNotification(TComponent* other);
    void RemoveFreeNotification(TComponent* other);

    // Whether the component is being read from a form resource. Loaded() ends this state.
    bool IsLoading() const { return loading_; }
    bool IsDestroying() const { return destroying_; }
    // Whether events may still call this component's methods.
    bool CanHandleEvents() const { return !destructionBegan_; }

    // The component that contains this one on screen or in a menu, if any. Form resources nest components by it.
    virtual TComponent* ParentComponent() const { return nullptr; }
    virtual void SetParentComponent(TComponent*) {}
    // The components that this one contains, in the order in which a resource lists them.
    virtual std::vector<TComponent*> ChildComponents() const;
    // Lists that a resource stores beside the published properties, such as the widths of a grid's columns.
    using ListProperty = std::pair<QString, std::vector<Variant>>;
    virtual std::vector<ListProperty> ListProperties() const { return {}; }
    virtual bool SetListProperty(QStringView /*name*/, const std::vector<Variant>& /*values*/) { return false; }

    // Perform sends a message now, Post puts it at the end of the event queue. Post works in any thread; a posted
    // message is dropped if the component no longer exists by then.
    qint64 Perform(int message, qint64 wParam = 0, qint64 lParam = 0);
    void Post(int message, qint64 wParam = 0, qint64 lParam = 0);
    // Answers messages. An override passes those that it doesn't handle to the inherited method.
    virtual void WndProc(TMessage&) {}

    // AfterConstruction is called when all constructors have run (see CreateComponent), BeforeDestruction before the
    // first destructor runs, however the object is deleted. In both, the most derived class still exists.
    virtual void AfterConstruction() {}
    virtual void BeforeDestruction() {}
    void operator delete(TComponent* component, std::destroying_delete_t);

protected:
    friend class FormReader;

    // Lets `reader` build what the resource of this class describes. An override may configure the reader first.
    virtual void ReadState(FormReader& reader);
    // Called when all components of the resource have their properties.
    virtual void Loaded() { loading_ = false; }
    // Called when an owned component is added or removed, and when a component that was passed to FreeNotification is
    // destroyed. `component` may be in its destructor by then: use only its address.
    virtual void Notification(TComponent* component, Operation operation);

private:
    void BeginDestruction();

    QString name_;
    TComponent* owner_ = nullptr;
    std::vector<TComponent*> components_;
    std::vector<TComponent*> listeners_;  // components to notify when this one is destroyed
    std::vector<TComponent*> watched_;    // components that have this one among their `listeners_`
    bool loading_ = false;
    bool destroying_ = false;
    bool destructionBegan_ = false;
};

// Creates a component that builds itself from a resource: a form, a data module or a frame. These read the resource and
// run their OnCreate when the object is completely constructed. Other components can also be created with new.
template <class T, class... Args>
T* CreateComponent(Args&&... args) {
    auto component = std::make_unique<T>(std::forward<Args>(args)...);
    component->AfterConstruction();
    return component.release();
}
