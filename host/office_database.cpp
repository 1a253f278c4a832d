/*
 * Chooses, opens and fills the database that the desktop works with, and finds the login to
 * propose. ChooseDatabase puts a database name into the session, and the other functions work on
 * whatever the session names, so it comes first. OpenDatabase creates the sample by itself but
 * only checks other databases; those are created by SetUpCompany. Work that may create a file
 * holds a lock in the file's folder, so that desktops starting together don't disturb each other.
 * Refusals are raised as warnings.
 */
#include "host/office_database.h"

#include <QFileInfo>
#include <QLockFile>
#include <QScopeGuard>
#include <QtEndian>
#include <QDir>

#include "framework/data/connection_helpers.h"
#include "framework/data/connection_table.h"
#include "framework/data/database_place.h"
#include "framework/data/sql.h"
#include "framework/database/new_company.h"
#include "framework/database/sample_books.h"
#include "framework/database/sample_company.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/folders.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/scramblers.h"
#include "framework/foundation/thread_session.h"
#include "platform/services/settings_registry.h"

namespace {

const QString SetUpHint = u"Yeni bir işyeri kurmak için: ./start --kur"_s;

QString DesktopKey(const TBasisClass& session) { return session.ZelvarKey() + u"\\Masaustu"_s; }
// Each combination of host and database has a key of its own, so the remembered user and company
// belong to one database. For an embedded database the host is empty, and trimming leaves just the
// database name.
QString LoginKey() {
    return DesktopKey(Session()) + u'\\' + (Session().DB_HostName() + u' ' + Session().DataBaseName()).trimmed();
}

// An SQL Server type without a host name stands for a database in a local file.
bool IsEmbedded() { return Session().DataBaseType() == dtMsSQL && Session().DB_HostName().isEmpty(); }
bool IsSample() { return IsEmbedded() && SameName(Session().DataBaseName(), SampleDatabase); }
QString DatabaseFile() { return EmbeddedDatabaseFile(Session().DataBaseName()); }

// The settings that hold a password.
std::vector<std::pair<QString, QString>> PasswordSettings(const TBasisClass& session) {
    // The first password is under the session's own key, the others under the key shared by the
    // suite.
    std::vector<std::pair<QString, QString>> settings{{session.ZelvarKey(), u"VeriTabaniSifresi"_s}};
    for (const QString& name : {u"OrtakVeriTabaniSifresi"_s, u"ImzaSifresi"_s, u"FabrikaVeriTabaniSifresi"_s,
                                u"TekstilbankSifresi"_s, u"FinansbankSifresi"_s, u"BesAgesaAnahtari"_s})
        settings.emplace_back(SuiteRegistryKey.toString(), name);
    return settings;
}

// A missing key and an empty value give the same result, and the callers treat both as not set.
QString ReadSetting(const QString& key, const QString& name) {
    const auto settings = RegistryKey::Open(RegistryRoot::Machine, key);
    return settings ? settings->ReadText(name) : QString();
}

// Returns false if only an administrator of the machine may write the setting.
bool StoreSetting(const QString& key, const QString& name, const QString& value) {
    try {
        RegistryKey::Create(RegistryRoot::Machine, key).WriteText(name, value);
        return true;
    } catch (const ERegistryException&) {
        return false;
    }
}

// Lets desktops that start at the same time create a database file one after the other.
class FileCreationLock {
public:
    // The lock file belongs to the folder, not to the database, so work on two databases in one
    // folder also takes turns. It is released when the object goes out of scope.
    explicit FileCreationLock(const QString& file) : lock_(QFileInfo(file).path() + u"/kurulum.lock"_s) {
        // In milliseconds, so two minutes: enough for another desktop to finish creating its
        // database.
        constexpr int patience = 120'000;
        lock_.setStaleLockTime(0);  // no age limit; locks of ended processes are still taken over
        if (!lock_.tryLock(patience))
            RaiseWarning(u"Veritabanının klasörüne yazılamıyor, sistem yöneticinize başvurunuz: "_s +
                         QFileInfo(file).path());
    }

private:
    QLockFile lock_;
};

// Refuses a file that isn't a database of this program. Opening it would make a database of a missing or empty file,
// and change another program's file.
void RequireOwnFile(const QString& path) {
    QFile file(path);
    if (!file.exists()) RaiseWarning(u"Veritabanı dosyası bulunamadı: %1\r\n%2"_s.arg(path, SetUpHint));
    if (!file.open(QIODevice::ReadOnly))
        RaiseWarning(u"Veritabanı dosyası okunamıyor, sistem yöneticinize başvurunuz: "_s + path);
    if (file.size() == 0) RaiseWarning(u"Veritabanı dosyası boş, sistem yöneticinize başvurunuz: "_s + path);
    // Positions in the SQLite file header. Byte 18 is 2 for a database with a write-ahead log, and
    // bytes 60 to 63 hold the user version with the highest byte first: 0, 0, 0, 7 is version 7. A
    // database whose version was never set has 0 there.
    constexpr int headerSize = 100, journalAt = 18, versionAt = 60, writeAhead = 2;
    const QByteArray header = file.read(headerSize);
    // While the desktop that created a database is still open, its version may only be in the journal.
    const bool isOwn =
        header.size() == headerSize && header.startsWith("SQLite format 3") && header[journalAt] == writeAhead &&
        (qFromBigEndian<qint32>(header.constData() + versionAt) > 0 || QFileInfo(path + u"-wal"_s).size() > 0);
    if (!isOwn)
        RaiseWarning(
            u"Veritabanı dosyası bozuk ya da bu programın veritabanı değil, sistem yöneticinize başvurunuz: "_s + path);
}

// A missing shared database isn't created again. It would lack the holidays, currencies and settings for closing a
// month, and nobody would notice.
void RequireSharedDatabase(const QString& database) {
    const QString path = QFileInfo(database).path() + u"/ZELVAR.db"_s;
    // The size of a file that doesn't exist is 0 as well, so one test covers both cases.
    if (QFileInfo(path).size() == 0)
        RaiseWarning(
            u"Veritabanınızın bir dosyası yok ya da boş. Yedekten geri alması için sistem yöneticinize başvurunuz: %1"_s
                .arg(path));
}

std::unique_ptr<TADOConnection> Connect(const TConnParam& login = SessionLogin()) {
    auto connection = CreateDBXConnection(false, login);
    try {
        connection->Open();
    } catch (const Exception& error) {
        RaiseADOErrors(error, connection->Errors());
    }
    return connection;
}

// Without a condition, this tells whether the database has any company at all.
bool HasCompany(SqlDriver& driver, const QString& condition = u"1=1"_s) {
    return driver.Execute(Sql(u"SELECT ISYERI FROM TBLSIRKET WHERE %1", Raw(condition)))->Next();
}

// Runs before SetUpCompany changes the session or touches a file, so a refused wish leaves nothing
// behind.
void RefuseInvalidWish(const CompanyWish& wish) {
    constexpr int passwordColumn = 50;
    if (!IsEmbedded())
        RaiseWarning(u"Veritabanınız sunucuda olduğu için işyeri buradan eklenemez. Sistem yöneticinize başvurunuz."_s);
    // The base name is compared too, so that a path such as data/ZELVAR.db can't name the shared
    // database.
    if (SameName(wish.database, SampleDatabase) || SameName(wish.database, SampleAccountingDatabase) ||
        SameName(QFileInfo(wish.database).completeBaseName(), u"ZELVAR"))
        RaiseWarning(u"%1 adını program kullanıyor; veritabanınıza başka bir ad veriniz."_s.arg(wish.database));
    // The column holds the scrambled password, so its length counts and not that of the typed one.
    if (ScrambledUserPassword(wish.password).size() > passwordColumn) RaiseWarning(u"Şifre çok uzun."_s);
}

// Adding a company to an existing database takes the name and password of one of its
// administrators. ReadAccounts reads the session's database, so the session must already point to
// the wished one.
Account FindAdministratorFor(const CompanyWish& wish) {
    for (const Account& account : ReadAccounts())
        if (account.isAdministrator && UpperTurkish(account.name) == UpperTurkish(wish.administrator) &&
            account.Accepts(wish.password))
            return account;
    RaiseWarning(
        u"Bu veritabanı zaten var. Yöneticisinin kullanıcı adını ve şifresini ya da yeni bir veritabanı adı "
        "giriniz."_s);
}

}  // namespace

