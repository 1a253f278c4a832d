#include "framework/data/database_place.h"

#include "framework/foundation/folders.h"
#include "platform/services/folders.h"

QString EmbeddedDatabaseFile(const QString& database) {
    const bool isSample = SameName(database, SampleDatabase);
    const QString stem = isSample ? SampleDatabase.toString() : database;
    const bool isOfSample = isSample || database == SampleBooks;
    const QString name = stem.endsWith(u".db"_s, Qt::CaseInsensitive) ? stem : stem + u".db"_s;
    if (name.contains(u'/') || name.contains(u'\\')) return NativePath(name);
    QString folder = NativePath(GetSpecialFolder(28) + u"\\Zelvar\\"_s);
    MakePrivateFolder(folder);
    if (isOfSample) MakePrivateFolder(folder = NativePath(folder + SampleDatabase.toString() + u'\\'));
    return folder + name;
}
