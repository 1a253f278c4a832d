/*
 * Supplies the steps around a file import: choosing the file, logging the work, and writing,
 * offering and opening lists of results. RunLogged encloses the import and passes its errors on.
 * The list functions come after it and turn failures to write or open a list into messages, so
 * that a finished import doesn't look like a failed one.
 */
#include "module/inputs/files/import_windows.h"

#include <QFileInfo>

#include "framework/controls/zel_edit.h"
#include "framework/data/conn_transactions.h"
#include "framework/foundation/messages.h"
#include "module/common/payroll_session.h"
#include "module/common/questions.h"
#include "platform/controls/dialogs.h"
#include "platform/controls/standard.h"
#include "platform/services/desktop.h"
#include "platform/services/folders.h"
#include "platform/services/text_file.h"

namespace {

const QString LogKind = u"TEXT"_s;

enum Readers { Everybody, OwnerOnly };

// Returns why the list couldn't be written, or an empty text.
QString WriteList(const QString& path, const QStringList& lines, Readers readers) {
    try {
        // Comes before the text is written, so that the names and wages don't first land in a file
        // with wider access.
        if (readers == OwnerOnly) MakePrivateFile(path);
        // The last line gets a line break too, while an empty list gives an empty file.
        WriteTextFile(path, lines.isEmpty() ? QString() : lines.join(u"\r\n") + u"\r\n"_s);
        return {};
    } catch (const EStreamError& error) {
        return error.Message();
    }
}

void ReportUnwrittenList(const QString& why) {
    ShowMessageBox(u"Aktarım yapıldı, ancak aktarım sonuçları dosyaya yazılamadı.\r\n"_s + why, InformationMessage);
}

void OfferToSaveList(TSaveDialog& dialog, const QString& offer, const QStringList& lines) {
    if (lines.isEmpty()) return;
    ShowMessageBox(offer, InformationMessage);
    dialog.Filter = u"Text files (*.txt)|*.TXT|Any file (*.*)|*.*"_s;
    // The dialog returns after a refused overwrite or a failed write, so the clerk can choose
    // another place. The loop ends when the list is written or he cancels.
    while (dialog.Execute()) {
        const QString path = dialog.FileName + u".txt"_s;
        // The dialog has only asked about the typed name, without ".txt". The full name may be that of the file that
        // was just imported.
        if (QFileInfo::exists(NativePath(path)) && !Agrees(path + u" dosyası zaten var. Üzerine yazılsın mı?"_s))
            continue;
        const QString failure = WriteList(path, lines, Everybody);
        if (failure.isEmpty()) return OpenList(path);
        ReportUnwrittenList(failure);
    }
}

}  // namespace

// Cancelling the dialog leaves the name as it was.
void BrowseInto(TZelEdit& name, TOpenDialog& dialog) {
    if (dialog.Execute()) name.SetText(dialog.FileName);
}

// An empty field and one with several characters, such as ";;", both give a blank.
QChar SeparatorIn(const TZelEdit& edit) { return edit.Text().size() == 1 ? edit.Text().front() : u' '; }

void EnableOtherCompanies(TCheckBox& option) { option.SetEnabled(PayrollSession().MerkezMi); }

// The text for a failure ends where the error message follows, so includesErrorText must be true
// with it.
ImportLog ImportLog::Of(const QString& caption, const QString& file) {
    const QString ofFile = u" Dosya adı : "_s + file;
    return {caption + u" işlemine başlandı."_s + ofFile, caption + u" işlemi tamamlandı."_s + ofFile,
            caption + u" işlemi tamamlanamadı."_s + ofFile + u" Hata Mesajı: "_s, true};
}

void ImportLog::RunLogged(const std::function<void()>& work) const {
    // Ignores a failure of the log at the end, since the clerk must hear the result of the import.
    const auto end = [](const QString& entry) {
        try {
            WriteInternalLog(LogKind, entry);
        } catch (const Exception&) {
        }
    };
    // This entry isn't guarded: if it can't be written, the error goes to the caller and the work
    // doesn't start.
    WriteInternalLog(LogKind, started);
    try {
        work();
    } catch (const Exception& error) {
        end(includesErrorText ? failed + error.Message() : failed);
        // The log only records the error. It is thrown again so that the caller doesn't go on as
        // if the import had succeeded.
        throw;
    }
    // Stands outside the try block and is reached only if the work raised nothing, so a run gets
    // either this entry or the one for failure.
    end(done);
}

QString WriteImportLog(const QString& name, const QStringList& lines) {
    const QString path = DocumentsFolder() + u'/' + name;
    const QString failure = WriteList(path, lines, OwnerOnly);
    if (failure.isEmpty()) return path;
    ReportUnwrittenList(failure);
    return {};
}

void OpenList(const QString& path) {
    try {
        // An empty path is what WriteImportLog returns after a failure it has already reported, so
        // its result can be passed here directly.
        if (!path.isEmpty()) OpenWithDesktop(path);
    } catch (const Exception&) {
        ShowMessageBox(u"Aktarım sonuçları kaydedildi, ama dosya açılamadı: "_s + path, InformationMessage);
    }
}

void OfferOverLimitList(TSaveDialog& dialog, const QStringList& lines) {
    OfferToSaveList(
        dialog,
        u"Toplam çalışma gününü aşan personeller var. Bu personelleri görmek için listeyi text dosya olarak "
        "saklayabilirsiniz!"_s,
        lines);
}

void OfferRejectedList(TSaveDialog& dialog, const QStringList& lines) {
    OfferToSaveList(
        dialog,
        u"Aktarılamayan kayıtlar mevcut. Bu kayıtlar ile alakalı bilgilere erişmek için ilgili log dosyasını "
        "kaydedebilirsiniz!"_s,
        lines);
}
