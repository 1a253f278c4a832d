#pragma once

#include <QObject>
#include <QTemporaryDir>
#include <QUrl>

#include "platform/runtime/text.h"

// While it lives, files and addresses that the program opens on the desktop are noted here and not opened.
class OpenedDocuments : public QObject {
    Q_OBJECT

public:
    explicit OpenedDocuments(const QByteArray& program = "belge.desktop");  // empty: the desktop has none for any file
    ~OpenedDocuments() override;

    QStringList targets;  // a local file by its path

private:
    Q_INVOKABLE void Note(const QUrl& target);

    QTemporaryDir programs_;
    const QByteArray path_ = qgetenv("PATH");
};
