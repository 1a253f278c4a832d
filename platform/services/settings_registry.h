#pragma once

#include <QVariant>
#include <optional>

#include "platform/runtime/exceptions.h"

// The settings of this machine and of this user: keys such as "Software\Zelvar\9.0" that hold named values.
// On Windows it is the system's registry, elsewhere a file that only the user can read. Case does not count.
enum class RegistryRoot { User, Machine };

EXCEPTION_CLASS(ERegistryException, Exception);

// One key. What others write after it was opened is not seen.
class RegistryKey {
public:
    // To read only; nothing when there is no such key.
    static std::optional<RegistryKey> Open(RegistryRoot root, const QString& path);
    // To read and write, made when it is missing.
    static RegistryKey Create(RegistryRoot root, const QString& path);

    bool Has(QStringView name) const;
    // A missing value reads as given here. Texts and numbers are different things: asking for the other one raises
    // ERegistryException, and so does a failed write.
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