void ChooseDatabase(TBasisClass& session) {
    // Passwords are typed into the settings as plain text when the program is installed. They are encrypted here, at
    // the first start by a user who may write the settings.
    for (const auto& [key, name] : PasswordSettings(session))
        if (const QString stored = ReadSetting(key, name); !stored.isEmpty() && UnscrambleText(stored) == stored)
            StoreSetting(key, name, ScrambleTextDir(stored, true));
    // A database or host from the installation's settings takes precedence over the user's own
    // choice.
    if (!session.DataBaseName().isEmpty() || !session.DB_HostName().isEmpty()) return;
    const auto desktop = RegistryKey::Open(RegistryRoot::User, DesktopKey(session));
    const QString own = desktop ? desktop->ReadText(u"VeriTabani") : QString();
    // The user's own value is the one SetUpCompany wrote. Without it, the sample is opened.
    session.SetDataBaseName(own.isEmpty() ? SampleDatabase.toString() : own);
}

void OpenDatabase(const std::function<void()>& completeSample) {
    if (IsSample()) {
        // Connecting can create the file, so the lock comes first. A second desktop waits here,
        // then finds the company and returns.
        const FileCreationLock lock(DatabaseFile());
        const auto connection = Connect();
        if (HasCompany(connection->Driver())) return;
        // The accounting books are in a database of their own, reached with the same login under
        // another name. They are created before the company is linked to them.
        TConnParam books = SessionLogin();
        books.DBName = SampleAccountingDatabase.toString();
        CreateSampleBooks(Connect(books)->Driver());
        CreateSampleCompany(connection->Driver());
        UseSampleBooks(connection->Driver(), books.DBName);
        if (completeSample) completeSample();
        return;
    }
    if (IsEmbedded()) {
        // Both checks must come before Connect, which would create or change files.
        RequireOwnFile(DatabaseFile());
        RequireSharedDatabase(DatabaseFile());
    }
    if (!HasCompany(Connect()->Driver()))
        RaiseWarning(u"%1 veritabanında işyeri yok.\r\n%2"_s.arg(Session().DataBaseName(), SetUpHint));
}

