/*
 * Passes the state and events of a data set on to the attached links and to the source's own
 * handlers. The source keeps a copy of the state, which is Inactive while it is disabled or has no
 * data set, and reports only differences from it. Each link reduces that state to two flags,
 * active and editing, and calls its virtual methods when they change.
 */
#include "platform/data/data_source.h"

#include <algorithm>

namespace {
const ClassRegistration<TDataSource> registration;
}

TDataSource::~TDataSource() {
    // Cleared first, so that detaching the links and the data set runs no handler on a
    // half-destroyed source.
    OnStateChange.Clear();
    OnDataChange.Clear();
    while (!links_.empty()) links_.back()->SetDataSource(nullptr);
    SetDataSet(nullptr);
}

void TDataSource::SetDataSet(TDataSet* dataSet) {
    if (dataSet == dataSet_) return;
    if (dataSet_) {
        std::erase(dataSet_->sources_, this);
        RemoveFreeNotification(dataSet_);
    }
    // Controls and handlers must see the old data set close before the new one opens.
    dataSet_ = nullptr;
    // UpdateState ignores equal states. Without this call, replacing one browsing data set by
    // another would go unnoticed.
    UpdateState();
    dataSet_ = dataSet;
    if (!dataSet) return;
    dataSet->sources_.push_back(this);
    FreeNotification(dataSet);
    UpdateState();
}

void TDataSource::SetEnabled(bool enabled) {
    enabled_ = enabled;
    UpdateState();
}

void TDataSource::Edit() {
    // Browse can only have come from a data set, so dataSet_ is not null here.
    if (AutoEdit && state_ == TDataSetState::Browse) dataSet_->Edit();
}

void TDataSource::Notification(TComponent* component, Operation operation) {
    TComponent::Notification(component, operation);
    if (operation != Operation::Remove || component != dataSet_) return;
    dataSet_ = nullptr;
    UpdateState();
}

void TDataSource::UpdateState() {
    const TDataSetState state = enabled_ && dataSet_ ? dataSet_->State() : TDataSetState::Inactive;
    if (state == state_) return;
    // Stored before anyone is told, so links and handlers that ask for State() get the new one.
    const TDataSetState before = std::exchange(state_, state);
    NotifyLinks(DataEvent::StateChange, nullptr);
    OnStateChange(this);
    if (before == TDataSetState::Inactive) OnDataChange(this, nullptr);
}

void TDataSource::HandleEvent(DataEvent event, TField* field) {
    // Handled ahead of the Inactive check, since this event is how an inactive source learns that
    // its data set has opened.
    if (event == DataEvent::StateChange) return UpdateState();
    if (state_ == TDataSetState::Inactive) return;
    NotifyLinks(event, field);
    event == DataEvent::UpdateRecord ? OnUpdateData(this) : OnDataChange(this, field);
}

void TDataSource::NotifyLinks(DataEvent event, TField* field) {
    // An event handler may delete a control, and its link with it.
    const std::vector<TDataLink*> links = links_;
    // Pointers from the copy are only compared until they are found in links_, so a deleted link
    // is never called. Links added meanwhile are not called for this event.
    for (TDataLink* link : links)
        if (std::ranges::find(links_, link) != links_.end()) link->HandleEvent(event, field);
}

TDataLink::~TDataLink() {
    // UpdateState is not called, as the overrides of a derived link are already gone at this
    // point.
    if (source_) std::erase(source_->links_, this);
}

void TDataLink::SetDataSource(TDataSource* source) {
    if (source == source_) return;
    if (source_) std::erase(source_->links_, this);
    source_ = source;
    if (source_) source_->links_.push_back(this);
    UpdateState();
}

void TDataLink::SetReadOnly(bool readOnly) {
    readOnly_ = readOnly;
    UpdateState();
}

// The new state comes back through the source's events and sets editing_ before the return. The
// result is also true if editing had already begun.
bool TDataLink::Edit() {
    if (!readOnly_ && source_) source_->Edit();
    return editing_;
}

void TDataLink::HandleEvent(DataEvent event, TField* field) {
    switch (event) {
        case DataEvent::StateChange: return UpdateState();
        case DataEvent::UpdateRecord: return UpdateData();
        default: return DataChanged(field);
    }
}

void TDataLink::UpdateState() {
    const TDataSetState state = source_ ? source_->State() : TDataSetState::Inactive;
    const bool active = state != TDataSetState::Inactive;
    const bool editing = !readOnly_ && (state == TDataSetState::Edit || state == TDataSetState::Insert);
    // Both flags are stored before either method is called, so overrides see a consistent pair.
    // Going from Inactive to Insert calls both, from Browse to Edit only EditingChanged, and from
    // Edit to Insert neither.
    const bool activeChanged = active != std::exchange(active_, active);
    const bool editingChanged = editing != std::exchange(editing_, editing);
    if (activeChanged) ActiveChanged();
    if (editingChanged) EditingChanged();
}

#include "moc_data_source.cpp"
