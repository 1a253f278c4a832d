#pragma once

#include <functional>

#include "platform/runtime/text.h"

class TObject;

// A published event of a component: holds one handler and the name it was bound by.
// Calling an empty event does nothing; what the handler raises reaches whoever fires the event.
template <class... Args>
class Event {
public:
    using Function = std::function<void(Args...)>;

    Event() = default;
    template <class F>
        requires std::is_invocable_v<F, Args...>
    Event(F handler, QString handlerName = {}) : handler_(std::move(handler)), name_(std::move(handlerName)) {}
    // Binds a method: Event(this, &TMyForm::SaveClick, "SaveClick").
    template <class Object, class Base>
    Event(Object* object, void (Base::*method)(Args...), QString handlerName = {})
        : handler_([object, method](Args... args) { (object->*method)(args...); }), name_(std::move(handlerName)) {}

    explicit operator bool() const { return bool(handler_); }
    void operator()(Args... args) const {
        // A copy: a handler may replace or clear the event that is calling it.
        if (const Function handler = handler_) handler(args...);
    }
    const QString& HandlerName() const { return name_; }
    void Clear() { *this = Event(); }

    // Handlers cannot be compared: as a property, an event always takes the new one.
    friend bool operator==(const Event&, const Event&) { return false; }

private:
    Function handler_;
    QString name_;
};

using TNotifyEvent = Event<TObject*>;
