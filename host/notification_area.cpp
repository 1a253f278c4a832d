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

constexpr int UsualInterval = 10'000;
constexpr int ShortInterval = 300;

bool IsInTransaction() {
    const TADOConnection* connection = FindLoggedConnection(SessionLogin());
    return connection && connection->InTransaction();
}

}  // namespace

NotificationArea::NotificationArea() {
    timer_.OnTimer = [this](TObject*) { Refresh(); };
    timer_.SetInterval(UsualInterval);
}

NotificationArea::~NotificationArea() {
    failureTold_ = false;
    Guarded([this] { StoreTaken(); });
}

void NotificationArea::Take(TNotificationMessage& message) {
    taken_.push_back(TNotificationMessage::Deserialize(message.Serialize()));
    if (timer_.Interval() != ShortInterval) timer_.SetInterval(ShortInterval);
}

// One that is refused is dropped. One that the database fails to take is tried again, and the user told once.
void NotificationArea::StoreTaken() {
    for (; !taken_.empty(); taken_.pop_front()) {
        try {
            StoreNotification(*taken_.front());
            failureTold_ = false;
        } catch (const EZelvarWarning&) {
            ReportException();
        } catch (const Exception& error) {
            if (std::exchange(failureTold_, true)) return;
            throw Exception(u"\"%1\" bildirimi henüz gönderilemedi; program yeniden deneyecek.\r\n%2"_s.arg(
                taken_.front()->Title, error.Message()));
        }
    }
}

void NotificationArea::Refresh() {
    if (refreshing_ || IsInTransaction()) return;
    const QScopedValueRollback refreshing(refreshing_, true);
    timer_.SetInterval(UsualInterval);
    Guarded([this] { StoreTaken(); });
    try {
        const int user = GetUserSsoId();
        OnCount(user > 0 ? DeliverNotifications(user) : 0);
    } catch (const Exception& error) {
        WriteDebugInfo(u"Notifications"_s, error.Message());  // a box every few seconds would stop all work
    }
}
