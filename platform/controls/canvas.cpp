/*
 * Draws lines, figures, texts and bitmaps through a QPainter, either the canvas's own or that of
 * the canvas it was told to draw on. Pen and brush are plain values until Prepare turns them into
 * the painter's state; DrawText does the same for the font. That state stays on the painter, so
 * methods that need another composition mode set it themselves. Without a painter nothing is
 * drawn, but texts can still be measured and the pen position still moves. Pixel, FloodFill and
 * CopyRect's source use the QImage under the painter.
 */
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

// Styles without a counterpart here become solid or dotted lines. The return after the switch
// catches numbers outside the enum.
Qt::PenStyle ToQtStyle(TPen::TPenStyle style) {
    switch (style) {
        case TPen::psSolid:
        case TPen::psInsideFrame:
        case TPen::psUserStyle: return Qt::SolidLine;
        case TPen::psDash: return Qt::DashLine;
        case TPen::psDot:
        case TPen::psAlternate: return Qt::DotLine;
        case TPen::psDashDot: return Qt::DashDotLine;
        case TPen::psDashDotDot: return Qt::DashDotDotLine;
        case TPen::psClear: return Qt::NoPen;
    }
    return Qt::SolidLine;
}

Qt::BrushStyle ToQtStyle(TBrush::TBrushStyle style) {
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

// Finds Qt's mode for a raster operation. `results` has a bit for each of the four combinations of a source bit and a
// target bit.
QPainter::CompositionMode FindRasterMode(int results) {
    // Bit 0 is the result for source 0 and target 0, bit 1 for the target alone, bit 2 for the
    // source alone and bit 3 for both. The order of the table follows from this: 12 has bits 2 and
    // 3, so the result equals the source.
    static constexpr QPainter::CompositionMode modes[] = {
        QPainter::RasterOp_ClearDestination,        QPainter::RasterOp_NotSourceAndNotDestination,
        QPainter::RasterOp_NotSourceAndDestination, QPainter::RasterOp_NotSource,
        QPainter::RasterOp_SourceAndNotDestination, QPainter::RasterOp_NotDestination,
        QPainter::RasterOp_SourceXorDestination,    QPainter::RasterOp_NotSourceOrNotDestination,
        QPainter::RasterOp_SourceAndDestination,    QPainter::RasterOp_NotSourceXorDestination,
        QPainter::CompositionMode_Destination,      QPainter::RasterOp_NotSourceOrDestination,
        QPainter::CompositionMode_SourceOver,       QPainter::RasterOp_SourceOrNotDestination,
        QPainter::RasterOp_SourceOrDestination,     QPainter::RasterOp_SetDestination,
    };
    return modes[results & 0xF];
}

// Each entry is a truth table for FindRasterMode, with the pen as source. pmXor is number 14 and
// finds 6: set where exactly one of the two bits is set.
QPainter::CompositionMode ToQtMode(TPen::TPenMode mode) {
    static constexpr int results[] = {0, 15, 10, 5, 12, 3, 13, 4, 11, 2, 14, 1, 8, 7, 6, 9};  // in TPenMode's order
    return FindRasterMode(results[mode]);
}

// Qt would take minutes to draw a figure that is far larger than any screen.
int ClampCoordinate(int coordinate) { return std::clamp<int>(coordinate, SHRT_MIN, SHRT_MAX); }

// `right` and `bottom` are the first pixels outside the figure.
QRect FigureRect(int left, int top, int right, int bottom) {
    const auto [x, beyond] = std::minmax({ClampCoordinate(left), ClampCoordinate(right)});
    const auto [y, below] = std::minmax({ClampCoordinate(top), ClampCoordinate(bottom)});
    return QRect(x, y, beyond - x - 1, below - y - 1);
}

}  // namespace

// Copies the values but neither copies nor calls OnChange. A source of another type, or null, is
// left to the base class.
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

// Keeps only a pointer, so the painter must outlive its use by the canvas.
TCanvas::TCanvas(QPainter& painter) : painter_(&painter) { font_.InheritFrom(painter.font()); }

