/*
 * Shows the files attached to a record, one at a time, in a panel with a picture and a row of
 * buttons. A new code or table type leads to Reload, which reads the list, and on through GoTo to
 * ShowCurrent, which draws one entry. ButtonClick passes each click to its action, and actions
 * that change the stored rows reload the list afterwards. Storing and picking are done by
 * functions of separate libraries. The actions rely on EnableButtons, which keeps buttons that
 * need a current entry disabled while there is none.
 */
#include "framework/controls/zel_image.h"

#include "framework/controls/resource_images.h"
#include "framework/data/session_branch.h"
#include "framework/data/sql.h"
#include "framework/data/user_rights.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/library_slots.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/not_installed.h"
#include "framework/foundation/settings.h"
#include "framework/foundation/shell.h"
#include "framework/foundation/text_routines.h"
#include "framework/foundation/thread_session.h"
#include "platform/controls/dialogs.h"
#include "platform/controls/file_icon.h"
#include "platform/controls/form.h"
#include "platform/controls/label.h"
#include "platform/controls/screen.h"
#include "platform/controls/shapes.h"
#include "platform/controls/speed_button.h"
#include "platform/runtime/code_page.h"

namespace {

const ClassRegistration<TZelImage> registration;

// The image of a button and the number of its hint text.
struct Face {
    const char* glyph;
    int text;
};
// The order must match the Button values: the constructor gives Faces[i] to buttons_[i], and the
// other methods look a button up there by its Button value.
constexpr Face Faces[] = {{"BMP0", -30},   {"BMP1", -31},   {"BMP2", -32},   {"BMP3", -33},
                          {"BMP4", -34},   {"BMP5", -541},  {"BMP6", -35},   {"BMP7", -117},
                          {"BMP8", -1483}, {"BMP9", -1277}, {"BMP10", -189}, {"BMP7", -6049}};

constexpr int ExternalDocumentSystem = 2;  // value of DokumanSistemi() if another system stores the documents

// Calls a function of a library. If the library or the function is missing, tells the user and returns nothing.
template <class Result, class... Arguments>
std::optional<Result> CallDocumentLibrary(const QString& path, const char* name, Arguments... arguments) {
    const LibraryHandle library = LoadDll(path);
    // The function's type is built from the argument types at the call, so a caller must pass
    // exactly the types that the library expects. Casts such as int(tableType_) are therefore
    // needed.
    const auto function = FindExport<Result(Arguments...)>(library, name);
    if (function) return CallLibrary(library, [&] { return function(arguments...); });
    ShowNotInstalled(u"Doküman Yönetimi"_s);
    return std::nullopt;
}

QString AttachmentLibrary() { return CommonLibraryPath(u"ZelImage.DLL"_s); }

}  // namespace

TZelImage::TZelImage(TComponent* owner) : TCustomPanel(owner) {
    SetBevelOuter(bvRaised);
    SetColor(clBtnFace);  // at full size the panel covers its neighbours
    SetAcceptsFiles(true);
    ShowHint = true;
    auto* bar = new TPanel(this);
    bar->SetAlign(alBottom);
    bar->SetLayout(TLayout::columns);
    bar->SetParent(this);
    for (size_t i = 0; i < buttons_.size(); ++i) {
        auto* button = new TSpeedButton(this);
        TBitmap glyph = ZelvarResourceObj().GetBitMap(QString::fromLatin1(Faces[i].glyph));
        button->SetGlyph(&glyph);
        button->SetFlat(true);
        button->HelpKeyword = u"-999"_s;  // otherwise the form removes the image
        // Without a session the buttons simply get no hints. The ampersands that mark shortcut
        // letters in the texts are removed, because a hint would show them.
        if (ThreadSession) button->Hint = GetIdText(Faces[i].text).remove(u'&');
        button->OnClick = {this, &TZelImage::ButtonClick};
        button->SetParent(bar);
        buttons_[i] = button;
    }
    for (const Button toggle : {Stretch, Info}) {
        // A speed button in a group stays down when clicked, and AllowAllUp lets the next click
        // release it. Each toggle uses its own Button value as the group, so the two don't release
        // each other.
        buttons_[toggle]->SetGroupIndex(toggle);
        buttons_[toggle]->AllowAllUp = true;
    }
    info_ = new TLabel(this);
    info_->SetAlign(alTop);
    info_->SetVisible(false);
    info_->SetParent(this);
    picture_ = new TImage(this);
    picture_->Proportional = true;
    picture_->Center = true;
    picture_->SetAlign(alClient);
    picture_->SetParent(this);
    picture_->OnDblClick = [this](TObject*) { ToggleFullSize(); };
    // The code is still empty, so this disables the buttons and hides the one for the external
    // system without asking the session for anything.
    EnableButtons();
}

