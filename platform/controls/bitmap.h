#pragma once

#include "platform/controls/canvas.h"
#include "platform/runtime/exceptions.h"

class QImage;

EXCEPTION_CLASS(EInvalidGraphic, Exception);

// A picture in memory: read from a file or from bytes in any usual format, or drawn.
class TBitmap : public TPersistent {
    Q_OBJECT
    Q_PROPERTY(int Width READ Width)
    Q_PROPERTY(int Height READ Height)
    Q_PROPERTY(bool Empty READ Empty)

public:
    TBitmap();
    explicit TBitmap(const QImage& image);
    TBitmap(const TBitmap& other);
    TBitmap& operator=(const TBitmap& other);
    ~TBitmap() override;

    bool Empty() const;
    int Width() const;
    int Height() const;
    void SetSize(int width, int height);  // clears the picture
    TColor Pixel(int x, int y) const;
    TBitmap Gray() const;

    // These raise EInvalidGraphic when the format is unknown or the file cannot be read or written.
    void LoadFromFile(const QString& fileName);
    void LoadFromBytes(const QByteArray& bytes);
    void SaveToFile(const QString& fileName) const;
    QByteArray ToBytes(const char* format = "PNG") const;

    void Assign(TPersistent* source) override;  // null makes the bitmap empty
    TCanvas& Canvas();                          // valid until the size changes
    const QImage& Image() const;

private:
    void EndDrawing() const;

    std::unique_ptr<QImage> image_;
    mutable std::unique_ptr<QPainter> painter_;
    mutable std::unique_ptr<TCanvas> canvas_;
};
