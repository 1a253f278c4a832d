/*
 * Passes text to and from the desktop's clipboard and keeps no copy, so it needs a running
 * QGuiApplication.
 */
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
    // Qt can return null here, which counts as no text.
    return held && held->hasText();
}
QString TClipboard::AsText() const { return QGuiApplication::clipboard()->text(); }
void TClipboard::SetAsText(const QString& text) { QGuiApplication::clipboard()->setText(text); }
void TClipboard::Clear() { QGuiApplication::clipboard()->clear(); }
