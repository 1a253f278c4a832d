#pragma once

#include <qobjectdefs.h>

#include <functional>
#include <memory>

#include "platform/runtime/text.h"

class TObject;

// The common part of all events, whatever their parameters: a handler, and the name under which it was bound.
class EventBase {
    Q_GADGET

public:
    explicit operator bool() const { return handler_ && handler_->IsBound(); }
    const QString& HandlerName() const;
    void Clear() { handler_.reset(); }
    // Calls a handler whose only parameter is the sender. Returns false when the handler needs other parameters.
    bool Notify(TObject* sender) const { return !handler_ || handler_->Notify(sender); }
    // Removes the handler and stores only the name of one that is defined elsewhere.
    void SetHandlerName(const QString& name);

    // Two events are equal when they share one handler object, not when two handlers merely do the same.
    friend bool operator==(const EventBase&, const EventBase&) = default;

protected:
    struct Handler {
        QString name;
        explicit Handler(QString handlerName) : name(std::move(handlerName)) {}
        virtual ~Handler() = default;
        virtual bool IsBound() const { return false; }
        virtual bool Notify(TObject*) const { return true; }
    };
    std::shared_ptr<const Handler> handler_;
};

// A published event of a component. Calling an empty event does nothing. An exception of the handler reaches the code
// that fires the event.
template <class... Args>
class Event : public EventBase {
public:
    Event() = default;
    template <class F>
    requires std::is_invocable_v<F, Args...> Event(F handler, QString handlerName = {}) {
        handler_ = std::make_shared<BoundHandler>(std::move(handler), std::move(handlerName));
    }
    // Binds a method: Event(this, &TMyForm::SaveClick, u"SaveClick"_s). The method is no longer called once the
    // destructor of its component has begun, though components that it owns may still fire events.
    template <class Object, class Base>
    Event(Object* object, void (Base::*method)(Args...), QString handlerName = {})
        : Event(
              [object, method](Args... args) {
                  if constexpr (requires { object->CanHandleEvents(); })
                      if (!object->CanHandleEvents()) return;
                  (object->*method)(std::forward<Args>(args)...);
              },
              std::move(handlerName)) {}

    void operator()(Args... args) const {
        // A copy: a handler may replace or clear the event that is calling it.
        if (const auto handler = handler_; handler && handler->IsBound())
            static_cast<const BoundHandler&>(*handler).call(std::forward<Args>(args)...);
    }

private:
    struct BoundHandler : Handler {
        std::function<void(Args...)> call;
        template <class F>
        BoundHandler(F function, QString handlerName) : Handler(std::move(handlerName)), call(std::move(function)) {}
        bool IsBound() const override { return true; }
        bool Notify([[maybe_unused]] TObject* sender) const override {
            if constexpr (std::is_invocable_v<std::function<void(Args...)>, TObject*>) {
                call(sender);
                return true;
            } else {
                return false;
            }
        }
    };
};

using TNotifyEvent = Event<TObject*>;
