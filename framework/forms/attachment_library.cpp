// The suite's attachment library: stores the files that people attach to records.

#include <QFile>
#include <QFileInfo>

#include "framework/controls/attachments.h"
#include "framework/data/blob_transfer.h"
#include "framework/data/sql.h"
#include "framework/forms/grid_box_params.h"
#include "framework/forms/input_box.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/library_slots.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/thread_session.h"
#include "platform/controls/dialogs.h"
#include "platform/runtime/clock.h"

namespace {

QString PickFile() {
    TOpenDialog dialog;
    dialog.Filter = u"Tüm dosyalar|*.*|Resimler|*.jpg;*.jpeg;*.png;*.bmp;*.gif;*.tif;*.tiff"_s;
    dialog.SetOptions(TOpenDialog::ofFileMustExist);
    return dialog.Execute() ? dialog.FileName : QString();
}

// Inserts an attachment row and returns its number. It is this user's latest row without a file, because others may add
// to the same record meanwhile.
int AddRow(const QString& code, int tableType) {
    const int user = Session().Zelvar_User();
    ExecuteSql(Sql(u"INSERT INTO EVRAK (TABLOTIPI,KOD,KULID) VALUES (%1,%2,%3)", tableType, code, user));
    return int(ReadNumber(
        Sql(u"SELECT MAX(KAYITNO) FROM EVRAK WHERE TABLOTIPI = %1 AND KOD = %2 AND KULID = %3 AND DOSYAADI IS NULL",
            tableType, code, user)));
}

// Stores a file as a new attachment, or in place of a stored one. The user picks the file and enters its description,
// unless `fileName` already names a new attachment's file, as for dropped files.
bool StoreAttachment(DataGlobal, QString /*table*/, QString fileName, QString code, QString description, bool isNew,
                     int tableType, int number) {
    const QString path = isNew && !fileName.isEmpty() ? fileName : PickFile();
    if (path.isEmpty()) return false;
    QFile file(path);
    const QString name = QFileInfo(path).fileName();
    if (!file.open(QIODevice::ReadOnly)) RaiseWarning(GetIdText(-1482));
    if (file.size() == 0) RaiseWarning(u"Dosya boş: "_s + name);
    if (path != fileName) {
        const Variant entered = ShowInputBox(
            nullptr, {.Caption = GetIdText(-201), .UyariMetni = name, .initValue = description, .MaxLength = 255});
        if (entered.IsNull()) return false;
        description = entered.ToText();
    }
    if (isNew) number = AddRow(code, tableType);
    const QString ofRow = Sql(u" WHERE KAYITNO = %1", number);
    if (!TransferBlobField(u"SELECT BILGI FROM EVRAK"_s + ofRow, u"BILGI"_s, &file, BlobDirection::Write)) {
        if (isNew) ExecuteSql(u"DELETE FROM EVRAK"_s + ofRow);
        RaiseWarning(u"Dosya saklanamadı."_s);
    }
    ExecuteSql(Sql(u"UPDATE EVRAK SET DOSYAADI=%1, ACIKLAMA=%2, BILGIBOYUT=%3, EVRAKTIPI=%4, KAYITTAR=%5", name,
                   description, file.size(), IsPictureFile(name) ? 0 : 1, SqlDate{Today()}) +
               ofRow);
    return true;
}

// Returns the position of the picked attachment, counted from 1, or -1 for none.
int PickAttachment(DataGlobal, int tableType, QString /*table*/, QString code) {
    TZelGridBoxParams box(nullptr);
    box.Caption = GetIdText(-117);
    box.AddGridBoxColumn({.FieldName = u"SIRA"_s, .Visible = false});
    constexpr int stored = -1490;
    for (const int title : {-787, -201, stored})
        box.AddGridBoxColumn({.Caption = GetIdText(title).remove(u'&'),
                              .FieldType = title == stored ? ftDate : ftString,
                              .FieldName = u"F%1"_s.arg(-title)});
    for (const Attachment& each : ReadAttachments(tableType, code))
        box.ListSource.push_back({QString::number(box.ListSource.size() + 1), each.file, each.description, each.date});
    box.ReturnField = u"SIRA"_s;
    box.Height = 320;
    ShowGridBox(box);
    return box.ResultValues().value(0, u"-1"_s).toInt();
}

const struct AttachmentLibrary : OfferedLibrary {
    AttachmentLibrary() : OfferedLibrary(u"ZelImage.DLL"_s) {
        Export<bool(DataGlobal, QString, QString, QString, QString, bool, int, int)>("EvrakSakla", StoreAttachment);
        Export<int(DataGlobal, int, QString, QString)>("Listele", PickAttachment);
    }
} library;

}  // namespace
