#pragma once

#include "platform/runtime/object.h"

class TComponent;

enum class Operation { Insert, Remove };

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
    TComponent* Component(int index) const;  // in the order of creation; raises EListError
    int ComponentIndex() const;              // -1 without an owner
    TComponent* FindComponent(QStringView name) const;  // among the owned ones; case does not count
    void InsertComponent(TComponent* component);
    void RemoveComponent(TComponent* component);

    // Makes this component hear of the end of the other, whoever owns it.
    void FreeNotification(TComponent* other);
    void RemoveFreeNotification(TComponent* other);

    // Being read from a form resource; ends with Loaded().
    bool IsLoading() const { return loading_; }
    bool IsDestroying() const { return destroying_; }

    // What holds it on screen or in a menu, where there is such a thing: form resources nest components by it.
    virtual TComponent* ParentComponent() const { return nullptr; }
    virtual void SetParentComponent(TComponent*) {}

protected:
    // Called when all components of the resource have their properties.
    virtual void Loaded() { loading_ = false; }
    // An owned component came or went, or one that was asked about goes. Called in the destructor of the
    // other: use its address only.
    virtual void Notification(TComponent* component, Operation operation);
    // Derived classes whose destruction calls their own handlers say so first, while they are still whole.
    void BeginDestruction();

private:
    friend class FormReader;

    QString name_;
    TComponent* owner_ = nullptr;
    std::vector<TComponent*> components_;
    std::vector<TComponent*> listeners_;  // told when this one goes
    std::vector<TComponent*> watched_;    // those that have this one among their listeners
    bool loading_ = false;
    bool destroying_ = false;
};
