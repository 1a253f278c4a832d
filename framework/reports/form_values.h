#pragma once

#include <QStringList>
#include <map>

#include "platform/runtime/text.h"

// The values of one page of a form, by names whose case does not count. It remembers which were asked for.
class FormValues {
public:
    void Set(const QString& name, const QString& value);  // of two with one name the later wins

    // "{Adi} {Soyadi}" with the values in the place of their names; one that wasn't sent is empty. "%" in a name stands
    // for the number.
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
