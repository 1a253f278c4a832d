#pragma once

#include <QStringList>
#include <map>

#include "platform/runtime/text.h"

// The values of one page of a form, by their names. Upper and lower case are the same. Remembers which values have been
// used.
class FormValues {
public:
    void Set(const QString& name, const QString& value);  // replaces an earlier value of the same name

    // Replaces the names in braces, as in "{Adi} {Soyadi}", by their values. A value that wasn't sent is empty. "%" in
    // a name stands for `number`.
    QString Fill(QStringView pattern, int number = 0);
    void MarkRead(const QString& name);  // "%" stands for any number
    QStringList UnreadNames() const;

private:
    struct Entry {
        QString name;
        QString value;
        bool isRead = false;
    };

    std::map<QString, Entry> entries_;
};
