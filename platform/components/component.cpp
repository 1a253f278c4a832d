/*
 * Maintains who owns a component, who wants to hear of its end, and the order in which it is taken
 * apart. An owner lists its components and deletes them with itself. listeners_ and watched_
 * mirror each other across two components, so whichever is destroyed first can remove itself from
 * the other. Deleting a component calls BeforeDestruction, notifies the listeners, and then runs
 * the destructors, the last of which deletes the owned components and leaves the owner.
 */
#include "platform/components/component.h"

#include <algorithm>

#include "platform/components/form_reader.h"
#include "platform/components/guarded.h"
#include "platform/components/messages.h"
#include "platform/runtime/exceptions.h"
#include "platform/runtime/handles.h"

namespace {

const ClassRegistration<TComponent> registration;

// Searches from the end, since components that were added last are usually removed first.
void RemoveFrom(std::vector<TComponent*>& list, TComponent* component) {
    const auto found = std::find(list.rbegin(), list.rend(), component);
    // The base of a reverse iterator is the element after the one it refers to. If B is found in
    // A, B, C, found.base() is C, and one step further gives B.
    if (found != list.rend()) list.erase(std::next(found).base());
}

// Only the digits 0 to 9 are barred from the start, and letters of any alphabet are allowed: Ad_1
// passes, 1Ad and Ad-1 don't.
bool IsIdentifier(QStringView name) {
    if (name.isEmpty() || (name[0] >= u'0' && name[0] <= u'9')) return false;
    return std::all_of(name.begin(), name.end(), [](QChar c) { return c.isLetterOrNumber() || c == u'_'; });
}

}  // namespace

TComponent::TComponent(TComponent* owner) {
    if (owner) owner->InsertComponent(this);
}

// A destroying delete gets the object while it is still whole, so BeforeDestruction reaches the
// override of the most derived class. In return it has to run the destructor and free the memory
// itself.
void TComponent::operator delete(TComponent* component, std::destroying_delete_t) {
    component->destroying_ = true;
    Guarded([&] { component->BeforeDestruction(); });
    component->BeginDestruction();
    // The start of the complete object may differ from `component`. It has to be found now, since
    // the cast needs a living object.
    void* const memory = dynamic_cast<void*>(component);
    component->~TComponent();
    ::operator delete(memory);
}

TComponent::~TComponent() {
    // Needed for components that aren't destroyed by delete, such as one on the stack. After
    // operator delete the listeners have already been told, and the list is normally empty.
    BeginDestruction();
    // Last in, first out: later components may refer to earlier ones.
    while (!components_.empty()) delete components_.back();
    for (TComponent* other : watched_) RemoveFrom(other->listeners_, this);
    // Also takes this component off the owner's list, which is what lets the owner's loop above
    // finish.
    if (owner_) owner_->RemoveComponent(this);
}

void TComponent::BeginDestruction() {
    destroying_ = destructionBegan_ = true;
    // Both entries are removed before the call, and the list is read anew each time, because
    // Notification may itself cancel notifications or delete other listeners.
    while (!listeners_.empty()) {
        TComponent* listener = listeners_.back();
        listeners_.pop_back();
        RemoveFrom(listener->watched_, this);
        listener->Notification(this, Operation::Remove);
    }
}

void TComponent::SetName(const QString& name) {
    if (name == name_) return;
    if (!name.isEmpty() && !IsIdentifier(name))
        throw EComponentError(u"'%1' is not a valid component name"_s.arg(name));
    if (owner_ && !name.isEmpty()) {
        // The search ignores case, so changing edit1 to Edit1 finds the component itself, which is
        // allowed.
        const TComponent* other = owner_->FindComponent(name);
        if (other && other != this) throw EComponentError(u"A component named %1 already exists"_s.arg(name));
    }
    name_ = name;
}

TComponent* TComponent::Component(int index) const {
    if (index < 0 || index >= ComponentCount()) throw EListError(u"List index out of bounds (%1)"_s.arg(index));
    return components_[size_t(index)];
}

int TComponent::ComponentIndex() const {
    if (!owner_) return -1;
    const auto& all = owner_->components_;
    return int(std::find(all.begin(), all.end(), this) - all.begin());
}

TComponent* TComponent::FindComponent(QStringView name) const {
    // Any number of components may be unnamed. InsertComponent relies on this to accept them
    // without reporting a duplicate.
    if (name.isEmpty()) return nullptr;
    for (TComponent* component : components_)
        if (SameName(component->name_, name)) return component;
    return nullptr;
}

void TComponent::InsertComponent(TComponent* component) {
    if (component->owner_ == this) return;
    // Checked before the component leaves its old owner, so that a clash changes nothing.
    if (FindComponent(component->name_))
        throw EComponentError(u"A component named %1 already exists"_s.arg(component->name_));
    if (component->owner_) component->owner_->RemoveComponent(component);
    components_.push_back(component);
    component->owner_ = this;
    // When the constructor of TComponent calls this, the derived parts of the component don't
    // exist yet.
    Notification(component, Operation::Insert);
}

void TComponent::RemoveComponent(TComponent* component) {
    if (component->owner_ != this) return;
    // Sent while the component is still in the list. It isn't deleted here, so without a new owner
    // the caller has to free it.
    Notification(component, Operation::Remove);
    component->owner_ = nullptr;
    RemoveFrom(components_, component);
}

void TComponent::FreeNotification(TComponent* other) {
    // One entry per pair is enough; repeated calls still lead to a single notification.
    if (!other || std::find(watched_.begin(), watched_.end(), other) != watched_.end()) return;
    watched_.push_back(other);
    other->listeners_.push_back(this);
}

void TComponent::RemoveFreeNotification(TComponent* other) {
    if (!other) return;
    RemoveFrom(watched_, other);
    RemoveFrom(other->listeners_, this);
}

void TComponent::Notification(TComponent*, Operation) {}

void TComponent::ReadState(FormReader& reader) { reader.Read(*this); }

std::vector<TComponent*> TComponent::ChildComponents() const {
    std::vector<TComponent*> children;
    // The parent and the owner can differ: a button in a panel is often owned by the form. So the
    // search covers the components beside this one, then its own.
    const auto add = [&](const TComponent& owner) {
        std::copy_if(owner.components_.begin(), owner.components_.end(), std::back_inserter(children),
                     [this](TComponent* component) { return component->ParentComponent() == this; });
    };
    if (owner_) add(*owner_);
    add(*this);
    return children;
}

// Result stays 0 if no WndProc sets it.
qint64 TComponent::Perform(int message, qint64 wParam, qint64 lParam) {
    TMessage call{message, wParam, lParam};
    WndProc(call);
    return call.Result;
}

void TComponent::Post(int message, qint64 wParam, qint64 lParam) { PostTo(HandleOf(this), message, wParam, lParam); }

#include "moc_component.cpp"