// Loads pen, brush and the pen's mode into the painter before a figure is drawn; false means that
// there is no painter. The mode belongs to the whole painter, so it affects a figure's filling as
// well as its outline. A negative width becomes 0, which Qt draws one pixel wide.
bool TCanvas::Prepare() const {
    if (!Painter()) return false;
    Painter()->setPen(
        QPen(QColor(ColorToRgb(pen_.Color)), ClampCoordinate(std::max(pen_.Width, 0)), ToQtStyle(pen_.Style)));
    Painter()->setBrush(QBrush(QColor(ColorToRgb(brush_.Color)), ToQtStyle(brush_.Style)));
    Painter()->setCompositionMode(ToQtMode(pen_.Mode));
    return true;
}

int TCanvas::TextWidth(const QString& text) const { return QFontMetrics(font_.Drawn()).horizontalAdvance(text); }
int TCanvas::TextHeight(const QString&) const { return QFontMetrics(font_.Drawn()).height(); }

void TCanvas::TextOut(int x, int y, const QString& text) {
    const QRect place(ClampCoordinate(x), ClampCoordinate(y), TextWidth(text), TextHeight(text));
    if (brush_.Style != TBrush::bsClear) FillRect(place);
    DrawText(place, text, tfNoPrefix);
    // QRect::right() is the last pixel inside, so a text of width 30 at x 10 ends at 39 and the
    // pen moves to 40, where the next text can follow.
    MoveTo(place.right() + 1, y);
}

// Saving and restoring the painter keeps the clip, font and pen set here from affecting later
// drawing. The clip is intersected so that an outer clip still holds. Unlike TextOut, this leaves
// the pen position alone.
void TCanvas::TextRect(const QRect& place, int x, int y, const QString& text) {
    if (!Painter()) return;
    Painter()->save();
    Painter()->setClipRect(place, Qt::IntersectClip);
    Painter()->setCompositionMode(QPainter::CompositionMode_SourceOver);
    if (TextFlags & OpaqueText) Painter()->fillRect(place, QColor(ColorToRgb(brush_.Color)));
    if (brush_.Style != TBrush::bsClear) FillRect(place);
    DrawText(QRect(ClampCoordinate(x), ClampCoordinate(y), TextWidth(text), TextHeight(text)), text, tfNoPrefix);
    Painter()->restore();
}

void TCanvas::DrawText(const QRect& place, const QString& text, TTextFormats format) {
    if (!Painter()) return;
    int flags = format & tfCenter ? Qt::AlignHCenter : format & tfRight ? Qt::AlignRight : Qt::AlignLeft;
    flags |= format & tfVerticalCenter ? Qt::AlignVCenter : format & tfBottom ? Qt::AlignBottom : Qt::AlignTop;
    if (TextFlags & RightToLeftText) flags |= Qt::TextForceRightToLeft;
    if (format & tfWordBreak) flags |= Qt::TextWordWrap;
    if (!(format & tfNoPrefix)) flags |= Qt::TextShowMnemonic;
    const QFont& font = font_.Drawn();
    // Wrapping takes precedence over the ellipsis, as a wrapped text may use several lines of the
    // full width.
    const bool shortens = format & tfEndEllipsis && !(format & tfWordBreak);
    const QString shown = shortens ? QFontMetrics(font).elidedText(text, Qt::ElideRight, place.width()) : text;
    Painter()->setCompositionMode(QPainter::CompositionMode_SourceOver);
    Painter()->setFont(font);
    Painter()->setPen(QColor(ColorToRgb(font_.Color())));
    Painter()->drawText(place, flags, shown);
}

// Only the drawing is clamped; the pen position keeps the exact point, even without a painter.
void TCanvas::LineTo(int x, int y) {
    if (Prepare())
        Painter()->drawLine(ClampCoordinate(penPos_.x()), ClampCoordinate(penPos_.y()), ClampCoordinate(x),
                            ClampCoordinate(y));
    MoveTo(x, y);
}

