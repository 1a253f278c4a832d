// The suite's connection library, which returns the connection settings for a login.

#include <QFileInfo>

#include "framework/data/connection_helpers.h"
#include "framework/data/database_place.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/folders.h"
#include "framework/foundation/library_slots.h"
#include "framework/foundation/thread_session.h"
#include "platform/services/settings_registry.h"

namespace {

std::optional<RegistryKey> OpenSuiteSettings() {
    return RegistryKey::Open(RegistryRoot::Machine, SuiteRegistryKey.toString());
}

// Returns the name of the ODBC driver that the installation's settings choose, or `defaultDriver`.
QString OdbcDriverName(const QString& defaultDriver) {
    const auto suite = OpenSuiteSettings();
    const QString own = suite ? suite->ReadText(u"VeriTabaniSurucusu") : QString();
    return own.isEmpty() ? defaultDriver : own;
}

// A server without a certificate generates a new one at each start, which no client can verify. So the installation's
// settings can allow any certificate.
bool AcceptsAnyCertificate() {
    const auto suite = OpenSuiteSettings();
    return suite && suite->ReadBool(u"VeriTabaniSertifikaKabul");
}

// The shared database ZELVAR is attached to the company's file, so a login to ZELVAR opens the file of the session's
// company.
QString DatabaseFilePath(const QString& database) {
    const bool isShared = SameName(database, u"ZELVAR") && ThreadSession && !ThreadSession->DataBaseName().isEmpty();
    const QString file = EmbeddedDatabaseFile(isShared ? ThreadSession->DataBaseName() : database);
    if (!MayMakeDatabases() && !QFileInfo::exists(file))
        throw EDatabaseError(u"Veritabanı dosyası bulunamadı, sistem yöneticinize başvurunuz: "_s +
                             QFileInfo(file).fileName());
    return file;
}

DbxSettings GetZelvarDBX(TDataBaseType kind, QString extra, QString database, QString host, QString user,
                         QString password, QString application) {
    const bool converts = !extra.contains(u"{DONTCONVERT}"_s);
    ConnectionSettings connection;
    if (kind == dtMsSQL && host.isEmpty())
        connection.values = {
            {u"Provider"_s, u"Embedded"_s},
            {u"Definition"_s, u"company"_s},
            {u"Data Source"_s, DatabaseFilePath(database)},
            {u"User ID"_s, user},
        };
    else if (kind == dtMsSQL)
        connection.values = {
            {u"Provider"_s, u"Odbc"_s},
            {u"Driver"_s, OdbcDriverName(u"ODBC Driver 18 for SQL Server"_s)},
            {u"Server"_s, host},
            {u"Database"_s, database},
            {u"UID"_s, user},
            {u"PWD"_s, password},
            {u"APP"_s, application},
            {u"Encrypt"_s, u"yes"_s},
            {u"TrustServerCertificate"_s, AcceptsAnyCertificate() ? u"yes"_s : u"no"_s},
            {u"AutoTranslate"_s, converts ? u"yes"_s : u"no"_s},
            {u"Letters"_s, converts ? u"Western"_s : u"Turkish"_s},
        };
    else
        connection.values = {
            {u"Provider"_s, u"Odbc"_s}, {u"Driver"_s, OdbcDriverName(u"Oracle"_s)}, {u"DBQ"_s, host}, {u"UID"_s, user},
            {u"PWD"_s, password},
        };
    DbxSettings settings;
    settings.ConnectionString = connection.ToText();
    return settings;
}

// Returns the session's own instructions unchanged, because a connection needs no others.
QString GetSessInitInstructionSet(TDataBaseType, QString /*sessionId*/, QString packageText, TZelvarProgram) {
    return packageText;
}

const struct ConnectionLibrary : OfferedLibrary {
    ConnectionLibrary() : OfferedLibrary(u"ZelDBXC.DLL"_s) {
        Export<GetZelvarDbxExport>("GetZelvarDBX", GetZelvarDBX);
        Export<GetSessInitExport>("GetSessInitInstructionSet", GetSessInitInstructionSet);
    }
} library;

}  // namespace
