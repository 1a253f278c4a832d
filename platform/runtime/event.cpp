#include "platform/runtime/event.h"

const QString& EventBase::HandlerName() const {
    static const QString none;
    return handler_ ? handler_->name : none;
}

#include "moc_event.cpp"
