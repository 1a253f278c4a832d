/*
 * Asks Qt for the file's icon and falls back to its general file icon.
 */
#include "platform/controls/file_icon.h"

#include <QFileIconProvider>

TBitmap IconOfFile(const QString& fileName, int size) {
    const QFileIconProvider icons;
    QIcon icon = icons.icon(QFileInfo(fileName));
    if (icon.isNull()) icon = icons.icon(QFileIconProvider::File);
    return TBitmap(icon.pixmap(size).toImage());
}
