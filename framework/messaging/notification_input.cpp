/*
 * Lets the user write a notification or look at an existing one. ShowUI runs the form;
 * DoAfterCreate fills the controls from the message, FormClose writes them back, and ShowUI sends
 * the message if the form ended with mrOk. Attachments take another path: they are added to and
 * removed from the message's own list at once, and files_ links the lines of the list view to
 * them. Recipients are kept as tags plus untagged_, and Recipients() joins the two.
 */
#include "framework/messaging/notification_input.h"

#include <QFile>
#include <QScopeGuard>

#include "framework/controls/rehber_btn.h"
#include "framework/controls/resource_images.h"
#include "framework/controls/tag_editor.h"
#include "framework/controls/zel_edit.h"
#include "framework/data/sql.h"
#include "framework/forms/link_form_selection.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/shell.h"
#include "framework/foundation/text_routines.h"
#include "framework/messaging/lookup_user_ex.h"
#include "framework/messaging/rest/base64_ansi.h"
#include "platform/controls/clipboard.h"
#include "platform/controls/date_time_picker.h"
#include "platform/controls/dialogs.h"
#include "platform/controls/file_icon.h"
#include "platform/controls/image_list.h"
#include "platform/controls/standard.h"
#include "platform/runtime/clock.h"
#include "platform/runtime/code_page.h"

#include "framework/messaging/notification_input.form.inc"

namespace {

constexpr int CaptionText = -6137;
constexpr int SendButtonText = -5970;
constexpr int AddFileHint = -6131;
constexpr int NoRecipientText = -6136;

TBitmap IconOf(const TNotificationAttachment& attachment) {
    if (attachment.AttachmentType == ZelvarLink) return ZelvarResourceObj().GetBitMap(u"PNGLINK_16"_s);
    return IconOfFile(attachment.FileName, TZelvarResourceObj::Small);
}

}  // namespace

void TNotificationMessage::ShowUI(bool ReadOnly) {
    const std::unique_ptr<TfrmNotificationInput> form(CreateComponent<TfrmNotificationInput>(*this, ReadOnly));
    // The form has stored its input in this message by the time ShowModal returns, so DoSend sends
    // the edited content. A link chosen in the form opens last, also when nothing was sent.
    if (form->ShowModal() == mrOk) DoSend();
    if (form->LinkToOpenAfterClosing) form->LinkToOpenAfterClosing->Execute();
}

std::unique_ptr<TZelFormLink> ParsePastedLink(QString text) {
    const QString scheme = u"zelvarapp://"_s;
    if (!text.contains(scheme, Qt::CaseInsensitive)) return nullptr;
    return TZelFormLink::Deserilize(Decode(Base64DecodeAnsi(Encode(text.remove(scheme, Qt::CaseInsensitive)))));
}

TfrmNotificationInput::TfrmNotificationInput(TNotificationMessage& message, bool readOnly)
    : TZelForm(Screen().ActiveForm()), FNotificationMessage(message), readOnly_(readOnly) {}

void TfrmNotificationInput::DoAfterCreate() {
    SetCaption(GetIdText(CaptionText));
    btnSend->SetCaption(GetIdText(SendButtonText));
    btnAddFile->Hint = GetIdText(AddFileHint);
    tagEdit->TagBgColor = tagEdit->TagBorderColor = GetThemeAccentColor();
    tagEdit->BgColor = tagEdit->BorderColor = clWhite;
    ScrollBox1->SetColor(clWhite);
    ScrollBox1->OnClick = [this](TObject*) { TryFocusControl(tagEdit); };
    for (const TXQuery& row : Rows(SQLWithNoLock(u"Select * From Sirketler30 Order By SIRKET"_s)))
        EdCompany->Items()->Add(UpperTurkish(row.Field(0)->AsString()));
    // The companies must be listed before this call, because it selects the message's company
    // among them.
    LoadFromMessage();
    if (!readOnly_) return SetActiveControl(tagEdit);
    SetCaption(FNotificationMessage.NotifyTypeStr() + u" - "_s + FNotificationMessage.UserName());
    for (TControl* control :
         std::initializer_list<TControl*>{btnSend, tagEdit, rehKullaniciBtn, btnAddFile, edRelease, edReleaseTime})
        control->SetEnabled(false);
    // The texts are made read-only rather than disabled, so a long message can still be scrolled
    // and copied.
    EdTitle->SetReadOnly(true);
    EdMessage->SetReadOnly(true);
}

void TfrmNotificationInput::LoadFromMessage() {
    const TNotificationMessage& message = FNotificationMessage;
    for (const TNotificationRecipient& recipient : message.RecipentList) {
        // A recipient who isn't found gets no tag but is remembered, otherwise storing the message
        // would drop him.
        if (const TKullanP* user = fKullanPEngine.FindUserBySSOUserId(recipient.SSOUserId))
            tagEdit->AddTag(user->KULLANICI_ISIM, user->SSOUSERID);
        else
            untagged_.push_back(recipient.SSOUserId);
    }
    EdTitle->SetText(message.Title);
    EdMessage->SetText(message.Msg);
    EdCompany->SetItemIndex(EdCompany->Items()->IndexOf(message.Company));
    edRelease->SetDateTime(message.RealeseDate);
    edReleaseTime->SetDateTime(message.RealeseDate);
    ListFiles();
    // Taken last, when the controls are filled, because HasUnsavedInput compares the later input
    // with this snapshot.
    loaded_ = Input();
}

