#include "platform/controls/canvas.h"

#include <QFont>
#include <QFontMetrics>
#include <QGuiApplication>
#include <QImage>
#include <QLinearGradient>
#include <QPainter>
#include <QPainterPath>
#include <cmath>

#include "platform/controls/bitmap.h"

namespace {

Qt::PenStyle DrawnStyle(TPen::TPenStyle style) {
    switch (style) {
        case TPen::psSolid: return Qt::SolidLine;
        case TPen::psDash: return Qt::DashLine;
        case TPen::psDot: return Qt::DotLine;
        case TPen::psDashDot: return Qt::DashDotLine;
        case TPen::psDashDotDot: return Qt::DashDotDotLine;
        case TPen::psClear: return Qt::NoPen;
    }
    return Qt::SolidLine;
}

Qt::BrushStyle DrawnStyle(TBrush::TBrushStyle style) {
    switch (style) {
        case TBrush::bsSolid: return Qt::SolidPattern;
        case TBrush::bsClear: return Qt::NoBrush;
        case TBrush::bsHorizontal: return Qt::HorPattern;
        case TBrush::bsVertical: return Qt::VerPattern;
        case TBrush::bsFDiagonal: return Qt::FDiagPattern;
        case TBrush::bsBDiagonal: return Qt::BDiagPattern;
        case TBrush::bsCross: return Qt::CrossPattern;
        case TBrush::bsDiagCross: return Qt::DiagCrossPattern;
    }
    return Qt::SolidPattern;
}

QPainter::CompositionMode DrawnMode(TPen::TPenMode mode) {
    switch (mode) {
        case TPen::pmNot: return QPainter::RasterOp_NotDestination;
        case TPen::pmXor: return QPainter::RasterOp_SourceXorDestination;
        case TPen::pmNop: return QPainter::CompositionMode_Destination;
        default: return QPainter::CompositionMode_SourceOver;
    }
}

// The right and bottom edges that callers give lie outside the figure.
QRect Box(int left, int top, int right, int bottom) { return QRect(left, top, right - left - 1, bottom - top - 1); }

}  // namespace

void TPen::Assign(TPersistent* source) {
    const auto* other = dynamic_cast<TPen*>(source);
    if (!other) return TPersistent::Assign(source);
    Color = other->Color;
    Mode = other->Mode;
    Style = other->Style;
    Width = other->Width;
}

void TBrush::Assign(TPersistent* source) {
    const auto* other = dynamic_cast<TBrush*>(source);
    if (!other) return TPersistent::Assign(source);
    Color = other->Color;
    Style = other->Style;
}

TCanvas::TCanvas(QPainter& painter) : painter_(&painter) { font_.Follow(painter.font()); }

bool TCanvas::Prepare() const {
    if (!painter_) return false;
    const TColor color = pen_.Mode == TPen::pmBlack ? clBlack : pen_.Mode == TPen::pmWhite ? clWhite : pen_.Color;
    painter_->setPen(QPen(QColor(ColorToRgb(color)), pen_.Width, DrawnStyle(pen_.Style)));
    painter_->setBrush(QBrush(QColor(ColorToRgb(brush_.Color)), DrawnStyle(brush_.Style)));
    painter_->setCompositionMode(DrawnMode(pen_.Mode));
    return true;
}

int TCanvas::TextWidth(const QString& text) const { return QFontMetrics(font_.Drawn()).horizontalAdvance(text); }
int TCanvas::TextHeight(const QString&) const { return QFontMetrics(font_.Drawn()).height(); }

void TCanvas::TextOut(int x, int y, const QString& text) {
    const QRect place(x, y, TextWidth(text), TextHeight(text));
    if (brush_.Style != TBrush::bsClear) FillRect(place);
    DrawText(place, text, tfNoPrefix);
    MoveTo(place.right() + 1, y);
}

