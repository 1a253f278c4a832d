#pragma once

#include <QVariant>
#include <optional>

#include "platform/runtime/exceptions.h"

// The settings of this machine and of this user: keys such as "Software\Zelvar\9.0" that hold named values.
// On Windows it is the system's registry, elsewhere a file that only the user can read. Case does not count.
enum class RegistryRoot { User, Machine };

EXCEPTION_CLASS(ERegistryException, Exception);

// One key. Changes that others make after it was opened are not visible here.
class RegistryKey {
public:
    // Opens a key for reading. Returns nothing when there is no such key.
    static std::optional<RegistryKey> Open(RegistryRoot root, const QString& path);
    // Opens a key for reading and writing. Creates it when it is missing.
    static RegistryKey Create(RegistryRoot root, const QString& path);

    bool Has(QStringView name) const;
    // For a missing value these return `missing` or an empty text. Reading a number as a text, or a text as a number,
    // raises ERegistryException, and so does a failed write.
    QString ReadText(QStringView name) const;
    int ReadInteger(QStringView name, int missing = 0) const;
    bool ReadBool(QStringView name, bool missing = false) const;
    void WriteText(const QString& name, const QString& value);
    void WriteInteger(const QString& name, int value);
    void WriteBool(const QString& name, bool value);

private:
    RegistryKey(RegistryRoot root, QString path, QVariantMap values, bool writable);
    QVariant Value(QStringView name) const;
    void Write(const QString& name, const QVariant& value);

    RegistryRoot root_;
    QString path_;
    QVariantMap values_;
    bool writable_;
};
