#pragma once

#include "framework/messaging/notification_message.h"

// What the suite's notification service does with its tables. Users are named by their single-sign-on numbers.

// One that has an Id takes the place of its sender's stored one, unless that has reached somebody.
void StoreNotification(const TNotificationMessage& message);
// With its recipients and attachments. Raises a warning once it has reached somebody.
void DeleteNotification(int id, int sender);

// Marks as delivered what has been released for the user, and answers how much of it he hasn't read.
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
// The newest first. Of those that he got, the user is the only recipient and reader that counts.
std::vector<NotificationLine> ReceivedNotifications(int user);
std::vector<NotificationLine> SentNotifications(int user);
