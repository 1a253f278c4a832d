#include "tests/support/opened_documents.h"

#include <QDesktopServices>

namespace {
const QStringList schemes = {u"file"_s, u"http"_s, u"https"_s, u"mailto"_s};
}

OpenedDocuments::OpenedDocuments() {
    for (const QString& scheme : schemes) QDesktopServices::setUrlHandler(scheme, this, "Note");
}

OpenedDocuments::~OpenedDocuments() {
    for (const QString& scheme : schemes) QDesktopServices::unsetUrlHandler(scheme);
}

void OpenedDocuments::Note(const QUrl& target) {
    targets.append(target.isLocalFile() ? target.toLocalFile() : target.toString());
}

#include "moc_opened_documents.cpp"