// An account without a password accepts any input. Otherwise the stored text is turned back into
// plain text and compared exactly, including case and spaces.
bool Account::Accepts(const QString& password) const {
    return !HasPassword() || PlainUserPassword(storedPassword.trimmed()) == password;
}

// A user has one account for each of his companies, so the company doesn't count here.
bool Account::IsOfSameUser(const Account& other) const { return user == other.user && name == other.name; }

std::vector<Account> ReadAccounts() {
    std::vector<Account> accounts;
    // Gives one account for each pair of user and company: a user of two companies appears twice.
    // The order by user number also decides ties in ProposeLogin.
    for (const TXQuery& row : Rows(
             u"SELECT K.KULLANICI_NO,K.KULLANICI_ISIM,K.ISYERI,K.ADMINMI,K.SIFRE,S.UNVAN FROM TBLKULLANP K "
             "INNER JOIN TBLSIRKET S ON S.ISYERI=K.ISYERI WHERE K.KULLANICI_NO>0 ORDER BY K.KULLANICI_NO,K.ISYERI"_s)) {
        const auto text = [&](QStringView column) { return row.FieldByName(column)->AsString().trimmed(); };
        accounts.push_back({text(u"KULLANICI_NO").toInt(), PlainUserName(text(u"KULLANICI_ISIM")), text(u"ISYERI"),
                            text(u"UNVAN"), text(u"ADMINMI") == u"E", text(u"SIFRE")});
    }
    return accounts;
}

// Returns true only if a new key was stored, which is when the user has to be told to back it up.
// The lock ends with the function, so SetUpCompany can take it afterwards.
bool MakePasswordKey(const QString& database) {
    if (!IsEmbedded()) return false;
    const QString file = EmbeddedDatabaseFile(database);
    const FileCreationLock lock(file);
    const QString suite = SuiteRegistryKey.toString(), name = u"MetinAnahtari"_s;
    const auto isStored = [](const auto& setting) { return !ReadSetting(setting.first, setting.second).isEmpty(); };
    // A key that appears later would not fit passwords that are already stored, so an existing key
    // or any stored password ends the attempt. Checking under the lock keeps two desktops from
    // both making a key.
    if (isStored(std::pair(suite, name)) || std::ranges::any_of(PasswordSettings(Session()), isStored)) return false;
    // Each company has an administrator with a password, so an existing database has passwords. The sample has none and
    // is in a folder of its own.
    const auto hasDatabase = [](const QString& path) {
        // Any database file in the folder counts, not just the one named by the path.
        return !QFileInfo(path).dir().entryList({u"*.db"_s}, QDir::Files).isEmpty();
    };
    if (hasDatabase(file) || hasDatabase(EmbeddedDatabaseFile(u"ZELVAR"_s)) ||
        (!IsSample() && hasDatabase(DatabaseFile())))
        return false;
    constexpr int length = 40;
    return StoreSetting(suite, name, RandomCode(length));
}

