#include "framework/data/database_place.h"

#include "framework/foundation/basis_class.h"
#include "framework/foundation/folders.h"
#include "framework/foundation/thread_session.h"
#include "platform/services/folders.h"

bool MayMakeDatabases() { return !ThreadSession || ThreadSession->Zelvar_User() <= 0; }

QString EmbeddedDatabaseFile(const QString& database) {
    const bool isSample = SameName(database, SampleDatabase);
    const QString stem = isSample ? SampleDatabase.toString() : database;
    const bool belongsToSample = isSample || database == SampleAccountingDatabase;
    const QString name = stem.endsWith(u".db"_s, Qt::CaseInsensitive) ? stem : stem + u".db"_s;
    if (name.contains(u'/') || name.contains(u'\\')) return NativePath(name);
    QString folder = NativePath(GetSpecialFolder(28) + u"\\Zelvar\\"_s);
    if (belongsToSample) folder += SampleDatabase.toString() + u'/';
    if (MayMakeDatabases()) MakePrivateFolder(folder);
    return folder + name;
}
