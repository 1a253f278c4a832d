/*
 * Catches what the program opens through URL handlers for four schemes, and puts a script named
 * xdg-mime first in PATH. Both act on the whole process until the destructor undoes them.
 */
#include "tests/support/opened_documents.h"

#include <QDesktopServices>

#include "platform/services/whole_file.h"

namespace {
const QStringList schemes = {u"file"_s, u"http"_s, u"https"_s, u"mailto"_s};
}

OpenedDocuments::OpenedDocuments(const QByteArray& program) {
    const QString query = programs_.filePath(u"xdg-mime"_s);
    WriteWholeFile(query, "#!/bin/sh\necho " + program + '\n');
    // Without the right to execute it, the search through PATH would pass over the script.
    QFile::setPermissions(query, QFile::ReadOwner | QFile::ExeOwner);
    qputenv("PATH", programs_.path().toLocal8Bit() + ':' + path_);
    for (const QString& scheme : schemes) QDesktopServices::setUrlHandler(scheme, this, "Note");
}

OpenedDocuments::~OpenedDocuments() {
    for (const QString& scheme : schemes) QDesktopServices::unsetUrlHandler(scheme);
    qputenv("PATH", path_);
}

void OpenedDocuments::Note(const QUrl& target) {
    targets.append(target.isLocalFile() ? target.toLocalFile() : target.toString());
}

#include "moc_opened_documents.cpp"
