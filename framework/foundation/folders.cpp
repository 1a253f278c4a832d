/*
 * Finds the folders that the program works with, and clears out old temporary files. Temporary
 * folders are built per process, below a product folder, so that processes running at the same
 * time don't share files. The session decides between the web and the desktop variant and can name
 * the program folder; without such a name or without a session, the executable's folder or the
 * registry is used.
 */
#include "framework/foundation/folders.h"

#include <QCoreApplication>
#include <QDateTime>
#include <QDir>

#include "framework/foundation/basis_class.h"
#include "framework/foundation/settings.h"
#include "framework/foundation/text_routines.h"
#include "framework/foundation/thread_session.h"
#include "platform/services/folders.h"
#include "platform/services/settings_registry.h"

namespace {

constexpr int LocalApplicationData = 28;
constexpr int CommonApplicationData = 35;

QString MakeProcessFolder(int specialFolder, const QString& product, const QString& subFolder) {
    const QString process = QString::number(QCoreApplication::applicationPid());
    const QString path = u"%1\\Temp\\%2\\%3\\"_s.arg(SpecialFolder(specialFolder), product, process);
    // For process 1234 and subfolder "Rapor", the path below the special folder is
    // Temp\ZelvarApp\1234\Rapor\. Without a subfolder it ends after the process number.
    const QString folder = IncludeBackslash(NativePath(path + subFolder));
    MakePrivateFolder(folder);
    return folder;
}

// A new folder stays, even when it is empty: another process may have just created it.
void RemoveFilesOlderThan(const QDateTime& time, const QString& folder) {
    // Links are left out, so the recursion doesn't leave the folder through them.
    constexpr auto all = QDir::Files | QDir::Dirs | QDir::Hidden | QDir::NoDotAndDotDot | QDir::NoSymLinks;
    for (const QFileInfo& entry : QDir(folder).entryInfoList(all)) {
        // Read before the recursion, because deleting a folder's contents renews its modification
        // time and would make it look new.
        const bool isOld = entry.lastModified() < time;
        if (entry.isDir()) RemoveFilesOlderThan(time, entry.filePath());
        // rmdir removes only empty folders, so an old folder that still holds a recent file stays.
        if (isOld) entry.isDir() ? QDir().rmdir(entry.filePath()) : QFile::remove(entry.filePath());
    }
}

}  // namespace

QString GetSpecialFolder(int number) { return SpecialFolder(number); }

QString GetWebTempFolder(const QString& subFolder) {
    return MakeProcessFolder(LocalApplicationData, u"YuzoWeb"_s, subFolder);
}

QString GetAppTempFolder(const QString& subFolder) {
    return MakeProcessFolder(CommonApplicationData, u"ZelvarApp"_s, subFolder);
}

QString GetProgramFolder() {
    const QString& named = Session().Prog_Dir();
    return named.isEmpty() ? IncludeBackslash(QCoreApplication::applicationDirPath()) : named;
}

QString GetTempFolder() { return IsWebDesktopStyle() ? GetWebTempFolder() : IncludeBackslash(TemporaryFolder()); }

void RemoveOldTemporaryFiles() {
    const QDateTime weekAgo = QDateTime::currentDateTime().addDays(-7);
    // The second folder is the parent of the process folders that GetAppTempFolder creates, so
    // what ended processes left there is found too.
    for (const QString& folder : {GetTempFolder(), SpecialFolder(CommonApplicationData) + u"\\Temp\\ZelvarApp"_s})
        RemoveFilesOlderThan(weekAgo, NativePath(folder));
}

QString GetTypeLibraryPath(const QString& fileName) {
    QString root;
    // A session takes precedence, and the registry is then not read. When neither gives a root,
    // the path stays relative.
    if (ThreadSession)
        root = ThreadSession->RootProgDir();
    else if (const auto suite = RegistryKey::Open(RegistryRoot::Machine, SuiteRegistryKey.toString()))
        root = IncludeBackslash(suite->ReadText(u"KokDizin"));
    return NativePath(root + u"ZelTLB\\"_s + fileName);
}
