#include "platform/services/settings_registry.h"

#include <QStandardPaths>

#ifdef Q_OS_WIN
#include <QSettings>
#else
#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <QFile>
#include <QFileInfo>
#include <QJsonDocument>
#include <QJsonObject>
#include <QTemporaryFile>
#include <filesystem>

#include "platform/services/folders.h"
#endif

namespace {

// Returns the values of a key, or nothing when there is no such key.
std::optional<QVariantMap> ReadKey(RegistryRoot root, const QString& path);
// Stores a value. Without a name it stores none, and at most creates the key.
void WriteKey(RegistryRoot root, const QString& path, const QString& name = {}, const QVariant& value = {});

#ifdef Q_OS_WIN

QString FullPath(RegistryRoot root, const QString& path) {
    return (root == RegistryRoot::User ? u"HKEY_CURRENT_USER\\"_s : u"HKEY_LOCAL_MACHINE\\"_s) + path;
}

std::optional<QVariantMap> ReadKey(RegistryRoot root, const QString& path) {
    const QSettings key(FullPath(root, path), QSettings::NativeFormat);
    if (key.childKeys().isEmpty() && key.childGroups().isEmpty()) return std::nullopt;
    QVariantMap values;
    for (const QString& name : key.childKeys()) values.insert(name, key.value(name));
    return values;
}

void WriteKey(RegistryRoot root, const QString& path, const QString& name, const QVariant& value) {
    if (name.isEmpty()) return;
    QSettings key(FullPath(root, path), QSettings::NativeFormat);
    key.setValue(name, value);
    key.sync();
    if (key.status() != QSettings::NoError) throw ERegistryException(u"'%1' ayarı yazılamadı"_s.arg(name));
}

#else

// The file's content looks like this: {"User": {"Software\\Zelvar\\9.0": {"ZelvarTheme": 2}}, "Machine": {}}
QString RegistryFile() {
    return QStandardPaths::writableLocation(QStandardPaths::GenericConfigLocation) + u"/zelvar/registry.json"_s;
}

QString RootName(RegistryRoot root) { return root == RegistryRoot::User ? u"User"_s : u"Machine"_s; }

QJsonObject ReadRegistry() {
    QFile file(RegistryFile());
    if (!file.exists()) return {};
    QJsonParseError error;
    const QJsonDocument document =
        file.open(QIODevice::ReadOnly) ? QJsonDocument::fromJson(file.readAll(), &error) : QJsonDocument();
    if (!document.isObject())
        throw ERegistryException(u"Program ayarları okunamadı, sistem yöneticinize başvurunuz: "_s + file.fileName());
    return document.object();
}

// While this lock exists, no other thread or process can write the settings file.
class WriteLock {
public:
    WriteLock() : file_(open(QFile::encodeName(RegistryFile() + u".lock"_s), O_CREAT | O_RDWR | O_CLOEXEC, 0600)) {
        if (flock(file_, LOCK_EX) != 0)
            throw ERegistryException(
                u"Program ayarları kaydedilemedi. Sistem yöneticinize başvurunuz; şu dosyaya yazılamıyor: "_s +
                RegistryFile());
    }
    ~WriteLock() { close(file_); }
    WriteLock(const WriteLock&) = delete;
    WriteLock& operator=(const WriteLock&) = delete;

private:
    int file_;
};

// Replaces the file in one step, so that other processes read either the old or the new one, never a part.
void SaveRegistry(const QJsonObject& registry) {
    const QString path = RegistryFile();
    QTemporaryFile file(path);  // only its owner can read it
    const QByteArray text = QJsonDocument(registry).toJson();
    std::error_code error;
    if (file.open() && file.write(text) == text.size() && file.flush())
        std::filesystem::rename(file.fileName().toStdU16String(), path.toStdU16String(), error);
    else
        error = std::make_error_code(std::errc::io_error);
    if (error)
        throw ERegistryException(
            u"Program ayarları kaydedilemedi. Sistem yöneticinize başvurunuz; şu dosyaya yazılamıyor: "_s + path);
    file.setAutoRemove(false);
}

// Returns the name under which a member is stored, which may differ from `name` in case. A new member gets `name`
// itself.
QString FindStoredName(const QJsonObject& object, const QString& name) {
    for (auto member = object.begin(); member != object.end(); ++member)
        if (SameName(member.key(), name)) return member.key();
    return name;
}

std::optional<QVariantMap> ReadKey(RegistryRoot root, const QString& path) {
    const QJsonObject keys = ReadRegistry().value(RootName(root)).toObject();
    const auto key = keys.find(FindStoredName(keys, path));
    if (key != keys.end()) return key->toObject().toVariantMap();
    for (const QString& other : keys.keys())
        if (other.size() > path.size() && other[path.size()] == u'\\' && SameName(other.first(path.size()), path))
            return QVariantMap();  // the key exists because there is a key below it
    return std::nullopt;
}

void WriteKey(RegistryRoot root, const QString& path, const QString& name, const QVariant& value) {
    MakePrivateFolder(QFileInfo(RegistryFile()).path());
    const WriteLock lock;
    QJsonObject registry = ReadRegistry();
    QJsonObject keys = registry.value(RootName(root)).toObject();
    const QString storedPath = FindStoredName(keys, path);
    QJsonObject values = keys.value(storedPath).toObject();
    if (!name.isEmpty()) values.insert(FindStoredName(values, name), QJsonValue::fromVariant(value));
    keys.insert(storedPath, values);
    registry.insert(RootName(root), keys);
    SaveRegistry(registry);
}

#endif

QVariant RequireType(const QVariant& value, QStringView name, bool expectsText) {
    if (value.isValid() && (value.typeId() == QMetaType::QString) != expectsText)
        throw ERegistryException(u"'%1' ayarı bozuk. Sistem yöneticinize başvurunuz."_s.arg(name));
    return value;
}

}  // namespace

