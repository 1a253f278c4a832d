#include "framework/controls/zel_image.h"

#include <QBuffer>
#include <QDir>
#include <QFileInfo>

#include "framework/controls/resource_images.h"
#include "framework/data/blob_transfer.h"
#include "framework/data/user_rights.h"
#include "framework/data/xquery.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/folders.h"
#include "framework/foundation/library_slots.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/shell.h"
#include "framework/foundation/sql_dialect.h"
#include "framework/foundation/thread_session.h"
#include "platform/controls/label.h"
#include "platform/controls/screen.h"
#include "platform/controls/shapes.h"
#include "platform/controls/speed_button.h"

namespace {

const ClassRegistration<TZelImage> registration;

// Of each button: its glyph and its text.
struct Face {
    const char* glyph;
    int text;
};
constexpr Face Faces[] = {{"BMP0", -30},  {"BMP1", -31}, {"BMP2", -32},   {"BMP3", -33},   {"BMP4", -34},
                          {"BMP5", -541}, {"BMP6", -35}, {"BMP8", -1483}, {"BMP9", -1277}, {"BMP10", -189}};

constexpr int KeptOutside = 2;  // a document system that has the documents itself

}  // namespace

bool IsPictureFile(const QString& name) {
    static const QStringList endings = {u"jpg"_s, u"jpeg"_s, u"bmp"_s, u"png"_s, u"tif"_s, u"tiff"_s, u"gif"_s};
    return endings.contains(QFileInfo(name).suffix(), Qt::CaseInsensitive);
}

TZelImage::TZelImage(TComponent* owner) : TCustomPanel(owner) {
    SetBevelOuter(bvRaised);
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
        button->OnClick = {this, &TZelImage::ButtonClick};
        button->SetParent(bar);
        buttons_[i] = button;
    }
    for (const Button toggle : {Stretch, Info}) {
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
    EnableButtons();
}

TZelImage::~TZelImage() = default;

TBitmap* TZelImage::Picture() const { return picture_->Picture(); }

void TZelImage::SetCode(const QString& code) {
    if (code_ == code.trimmed()) return;
    code_ = code.trimmed();
    Reload();
}

void TZelImage::SetTableType(TTableType type) {
    if (std::exchange(tableType_, type) != type) Reload();
}

void TZelImage::SetReadOnly(bool readOnly) {
    readOnly_ = readOnly;
    EnableButtons();
}

void TZelImage::Reload() {
    attachments_.clear();
    TXQuery query(nullptr);
    const QString select =
        u"SELECT KAYITNO,DOSYAADI,ACIKLAMA,KAYITTAR,BILGIBOYUT,EVRAKTIPI FROM EVRAK WHERE TABLOTIPI = %1 AND KOD = "_s
            .arg(tableType_) +
        QuotedSQLStr(code_) + u" ORDER BY KAYITNO"_s;
    try {
        if (tableExists_ && !code_.isEmpty())
            for (bool more = query.RecSQL(TXQuery::SQLWithNoLock(select)); more; more = !query.Eof()) {
                const QString file = query.Field(1)->AsString();
                attachments_.push_back({.number = int(query.Field(0)->AsInteger()),
                                        .file = file,
                                        .description = query.Field(2)->AsString(),
                                        .date = query.Field(3)->DisplayText(),
                                        .size = int(query.Field(4)->AsInteger()),
                                        .isPicture = query.Field(5)->AsInteger() == 0 || IsPictureFile(file)});
                query.Next();
            }
    } catch (const Exception&) {
        tableExists_ = false;
    }
    GoTo(0);
}

void TZelImage::GoTo(size_t position) {
    position_ = attachments_.empty() ? 0 : std::min(position, attachments_.size() - 1);
    ShowCurrent();
}

