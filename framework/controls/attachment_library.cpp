// The suite's attachment library: stores the files that people attach to records.

#include <QFile>
#include <QFileInfo>

#include "framework/controls/zel_image.h"
#include "framework/data/blob_transfer.h"
#include "framework/data/xquery.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/library_slots.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/sql_dialect.h"
#include "framework/foundation/thread_session.h"
#include "platform/controls/dialogs.h"
#include "platform/runtime/clock.h"

namespace {

// A cancelled dialog yields an empty text, which Store takes as the sign to stop.
QString PickFile() {
    TOpenDialog dialog;
    dialog.Filter = u"Resimler|*.jpg;*.jpeg;*.png;*.bmp;*.gif;*.tif;*.tiff|Tüm dosyalar|*.*"_s;
    dialog.SetOptions(TOpenDialog::ofFileMustExist);
    return dialog.Execute() ? dialog.FileName : QString();
}

// The row is the user's own latest that has no file yet: others may add to the same record.
int AddRow(const QString& code, int tableType) {
    const QString user = QString::number(Session().Zelvar_User());
    TXQuery query(nullptr);
    // DOSYAADI is left out of the insert, and the SELECT below needs it to be null. Store fills it
    // only in its last statement, so finished attachments of the same record do not match.
    query.Execute(u"INSERT INTO EVRAK (TABLOTIPI,KOD,KULID) VALUES (%1,%2,%3)"_s.arg(QString::number(tableType),
                                                                                     QuotedSQLStr(code), user));
    query.RecSQL(
        u"SELECT MAX(KAYITNO) FROM EVRAK WHERE TABLOTIPI = %1 AND KOD = %2 AND KULID = %3 AND DOSYAADI IS NULL"_s.arg(
            QString::number(tableType), QuotedSQLStr(code), user));
    return int(query.Field(0)->AsInteger());
}

// A new attachment is of the given file, if any; for a stored one another file is asked for.
bool Store(DataGlobal, QString fileName, QString code, QString description, bool isNew, int tableType, int number) {
    const QString path = isNew && !fileName.isEmpty() ? fileName : PickFile();
    if (path.isEmpty()) return false;
    QFile file(path);
    // This check comes before AddRow, so an unreadable or empty file leaves no row behind.
    if (!file.open(QIODevice::ReadOnly) || file.size() == 0) RaiseWarning(GetIdText(-1482));
    // From here on a new and a stored attachment take the same path: the content goes into the
    // existing row first, then the columns that describe it.
    if (isNew) number = AddRow(code, tableType);
    const QString ofRow = u" WHERE KAYITNO = %1"_s.arg(number);
    if (!TransferBlobField(u"SELECT BILGI FROM EVRAK"_s + ofRow, u"BILGI"_s, &file, BlobDirection::Write)) {
        // Only a row that this call has inserted is removed. A stored attachment keeps its row
        // with the old name and size, because the UPDATE has not run yet.
        if (isNew) TXQuery(nullptr).Execute(u"DELETE FROM EVRAK"_s + ofRow);
        RaiseWarning(u"Dosya saklanamadı."_s);
    }
    const QString name = QFileInfo(path).fileName();
    // One arg() call replaces all markers in a single pass, so a "%3" inside a file name or
    // description stays as it is. EVRAKTIPI is 0 for a picture such as "plan.PNG" and 1 for
    // "plan.pdf"; ReadAttachments turns the 0 back into storedAsPicture.
    TXQuery(nullptr).Execute(
        u"UPDATE EVRAK SET DOSYAADI=%1, ACIKLAMA=%2, BILGIBOYUT=%3, EVRAKTIPI=%4, KAYITTAR='%5'"_s.arg(
            QuotedSQLStr(name), QuotedSQLStr(description), QString::number(file.size()),
            IsPictureFile(name) ? u"0"_s : u"1"_s, DateToDBStr(Today())) +
        ofRow);
    return true;
}

// Constructing this object during static initialisation is what offers Store under the name
// "EvrakSakla".
const struct AttachmentLibrary : OfferedLibrary {
    AttachmentLibrary() : OfferedLibrary(u"ZelImage.DLL"_s) {
        Export<bool(DataGlobal, QString, QString, QString, bool, int, int)>("EvrakSakla", Store);
    }
} library;

}  // namespace