void TCanvas::TextRect(const QRect& place, int x, int y, const QString& text) {
    if (!painter_) return;
    painter_->save();
    painter_->setClipRect(place, Qt::IntersectClip);
    if (brush_.Style != TBrush::bsClear) FillRect(place);
    DrawText(QRect(x, y, TextWidth(text), TextHeight(text)), text, tfNoPrefix);
    painter_->restore();
}

void TCanvas::DrawText(const QRect& place, const QString& text, TTextFormats format) {
    if (!painter_) return;
    int flags = format & tfCenter ? Qt::AlignHCenter : format & tfRight ? Qt::AlignRight : Qt::AlignLeft;
    flags |= format & tfVerticalCenter ? Qt::AlignVCenter : format & tfBottom ? Qt::AlignBottom : Qt::AlignTop;
    if (format & tfWordBreak) flags |= Qt::TextWordWrap;
    if (!(format & tfNoPrefix)) flags |= Qt::TextShowMnemonic;
    const QFont& font = font_.Drawn();
    const bool shortens = format & tfEndEllipsis && !(format & tfWordBreak);
    const QString shown = shortens ? QFontMetrics(font).elidedText(text, Qt::ElideRight, place.width()) : text;
    painter_->setCompositionMode(QPainter::CompositionMode_SourceOver);
    painter_->setFont(font);
    painter_->setPen(QColor(ColorToRgb(font_.Color())));
    painter_->drawText(place, flags, shown);
}

void TCanvas::LineTo(int x, int y) {
    if (Prepare()) painter_->drawLine(penPos_, QPoint(x, y));
    MoveTo(x, y);
}

void TCanvas::Rectangle(int left, int top, int right, int bottom) {
    if (Prepare()) painter_->drawRect(Box(left, top, right, bottom));
}

void TCanvas::RoundRect(int left, int top, int right, int bottom, int cornerWidth, int cornerHeight) {
    if (Prepare()) painter_->drawRoundedRect(Box(left, top, right, bottom), cornerWidth / 2.0, cornerHeight / 2.0);
}

void TCanvas::Ellipse(int left, int top, int right, int bottom) {
    if (Prepare()) painter_->drawEllipse(Box(left, top, right, bottom));
}

void TCanvas::Polygon(const std::vector<QPoint>& points) {
    if (Prepare()) painter_->drawPolygon(points.data(), int(points.size()));
}

TCanvas::Angles TCanvas::AnglesOf(const QRect& box, QPoint start, QPoint end) {
    const auto angle = [middle = QRectF(box).center()](QPoint point) {
        return int(std::lround(std::atan2(middle.y() - point.y(), point.x() - middle.x()) * 16 * 180 / M_PI));
    };
    const int from = angle(start);
    const int span = (angle(end) - from + 2 * 360 * 16) % (360 * 16);
    return {from, span ? span : 360 * 16};
}

void TCanvas::Arc(int left, int top, int right, int bottom, int startX, int startY, int endX, int endY) {
    const QRect box = Box(left, top, right, bottom);
    const Angles angles = AnglesOf(box, {startX, startY}, {endX, endY});
    if (Prepare()) painter_->drawArc(box, angles.start, angles.span);
}

void TCanvas::Chord(int left, int top, int right, int bottom, int startX, int startY, int endX, int endY) {
    const QRect box = Box(left, top, right, bottom);
    const Angles angles = AnglesOf(box, {startX, startY}, {endX, endY});
    if (Prepare()) painter_->drawChord(box, angles.start, angles.span);
}

void TCanvas::Pie(int left, int top, int right, int bottom, int startX, int startY, int endX, int endY) {
    const QRect box = Box(left, top, right, bottom);
    const Angles angles = AnglesOf(box, {startX, startY}, {endX, endY});
    if (Prepare()) painter_->drawPie(box, angles.start, angles.span);
}

void TCanvas::FillRect(const QRect& place) {
    if (Prepare()) painter_->fillRect(place, painter_->brush());
}

