#pragma once

#include <QObject>
#include <QTemporaryDir>
#include <QUrl>

#include "platform/runtime/text.h"

// While this object exists, files and addresses that the program opens on the desktop are only recorded, not opened.
class OpenedDocuments : public QObject {
    Q_OBJECT

public:
    explicit OpenedDocuments(const QByteArray& program = "belge.desktop");  // empty: the desktop can't open any file
    ~OpenedDocuments() override;

    QStringList targets;  // for a local file its path

private:
    Q_INVOKABLE void Note(const QUrl& target);

    QTemporaryDir programs_;
    const QByteArray path_ = qgetenv("PATH");
};
