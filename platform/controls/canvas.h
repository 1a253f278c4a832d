#pragma once

#include <QPoint>
#include <QPointer>
#include <QRect>
#include <mutex>

#include "platform/controls/font.h"
#include "platform/runtime/event.h"

class QImage;
class QPainter;
class TBitmap;

class TPen : public TPersistent {
    Q_OBJECT
    Q_PROPERTY(TColor Color MEMBER Color)
    Q_PROPERTY(TPenMode Mode MEMBER Mode)
    Q_PROPERTY(TPenStyle Style MEMBER Style)
    Q_PROPERTY(int Width MEMBER Width)

public:
    // How the pen's colour is combined with the colours that it draws over. Scripts use the numbers of these modes and
    // styles.
    enum TPenMode {
        pmBlack,
        pmWhite,
        pmNop,
        pmNot,
        pmCopy,
        pmNotCopy,
        pmMergePenNot,
        pmMaskPenNot,
        pmMergeNotPen,
        pmMaskNotPen,
        pmMerge,
        pmNotMerge,
        pmMask,
        pmNotMask,
        pmXor,
        pmNotXor,
    };
    Q_ENUM(TPenMode)
    enum TPenStyle {
        psSolid,
        psDash,
        psDot,
        psDashDot,
        psDashDotDot,
        psClear,
        psInsideFrame,
        psUserStyle,
        psAlternate
    };
    Q_ENUM(TPenStyle)

    TColor Color = clBlack;
    TPenMode Mode = pmCopy;
    TPenStyle Style = psSolid;
    int Width = 1;
    Event<> OnChange;  // set by the owner; other code that changes the pen must call it

    void Assign(TPersistent* source) override;
};

class TBrush : public TPersistent {
    Q_OBJECT
    Q_PROPERTY(TColor Color MEMBER Color)
    Q_PROPERTY(TBrushStyle Style MEMBER Style)

public:
    enum TBrushStyle { bsSolid, bsClear, bsHorizontal, bsVertical, bsFDiagonal, bsBDiagonal, bsCross, bsDiagCross };
    Q_ENUM(TBrushStyle)

    TColor Color = clWhite;
    TBrushStyle Style = bsSolid;
    Event<> OnChange;  // set by the owner; other code that changes the brush must call it

    void Assign(TPersistent* source) override;
};

// Draws with its pen, brush and font: on a control while that is being painted, or on a bitmap at any time. Without
// either it only measures texts.
class TCanvas : public TPersistent {
    Q_OBJECT
    Q_PROPERTY(TPen* Pen READ Pen)
    Q_PROPERTY(TBrush* Brush READ Brush)
    Q_PROPERTY(TFont* Font READ Font)

public:
    enum TTextFormat {
        tfLeft = 0,
        tfCenter = 1,
        tfRight = 2,
        tfVerticalCenter = 4,
        tfBottom = 8,
        tfWordBreak = 16,
        tfEndEllipsis = 32,
        tfNoPrefix = 64,  // shows "&" instead of underlining the letter after it
    };
    Q_DECLARE_FLAGS(TTextFormats, TTextFormat)

    TCanvas() = default;
    explicit TCanvas(QPainter& painter);

    TPen* Pen() const { return &pen_; }
    TBrush* Brush() const { return &brush_; }
    TFont* Font() const { return &font_; }

    int TextWidth(const QString& text) const;
    int TextHeight(const QString& text) const;
    void TextOut(int x, int y, const QString& text);
    void TextRect(const QRect& place, int x, int y, const QString& text);
    void DrawText(const QRect& place, const QString& text, TTextFormats format = tfLeft);

    QPoint PenPos() const { return penPos_; }
    void MoveTo(int x, int y) { penPos_ = QPoint(x, y); }
    void LineTo(int x, int y);
    void Rectangle(int left, int top, int right, int bottom);
    void RoundRect(int left, int top, int right, int bottom, int cornerWidth, int cornerHeight);
    void Ellipse(int left, int top, int right, int bottom);
    void Polygon(const std::vector<QPoint>& points);
    // The last two points show in which directions from the centre the curve starts and ends. It runs counterclockwise.
    void Arc(int left, int top, int right, int bottom, int startX, int startY, int endX, int endY);
    void Chord(int left, int top, int right, int bottom, int startX, int startY, int endX, int endY);
    void Pie(int left, int top, int right, int bottom, int startX, int startY, int endX, int endY);

    void FillRect(const QRect& place);
    void FrameRect(const QRect& place);
    void GradientRect(const QRect& place, TColor from, TColor to, bool vertical);
    void DrawFocusRect(const QRect& place);
    void StretchDraw(const QRect& place, const TBitmap& bitmap);
    QRect ClipRect() const;

    // Pixel, FloodFill and CopyRect's source need a bitmap. On a control, Pixel returns clNone.
    TColor Pixel(int x, int y) const;
    void SetPixel(int x, int y, TColor color);
    enum class Flood { Surface, Border };
    Q_ENUM(Flood)
    // Fills the area around the point with the brush's colour. With Surface, the area is everything connected that has
    // `color`; with Border, everything up to a border of `color`.
    void FloodFill(int x, int y, TColor color, Flood fill);
    void CopyRect(const QRect& place, const TCanvas& source, const QRect& from);

    // For drawing from several threads.
    void Lock();
    bool TryLock();
    void Unlock();
    int LockCount() const { return lockCount_; }

    // The number of the raster operation by which CopyRect combines the source with the target.
    static constexpr int cmSrcCopy = 0x00CC0020;
    int CopyMode = cmSrcCopy;
    static constexpr int OpaqueText = 0x02;  // TextRect fills its rectangle also when the brush is clear
    static constexpr int RightToLeftText = 0x80;
    int TextFlags = 0;

    QPainter* Painter() const { return targetCanvas_ ? targetCanvas_->painter_ : painter_; }
    // Draws on the target of `other`, as long as that canvas exists.
    void DrawOnTargetOf(const TCanvas& other) {
        targetCanvas_ = other.targetCanvas_ ? other.targetCanvas_.data() : &other;
    }

private:
    bool Prepare() const;
    QImage* Image() const;
    struct Angles {
        int start, span;
    };
    static Angles AnglesOf(const QRect& box, QPoint start, QPoint end);

    QPainter* painter_ = nullptr;
    QPointer<const TCanvas> targetCanvas_;
    std::recursive_mutex lock_;
    int lockCount_ = 0;
    QPoint penPos_;
    mutable TPen pen_;
    mutable TBrush brush_;
    mutable TFont font_;
};
Q_DECLARE_OPERATORS_FOR_FLAGS(TCanvas::TTextFormats)
