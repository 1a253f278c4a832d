// The suite's resource library. It draws each image in the requested size.

#include <QImage>
#include <QImageReader>
#include <QPainter>

#include "platform/libraries/outside_libraries.h"

namespace {

// Images with a name of their own. Several files make a strip, in which the images lie side by side.
struct NamedImage {
    QStringView name;
    const char* files;
};
constexpr NamedImage NamedImages[] = {
    {u"RAPORSAGOK", "next"},
    {u"RAPORSOLOK", "prior"},
    {u"ZFD", "security"},
    {u"ZELVARSCRIPT", "script"},
    {u"YEVMIYE", "ledger"},
    {u"BASIMBILGI", "info"},
    {u"ZFORMICONENTERP", "form"},
    {u"ZFORMICONENTERPW", "form"},
    {u"RAPORKILIT", "lock"},
    {u"RAPORYAZICI", "print"},
    {u"BMP0", "navfirst"},
    {u"BMP1", "navprior"},
    {u"BMP2", "navnext"},
    {u"BMP3", "navlast"},
    {u"BMP4", "add"},
    {u"BMP5", "edit"},
    {u"BMP6", "delete"},
    {u"BMP7", "addlist"},
    {u"BMP8", "stretch"},
    {u"BMP9", "openfile"},
    {u"BMP10", "info"},
    {u"NAVIGATION",
     "navfirst navprior navnext navlast delete ok cancel add user lastvalue log tag link lock "
     "dataimport datavisualization"},
};

// Returns the image files for a name: "PNGOK_16" stands for the file "ok".
QStringList FilesOf(const QString& name) {
    const QString upper = UpperAscii(name);
    for (const NamedImage& image : NamedImages)
        if (image.name == upper) return QString::fromLatin1(image.files).split(u' ');
    if (!upper.startsWith(u"PNG") || !upper.endsWith(u"_16")) return {};
    return {LowerAscii(upper.mid(3, upper.size() - 6))};
}

QImage Draw(const QString& name, int size) {
    const QStringList files = FilesOf(name);
    if (files.isEmpty()) return {};
    QImage strip(size * int(files.size()), size, QImage::Format_ARGB32_Premultiplied);
    strip.fill(Qt::transparent);
    QPainter painter(&strip);
    for (int i = 0; i < files.size(); ++i) {
        QImageReader reader(u":/images/%1.svg"_s.arg(files[i]));
        reader.setScaledSize(QSize(size, size));
        const QImage image = reader.read();
        if (image.isNull()) return {};
        painter.drawImage(i * size, 0, image);
    }
    return strip;
}

const struct ResourceLibrary : OfferedLibrary {
    ResourceLibrary() : OfferedLibrary(u"ZelGrpRc.DLL"_s) { Export<QImage(QString, int)>("Image", Draw); }
} library;

}  // namespace
