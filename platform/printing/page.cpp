/*
 * Measures texts and paints a page's boxes, lines and texts in points. A text is measured with a
 * large font that each thread caches, and the result is scaled down to the wanted size. PaintText
 * uses the same font and scales the painter instead, so measured and painted lengths agree. When a
 * text doesn't fit its place, ShrinkFactors makes that scale smaller.
 */
#include "platform/printing/page.h"

#include <QCoreApplication>
#include <QFontMetricsF>
#include <QPainter>

#include "platform/printing/frame_characters.h"

namespace {

// Texts are laid out in this font size and then scaled. Devices round small sizes to their dots, so the same text would
// have a different length on each device.
constexpr int BaseFontSize = 200;
// A single line may be squeezed to this share of its width at full height; beyond that its height
// shrinks too.
constexpr double NarrowestRatio = 0.6;
constexpr int WrapFlags = Qt::TextWordWrap;

struct BaseFont {
    QFont font;
    QFontMetricsF metrics;
};

// Each thread has its own fonts and deletes them when it ends. After the application has ended no font may be deleted,
// so those of the window thread stay.
struct ThreadFonts {
    using Map = std::map<std::tuple<QString, bool, bool, bool, bool>, BaseFont>;
    ~ThreadFonts() {
        if (QCoreApplication::instance()) delete map;
    }
    Map* const map = new Map;
};

// The reference stays valid while the thread runs, since a map doesn't move its entries and none
// are removed. It must not be handed to another thread, whose end could come later.
const BaseFont& BaseFontOf(const PageFont& of) {
    thread_local const ThreadFonts ofThread;
    ThreadFonts::Map& fonts = *ofThread.map;
    // The font size isn't part of the key, because the cached fonts all have the base size.
    const std::tuple key(of.name, of.bold, of.italic, of.underline, of.strikeOut);
    if (const auto found = fonts.find(key); found != fonts.end()) return found->second;
    QFont font(of.name);
    font.setPixelSize(BaseFontSize);
    font.setHintingPreference(QFont::PreferNoHinting);
    font.setKerning(false);
    font.setBold(of.bold);
    font.setItalic(of.italic);
    font.setUnderline(of.underline);
    font.setStrikeOut(of.strikeOut);
    return fonts.emplace(key, BaseFont{font, QFontMetricsF(font)}).first->second;
}

// Tabs and line breaks become spaces. Measuring and painting both do this, since otherwise their
// widths would differ.
QString ToSingleLine(QString text) {
    for (QChar& c : text)
        if (c < u' ') c = u' ';
    return text;
}

QSizeF WrappedSize(const QString& text, const PageFont& font, double width) {
    // One base unit in points. At size 10 it is 0.05, so a width of 100 points is wrapped at 2000
    // units and the resulting size is multiplied by 0.05 again.
    const double unit = font.size / BaseFontSize;
    return BaseFontOf(font).metrics.boundingRect(QRectF(0, 0, width / unit, 0), WrapFlags, text).size() * unit;
}

// The factors by which the text's width and height shrink, so that it fits its place.
QSizeF ShrinkFactors(const PageText& text) {
    if (!text.wraps) {
        // The 0.01 avoids a division by zero for an empty text.
        const double across = std::min(text.place.width() / std::max(TextWidth(text.text, text.font), 0.01), 1.0);
        // A text of 100 points in a place of 50 gets the width factor 0.5 and, if the place is
        // high enough, the height factor 0.5 / 0.6 = 0.83. From a width factor of 0.6 upwards the
        // height isn't reduced for it.
        return {across, std::min({across / NarrowestRatio, text.place.height() / text.font.size, 1.0})};
    }
    constexpr double step = 0.92, smallest = 0.1, slack = 0.5;
    double factor = 1;
    // Tries 1, 0.92, 0.85 and so on, and gives up just below 0.1 even if the text still doesn't
    // fit.
    for (; factor > smallest; factor *= step) {
        // Smaller letters leave room for more of them in a line: at factor 0.5 a place of 100
        // points is wrapped at 200, and the result is halved. The width is checked as well,
        // because a single long word can exceed the line.
        const QSizeF size = WrappedSize(text.text, text.font, text.place.width() / factor) * factor;
        if (size.width() <= text.place.width() + slack && size.height() <= text.place.height() + slack) break;
    }
    return {factor, factor};
}

void PaintText(QPainter& painter, const PageText& text, const QTransform& paper) {
    // An empty place would also give a factor of zero, by which the place is divided below.
    if (text.text.isEmpty() || text.place.isEmpty()) return;
    const QSizeF unit = ShrinkFactors(text) * (text.font.size / BaseFontSize);
    const BaseFont& font = BaseFontOf(text.font);
    // Scales base units to points and moves them to the place first, then applies the caller's own
    // transform.
    painter.setTransform(QTransform(unit.width(), 0, 0, unit.height(), text.place.left(), text.place.top()) * paper);
    painter.setFont(font.font);
    painter.setPen(QColor(ColorToRgb(text.color)));
    // The place in base units, so that after scaling it covers the original rectangle.
    const QRectF place(0, 0, text.place.width() / unit.width(), text.place.height() / unit.height());
    if (text.wraps)
        painter.drawText(place, text.alignment | WrapFlags | Qt::TextDontClip, text.text);
    else
        DrawFramedText(painter, place, text.alignment, ToSingleLine(text.text));
}

}  // namespace

void Page::AddFrame(const QRectF& place, double width) {
    const QPointF corners[] = {place.topLeft(), place.topRight(), place.bottomRight(), place.bottomLeft()};
    // The remainder joins the last corner to the first: (3 + 1) % 4 is 0.
    for (size_t i = 0; i < std::size(corners); ++i)
        lines.push_back({{corners[i], corners[(i + 1) % std::size(corners)]}, width});
}

void Page::MoveBy(QPointF distance) {
    for (PageBox& box : boxes) box.place.translate(distance);
    for (PageLine& line : lines) line.line.translate(distance);
    for (PageText& text : texts) text.place.translate(distance);
}

double TextWidth(const QString& text, const PageFont& font) {
    return FramedTextWidth(BaseFontOf(font).metrics, ToSingleLine(text)) * font.size / BaseFontSize;
}

double WrappedHeight(const QString& text, const PageFont& font, double width) {
    return WrappedSize(text, font, width).height();
}

void PaintPage(QPainter& painter, const Page& page) {
    painter.save();
    painter.setLayoutDirection(Qt::LayoutDirectionAuto);  // so a right-to-left window doesn't mirror the page
    painter.setRenderHints(QPainter::Antialiasing | QPainter::TextAntialiasing);
    for (const PageBox& box : page.boxes)
        painter.fillRect(box.place, QBrush(QColor(ColorToRgb(box.color)), box.pattern));
    for (const PageLine& line : page.lines) {
        painter.setPen(QPen(QColor(ColorToRgb(line.color)), line.width, line.style));
        painter.drawLine(line.line);
    }
    // Kept before the texts are painted, since each of them replaces the painter's transform and
    // must start from the caller's.
    const QTransform paper = painter.transform();
    for (const PageText& text : page.texts) PaintText(painter, text, paper);
    painter.restore();
}
