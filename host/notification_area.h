#pragma once

#include <deque>

#include "framework/messaging/notification_message.h"
#include "platform/components/timer.h"

// Handles the desktop's notifications: stores those that modules send, and looks for new ones for the logged-in user.
class NotificationArea {
public:
    NotificationArea();
    ~NotificationArea();

    // Accepts a notification and stores it a moment later, because its sender may be in a transaction or hold locks on
    // the company's tables.
    void Accept(TNotificationMessage& message);
    // Stores the accepted notifications and looks for new ones, unless the session is in a transaction.
    void Refresh();

    Event<int /*unread*/> OnCount;

private:
    void StoreAccepted();

    TTimer timer_;
    std::deque<std::unique_ptr<TNotificationMessage>> accepted_;
    bool refreshing_ = false;
    bool failureTold_ = false;
};
