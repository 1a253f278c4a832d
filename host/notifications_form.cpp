/*
 * Shows the user's received or sent notifications and lets him write, open, mark and delete them.
 * Most actions end in Refresh, which first has the notification area store what is queued and
 * deliver what is due, and then has List read the lines again. The list's items and lines_ have
 * the same order, which is how a selected item leads to its notification.
 */
#include "host/notifications_form.h"

#include "framework/foundation/messages.h"
#include "framework/foundation/settings.h"
#include "host/notification_area.h"
#include "platform/controls/standard.h"
#include "platform/runtime/clock.h"

#include "host/notifications_form.form.inc"

namespace {

QString StateOfSent(const NotificationLine& line) {
    if (line.released > Now()) return u"Zamanını bekliyor"_s;
    return u"Okuyan: %1/%2"_s.arg(line.readers).arg(line.recipients);
}

}  // namespace

// Without a positive user number the warning leaves the constructor, so no form exists for such a
// user.
TNotificationsForm::TNotificationsForm(NotificationArea& area) : TForm(nullptr), area_(area), user_(GetUserSsoId()) {
    if (user_ <= 0)
        RaiseWarning(
            u"Kullanıcınızın bildirim kaydı yok: bildirim alamaz ve gönderemezsiniz. Sistem yöneticinize "
            "başvurunuz."_s);
}

bool TNotificationsForm::ShowsSent() const { return Kutu->ItemIndex() == 1; }

int TNotificationsForm::SelectedId() const {
    const TListItem* item = Liste->Selected();
    return item ? lines_.at(size_t(item->Index())).id : 0;
}

void TNotificationsForm::List() {
    // The id must be read before the list is cleared and lines_ replaced, because it is looked up
    // through both.
    const int selected = SelectedId();
    Liste->Clear();
    lines_ = ShowsSent() ? SentNotifications(user_) : ReceivedNotifications(user_);
    for (const NotificationLine& line : lines_) {
        TListItem* item = Liste->Add(ShowsSent() ? StateOfSent(line) : line.readers ? u"Okundu"_s : u"Yeni"_s);
        item->SetSubItem(0, DateToText(line.released) + FormatDateTime(u" hh:nn"_s, line.released));
        item->SetSubItem(1, line.sender);
        item->SetSubItem(2, line.type);
        item->SetSubItem(3, line.title);
        // The first line is selected as a fallback; the line selected before follows if it is
        // still listed.
        if (Liste->Count() == 1 || line.id == selected) item->SetSelected(true);
    }
    Ac->SetEnabled(!lines_.empty());
    Okundu->SetEnabled(!ShowsSent() && !lines_.empty());
    Sil->SetEnabled(ShowsSent() && !lines_.empty());
}

void TNotificationsForm::Refresh() {
    area_.Refresh();
    List();
}

void TNotificationsForm::KutuClick(TObject*) { Refresh(); }

void TNotificationsForm::YeniClick(TObject*) {
    // The message window's false allows editing. Refresh afterwards shows a message that was sent
    // from it.
    TNotificationMessage message;
    message.SsoUserID = user_;
    message.ShowUI(false);
    Refresh();
}

void TNotificationsForm::AcClick(TObject*) {
    const auto message = TNotificationMessage::GetNotificationMessageById(SelectedId());
    // The notification may have been deleted since the list was read. Then the Id is 0 and only
    // the list is refreshed.
    if (message->Id > 0) {
        // Only the user's own unread entry gets a read date, and only from the received list.
        // Opening a message from the sent list doesn't mark it, even if the user is among its
        // recipients.
        for (const TNotificationRecipient& recipient : message->RecipentList)
            if (!ShowsSent() && recipient.SSOUserId == user_ && recipient.ReadDate <= NoServiceDate)
                recipient.UpdateRecipientReadDate();
        // Only the user's own plain messages can be edited until they are released. Others would lose their format by
        // being stored again.
        message->ShowUI(!ShowsSent() || message->NotifyTYPE != UserNotification || message->RealeseDate <= Now());
    }
    Refresh();
}

void TNotificationsForm::OkunduClick(TObject*) {
    MarkAllNotificationsRead(user_);
    Refresh();
}

void TNotificationsForm::SilClick(TObject*) {
    // The id is taken before the question, so the answer applies to the line that was selected
    // then.
    const int id = SelectedId();
    if (id == 0 || ShowMessageBox(u"Seçili bildirim silinsin mi?"_s, ConfirmationMessage) != mrYes) return;
    DeleteNotification(id, user_);
    Refresh();
}

void TNotificationsForm::KapatClick(TObject*) { Close(); }

#include "moc_notifications_form.cpp"