void TCanvas::FrameRect(const QRect& place) {
    if (!painter_) return;
    painter_->setCompositionMode(QPainter::CompositionMode_SourceOver);
    painter_->setPen(QColor(ColorToRgb(brush_.Color)));
    painter_->setBrush(Qt::NoBrush);
    painter_->drawRect(place.adjusted(0, 0, -1, -1));
}

void TCanvas::GradientRect(const QRect& place, TColor from, TColor to, bool vertical) {
    if (!painter_) return;
    QLinearGradient gradient(place.topLeft(), vertical ? place.bottomLeft() : place.topRight());
    gradient.setColorAt(0, QColor(ColorToRgb(from)));
    gradient.setColorAt(1, QColor(ColorToRgb(to)));
    painter_->setCompositionMode(QPainter::CompositionMode_SourceOver);
    painter_->fillRect(place, gradient);
}

void TCanvas::DrawFocusRect(const QRect& place) {
    if (!painter_) return;
    painter_->setCompositionMode(QPainter::CompositionMode_SourceOver);
    painter_->setPen(QPen(QColor(ColorToRgb(clHighlight)), 1, Qt::DotLine));
    painter_->setBrush(Qt::NoBrush);
    painter_->drawRect(place.adjusted(0, 0, -1, -1));
}

void TCanvas::Draw(int x, int y, const TBitmap& bitmap) {
    if (painter_ && !bitmap.Empty()) painter_->drawImage(x, y, bitmap.Image());
}

void TCanvas::StretchDraw(const QRect& place, const TBitmap& bitmap) {
    if (!painter_ || bitmap.Empty()) return;
    painter_->setRenderHint(QPainter::SmoothPixmapTransform);
    painter_->drawImage(place, bitmap.Image());
}

QRect TCanvas::ClipRect() const {
    if (!painter_) return {};
    return painter_->hasClipping() ? painter_->clipBoundingRect().toAlignedRect() : painter_->window();
}

// The bitmap that is drawn on.
QImage* TCanvas::Image() const { return painter_ ? dynamic_cast<QImage*>(painter_->device()) : nullptr; }

TColor TCanvas::Pixel(int x, int y) const {
    const QImage* const image = Image();
    return image && image->valid(x, y) ? RgbToColor(image->pixel(x, y)) : clNone;
}

void TCanvas::SetPixel(int x, int y, TColor color) {
    if (painter_) painter_->fillRect(x, y, 1, 1, QColor(ColorToRgb(color)));
}

void TCanvas::FloodFill(int x, int y, TColor color, Flood fill) {
    QImage* const image = Image();
    if (!image) return;
    const QRgb named = ColorToRgb(color);
    const QRgb paint = ColorToRgb(brush_.Color);
    std::vector<bool> seen(size_t(image->width()) * size_t(image->height()));
    std::vector<QPoint> waiting{{x, y}};
    while (!waiting.empty()) {
        const QPoint point = waiting.back();
        waiting.pop_back();
        if (!image->valid(point)) continue;
        const size_t place = size_t(point.y()) * size_t(image->width()) + size_t(point.x());
        if (seen[place] || (image->pixel(point) == named) != (fill == Flood::Surface)) continue;
        seen[place] = true;
        image->setPixel(point, paint);
        for (const QPoint step : {QPoint(1, 0), QPoint(-1, 0), QPoint(0, 1), QPoint(0, -1)})
            waiting.push_back(point + step);
    }
}

void TCanvas::CopyRect(const QRect& place, const TCanvas& source, const QRect& from) {
    const QImage* const image = source.Image();
    if (painter_ && image) painter_->drawImage(place, image->copy(from));
}

void TCanvas::Lock() {
    lock_.lock();
    ++lockCount_;
}

bool TCanvas::TryLock() {
    const bool locked = lock_.try_lock();
    if (locked) ++lockCount_;
    return locked;
}

void TCanvas::Unlock() {
    if (lockCount_ == 0) return;
    --lockCount_;
    lock_.unlock();
}

#include "moc_canvas.cpp"
