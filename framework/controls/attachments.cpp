/*
 * Lists the attachments of a record and hands out their files. ReadAttachments fetches only the
 * describing columns; the bytes stay in BILGI until Content() reads them by KAYITNO. WriteTo and
 * WriteForOpening both go through Content(), so a row without content raises an error before the
 * target file is written.
 */
#include "framework/controls/attachments.h"

#include <QBuffer>
#include <QFileInfo>

#include "framework/data/blob_transfer.h"
#include "framework/data/sql.h"
#include "framework/foundation/folders.h"
#include "framework/foundation/settings.h"
#include "framework/foundation/text_routines.h"
#include "platform/services/folders.h"
#include "platform/services/whole_file.h"

namespace {

// Only the part after the last dot counts, in lower case: "Scan.JPG" gives "jpg". A name without
// an ending gives an empty text, which is in neither list.
bool HasEnding(const QString& name, const QString& endings) {
    return endings.split(u' ').contains(LowerAscii(QFileInfo(name).suffix()));
}

}  // namespace

bool IsPictureFile(const QString& name) { return HasEnding(name, u"jpg jpeg bmp png tif tiff gif"_s); }

bool Attachment::IsPicture() const { return storedAsPicture || IsPictureFile(file); }

QString Attachment::FileName() const {
    // If neither separator occurs, both searches give -1 and the name is kept from position 0. For
    // "C:\docs\a.pdf" the last separator is at 7, so "a.pdf" remains.
    return MakeValidFileName(file.sliced(std::max(file.lastIndexOf(u'/'), file.lastIndexOf(u'\\')) + 1), u"_"_s);
}

bool Attachment::MayBeOpened() const {
    // Judges the cleaned name, because that is the one WriteForOpening gives to the file.
    return IsPictureFile(FileName()) ||
           HasEnding(FileName(), u"pdf txt csv rtf doc docx xls xlsx ppt pptx odt ods odp udf eml msg zip webp heic"_s);
}

QByteArray Attachment::Content() const {
    QBuffer content;
    content.open(QIODevice::ReadWrite);
    TransferBlobField(Sql(u"SELECT BILGI FROM EVRAK WHERE KAYITNO = %1", number), u"BILGI"_s, &content,
                      BlobDirection::Read);
    // Store refuses empty files, so an empty result counts as a failed read.
    if (content.size() == 0) throw Exception(u"Dosya bilgisi okunamadı !..."_s);
    return content.data();
}

void Attachment::WriteTo(const QString& path) const { WriteWholeFile(path, Content()); }

QString Attachment::WriteForOpening() const {
    // A new GUID for each call lets the file keep its own name without meeting another of the same
    // name.
    const QString folder = GetTempFolder() + NewGuidText() + u'/';
    MakePrivateFolder(folder);
    WriteTo(folder + FileName());
    return folder + FileName();
}

std::vector<Attachment> ReadAttachments(int tableType, const QString& code) {
    // The order goes into the statement as Raw because it is SQL, not a value. KAYITNO decides
    // between attachments with the same date.
    const bool byDate = ReadPrgParamFlag(u"STOK"_s, u"DOSYA_KAYIT_TARIHINE_GORE_GELSIN"_s);
    const QString select =
        Sql(u"SELECT KAYITNO,DOSYAADI,ACIKLAMA,KAYITTAR,EVRAKGUID,BILGIBOYUT,EVRAKTIPI FROM EVRAK "
            "WHERE TABLOTIPI = %1 AND KOD = %2 ORDER BY %3",
            tableType, code, Raw{byDate ? u"KAYITTAR DESC,KAYITNO DESC"_s : u"KAYITNO"_s});
    std::vector<Attachment> attachments;
    for (const TXQuery& query : Rows(TXQuery::SQLWithNoLock(select)))
        attachments.push_back({.number = int(query.Field(0)->AsInteger()),
                               .file = query.Field(1)->AsString(),
                               .description = query.Field(2)->AsString(),
                               .date = query.Field(3)->DisplayText(),
                               .guid = query.Field(4)->AsString().trimmed(),
                               .size = int(query.Field(5)->AsInteger()),
                               .storedAsPicture = query.Field(6)->AsInteger() == 0});
    return attachments;
}

QString AttachmentTableName(int tableType) {
    // The position in the list is the table type, so the repeated names must stay: 28, 29 and 30
    // all give "STHAR". A type outside the list gives an empty text.
    static const QStringList names =
        u"Genel Stok Cari Personel Demirbas UAKAriza UAKMAS DagPlasiyer BnkSubeSabit BnkHesSabit KullanP Fatura "
        "Sipariş Teklif CRMSATAKT CRMPAZAKT CRMPAZALTAKT CRMADAY CRMFIRSAT Isemri CRMSKYSABIT CRMANKSABIT CEKSENET "
        "IHRDOSYAMAS ESNYAPMAS ESNOZTRA TEKLIFTRA SIPATRA STHAR STHAR STHAR KVKK KVKK ILETISIMIZINKAYITLARI "
        "PROFORMATRA POLICEMAS MASRAFMAS MASRAFTRA FMEAANALIZ"_s.split(u' ');
    return names.value(tableType);
}
