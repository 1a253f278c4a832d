#pragma once

#include <new>

#include "platform/runtime/object.h"

class FormReader;

enum class Operation { Insert, Remove };

// A message of the suite: a number and two values. References travel as handles (platform/runtime/handles.h).
struct TMessage {
    int Msg = 0;
    qint64 WParam = 0;
    qint64 LParam = 0;
    qint64 Result = 0;
};

// Something with a name and an owner. Whoever owns a component frees it; whoever merely points at one
// asks for a notification and lets go when it is removed.
class TComponent : public TPersistent {
    Q_OBJECT
    Q_PROPERTY(QString Name READ Name WRITE SetName)
    Q_PROPERTY(qint64 Tag MEMBER Tag)

public:
    using OwnerType = TComponent;  // what a registered class is created with

    explicit TComponent(TComponent* owner = nullptr);
    ~TComponent() override;

    const QString& Name() const { return name_; }
    // Raises EComponentError when the owner has another component of that name, or it is no identifier.
    void SetName(const QString& name);
    qint64 Tag = 0;

    TComponent* Owner() const { return owner_; }
    int ComponentCount() const { return int(components_.size()); }
    TComponent* Component(int index) const;             // in the order of creation; raises EListError
    int ComponentIndex() const;                         // -1 without an owner
    TComponent* FindComponent(QStringView name) const;  // among the owned ones; case does not count
    void InsertComponent(TComponent* component);
    void RemoveComponent(TComponent* component);

    // Makes this component hear of the end of the other, whoever owns it.
    void FreeNotification(TComponent* other);
    void RemoveFreeNotification(TComponent* other);

    // Being read from a form resource; ends with Loaded().
    bool IsLoading() const { return loading_; }
    bool IsDestroying() const { return destroying_; }
    // Whether its methods may still be called as handlers.
    bool CanHandleEvents() const { return !destructionBegan_; }

    // What holds it on screen or in a menu, where there is such a thing: form resources nest components by it.
    virtual TComponent* ParentComponent() const { return nullptr; }
    virtual void SetParentComponent(TComponent*) {}
    // Those that it holds, in the order in which they are written.
    virtual std::vector<TComponent*> ChildComponents() const;
    // What resources keep of it beside the published properties, as lists: the widths of a grid's columns.
    using ListProperty = std::pair<QString, std::vector<Variant>>;
    virtual std::vector<ListProperty> ListProperties() const { return {}; }
    virtual bool SetListProperty(QStringView /*name*/, const std::vector<Variant>& /*values*/) { return false; }

    // Sends a message now, or puts it at the end of the event queue. Posting works in any thread; what is
    // posted to a component that is gone by then vanishes.
    qint64 Perform(int message, qint64 wParam = 0, qint64 lParam = 0);
    void Post(int message, qint64 wParam = 0, qint64 lParam = 0);
    // Answers the messages that it knows and hands the others to the inherited one.
    virtual void WndProc(TMessage&) {}

    // The two moments in which the whole object is there, most derived class included: when the constructors
    // are through (see CreateComponent), and before the first destructor runs, by whichever way it is deleted.
    virtual void AfterConstruction() {}
    virtual void BeforeDestruction() {}
    void operator delete(TComponent* component, std::destroying_delete_t);

protected:
    friend class FormReader;

    // Has the reader build what the resource of its class says; an override may set the reader up first.
    virtual void ReadState(FormReader& reader);
    // Called when all components of the resource have their properties.
    virtual void Loaded() { loading_ = false; }
    // An owned component came or went, or one that was asked about goes. Called in the destructor of the
    // other: use its address only.
    virtual void Notification(TComponent* component, Operation operation);

private:
    void BeginDestruction();

    QString name_;
    TComponent* owner_ = nullptr;
    std::vector<TComponent*> components_;
    std::vector<TComponent*> listeners_;  // told when this one goes
    std::vector<TComponent*> watched_;    // those that have this one among their listeners
    bool loading_ = false;
    bool destroying_ = false;
    bool destructionBegan_ = false;
};

// How components are made that build themselves from a resource (forms, data modules, frames): these read it,
// and run their OnCreate, when the object is whole. Other components may as well be made with new.
template <class T, class... Args>
T* CreateComponent(Args&&... args) {
    auto component = std::make_unique<T>(std::forward<Args>(args)...);
    component->AfterConstruction();
    return component.release();
}