void TfrmNotificationInput::StoreToMessage() {
    TNotificationMessage& message = FNotificationMessage;
    message.Title = EdTitle->Text();
    message.Msg = EdMessage->Text();
    // A company that isn't in the list leaves nothing selected; the message then keeps the one it
    // had.
    if (EdCompany->ItemIndex() >= 0) message.Company = EdCompany->Text();
    // Both controls were loaded with the same moment; here one gives the day and the other the
    // time, so 10 May and 14:30 become 10 May 14:30.
    message.RealeseDate = edRelease->Date() + edReleaseTime->Time();
    // The list is rebuilt from the current recipients, but those who were already in it keep their
    // old entry with its Id and dates. Only a new user gets a fresh entry.
    const std::vector<TNotificationRecipient> before = std::exchange(message.RecipentList, {});
    for (const int user : Recipients()) {
        const auto known = std::ranges::find(before, user, &TNotificationRecipient::SSOUserId);
        message.InsertRecipent(known == before.end() ? TNotificationRecipient{.SSOUserId = user} : *known);
    }
}

// Flattens the input into a list of texts that can be compared as a whole. An attachment counts by
// its file name, not by its content.
QStringList TfrmNotificationInput::Input() const {
    QStringList input = tagEdit->Tags()->ToList() << EdTitle->Text() << EdMessage->Text();
    for (const TNotificationAttachment& attachment : FNotificationMessage.AttachmentList) input << attachment.FileName;
    return input << FormatServiceMoment(edRelease->Date() + edReleaseTime->Time());
}

// After mrOk the input is about to be sent, so it doesn't count as unsaved.
bool TfrmNotificationInput::HasUnsavedInput() { return ModalResult != mrOk && Input() != loaded_; }

// MaySend runs only when the form closes to send; cancelling needs no valid recipients.
void TfrmNotificationInput::FormCloseQuery(TObject*, bool& CanClose) { CanClose = ModalResult != mrOk || MaySend(); }

void TfrmNotificationInput::FormClose(TObject*, TCloseAction&) { StoreToMessage(); }

// Checks while the window is still open, so the user keeps his text when he answers no.
bool TfrmNotificationInput::MaySend() {
    // The stored release time counts: a later one can't undo that others may have read the message.
    if (FNotificationMessage.Id > 0 && FNotificationMessage.RealeseDate <= Now()) {
        ShowMessageBox(u"Daha önceden yayımlanmış kayıtlar üzerinde değişiklik yapılamaz"_s, InformationMessage);
        return false;
    }
    for (int tag = 0; tag < tagEdit->Tags()->Count(); ++tag) {
        if (UserOfTag(tag) > 0) continue;
        ShowMessageBox(u"%1 adında, bildirim alabilen bir kullanıcı yok."_s.arg(tagEdit->Tags()->ToList()[tag]),
                       InformationMessage);
        tagEdit->SetFocus();
        return false;
    }
    // The question appears only when there are no recipients, and the message is then sent only if
    // the user answers yes.
    return !Recipients().empty() || ShowMessageBox(GetIdText(NoRecipientText), QuestionMessage) == mrYes;
}

// --- Recipients ---

// A pasted tag has only a name, so its user is looked up by that.
int TfrmNotificationInput::UserOfTag(int tag) const {
    // The tag's object is the SSOUSERID given to AddTag; the name is looked up only when there is
    // none.
    if (tagEdit->TagObject(tag) > 0) return tagEdit->TagObject(tag);
    const TKullanP* user = fKullanPEngine.FindUserByZelvarUserName(tagEdit->Tags()->ToList()[tag]);
    return user ? user->SSOUSERID : 0;
}

// Reads the recipients from the tags, because a tag can be removed in many ways.
std::vector<int> TfrmNotificationInput::Recipients() const {
    // Starts with the recipients without a tag, then adds the user of a tag unless he is already
    // there. With 7 in untagged_ and tags for 3, 3 and an unknown name, the result is 7, 3.
    std::vector<int> users = untagged_;
    for (int tag = 0; tag < tagEdit->Tags()->Count(); ++tag)
        if (const int user = UserOfTag(tag); user > 0 && std::ranges::count(users, user) == 0) users.push_back(user);
    return users;
}

void TfrmNotificationInput::ResolveTypedUser(TObject*, QString& AValue, int& AnObject) {
    // Both reference parameters are results: a known name comes back in its stored spelling with
    // the user's number, an unknown one as empty text and 0.
    const TKullanP* user = fKullanPEngine.FindUserByZelvarUserName(AValue.trimmed());
    AValue = user ? user->KULLANICI_ISIM : QString();
    AnObject = user ? user->SSOUSERID : 0;
}

