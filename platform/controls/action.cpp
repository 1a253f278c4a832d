/*
 * Carries one command and its state to the clients that show it. A property that really changes
 * leads to Changed, which calls the linked listeners. A key runs from PressShortCut through
 * Execute to OnExecute.
 */
#include "platform/controls/action.h"

#include "platform/controls/image_list.h"

namespace {
const ClassRegistration<TAction> action;
const ClassRegistration<TActionList> actionList;
}  // namespace

void TAction::Execute() {
    // OnUpdate may still switch enabled_, so it has to run before the test.
    Update();
    if (enabled_) OnExecute(this);
}

void TAction::Changed() {
    // Loops over a copy, because a listener may link or unlink clients and so alter listeners_.
    const auto listeners = listeners_;
    for (const auto& [client, listener] : listeners) listener(*this);
}

void TAction::Link(const TComponent* client, Listener listener) {
    listener(*this);
    listeners_.emplace_back(client, std::move(listener));
}

void TAction::Unlink(const TComponent* client) {
    std::erase_if(listeners_, [=](const auto& entry) { return entry.first == client; });
}

TComponent* TAction::ParentComponent() const { return list_; }
void TAction::SetParentComponent(TComponent* parent) { list_ = dynamic_cast<TActionList*>(parent); }

void TActionList::SetImages(TImageList* images) {
    images_ = images;
    FreeNotification(images);
}

void TActionList::Update() {
    for (TComponent* component : ChildComponents()) static_cast<TAction*>(component)->Update();
}

bool TActionList::PressShortCut(const QString& shortCut) {
    for (TComponent* component : ChildComponents()) {
        auto& action = static_cast<TAction&>(*component);
        if (!SameName(action.ShortCut(), shortCut)) continue;
        // The first match ends the search and counts as handled, even if it is disabled and runs
        // nothing.
        action.Execute();
        return true;
    }
    return false;
}

void TActionList::Notification(TComponent* component, Operation operation) {
    TComponent::Notification(component, operation);
    if (operation == Operation::Remove && component == images_) images_ = nullptr;
}

#include "moc_action.cpp"
