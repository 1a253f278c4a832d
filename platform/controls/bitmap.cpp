/*
 * Keeps a picture in a QImage that can be loaded, saved, copied and drawn on. Loaded pictures pass
 * through the constructor that converts them to premultiplied ARGB. Canvas opens a painter on the
 * image and leaves it open between calls, so whatever replaces or saves the image calls EndDrawing
 * first.
 */
#include "platform/controls/bitmap.h"

#include <QBuffer>
#include <QImage>
#include <QImageReader>
#include <QPainter>

TBitmap::TBitmap() : image_(std::make_unique<QImage>()) {}
TBitmap::TBitmap(const QImage& image)
    : image_(std::make_unique<QImage>(image.convertToFormat(QImage::Format_ARGB32_Premultiplied))) {}
TBitmap::TBitmap(const TBitmap& other) : TPersistent(), image_(std::make_unique<QImage>(other.Image())) {}
TBitmap::~TBitmap() { EndDrawing(); }

TBitmap& TBitmap::operator=(const TBitmap& other) {
    EndDrawing();
    *image_ = other.Image();
    return *this;
}

void TBitmap::EndDrawing() const {
    // The canvas was built on the painter, so it has to go first.
    canvas_.reset();
    painter_.reset();
}

const QImage& TBitmap::Image() const { return *image_; }
bool TBitmap::Empty() const { return image_->isNull(); }
int TBitmap::Width() const { return image_->width(); }
int TBitmap::Height() const { return image_->height(); }

void TBitmap::SetSize(int width, int height) {
    EndDrawing();
    *image_ = QImage(width, height, QImage::Format_ARGB32_Premultiplied);
    // A new QImage of a given size holds undefined pixels until it is filled.
    image_->fill(Qt::white);
}

TColor TBitmap::Pixel(int x, int y) const { return image_->valid(x, y) ? RgbToColor(image_->pixel(x, y)) : clNone; }

TBitmap TBitmap::Gray() const {
    TBitmap gray(*this);
    for (int y = 0; y < Height(); ++y)
        for (int x = 0; x < Width(); ++x) {
            const QRgb point = gray.image_->pixel(x, y);
            // The weights for red, green and blue are 11, 16 and 5 of 32: pure red becomes 255 *
            // 11 / 32 = 87, pure green 127. Alpha stays as it was.
            const int level = qGray(point);
            gray.image_->setPixelColor(x, y, QColor(level, level, level, qAlpha(point)));
        }
    return gray;
}

void TBitmap::LoadFromFile(const QString& fileName) {
    QImageReader reader(fileName);
    const QImage image = reader.read();
    // Thrown before the assignment, so a failed load leaves the old picture in place.
    if (image.isNull()) throw EInvalidGraphic(u"%1: %2"_s.arg(fileName, reader.errorString()));
    *this = TBitmap(image);
}

void TBitmap::LoadFromBytes(const QByteArray& bytes) {
    const QImage image = QImage::fromData(bytes);
    if (image.isNull()) throw EInvalidGraphic(u"Unknown picture format"_s);
    *this = TBitmap(image);
}

void TBitmap::SaveToFile(const QString& fileName) const {
    // Ends the drawing although the method is const. To draw on after saving, call Canvas() again.
    EndDrawing();
    if (!image_->save(fileName)) throw EInvalidGraphic(u"The picture %1 cannot be written"_s.arg(fileName));
}

QByteArray TBitmap::ToBytes(const char* format) const {
    EndDrawing();
    QByteArray bytes;
    QBuffer buffer(&bytes);
    buffer.open(QIODevice::WriteOnly);
    if (!image_->save(&buffer, format))
        throw EInvalidGraphic(u"The picture cannot be written as %1"_s.arg(QLatin1StringView(format)));
    return bytes;
}

void TBitmap::Assign(TPersistent* source) {
    if (!source) {
        EndDrawing();
        *image_ = QImage();
    } else if (const auto* other = dynamic_cast<TBitmap*>(source)) {
        *this = *other;
    } else {
        TPersistent::Assign(source);
    }
}

TCanvas& TBitmap::Canvas() {
    // Later calls return the same canvas, until EndDrawing drops it.
    if (!canvas_) {
        painter_ = std::make_unique<QPainter>(image_.get());
        canvas_ = std::make_unique<TCanvas>(*painter_);
    }
    return *canvas_;
}

#include "moc_bitmap.cpp"
