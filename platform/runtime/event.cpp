/*
 * Reads and replaces handler names; an event without a handler returns a shared empty string.
 */
#include "platform/runtime/event.h"

const QString& EventBase::HandlerName() const {
    static const QString none;
    return handler_ ? handler_->name : none;
}

void EventBase::SetHandlerName(const QString& name) { handler_ = std::make_shared<Handler>(name); }

#include "moc_event.cpp"
