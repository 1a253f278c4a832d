/*
 * Queues accepted notifications in memory and stores them from a timer, which also finds the
 * user's unread ones. Accept shortens the interval from 10 seconds to 300 ms; the next Refresh
 * outside a transaction restores it, works through the queue and reports the count through
 * OnCount. The destructor makes a last attempt to store what is still queued.
 */
#include "host/notification_area.h"

#include <QScopedValueRollback>

#include "framework/data/connection_table.h"
#include "framework/foundation/debug_output.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/settings.h"
#include "host/notification_store.h"
#include "platform/components/guarded.h"
#include "platform/data/ado.h"

namespace {

constexpr int UsualIntervalMs = 10'000;
constexpr int ShortIntervalMs = 300;

bool IsInTransaction() {
    const TADOConnection* connection = FindLoggedConnection(SessionLogin());
    return connection && connection->InTransaction();
}

}  // namespace

NotificationArea::NotificationArea() {
    timer_.OnTimer = [this](TObject*) { Refresh(); };
    timer_.SetInterval(UsualIntervalMs);
}

NotificationArea::~NotificationArea() {
    // Without this, a failure already told would make StoreAccepted return silently, and the user
    // wouldn't learn that the last notifications were not stored.
    failureTold_ = false;
    Guarded([this] { StoreAccepted(); });
}

void NotificationArea::Accept(TNotificationMessage& message) {
    // The queue needs a copy of its own, because the sender's message may be gone when the timer
    // fires.
    accepted_.push_back(TNotificationMessage::Deserialize(message.Serialize()));
    if (timer_.Interval() != ShortIntervalMs) timer_.SetInterval(ShortIntervalMs);
}

// Stores the accepted notifications. One that is refused is dropped. If the database fails, storing is tried again
// later and the user is told only once.
void NotificationArea::StoreAccepted() {
    // An entry is removed only after the try block has ended normally or with a warning. Return
    // and throw both skip pop_front, so the entry stays first and the order is kept.
    for (; !accepted_.empty(); accepted_.pop_front()) {
        try {
            StoreNotification(*accepted_.front());
            failureTold_ = false;
        } catch (const EZelvarWarning&) {
            ReportException();
        } catch (const Exception& error) {
            if (std::exchange(failureTold_, true)) return;
            throw Exception(u"\"%1\" bildirimi henüz gönderilemedi; program yeniden deneyecek.\r\n%2"_s.arg(
                accepted_.front()->Title, error.Message()));
        }
    }
}

void NotificationArea::Refresh() {
    // Returning before the interval is reset keeps the short one, so during a transaction the
    // attempt is repeated every 300 ms. The flag stops a second call from working on the queue
    // while the first is still busy.
    if (refreshing_ || IsInTransaction()) return;
    const QScopedValueRollback refreshing(refreshing_, true);
    timer_.SetInterval(UsualIntervalMs);
    Guarded([this] { StoreAccepted(); });
    try {
        const int user = GetUserSsoId();
        OnCount(user > 0 ? DeliverNotifications(user) : 0);
    } catch (const Exception& error) {
        WriteDebugInfo(u"Notifications"_s, error.Message());  // a message box every few seconds would stop all work
    }
}
