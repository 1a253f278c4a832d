/*
 * Declares the window that lists notifications, fed by the store's functions and refreshed through
 * the desktop's notification area.
 */
#pragma once

#include "host/notification_store.h"
#include "host/notifications_form.form.h"
#include "platform/controls/form.h"

class NotificationArea;

// Lists the notifications that the user has received or sent.
class TNotificationsForm : public TForm, public TNotificationsFormComponents {
    Q_OBJECT

public:
    explicit TNotificationsForm(NotificationArea& area);

    void List();

    void KutuClick(TObject* Sender);
    void YeniClick(TObject* Sender);
    void AcClick(TObject* Sender);
    void OkunduClick(TObject* Sender);
    void SilClick(TObject* Sender);
    void KapatClick(TObject* Sender);

private:
    bool ShowsSent() const;
    int SelectedId() const;  // 0 if none is selected
    void Refresh();

    // The area is only referred to and must outlive the form.
    NotificationArea& area_;
    const int user_;
    // Must stay in the order of the list's items, because SelectedId uses an item's index here.
    std::vector<NotificationLine> lines_;
};
