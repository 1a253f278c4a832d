/*
 * Opens and closes a table, tracks its state and passes events to the connected data sources.
 * SetActive runs InternalOpen or InternalClose of the derived class, and SetState and Notify carry
 * each change through sources_ to the controls. fields_ holds plain pointers taken from fieldSet_,
 * so CreateFields and DestroyFields change both together.
 */
#include "platform/data/dataset.h"

#include <algorithm>

#include "platform/data/data_source.h"
#include "platform/data/field_set.h"
#include "platform/runtime/exceptions.h"

TDataSet::TDataSet(TComponent* owner) : TComponent(owner) {}

// The controls must stop using the fields before these are deleted.
TDataSet::~TDataSet() {
    // The list is emptied first, so the loop runs over a copy that no source can change, and
    // DestroyFields then finds no sources.
    for (TDataSource* source : std::exchange(sources_, {})) source->Notification(this, Operation::Remove);
    DestroyFields();
}

void TDataSet::SetActive(bool active) {
    if (IsLoading()) {
        openWhenLoaded_ = active;
        return;
    }
    if (active == Active()) return;
    if (active) {
        DoBeforeOpen();
        try {
            InternalOpen();
        } catch (...) {
            // InternalOpen may fail halfway, so InternalClose must cope with a partly opened data
            // set. The state is still Inactive here.
            InternalClose();
            DestroyFields();
            throw;
        }
        SetState(TDataSetState::Browse);
        DoAfterOpen();
    } else {
        DoBeforeClose();
        // Sources hear of the closing while the fields still exist.
        SetState(TDataSetState::Inactive);
        InternalClose();
        DestroyFields();
        DoAfterClose();
    }
}

void TDataSet::Loaded() {
    TComponent::Loaded();
    if (std::exchange(openWhenLoaded_, false)) SetActive(true);
}

void TDataSet::Edit() {
    if (state_ == TDataSetState::Edit || state_ == TDataSetState::Insert) return;
    if (IsEmpty()) return Insert();
    CheckBrowseMode();
    if (!CanModify()) throw EDatabaseError(u"Cannot modify a read-only dataset"_s);
    // Reset before the state changes, because a handler of StateChange may already change a field
    // and set the flag again.
    SetModified(false);
    SetState(TDataSetState::Edit);
}

void TDataSet::CheckBrowseMode() {
    if (state_ != TDataSetState::Edit && state_ != TDataSetState::Insert) return;
    // Typed text that reaches a field here can set modified_, which decides between Post and
    // Cancel below.
    UpdateRecord();
    modified_ ? Post() : Cancel();
}

void TDataSet::UpdateRecord() { Notify(DataEvent::UpdateRecord); }

TField* TDataSet::Field(int index) const {
    if (index < 0 || index >= FieldCount()) throw EListError(u"List index out of bounds (%1)"_s.arg(index));
    return fields_[size_t(index)];
}

TField* TDataSet::FindField(QStringView name) const { return fieldSet_ ? fieldSet_->Find(name) : nullptr; }

TField* TDataSet::FieldByName(QStringView name) const {
    if (TField* field = FindField(name)) return field;
    throw EDatabaseError(u"Field '%1' not found"_s.arg(name.toString()));
}

void TDataSet::CreateFields() {
    DestroyFields();
    fieldSet_ = FieldSet::Obtain(*this, FieldDefs);
    fields_ = fieldSet_->Fields();
}

void TDataSet::DestroyFields() {
    fields_.clear();
    // Unless the set is kept for later, it is deleted with this local pointer.
    std::unique_ptr<FieldSet> set = std::move(fieldSet_);
    if (set && !Owner() && sources_.empty()) FieldSet::KeepForLater(std::move(set));
}

void TDataSet::SetState(TDataSetState state) {
    if (state == state_) return;
    state_ = state;
    Notify(DataEvent::StateChange);
}

void TDataSet::Notify(DataEvent event, TField* field) {
    if (event == DataEvent::FieldChange) modified_ = true;
    // An event handler may disconnect a source.
    const std::vector<TDataSource*> sources = sources_;
    for (TDataSource* source : sources)
        if (std::ranges::find(sources_, source) != sources_.end()) source->HandleEvent(event, field);
}

#include "moc_dataset.cpp"