void TZelImage::ShowCurrent() {
    EnableButtons();
    // The former one goes first: what cannot be read must not leave another one's picture standing.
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
    if (!Founded()) return;
    const BusyCursor busy;
    if (Current().isPicture)
        shown.LoadFromBytes(Content());
    else
        shown = ZelvarResourceObj().GetBitMap(u"BMP9"_s, TZelvarResourceObj::Large);
    picture_->SetPicture(&shown);
}

void TZelImage::EnableButtons() {
    const bool isOpen = tableExists_ && !code_.isEmpty() && Session().DokumanSistemi() != KeptOutside;
    const quint8 rights =
        isOpen && !readOnly_ ? GetProgramRightFlags(Session().Zelvar_Modul(), Session().Zelvar_Program()) : 0;
    for (TSpeedButton* button : buttons_) button->SetEnabled(isOpen && Founded());
    buttons_[Add]->SetEnabled(rights & InsertRight);
    buttons_[Change]->SetEnabled(Founded() && rights & EditRight);
    buttons_[Delete]->SetEnabled(Founded() && rights & DeleteRight);
}

void TZelImage::ButtonClick(TObject* Sender) {
    switch (std::ranges::find(buttons_, Sender) - buttons_.begin()) {
        case First: return GoTo(0);
        case Prior: return GoTo(position_ == 0 ? 0 : position_ - 1);
        case Next: return GoTo(position_ + 1);
        case Last: return GoTo(attachments_.size());
        case Add: return AddFile();
        case Change: return Store(Current().file, false);
        case Delete: return DeleteCurrent();
        case Stretch: picture_->Stretch = buttons_[Stretch]->Down(); return picture_->Invalidate();
        case Open: return OpenCurrent();
        case Info: return info_->SetVisible(buttons_[Info]->Down());
        default: return;
    }
}

// The attachment library asks for the file, or takes the one that it is given.
void TZelImage::Store(const QString& file, bool isNew) {
    isNew ? OnBeforeInsert(this) : OnBeforeModify(this);
    const LibraryHandle library = LoadDll(CommonLibraryPath(u"ZelImage.DLL"_s));
    const auto store = FindExport<bool(DataGlobal, QString, QString, QString, bool, int, int)>(library, "EvrakSakla");
    if (!store) return;
    const bool stored = CallLibrary(library, [&] {
        return store(GetDataGlobal(), file, code_, isNew ? QString() : Current().description, isNew, tableType_,
                     isNew ? 0 : Current().number);
    });
    if (!stored) return;
    const size_t changed = position_;
    Reload();
    GoTo(isNew ? attachments_.size() : changed);
}

void TZelImage::FilesDropped(const QStringList& files) {
    if (!buttons_[Add]->Enabled()) return;
    for (const QString& file : files) AddFile(file);
}

void TZelImage::DeleteCurrent() {
    OnBeforeDelete(this);
    if (ShowMessageBox(GetIdText(-1398), QuestionMessage) != mrYes) return;
    TXQuery(nullptr).Execute(u"DELETE FROM EVRAK WHERE KAYITNO = %1"_s.arg(Current().number));
    const size_t next = position_;
    Reload();
    GoTo(next);
}

QByteArray TZelImage::Content() const {
    QBuffer content;
    content.open(QIODevice::ReadWrite);
    TransferBlobField(u"SELECT BILGI FROM EVRAK WHERE KAYITNO = %1"_s.arg(Current().number), u"BILGI"_s, &content,
                      BlobDirection::Read);
    if (content.size() == 0) throw Exception(u"Dosya bilgisi okunamadı !..."_s);
    return content.data();
}

void TZelImage::OpenCurrent() {
    const QString path = QDir(GetTempFolder()).filePath(QFileInfo(Current().file).fileName());
    QFile file(path);
    const QByteArray content = Content();
    if (!file.open(QIODevice::WriteOnly) || file.write(content) != content.size()) RaiseWarning(GetIdText(-1482));
    file.close();
    if (!OpenDocument({}, path)) ShowMessageBox(GetIdText(-1482), InformationMessage);
}

#include "moc_zel_image.cpp"
