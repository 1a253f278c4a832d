#pragma once

#include "framework/messaging/notification_message.h"

// These functions do the work of the suite's notification service on its tables. Users are identified by their
// single-sign-on numbers.

// Stores a notification. With an Id, it replaces its sender's stored one, unless somebody has received that already.
void StoreNotification(const TNotificationMessage& message);
// Deletes a notification with its recipients and attachments. Raises a warning if somebody has received it, or if
// another user sent it.
void DeleteNotification(int id, int sender);

// Marks the user's notifications whose release time has come as delivered. Returns how many of them he hasn't read.
int DeliverNotifications(int user);
void MarkAllNotificationsRead(int user);

struct NotificationLine {
    int id = 0;
    TDateTime released = 0;
    QString type;
    QString title;
    QString sender;
    int recipients = 0;
    int readers = 0;
};
// Both return the newest first. For received notifications, only the user himself counts as recipient and reader.
std::vector<NotificationLine> ReceivedNotifications(int user);
std::vector<NotificationLine> SentNotifications(int user);