RegistryKey::RegistryKey(RegistryRoot root, QString path, QVariantMap values, bool writable)
    : root_(root), path_(std::move(path)), values_(std::move(values)), writable_(writable) {}

std::optional<RegistryKey> RegistryKey::Open(RegistryRoot root, const QString& path) {
    auto values = ReadKey(root, path);
    if (!values) return std::nullopt;
    return RegistryKey(root, path, std::move(*values), false);
}

RegistryKey RegistryKey::Create(RegistryRoot root, const QString& path) {
    auto values = ReadKey(root, path);
    if (!values) WriteKey(root, path);
    return RegistryKey(root, path, values.value_or(QVariantMap()), true);
}

QVariant RegistryKey::Value(QStringView name) const {
    for (auto value = values_.begin(); value != values_.end(); ++value)
        if (SameName(value.key(), name)) return value.value();
    return {};
}

bool RegistryKey::Has(QStringView name) const { return Value(name).isValid(); }

QString RegistryKey::ReadText(QStringView name) const { return RequireType(Value(name), name, true).toString(); }

int RegistryKey::ReadInteger(QStringView name, int missing) const {
    const QVariant value = RequireType(Value(name), name, false);
    return value.isValid() ? value.toInt() : missing;
}

bool RegistryKey::ReadBool(QStringView name, bool missing) const { return ReadInteger(name, missing) != 0; }

void RegistryKey::Write(const QString& name, const QVariant& value) {
    if (!writable_) throw ERegistryException(u"'%1' ayarı yazılamadı"_s.arg(name));
    WriteKey(root_, path_, name, value);
    for (const QString& kept : values_.keys())
        if (SameName(kept, name)) values_.remove(kept);
    values_.insert(name, value);
}

void RegistryKey::WriteText(const QString& name, const QString& value) { Write(name, value); }
void RegistryKey::WriteInteger(const QString& name, int value) { Write(name, value); }
void RegistryKey::WriteBool(const QString& name, bool value) { Write(name, int(value)); }