void TCanvas::Rectangle(int left, int top, int right, int bottom) {
    if (Prepare()) Painter()->drawRect(FigureRect(left, top, right, bottom));
}

void TCanvas::RoundRect(int left, int top, int right, int bottom, int cornerWidth, int cornerHeight) {
    // The caller gives the full width and height of the corner ellipse, but Qt wants radii: 10
    // becomes 5.
    if (Prepare())
        Painter()->drawRoundedRect(FigureRect(left, top, right, bottom), cornerWidth / 2.0, cornerHeight / 2.0);
}

void TCanvas::Ellipse(int left, int top, int right, int bottom) {
    if (Prepare()) Painter()->drawEllipse(FigureRect(left, top, right, bottom));
}

void TCanvas::Polygon(const std::vector<QPoint>& points) {
    if (Prepare()) Painter()->drawPolygon(points.data(), int(points.size()));
}

// Turns the two directions into Qt's angles, which count sixteenths of a degree counterclockwise
// from the right. The y difference is reversed because y grows downwards on the screen. QRectF
// keeps the half pixel of the centre that QRect would round away.
TCanvas::Angles TCanvas::AnglesOf(const QRect& box, QPoint start, QPoint end) {
    const auto angle = [middle = QRectF(box).center()](QPoint point) {
        return int(std::lround(std::atan2(middle.y() - point.y(), point.x() - middle.x()) * 16 * 180 / M_PI));
    };
    const int from = angle(start);
    // The added turns keep the remainder from being negative. From the top (1440) to the right (0)
    // this gives 10080 % 5760 = 4320, or 270 degrees. Equal directions give 0, which stands for
    // the whole ellipse.
    const int span = (angle(end) - from + 2 * 360 * 16) % (360 * 16);
    return {from, span ? span : 360 * 16};
}

void TCanvas::Arc(int left, int top, int right, int bottom, int startX, int startY, int endX, int endY) {
    const QRect box = FigureRect(left, top, right, bottom);
    const Angles angles = AnglesOf(box, {startX, startY}, {endX, endY});
    if (Prepare()) Painter()->drawArc(box, angles.start, angles.span);
}

void TCanvas::Chord(int left, int top, int right, int bottom, int startX, int startY, int endX, int endY) {
    const QRect box = FigureRect(left, top, right, bottom);
    const Angles angles = AnglesOf(box, {startX, startY}, {endX, endY});
    if (Prepare()) Painter()->drawChord(box, angles.start, angles.span);
}

void TCanvas::Pie(int left, int top, int right, int bottom, int startX, int startY, int endX, int endY) {
    const QRect box = FigureRect(left, top, right, bottom);
    const Angles angles = AnglesOf(box, {startX, startY}, {endX, endY});
    if (Prepare()) Painter()->drawPie(box, angles.start, angles.span);
}

void TCanvas::FillRect(const QRect& place) {
    if (!Prepare()) return;
    Painter()->setCompositionMode(QPainter::CompositionMode_SourceOver);  // the pen's mode doesn't apply to filling
    Painter()->fillRect(place, Painter()->brush());
}

// Draws a one-pixel outline in the brush's colour, whatever the pen is. The rectangle is shrunk by
// one because drawRect's outline would otherwise lie one pixel outside it at the right and bottom.
void TCanvas::FrameRect(const QRect& place) {
    if (!Painter()) return;
    Painter()->setCompositionMode(QPainter::CompositionMode_SourceOver);
    Painter()->setPen(QColor(ColorToRgb(brush_.Color)));
    Painter()->setBrush(Qt::NoBrush);
    Painter()->drawRect(place.adjusted(0, 0, -1, -1));
}

void TCanvas::GradientRect(const QRect& place, TColor from, TColor to, bool vertical) {
    if (!Painter()) return;
    QLinearGradient gradient(place.topLeft(), vertical ? place.bottomLeft() : place.topRight());
    gradient.setColorAt(0, QColor(ColorToRgb(from)));
    gradient.setColorAt(1, QColor(ColorToRgb(to)));
    Painter()->setCompositionMode(QPainter::CompositionMode_SourceOver);
    Painter()->fillRect(place, gradient);
}

