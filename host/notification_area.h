#pragma once

#include <deque>

#include "framework/messaging/notification_message.h"
#include "platform/components/timer.h"

// The desktop's share of the notifications: it stores those that modules hand it, and looks for those of the user who
// is logged in.
class NotificationArea {
public:
    NotificationArea();
    ~NotificationArea();

    // Stored a moment later: its sender may be in a transaction of the company's tables, or hold their locks.
    void Accept(TNotificationMessage& message);
    // Stores what was taken and looks for new ones, unless the session is in a transaction.
    void Refresh();

    Event<int /*unread*/> OnCount;

private:
    void StoreAccepted();

    TTimer timer_;
    std::deque<std::unique_ptr<TNotificationMessage>> accepted_;
    bool refreshing_ = false;
    bool failureTold_ = false;
};
