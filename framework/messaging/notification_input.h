#pragma once

#include <optional>

#include "framework/forms/zel_form.h"
#include "framework/foundation/users.h"
#include "framework/messaging/notification_input.form.h"
#include "framework/messaging/notification_message.h"

// The window that writes or shows one notification. However it is closed, its content is stored in the message.
class TfrmNotificationInput : public TZelForm, public TfrmNotificationInputComponents {
    Q_OBJECT

public:
    TfrmNotificationInput(TNotificationMessage& message, bool readOnly);

    // Opening the link's program at once would put it behind this window, so the link waits until this window is
    // closed.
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
    std::vector<int> untagged_;  // recipients without a tag, because this company doesn't know them
    std::vector<size_t> files_;  // indexes of the listed attachments in the message
    QStringList loaded_;
};

// Reads the link from a text "zelvarapp://…"; null for any other text.
std::unique_ptr<TZelFormLink> ParsePastedLink(QString text);