void TfrmNotificationInput::rehKullaniciBtnClick(TObject*) {
    const auto users = TfrmLookupUserEx::ShowLookupUserExt(Recipients(), false);
    if (!users) return;
    // The selection started from the current recipients, including those without a tag, so its
    // result replaces both groups. They must be emptied before the loop, which asks Recipients()
    // to skip duplicates.
    untagged_.clear();
    tagEdit->Tags()->Clear();
    for (const TfrmLookupUserEx::User& user : *users)
        if (std::ranges::count(Recipients(), user.SSOUSERID) == 0) tagEdit->AddTag(user.KULLANICI_ISIM, user.SSOUSERID);
}

// --- Attachments ---

void TfrmNotificationInput::ListFiles() {
    LvFiles->Clear();
    IconsList->Clear();
    files_.clear();
    const std::vector<TNotificationAttachment>& attachments = FNotificationMessage.AttachmentList;
    for (size_t i = 0; i < attachments.size(); ++i) {
        if (!attachments[i].IsFile()) continue;
        files_.push_back(i);
        LvFiles->Add(attachments[i].Description)->SetImage(IconsList->Add(IconOf(attachments[i])));
    }
    // New attachments are appended, so this selects the one just added.
    if (!files_.empty()) LvFiles->Item(LvFiles->Count() - 1)->SetSelected(true);
    LvFilesChange(LvFiles);
}

void TfrmNotificationInput::AddFileItem(const QString& path, TNotificationAttachmentType kind, const QString& caption) {
    TNotificationAttachment& attachment = FNotificationMessage.AddNewAttacment();
    // The entry is in the message before its file is read. If InsertFile throws, the guard takes
    // it out again, so no empty attachment is sent.
    auto undo = qScopeGuard([this] { FNotificationMessage.AttachmentList.pop_back(); });
    attachment.InsertFile(path, kind);
    undo.dismiss();
    // InsertFile has set the file's name as the description; a blank caption leaves it.
    if (!caption.trimmed().isEmpty()) attachment.Description = caption;
    ListFiles();
}

bool TfrmNotificationInput::AttachLink(const TZelFormLink* link) {
    if (!link || link->EmptyLink() || !link->isValid()) return false;  // a cancelled wizard returns an empty link
    const QString path = link->Savetofile();
    // The file is needed only until InsertFile has copied it into Data; the guard removes it even
    // if that fails.
    const QScopeGuard removal([&] { QFile::remove(path); });
    AddFileItem(path, ZelvarLink, link->Count() > 0 ? link->GetLinkControl(0)->CtrlValue : QString());
    return true;
}

void TfrmNotificationInput::btnAddFileClick(TObject*) {
    TOpenDialog dialog;
    dialog.SetOptions(TOpenDialog::ofFileMustExist);
    if (dialog.Execute() && !dialog.FileName.isEmpty()) AddFileItem(dialog.FileName, Binaryfile);
}

void TfrmNotificationInput::mnAttachZelvarLinkClick(TObject*) { AttachLink(ShowLinkWizard().get()); }

void TfrmNotificationInput::BalantYaptr1Click(TObject*) {
    // The link lives until the end of the whole condition, so the raw pointer is valid throughout
    // AttachLink.
    if (!AttachLink(ParsePastedLink(Clipboard().AsText()).get()))
        ShowMessageBox(u"Yapıştırılacak bağlantı yok. Önce kaydı açıp \"Bağlantı Kopyala\" düğmesine basınız."_s,
                       InformationMessage);
}

void TfrmNotificationInput::btnRemoveFileClick(TObject*) {
    const TListItem* item = LvFiles->Selected();
    // The Delete key also leads here, so a disabled button alone wouldn't protect a read-only
    // message.
    if (readOnly_ || !item) return;
    std::vector<TNotificationAttachment>& attachments = FNotificationMessage.AttachmentList;
    // Erasing shifts the attachments behind it, which makes files_ outdated until ListFiles
    // rebuilds it.
    attachments.erase(attachments.begin() + std::ptrdiff_t(files_.at(size_t(item->Index()))));
    ListFiles();
}

void TfrmNotificationInput::LvFilesChange(TObject*) {
    btnOpenFile->SetEnabled(LvFiles->Selected() != nullptr);
    btnRemoveFile->SetEnabled(LvFiles->Selected() && !readOnly_);
}

void TfrmNotificationInput::LvFilesDblClick(TObject*) {
    const TListItem* item = LvFiles->Selected();
    if (!item) return;
    const auto& attachment = FNotificationMessage.AttachmentList.at(files_.at(size_t(item->Index())));
    if (attachment.AttachmentType != ZelvarLink) return attachment.Execute();
    // Stores a copy, so the link still opens if its attachment is removed before the window
    // closes. A second link replaces the first.
    LinkToOpenAfterClosing = attachment;
    if (readOnly_) return Close();
    ShowMessageBox(u"Bağlantıdaki kayıt, bu pencereyi kapattığınızda açılacak."_s, InformationMessage);
}

void TfrmNotificationInput::LvFilesKeyDown(TObject* Sender, quint16& Key, TShiftState) {
    if (Key == Key::Delete) btnRemoveFileClick(Sender);
}

#include "moc_notification_input.cpp"