TZelImage::~TZelImage() = default;

TBitmap* TZelImage::Picture() const { return picture_->Picture(); }

void TZelImage::SetCode(const QString& code) {
    if (code_ == code.trimmed()) return;
    code_ = code.trimmed();
    // ShowCurrent calls OnImagePreview only for a number that differs from this one, so the new
    // record's first picture counts as new.
    lastPreviewId_ = 0;
    if (ownPlace_) ToggleFullSize();  // otherwise it would cover the next record's fields
    Reload();
}

void TZelImage::SetTableType(TTableType type) {
    if (std::exchange(tableType_, type) != type) Reload();
}

void TZelImage::SetReadOnly(bool readOnly) {
    readOnly_ = readOnly;
    EnableButtons();
}

// Ends at the first entry. A caller that wants to stay elsewhere must save position_ before and
// call GoTo after.
void TZelImage::Reload() {
    attachments_.clear();
    try {
        if (tableExists_ && !code_.isEmpty()) attachments_ = ReadAttachments(tableType_, code_);
    } catch (const Exception&) {
        // From now on Reload reads nothing and EnableButtons keeps the buttons disabled; no method
        // here sets this back to true.
        tableExists_ = false;
    }
    if (JustImages) std::erase_if(attachments_, std::not_fn(&Attachment::storedAsPicture));
    GoTo(0);
}

void TZelImage::GoTo(size_t position) {
    // Callers may pass a position past the end. With three entries, Last asks for 3 and gets 2,
    // and Next on the last entry stays there. The type is unsigned, so Prior has to stop at 0
    // itself.
    position_ = attachments_.empty() ? 0 : std::min(position, attachments_.size() - 1);
    ShowCurrent();
}

void TZelImage::ShowCurrent() {
    EnableButtons();
    // The previous picture is removed first, so that it doesn't stay visible if the next file cannot be read.
    TBitmap shown;
    picture_->SetPicture(&shown);
    QString text;
    if (Founded()) {
        const Attachment& current = Current();
        text = u"%1 : %2\r\n%3 : %4\r\n%5 : %6\r\n%7 : %8 bytes"_s.arg(
            GetIdText(-201), current.description, GetIdText(-1490), current.date, GetIdText(-787), current.file,
            GetIdText(-1491), QString::number(current.size));
    }
    picture_->Hint = text;
    info_->SetCaption(text);
    // Takes the old number out while storing the new one, so that the end of this method can still
    // tell whether the entry changed.
    const int previewed = std::exchange(lastPreviewId_, Founded() ? Current().number : 0);
    if (!Founded()) return;
    const BusyCursor busy;
    // The icon is set first and stays unless the content below can be loaded. Entries with a GUID
    // keep it too, because their rows hold no content.
    shown = IconOfFile(Current().file, TZelvarResourceObj::Large);
    try {
        if (Current().IsPicture() && Current().guid.isEmpty() && Session().DokumanSistemi() != ExternalDocumentSystem)
            shown.LoadFromBytes(Current().Content());
    } catch (const EInvalidGraphic&) {
        // The file keeps its document icon. Another program may be able to open a picture that we cannot draw.
    }
    picture_->SetPicture(&shown);
    if (Current().IsPicture() && previewed != Current().number)
        OnImagePreview(this, Current().number, Current().file, Current().description);
}

