/*
 * Keeps saved reports as a pair: a file with the book in folder_ and a record that names it. The
 * constructor reads the settings and the matching records into list_, the oldest first. SaveRapor
 * and RemoveRapor change file, record and list_ together, so the list stays valid without being
 * read again.
 */
#include "framework/reports/results/rapor_sonuc_eng.h"

#include <QDir>
#include <QFileInfo>

#include "framework/data/record_writer.h"
#include "framework/data/sql.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/settings.h"
#include "framework/foundation/text_routines.h"
#include "framework/foundation/thread_session.h"
#include "framework/reports/rapor_book.h"
#include "framework/services/parameter_cache.h"
#include "platform/runtime/clock.h"
#include "platform/services/folders.h"

// A negative template number becomes 0, so all reports without a template share one list. If the
// settings can't be opened, limit_ stays 0, which means no limit, and folder_ stays empty, which
// makes SaveRapor fail.
TRaporSonucEng::TRaporSonucEng(IRaporBook* book, int taslakId, int module, int program)
    : book_(book),
      template_(std::max(taslakId, 0)),
      module_(module == -1 ? Session().Zelvar_Modul() : module),
      program_(program == -1 ? Session().Zelvar_Program() : program) {
    constexpr int reportModule = 14;
    if (const TXQuery* const settings = OpenCachedParamQuery(PRM_GENEL)) {
        limit_ = int(settings->FieldByName(u"RAPORSAYISI")->AsInteger());
        folder_ = NativePath(settings->FieldByName(u"RAPORKAYITYOLU")->AsString().trimmed());
    }
    QString condition =
        Sql(u"MODUL_NO=%1 AND KULNO=%2 AND PARENT_TASLAK_ID=%3", module_, Session().Zelvar_User(), template_);
    // In module 14 the results of all programs appear together.
    if (module_ != reportModule) condition += Sql(u" AND PROGRAM_NO=%1", program_);
    if (IsWebDesktopStyle()) condition += u" AND RAPOR_TIPI=1"_s;
    // The record number decides between equal dates. SaveRapor relies on this order when it takes
    // the front as the oldest.
    for (const TXQuery& row :
         Rows(Sql(u"SELECT * FROM RAPORSONUC WHERE %1 ORDER BY RAPOR_TARIHI, INCKEYNO", Raw(condition))))
        list_.push_back({int(row.FieldByName(u"INCKEYNO")->AsInteger()), row.FieldByName(u"RAPOR_TARIHI")->AsDateTime(),
                         row.FieldByName(u"RAPOR_ACIKLAMA")->AsString(), row.FieldByName(u"RAPOR_GUID")->AsString(),
                         int(row.FieldByName(u"RAPOR_TIPI")->AsInteger()), template_});
}

QString TRaporSonucEng::FileOf(const TRaporSonuc& result) const {
    // A folder in the stored name is dropped: "x/abc" gives "abc.vts" directly in folder_.
    return QDir(folder_).filePath(QFileInfo(result.RAPOR_GUID).fileName() + u".vts"_s);
}

bool TRaporSonucEng::SaveRapor(const QString& description) {
    if (!book_) return true;
    if (folder_.isEmpty()) return false;  // otherwise wages would be saved in the folder where the program was started
    TRaporSonuc result{0, Now(), description, NewGuidText(), book_->IsClassic() ? 0 : 1, template_};
    try {
        // The file comes before the record, so a failed save leaves no record that points to
        // nothing.
        MakePrivateFile(FileOf(result));
        book_->SaveToFile(FileOf(result));
        result.INCKEYNO = RecordWriter(u"TBLRAPORSONUC"_s, u"TBLRAPORSONUC_SEQ"_s)
                              .Insert({{u"MODUL_NO"_s, module_},
                                       {u"PROGRAM_NO"_s, program_},
                                       {u"KULNO"_s, Session().Zelvar_User()},
                                       {u"RAPOR_TARIHI"_s, Variant::Date(result.RAPOR_TARIHI)},
                                       {u"RAPOR_ACIKLAMA"_s, description},
                                       {u"RAPOR_GUID"_s, result.RAPOR_GUID},
                                       {u"RAPOR_TIPI"_s, result.RAPOR_TIPI},
                                       {u"PARENT_TASLAK_ID"_s, template_}});
    } catch (const Exception&) {
        QFile::remove(FileOf(result));
        return false;
    }
    list_.push_back(result);
    // With a limit of 10, the eleventh result removes the first. Only one goes per save, and a
    // failed removal doesn't make the save fail.
    if (limit_ > 0 && std::ssize(list_) > limit_) RemoveRapor(list_.front().RAPOR_GUID);
    return true;
}

bool TRaporSonucEng::RemoveRapor(const QString& guid) try {
    const auto result = std::ranges::find(list_, guid, &TRaporSonuc::RAPOR_GUID);
    if (result == list_.end()) return false;
    // If the file can't be deleted, the record stays and the user can try again. A file that is
    // already gone is no obstacle.
    if (const QString file = FileOf(*result); QFile::exists(file) && !QFile::remove(file)) return false;
    ExecuteSql(Sql(u"DELETE FROM RAPORSONUC WHERE INCKEYNO=%1", result->INCKEYNO));
    // `guid` may refer to the text inside this entry, as it does when SaveRapor calls, so don't
    // use it afterwards.
    list_.erase(result);
    return true;
} catch (const Exception&) {
    return false;
}