void TCanvas::DrawFocusRect(const QRect& place) {
    if (!Painter()) return;
    Painter()->setCompositionMode(QPainter::CompositionMode_SourceOver);
    Painter()->setPen(QPen(QColor(ColorToRgb(clHighlight)), 1, Qt::DotLine));
    Painter()->setBrush(Qt::NoBrush);
    Painter()->drawRect(place.adjusted(0, 0, -1, -1));
}

void TCanvas::StretchDraw(const QRect& place, const TBitmap& bitmap) {
    if (!Painter() || bitmap.Empty()) return;
    Painter()->setRenderHint(QPainter::SmoothPixmapTransform);
    Painter()->drawImage(place, bitmap.Image());
}

QRect TCanvas::ClipRect() const {
    if (!Painter()) return {};
    // Rounds a fractional clip outwards, so that no partly visible pixel is left out.
    return Painter()->hasClipping() ? Painter()->clipBoundingRect().toAlignedRect() : Painter()->window();
}

// Returns the bitmap that the canvas draws on, or null if it draws on a control.
QImage* TCanvas::Image() const { return Painter() ? dynamic_cast<QImage*>(Painter()->device()) : nullptr; }

// Gives clNone for points outside the bitmap too. The alpha of the pixel is dropped.
TColor TCanvas::Pixel(int x, int y) const {
    const QImage* const image = Image();
    return image && image->valid(x, y) ? RgbToColor(image->pixel(x, y)) : clNone;
}

void TCanvas::SetPixel(int x, int y, TColor color) {
    if (!Painter()) return;
    Painter()->setCompositionMode(QPainter::CompositionMode_SourceOver);
    Painter()->fillRect(ClampCoordinate(x), ClampCoordinate(y), 1, 1, QColor(ColorToRgb(color)));
}

// Writes straight into the image, so the painter's clip and mode have no effect. Waiting points
// are kept in a vector instead of recursing, as a large area would exhaust the stack.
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
        // Surface skips pixels that differ from the named colour, Border those that equal it.
        // `seen` is needed for the loop to end: a painted pixel can still qualify, with Border or
        // when the brush has the named colour. The comparison includes alpha, and the named colour
        // is opaque.
        if (seen[place] || (image->pixel(point) == named) != (fill == Flood::Surface)) continue;
        seen[place] = true;
        image->setPixel(point, paint);
        for (const QPoint step : {QPoint(1, 0), QPoint(-1, 0), QPoint(0, 1), QPoint(0, -1)})
            waiting.push_back(point + step);
    }
}

void TCanvas::CopyRect(const QRect& place, const TCanvas& source, const QRect& from) {
    const QImage* const image = source.Image();
    if (!Painter() || !image || from.isEmpty()) return;
    const QImage before = image->copy();  // the source may be the same bitmap as the target
    // The upper half of the number holds the truth table, of which FindRasterMode uses the low
    // four bits: 0x00CC0020 gives 0xCC, then 12, a plain copy.
    Painter()->setCompositionMode(FindRasterMode(CopyMode >> 16));
    Painter()->drawImage(place, before, from);
    // StretchDraw sets no mode of its own, so the copy's mode must not stay behind.
    Painter()->setCompositionMode(QPainter::CompositionMode_SourceOver);
}

// The drawing methods don't lock by themselves; threads that share a canvas must do it around
// their calls. One thread may lock repeatedly and must unlock as often.
void TCanvas::Lock() {
    lock_.lock();
    ++lockCount_;
}

bool TCanvas::TryLock() {
    const bool locked = lock_.try_lock();
    if (locked) ++lockCount_;
    return locked;
}

// Ignored if nothing is locked; otherwise the calling thread must hold the lock. The count is
// lowered first, while the mutex still protects it.
void TCanvas::Unlock() {
    if (lockCount_ == 0) return;
    --lockCount_;
    lock_.unlock();
}

#include "moc_canvas.cpp"
