#include "platform/controls/clipboard.h"

#include <QClipboard>
#include <QGuiApplication>
#include <QImage>
#include <QMimeData>

TClipboard& Clipboard() {
    static TClipboard clipboard;
    return clipboard;
}

bool TClipboard::HasText() const {
    const QMimeData* const held = QGuiApplication::clipboard()->mimeData();
    return held && held->hasText();
}
QString TClipboard::AsText() const { return QGuiApplication::clipboard()->text(); }
void TClipboard::SetAsText(const QString& text) { QGuiApplication::clipboard()->setText(text); }
bool TClipboard::HasPicture() const {
    const QMimeData* const held = QGuiApplication::clipboard()->mimeData();
    return held && held->hasImage();
}
TBitmap TClipboard::AsPicture() const { return TBitmap(QGuiApplication::clipboard()->image()); }
void TClipboard::SetAsPicture(const TBitmap& picture) { QGuiApplication::clipboard()->setImage(picture.Image()); }
void TClipboard::Clear() { QGuiApplication::clipboard()->clear(); }