void TZelImage::EnableButtons() {
    const bool isActive = tableExists_ && !code_.isEmpty();
    const bool isOpen = isActive && Session().DokumanSistemi() != ExternalDocumentSystem;
    // Read-only, or documents kept in the other system, count as having no rights, which turns off
    // Add, Change and Delete together.
    const quint8 rights =
        isOpen && !readOnly_ ? GetProgramRightFlags(Session().Zelvar_Modul(), Session().Zelvar_Program()) : 0;
    // Gives the buttons their common state first; the lines below then override it where the
    // condition differs. Add, for example, needs the right but no current entry.
    for (TSpeedButton* button : buttons_) button->SetEnabled(isOpen && Founded());
    buttons_[ExternalDocument]->SetVisible(isActive && !isOpen);
    buttons_[ExternalDocument]->SetEnabled(isActive && !isOpen);
    buttons_[Add]->SetEnabled(rights & InsertRight);
    buttons_[Change]->SetEnabled(Founded() && rights & EditRight);
    buttons_[Delete]->SetEnabled(Founded() && rights & DeleteRight);
}

void TZelImage::ButtonClick(TObject* Sender) {
    // A Sender that is not among the buttons gives the size of the array, which ends in the
    // default case.
    switch (std::ranges::find(buttons_, Sender) - buttons_.begin()) {
        case First: return GoTo(0);
        case Prior: return GoTo(position_ == 0 ? 0 : position_ - 1);
        case Next: return GoTo(position_ + 1);
        case Last: return GoTo(attachments_.size());
        case Add: return AddFile();
        case Change: return Store(Current().file, false);
        case Delete: return DeleteCurrent();
        case List: return PickFromList();
        case ExternalDocument: return OpenInDocumentSystem();
        case Stretch: picture_->Stretch = buttons_[Stretch]->Down(); return picture_->Invalidate();
        case Open: return OpenCurrent();
        case Info: return info_->SetVisible(buttons_[Info]->Down());
        default: return;
    }
}

// The attachment library stores the file. If it gets no file name, or replaces a stored file, it asks the user for one.
void TZelImage::Store(const QString& file, bool isNew) {
    // The event runs before the library is called, so an exception from its handler stops the
    // storing.
    isNew ? OnBeforeInsert(this) : OnBeforeModify(this);
    const std::optional<bool> stored = CallDocumentLibrary<bool>(
        AttachmentLibrary(), "EvrakSakla", GetDataGlobal(), AttachmentTableName(tableType_), file, code_,
        isNew ? QString() : Current().description, isNew, int(tableType_), isNew ? 0 : Current().number);
    // An empty optional also differs from true, so a missing library and a refused file both end
    // here, with the list unchanged.
    if (stored != true) return;
    const size_t changed = position_;
    Reload();
    // The new entry is taken to be the one with the highest number: for 5, 9 and 7 that is
    // position 1. If the list is empty, the result is 0.
    const auto newest = std::ranges::max_element(attachments_, {}, &Attachment::number);
    GoTo(isNew ? size_t(newest - attachments_.begin()) : changed);
}

void TZelImage::FilesDropped(const QStringList& files) {
    // The state of the Add button already combines the right to insert, ReadOnly and the kind of
    // document system, so dropped files follow the same rules as the button.
    if (!buttons_[Add]->Enabled()) return;
    for (const QString& file : files) AddFile(file);
}

void TZelImage::DeleteCurrent() {
    // Runs before the question, so its handler is called even if the user then answers no.
    OnBeforeDelete(this);
    if (ShowMessageBox(GetIdText(-1398), QuestionMessage) != mrYes) return;
    ExecuteSql(Sql(u"DELETE FROM EVRAK WHERE KAYITNO = %1", Current().number));
    // After the reload this position holds the entry that followed the deleted one. If the last of
    // three was deleted, GoTo turns 2 into 1.
    const size_t next = position_;
    Reload();
    GoTo(next);
}