Account SetUpCompany(const CompanyWish& wish) {
    RefuseInvalidWish(wish);
    const QString file = QFileInfo(EmbeddedDatabaseFile(wish.database)).absoluteFilePath();
    // A name with a slash is a path. It is kept in absolute form, so that a later start from
    // another working folder finds the same file. A plain name stays as it is.
    const QString database = wish.database.contains(u'/') || wish.database.contains(u'\\') ? file : wish.database;
    // Connect and ReadAccounts take the database from the session, so it has to be switched before
    // either is used.
    Session().SetDataBaseName(database);
    const FileCreationLock lock(file);
    // Must be decided under the lock. Otherwise another desktop could create the file in between,
    // and the cleanup below would delete its database.
    const bool isNew = !QFileInfo::exists(file);
    if (!isNew) RequireOwnFile(file);
    // Removes a half-made new database if anything below raises an exception; a file that existed
    // before is kept. The order of declaration matters: the connection is destroyed first and
    // closes the file, then this removes it, and the lock is released last.
    auto removal = qScopeGuard([&] {
        if (isNew)
            for (const char* ending : {"", "-wal", "-shm", "-writer"}) QFile::remove(file + QLatin1StringView(ending));
    });
    const auto connection = Connect();
    // The first company of a database makes the wished administrator user 1. Later ones keep the
    // number and the stored spelling of the administrator found.
    Account account =
        HasCompany(connection->Driver()) ? FindAdministratorFor(wish) : Account{.user = 1, .name = wish.administrator};
    if (HasCompany(connection->Driver(), Sql(u"ISYERI=%1", wish.code)))
        RaiseWarning(u"%1 kodlu bir işyeri zaten var. Yeni işyerine başka bir kod veriniz."_s.arg(wish.code));
    // An administrator of the head office may change all companies, so he must already be an administrator of each.
    if (wish.isHeadOffice &&
        HasCompany(
            connection->Driver(),
            Sql(u"ISYERI NOT IN (SELECT ISYERI FROM TBLKULLANP WHERE KULLANICI_NO=%1 AND ADMINMI='E')", account.user)))
        RaiseWarning(
            u"Merkez kurulmadı. Merkezi yalnız veritabanındaki bütün işyerlerinde yönetici olan bir kullanıcı "
            "kurabilir."_s);
    account = {account.user, account.name, wish.code, wish.title, true, ScrambledUserPassword(wish.password)};
    CreateCompany(connection->Driver(),
                  {wish.code, wish.title, wish.year, wish.month, account.user, ScrambledUserName(account.name),
                   account.storedPassword, wish.isHeadOffice, wish.address});
    // From here on the company exists, and a failure to write the user's setting must not delete
    // its database.
    removal.dismiss();
    // ChooseDatabase reads this at the next start.
    RegistryKey::Create(RegistryRoot::User, DesktopKey(Session())).WriteText(u"VeriTabani"_s, database);
    return account;
}

// If the program knows a year's law, all twelve months of the year have parameters.
bool HasLegalParametersOf(const QString& company) {
    // The join takes the company's current year, so parameters of other years don't count. With 11
    // rows the answer is false.
    return ReadNumber(
               Sql(u"SELECT COUNT(*) FROM TBLGLOB G INNER JOIN TBLSIRKET S ON S.ISYERI=G.ISYERI AND S.SIMDIKIYIL=G.YIL "
                   "WHERE S.ISYERI=%1",
                   company)) == 12;
}

void RememberLogin(const Account& account) {
    try {
        RegistryKey last = RegistryKey::Create(RegistryRoot::User, LoginKey());
        // User and company are both kept, because ProposeLogin compares them separately.
        last.WriteInteger(u"Kullanici"_s, account.user);
        last.WriteText(u"Isyeri"_s, account.company);
    } catch (const ERegistryException&) {
        // The user can work without this, and only has to choose again next time.
    }
}

// The result refers to an element of the given vector, which must therefore outlive it.
const Account& ProposeLogin(const std::vector<Account>& accounts, const QString& wantedName) {
    if (accounts.empty())
        RaiseWarning(u"%1 veritabanında hiçbir kullanıcı tanımlı değil. Sistem yöneticinize başvurunuz."_s.arg(
            Session().DataBaseName()));
    const auto last = RegistryKey::Open(RegistryRoot::User, LoginKey());
    const auto isWanted = [&](const Account& account) {
        return UpperTurkish(account.name) == UpperTurkish(wantedName);
    };
    // An unknown name is refused, because the ranking below would otherwise propose somebody else.
    if (!wantedName.isEmpty() && std::ranges::none_of(accounts, isWanted))
        RaiseWarning(u"%1 adında bir kullanıcı yok."_s.arg(wantedName));
    // Tuples compare from left to right: the wanted name outweighs the last user, he outweighs the
    // last company, and an ordinary account comes before an administrator's. With nothing wanted
    // or remembered, administrator 1 gets (0,0,0,0) and ordinary user 2 gets (0,0,0,1), so 2 is
    // proposed. Among equals the first account wins.
    return *std::ranges::max_element(accounts, {}, [&](const Account& account) {
        return std::tuple(isWanted(account), last && last->ReadInteger(u"Kullanici") == account.user,
                          last && last->ReadText(u"Isyeri") == account.company, !account.isAdministrator);
    });
}
