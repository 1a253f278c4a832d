#pragma once

#include <optional>

#include "framework/forms/zel_form.h"
#include "framework/foundation/users.h"
#include "framework/messaging/notification_input.form.h"
#include "framework/messaging/notification_message.h"

// Writes or shows one notification. However it is closed, the message has what stood in it.
class TfrmNotificationInput : public TZelForm, public TfrmNotificationInputComponents {
    Q_OBJECT

public:
    TfrmNotificationInput(TNotificationMessage& message, bool readOnly);

    // Its program would open behind this window, out of reach: it waits until this one is closed.
    std::optional<TNotificationAttachment> LinkToOpenAfterClosing;

    bool HasUnsavedInput() override;

    void FormClose(TObject* Sender, TCloseAction& Action);
    void FormCloseQuery(TObject* Sender, bool& CanClose);
    void ResolveTypedUser(TObject* Sender, QString& AValue, int& AnObject);
    void rehKullaniciBtnClick(TObject* Sender);
    void btnAddFileClick(TObject* Sender);
    void btnRemoveFileClick(TObject* Sender);
    void mnAttachZelvarLinkClick(TObject* Sender);
    void BalantYaptr1Click(TObject* Sender);
    void LvFilesChange(TObject* Sender);
    void LvFilesDblClick(TObject* Sender);
    void LvFilesKeyDown(TObject* Sender, quint16& Key, TShiftState Shift);

protected:
    void DoAfterCreate() override;

private:
    void LoadFromMessage();
    void StoreToMessage();
    QStringList Input() const;
    int UserOfTag(int tag) const;
    std::vector<int> Recipients() const;
    bool MaySend();
    void AddFileItem(const QString& path, TNotificationAttachmentType kind, const QString& caption = {});
    bool AttachLink(const TZelFormLink* link);
    void ListFiles();

    TNotificationMessage& FNotificationMessage;
    const bool readOnly_;
    TKullanPEngine fKullanPEngine{true, true, false, false};
    std::vector<int> untagged_;  // recipients whom this company doesn't know
    std::vector<size_t> files_;  // the places of the listed attachments in the message
    QStringList loaded_;
};

// What "zelvarapp://…" stands for; nothing for any other text.
std::unique_ptr<TZelFormLink> ParsePastedLink(QString text);