// The library lists all attachments, also documents that this panel does not show.
void TZelImage::PickFromList() {
    const std::vector<Attachment> all = ReadAttachments(tableType_, code_);
    const int picked = CallDocumentLibrary<int>(AttachmentLibrary(), "Listele", GetDataGlobal(), int(tableType_),
                                                AttachmentTableName(tableType_), code_)
                           .value_or(-1);
    // The library counts from 1, so 2 means all[1]; a missing library gives -1 and is ignored
    // here. This relies on ReadAttachments returning the same order as the library's list.
    if (picked < 1 || picked > int(all.size())) return;
    // Searched by number, because with JustImages the positions in attachments_ differ from those
    // in the full list. An entry that was filtered out is not found, and the panel stays where it
    // is.
    const auto found = std::ranges::find(attachments_, all[size_t(picked - 1)].number, &Attachment::number);
    if (found != attachments_.end()) GoTo(size_t(found - attachments_.begin()));
}

void TZelImage::OpenCurrent() {
    // A copy, so it stays valid for OnOpenContent even if attachments_ is reloaded in the
    // meantime.
    const Attachment current = Current();
    if (!current.MayBeOpened())
        return OfferToSave(u"\"%1\" bir program olabilir; güvenlik için buradan açılmadı."_s.arg(current.FileName()));
    const QString path = current.WriteForOpening();
    try {
        OpenDocument({}, path);
    } catch (const EZelvarWarning&) {
        return OfferToSave(GetIdText(-1482));
    }
    // Reached only if the document was opened; both ways into OfferToSave return before it.
    OnOpenContent(this, current.number, current.file, current.description);
}

void TZelImage::OfferToSave(const QString& whyNotOpened) const {
    const Attachment current = Current();
    if (ShowMessageBox(whyNotOpened + u" Açılmayan dosya bilgisayarınıza kaydedilsin mi?"_s, QuestionMessage) != mrYes)
        return;
    TSaveDialog dialog;
    dialog.FileName = current.FileName();
    dialog.SetOptions(TOpenDialog::ofOverwritePrompt);
    if (dialog.Execute()) current.WriteTo(dialog.FileName);
}

// The external document system identifies the record by a GUID, which is stored in an EVRAK row without content.
void TZelImage::OpenInDocumentSystem() {
    const TBasisClass& session = Session();
    const QString library = session.RuzoTarnivelDir() + u"\\Client\\Tarnivel.Library.Integration.dll"_s;
    // Checked before the INSERT, so that a missing library does not leave a new row behind.
    if (!LoadDll(library)) return ShowNotInstalled(u"Doküman Yönetimi"_s);
    QString guid = Founded() ? Current().guid : QString();
    if (guid.isEmpty()) {
        guid = NewGuidText();
        // Once this row is the current entry, later calls find its GUID and add no further row.
        ExecuteSql(Sql(u"INSERT INTO EVRAK (TABLOTIPI, KOD, KULID, BILGIBOYUT, EVRAKGUID) VALUES (%1, %2, %3, 0, %4)",
                       int(tableType_), code_, session.Zelvar_User(), guid));
    }
    // The four values go into a single arg call, so a percent sign in the database name is not
    // taken for a placeholder.
    const QString command = u"/ZELVAR 1 \"%1\" %2 %3 %4 \"\""_s.arg(
        session.DataBaseName(), QString::number(SessionBranch::Read().Code), QString::number(tableType_), guid);
    CallDocumentLibrary<bool>(library, "OpenTarnivel", Encode(command), IsWebDesktopStyle(), QByteArray("ZELVAR"));
    Reload();
}

void TZelImage::ToggleFullSize() {
    // ownPlace_ has a value only at full size, so it also tells which way to switch, and it is
    // emptied as it is read. Going back needs no picture, but enlarging does.
    if (const std::optional<Place> place = std::exchange(ownPlace_, std::nullopt)) {
        SetAlign(place->align);
        SetWidth(place->bounds.width());
    } else if (Founded() && Current().IsPicture()) {
        // Must be saved before alClient changes the alignment and the bounds.
        ownPlace_ = Place{Align(), QRect(Left(), Top(), Width(), Height())};
        SetAlign(alClient);
        BringToFront();
    }
}

#include "moc_zel_image.cpp"
