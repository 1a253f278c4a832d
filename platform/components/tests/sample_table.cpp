/*
 * Setting the state to tsBrowse fires AfterOpen, except during loading, when Loaded makes up for
 * it.
 */
#include "platform/components/tests/sample_table.h"

namespace {
const ClassRegistration<TSampleTable> registration;
}

void TSampleTable::SetState(TState state) {
    state_ = state;
    if (!IsLoading() && state == TState::tsBrowse) AfterOpen(this);
}

void TSampleTable::Loaded() {
    TComponent::Loaded();
    SetState(state_);
}

#include "moc_sample_table.cpp"
