/*
 * Draws charts with a QPainter: a large text, a gauge, pie and donut slices, bars and lines.
 * PaintChart creates a ChartPainter for a single drawing and picks the method by the chart's kind.
 * Legend and axis titles each cut their space from the shared free area, so they have to be drawn
 * before the plot rectangle is derived from what remains. For charts with axes, the values first
 * determine a scale with round steps, which then converts each value to a fraction of the plot's
 * width or height.
 */
#include "platform/charts/chart.h"

#include <QPainter>
#include <QPainterPath>
#include <algorithm>
#include <cmath>
#include <numbers>
#include <span>

#include "platform/runtime/number_text.h"

namespace {

constexpr int Gap = 6;
constexpr QColor Ink(0x26, 0x2D, 0x36), FaintInk(0x5F, 0x6B, 0x7A), Rule(0xE1, 0xE5, 0xEA);

// The colors repeat after ten, so index 10 looks like index 0. QColor ignores the missing alpha of
// these values and makes them opaque.
QColor ColorOf(size_t index) {
    static constexpr QRgb colors[] = {0x2F6FB5, 0xE8833A, 0x3F9E6B, 0xC9474D, 0x8465B5,
                                      0x2FA7B8, 0xD1A828, 0xCF6FA6, 0x85613F, 0x7A8794};
    return QColor(colors[index % std::size(colors)]);
}

// Whole numbers get no decimals and others get two, so 12 has none and 12.5 is shown with two.
QString NumberText(double value) { return FloatToFixedText(value, value == std::floor(value) ? 0 : 2, true); }

// The decimals follow from the step and not from the value, so that all texts of an axis look
// alike. A step of 0.05 has a logarithm of about -1.3, which is rounded down to -2 and gives two
// decimals; a step of 20 gives none.
QString StepText(const ValueScale& scale, int step) {
    const int decimals = std::max(0, int(-std::floor(std::log10(scale.step))));
    return FloatToFixedText(scale.minimum + step * scale.step, decimals, true);
}

// Starting from zero keeps zero on the axis even if all values lie on one side of it. Without
// values the range is empty, and CoverRange returns its default scale.
ValueScale ScaleOf(std::span<const ChartSeries> all) {
    double minimum = 0, maximum = 0;
    for (const ChartSeries& series : all)
        for (const double value : series.values) {
            minimum = std::min(minimum, value);
            maximum = std::max(maximum, value);
        }
    return ValueScale::CoverRange(minimum, maximum);
}

// Holds references to the painter and the chart, so it must not outlive the call that creates it.
// The metrics are taken once from the painter's font; a method that changes the font has to
// restore it, or measured and drawn widths no longer agree. `metrics_` must stay declared before
// `lineHeight_`, which is initialized from it.
class ChartPainter {
public:
    ChartPainter(QPainter& painter, const QRect& place, const Chart& chart)
        : painter_(painter), chart_(chart), metrics_(painter.font()), lineHeight_(metrics_.height()), freeArea_(place) {
        freeArea_.adjust(Gap, Gap, -Gap, -Gap);
    }

    void Figure() { DrawLargeText(freeArea_, chart_.labels.first(), 3); }
    void Gauge();
    void DrawSlices(bool withHole);
    void DrawVerticalChart();
    void DrawHorizontalBars();

private:
    // The extra pixel keeps a text from being elided through rounding when its place is exactly
    // this wide.
    double WidthOf(const QString& text) const { return metrics_.horizontalAdvance(text) + 1; }
    double WidestLabel() const;
    // Measuring the two ends is enough, since the numbers with the most digits and a possible
    // minus sign stand there.
    double WidestStep(const ValueScale& scale) const {
        return std::max(WidthOf(StepText(scale, 0)), WidthOf(StepText(scale, scale.Steps())));
    }
    void DrawText(const QRectF& place, const QString& text, Qt::Alignment alignment, QColor color = FaintInk);
    void DrawCenteredText(QPointF middle, const QString& text, QColor color = FaintInk);
    void DrawLargeText(const QRectF& place, const QString& text, double factor);
    void DrawSwatch(QPointF corner, size_t index);
    void DrawLegend();
    void DrawAxisTitles(const QString& below, const QString& beside);
    void DrawBottomLabels(const QRectF& plot, bool slanted, double height);
    void DrawVerticalBars(const QRectF& plot, std::span<const ChartSeries> bars, const ValueScale& scale,
                          bool withValues);
    void DrawLine(const QRectF& plot, size_t index, const ValueScale& scale);

    QPainter& painter_;
    const Chart& chart_;
    const QFontMetricsF metrics_;
    const double lineHeight_;
    QRectF freeArea_;  // the area that titles and legend leave free
};

double ChartPainter::WidestLabel() const {
    double widest = 0;
    for (const QString& label : chart_.labels) widest = std::max(widest, WidthOf(label));
    return widest;
}

void ChartPainter::DrawText(const QRectF& place, const QString& text, Qt::Alignment alignment, QColor color) {
    painter_.setPen(color);
    // A text that is too wide ends in an ellipsis instead of running into its neighbor. The pen
    // keeps the text's color afterwards, so callers set their own before drawing shapes.
    painter_.drawText(place, int(alignment | Qt::AlignVCenter) | Qt::TextSingleLine,
                      metrics_.elidedText(text, Qt::ElideRight, place.width()));
}

void ChartPainter::DrawCenteredText(QPointF middle, const QString& text, QColor color) {
    const double width = WidthOf(text);
    DrawText({middle.x() - width / 2, middle.y() - lineHeight_ / 2, width, lineHeight_}, text, Qt::AlignHCenter, color);
}

// A text that is too wide is drawn smaller instead of being cut.
void ChartPainter::DrawLargeText(const QRectF& place, const QString& text, double factor) {
    painter_.save();
    QFont font = painter_.font();
    font.setBold(true);
    // Limits the text to nine tenths of the width. If the bold text measures 199 pixels and the
    // place is 100 wide, the factor becomes 0.9 * 100 / 200 = 0.45. The height is not considered.
    factor = std::min(factor, 0.9 * place.width() / (QFontMetricsF(font).horizontalAdvance(text) + 1));
    // QFontInfo gives the pixel size even for a font that was set in points, where QFont itself
    // returns -1. The lower limit is needed because Qt accepts only sizes above zero.
    font.setPixelSize(std::max(1, int(QFontInfo(font).pixelSize() * factor)));
    painter_.setFont(font);
    painter_.setPen(Ink);
    painter_.drawText(place, Qt::AlignCenter, text);
    painter_.restore();
}

void ChartPainter::DrawSwatch(QPointF corner, size_t index) {
    painter_.fillRect(QRectF(corner.x(), corner.y() + lineHeight_ * 0.2, lineHeight_ * 0.6, lineHeight_ * 0.6),
                      ColorOf(index));
}

void ChartPainter::DrawLegend() {
    QPointF at = freeArea_.topLeft();
    for (size_t i = 0; i < chart_.series.size(); ++i) {
        const QString& name = chart_.series[i].name;
        // Skipped series still count in `i`, so the swatches keep the colors with which the series
        // are drawn.
        if (name.isEmpty()) continue;
        const double width = WidthOf(name);
        // An entry that would cross the right edge starts a new line, except at the beginning of a
        // line, where wrapping would only leave an empty one.
        if (at.x() > freeArea_.left() && at.x() + lineHeight_ + width > freeArea_.right())
            at = {freeArea_.left(), at.y() + lineHeight_};
        DrawSwatch(at, i);
        DrawText({at.x() + lineHeight_, at.y(), width, lineHeight_}, name, Qt::AlignLeft, Ink);
        at.rx() += lineHeight_ + width + 2 * Gap;
    }
    // `at` has moved only if some series has a name; otherwise the legend takes no space.
    if (at != freeArea_.topLeft()) freeArea_.setTop(at.y() + lineHeight_ + Gap);
}

// The lower title takes its line first, so the title at the side is centered on the height that is
// left.
void ChartPainter::DrawAxisTitles(const QString& below, const QString& beside) {
    if (!below.isEmpty()) {
        freeArea_.setBottom(freeArea_.bottom() - lineHeight_);
        DrawText({freeArea_.left(), freeArea_.bottom(), freeArea_.width(), lineHeight_}, below, Qt::AlignHCenter, Ink);
    }
    if (beside.isEmpty()) return;
    painter_.save();
    // After the rotation the x axis runs up the left edge and the y axis to the right. The
    // rectangle is therefore as wide as the free area is high.
    painter_.translate(freeArea_.bottomLeft());
    painter_.rotate(-90);
    DrawText({0, 0, freeArea_.height(), lineHeight_}, beside, Qt::AlignHCenter, Ink);
    painter_.restore();
    freeArea_.setLeft(freeArea_.left() + lineHeight_ + Gap);
}

// --- Round charts ---

void ChartPainter::Gauge() {
    const Chart::GaugeScale& scale = chart_.gauge;
    const double value = chart_.series.front().values.front();
    // The half circle needs its radius in height, plus three and a half lines below the hub for
    // the numbers and the label.
    const double radius = std::min(freeArea_.width() / 2, freeArea_.height() - 3.5 * lineHeight_);
    // Centers the half circle together with its text lines. With a height of 135 and lines of 10,
    // the radius is at most 100, and the hub then lies 100 below the top, with 35 left for the
    // text.
    const QPointF hub(freeArea_.center().x(), freeArea_.center().y() + (radius - 3.5 * lineHeight_) / 2);
    // The pen is centered on the arc, so the arc runs half a thickness inside the radius. A radius
    // of 100 gives an arc at 87.5 that covers 75 to 100.
    const double thickness = radius / 4, middle = radius - thickness / 2;
    // Values beyond the scale stop at its ends, while the number below the hub still shows the
    // real value. A scale without extent gives 0 instead of a division by zero.
    const auto share = [&](double at) {
        return scale.maximum > scale.minimum
                   ? std::clamp((at - scale.minimum) / (scale.maximum - scale.minimum), 0.0, 1.0)
                   : 0;
    };
    // Qt counts arcs in sixteenths of a degree, counterclockwise from three o'clock. The arc
    // starts at the left end, and the negative span leads clockwise over the top: a share of 0.5
    // gives -1440, a quarter circle.
    const auto band = [&](double to, QColor color) {
        painter_.setPen(QPen(color, thickness, Qt::SolidLine, Qt::FlatCap));
        painter_.drawArc(QRectF(hub.x() - middle, hub.y() - middle, 2 * middle, 2 * middle), 180 * 16,
                         int(-180 * 16 * to));
    };
    band(1, Rule);
    // Only the ends of the bands are known, in any order. So the longest band is drawn first, and each shorter one
    // covers the beginning of those before it.
    std::array<std::pair<double, QRgb>, 3> bands{
        {{scale.bandEnds[0], 0x3F9E6B}, {scale.bandEnds[1], 0xE9C13C}, {scale.bandEnds[2], 0xC9474D}}};
    // With ends at 60, 80 and 100, red is drawn to 100, then yellow to 80 and green to 60, so red
    // stays visible only from 80 to 100.
    std::ranges::sort(bands, std::greater());
    for (const auto& [end, color] : bands) band(share(end), QColor(color));

    const double angle = std::numbers::pi * share(value);
    painter_.setPen(QPen(Ink, 3, Qt::SolidLine, Qt::RoundCap));
    painter_.setBrush(Ink);
    // Angle 0 points left and pi points right. Subtracting the vector also turns it upwards, as y
    // grows downwards on the screen.
    painter_.drawLine(hub, hub - QPointF(std::cos(angle), std::sin(angle)) * middle);
    painter_.drawEllipse(hub, 4, 4);
    DrawCenteredText(hub + QPointF(-middle, lineHeight_ * 0.7), NumberText(scale.minimum));
    DrawCenteredText(hub + QPointF(middle, lineHeight_ * 0.7), NumberText(scale.maximum));
    DrawLargeText({hub.x() - radius * 0.6, hub.y() + Gap, radius * 1.2, 2 * lineHeight_}, NumberText(value), 1.6);
    DrawText({freeArea_.left(), hub.y() + Gap + 2 * lineHeight_, freeArea_.width(), lineHeight_}, chart_.labels.first(),
             Qt::AlignHCenter);
}

// A value that is not above zero has no slice and appears only in the legend.
void ChartPainter::DrawSlices(bool withHole) {
    const std::vector<double>& values = chart_.series.front().values;
    // Sums only what gets a slice, so that the shares add up to one. If no value is above zero,
    // the loop below skips them all and never divides by this zero.
    double whole = 0, widestValue = 0;
    for (const double value : values) {
        whole += std::max(value, 0.0);
        widestValue = std::max(widestValue, WidthOf(NumberText(value)));
    }
    const double legendWidth = std::min(freeArea_.width() * 0.6, lineHeight_ + WidestLabel() + 2 * Gap + widestValue);
    const double radius = std::min(freeArea_.height(), freeArea_.width() - legendWidth - 3 * Gap) / 2;
    // Moves the disc left by half the width of legend and gap, which centers disc and legend as a
    // group.
    const QPointF hub(freeArea_.center().x() - (legendWidth + 3 * Gap) / 2, freeArea_.center().y());
    const QRectF disc(hub.x() - radius, hub.y() - radius, 2 * radius, 2 * radius);

    // Slices start at twelve o'clock, and their negative spans lead clockwise. A first share of
    // 0.25 runs from 90 to 0 degrees.
    double start = 90;
    for (size_t i = 0; i < values.size(); ++i) {
        if (values[i] <= 0) continue;
        const double share = values[i] / whole, span = -360 * share;
        QPainterPath slice(hub);
        slice.arcTo(disc, start, span);
        slice.closeSubpath();
        painter_.fillPath(slice, ColorOf(i));
        // The outline would hide a very thin slice, and on a full disc it would show as a line
        // from the hub to the rim.
        if (share > 0.01 && share < 1) painter_.strokePath(slice, QPen(Qt::white, 1));
        // The direction of the slice's middle in radians. Its sine is negated below because y
        // grows downwards.
        const double angle = (start + span / 2) * std::numbers::pi / 180;
        if (share >= 0.05)
            DrawCenteredText(hub + QPointF(std::cos(angle), -std::sin(angle)) * radius * (withHole ? 0.77 : 0.66),
                             u'%' + QString::number(std::lround(100 * share)), Qt::white);
        start += span;
    }
    // The hole is painted over the finished slices and would cover their labels too. They are
    // therefore placed at 0.77 of the radius, midway between the hole's edge at 0.54 and the rim.
    if (withHole) {
        painter_.setPen(Qt::NoPen);
        painter_.setBrush(Qt::white);
        painter_.drawEllipse(hub, radius * 0.54, radius * 0.54);
    }

    // With 8 values and room for 5 lines, four slices are listed and the fifth line counts the
    // other 4. At least one line is drawn, however low the area is.
    const size_t lines = std::min(values.size(), size_t(std::max(1.0, freeArea_.height() / lineHeight_)));
    QRectF row(disc.right() + 3 * Gap, hub.y() - double(lines) * lineHeight_ / 2, legendWidth, lineHeight_);
    for (size_t i = 0; i < lines; ++i, row.translate(0, lineHeight_)) {
        if (i + 1 == lines && lines < values.size())
            return DrawText(row, u"ve %1 dilim daha"_s.arg(values.size() - i), Qt::AlignLeft);
        DrawSwatch(row.topLeft(), i);
        // Keeps the column of the widest number free, so a long label is elided before it reaches
        // the values.
        DrawText(row.adjusted(lineHeight_, 0, -widestValue - Gap, 0), chart_.labels[qsizetype(i)], Qt::AlignLeft, Ink);
        DrawText(row, NumberText(values[i]), Qt::AlignRight);
    }
}

// --- Charts with axes ---

void ChartPainter::DrawBottomLabels(const QRectF& plot, bool slanted, double height) {
    const double slot = plot.width() / double(chart_.labels.size());
    // Slanted labels need 1.3 line heights each. With a line height of 15 and slots of 8, 19.5 / 8
    // is rounded up to 3, and each third label is drawn.
    const qsizetype every = slanted ? qsizetype(std::ceil(lineHeight_ * 1.3 / slot)) : 1;
    for (qsizetype i = 0; i < chart_.labels.size(); i += every) {
        const double x = plot.left() + slot * (double(i) + 0.5);
        if (!slanted) {
            DrawCenteredText({x, plot.bottom() + Gap + lineHeight_ / 2}, chart_.labels[i]);
            continue;
        }
        // A diagonal text is longer than its height by the square root of two. A height of 60 with
        // lines of 20 allows 50 * 1.41, about 71 pixels, if the left side has room for it.
        const double length = std::min(height - lineHeight_ / 2, x - lineHeight_ / 2) * std::numbers::sqrt2;
        painter_.save();
        painter_.translate(x, plot.bottom() + Gap);
        painter_.rotate(-45);
        // The rectangle ends at the rotated origin, so the label rises from the lower left and
        // ends below the middle of its slot.
        DrawText({-length, -lineHeight_ / 2, length, lineHeight_}, chart_.labels[i], Qt::AlignRight);
        painter_.restore();
    }
}

void ChartPainter::DrawVerticalBars(const QRectF& plot, std::span<const ChartSeries> bars, const ValueScale& scale,
                                    bool withValues) {
    const double slot = plot.width() / double(chart_.labels.size());
    // The bars share 74 percent of the slot, with 13 percent free on each side. In a slot of 100,
    // two bars are 37 wide and start at 13 and 50.
    const double width = slot * 0.74 / double(bars.size());
    const auto y = [&](double value) { return plot.bottom() - plot.height() * scale.ToFraction(value); };
    // One number that is too wide turns off the numbers of all bars. A single series may use the
    // whole slot, because no other bar stands beside it.
    for (const ChartSeries& series : bars)
        withValues = withValues && std::ranges::all_of(series.values, [&](double value) {
                         return WidthOf(NumberText(value)) <= (bars.size() == 1 ? slot : width);
                     });
    for (size_t s = 0; s < bars.size(); ++s)
        for (size_t i = 0; i < bars[s].values.size(); ++i) {
            const double value = bars[s].values[i], x = plot.left() + slot * (double(i) + 0.13) + width * double(s);
            // Bars start at zero and not at the plot's edge. For a negative value the corners are
            // in reverse order, which normalized() corrects.
            painter_.fillRect(QRectF(QPointF(x, y(value)), QPointF(x + width, y(0))).normalized(), ColorOf(s));
            if (withValues)
                DrawCenteredText({x + width / 2, y(std::max(value, 0.0)) - lineHeight_ / 2}, NumberText(value), Ink);
        }
}

void ChartPainter::DrawLine(const QRectF& plot, size_t index, const ValueScale& scale) {
    const double slot = plot.width() / double(chart_.labels.size());
    painter_.setPen(QPen(ColorOf(index), 2));
    painter_.setBrush(ColorOf(index));
    QPointF before;
    const std::vector<double>& values = chart_.series[index].values;
    for (size_t i = 0; i < values.size(); ++i) {
        const QPointF point(plot.left() + slot * (double(i) + 0.5),
                            plot.bottom() - plot.height() * scale.ToFraction(values[i]));
        if (i > 0) painter_.drawLine(before, point);
        // The dots are left out where the slots are so narrow that they would run together.
        if (slot > 8) painter_.drawEllipse(point, 2.5, 2.5);
        before = point;
    }
}

void ChartPainter::DrawVerticalChart() {
    DrawLegend();
    DrawAxisTitles(chart_.labelsTitle, chart_.valuesTitle);
    const std::span all(chart_.series);
    // With only one series there is no line to draw, and the chart is treated like plain bars.
    const bool twoScales = chart_.kind == Chart::Kind::BarsAndLine && all.size() > 1;
    const std::span first = twoScales ? all.first(1) : all;
    const ValueScale left = ScaleOf(first), right = ScaleOf(all.last(1));

    // Leaves room for the step texts at the sides and for one line above, where the number of the
    // highest bar may stand. The bottom follows later, as its height depends on whether the labels
    // fit this width.
    QRectF plot = freeArea_.adjusted(WidestStep(left) + Gap, lineHeight_, twoScales ? -WidestStep(right) - Gap : 0, 0);
    const double widest = WidestLabel();
    const bool slanted = widest + Gap > plot.width() / double(chart_.labels.size());
    // A slanted label takes its width divided by the square root of two, plus a line for its own
    // thickness: 100 pixels need about 71 and a line. Longer ones are limited to a third of the
    // area and elided.
    const double below =
        slanted ? std::min(freeArea_.height() / 3, widest / std::numbers::sqrt2 + lineHeight_) : lineHeight_;
    plot.setBottom(plot.bottom() - below - Gap);
    if (!plot.isValid()) return;

    for (int step = 0; step <= left.Steps(); ++step) {
        const double y = plot.bottom() - plot.height() * step / left.Steps();
        // Rounding puts the thin line on whole pixels, as antialiasing would otherwise blur it
        // over two.
        painter_.fillRect(QRectF(plot.left(), std::round(y), plot.width(), 1), Rule);
        DrawText({freeArea_.left(), y - lineHeight_ / 2, WidestStep(left), lineHeight_}, StepText(left, step),
                 Qt::AlignRight, twoScales ? ColorOf(0) : FaintInk);
    }
    for (int step = 0; twoScales && step <= right.Steps(); ++step)
        DrawText({plot.right() + Gap, plot.bottom() - plot.height() * step / right.Steps() - lineHeight_ / 2,
                  WidestStep(right), lineHeight_},
                 StepText(right, step), Qt::AlignLeft, ColorOf(1));
    DrawBottomLabels(plot, slanted, below);

    // The bars come before the line of the second scale, which would otherwise be hidden behind
    // them.
    if (chart_.kind != Chart::Kind::Lines) DrawVerticalBars(plot, first, left, !twoScales);
    for (size_t i = 0; chart_.kind == Chart::Kind::Lines && i < all.size(); ++i) DrawLine(plot, i, left);
    if (twoScales) DrawLine(plot, 1, right);
}

void ChartPainter::DrawHorizontalBars() {
    DrawLegend();
    // The titles change places compared with the vertical chart, since the values run along the
    // bottom here.
    DrawAxisTitles(chart_.valuesTitle, chart_.labelsTitle);
    const ValueScale scale = ScaleOf(chart_.series);
    const double labels = std::min(WidestLabel(), freeArea_.width() * 0.4);
    // The last step's text is centered on the right edge of the plot, so half its width has to
    // stay free there.
    const QRectF plot = freeArea_.adjusted(labels + Gap, 0, -WidestStep(scale) / 2, -lineHeight_ - Gap);
    if (!plot.isValid()) return;
    const auto x = [&](double value) { return plot.left() + plot.width() * scale.ToFraction(value); };

    // Texts are thinned out when they would touch, but each step keeps its grid line. Ten steps of
    // 44 pixels plus the gap of 6 need 500; on a plot 400 wide this gives 1.25, so every second
    // text is drawn.
    const int everyStep = int(std::ceil((WidestStep(scale) + Gap) * scale.Steps() / plot.width()));
    for (int step = 0; step <= scale.Steps(); ++step) {
        const double at = plot.left() + plot.width() * step / scale.Steps();
        painter_.fillRect(QRectF(std::round(at), plot.top(), 1, plot.height()), Rule);
        if (step % everyStep == 0) DrawCenteredText({at, plot.bottom() + Gap + lineHeight_ / 2}, StepText(scale, step));
    }
    const double slot = plot.height() / double(chart_.labels.size());
    const double height = slot * 0.74 / double(chart_.series.size());
    // Slots may be slightly lower than a line before labels are skipped. With lines of 15 and
    // slots of 5, 12 / 5 is rounded up to 3.
    const qsizetype everyLabel = qsizetype(std::ceil(0.8 * lineHeight_ / slot));
    for (qsizetype i = 0; i < chart_.labels.size(); ++i) {
        const double top = plot.top() + slot * double(i);
        if (i % everyLabel == 0)
            DrawText({freeArea_.left(), top + (slot - lineHeight_) / 2, labels, lineHeight_}, chart_.labels[i],
                     Qt::AlignRight);
        // Reads the values by the label's index, so each series needs a value for each label.
        for (size_t s = 0; s < chart_.series.size(); ++s) {
            const double y = top + slot * 0.13 + height * double(s), value = chart_.series[s].values[size_t(i)];
            painter_.fillRect(QRectF(QPointF(x(0), y), QPointF(x(value), y + height)).normalized(), ColorOf(s));
        }
    }
}

}  // namespace

ValueScale ValueScale::CoverRange(double minimum, double maximum) {
    minimum = std::min(minimum, 0.0);
    maximum = std::max(maximum, 0.0);
    // An empty, infinite or undefined range gets the default scale from 0 to 1. The step and the
    // extent are thus never zero, which ToFraction and Steps rely on when they divide.
    if (!std::isnormal(maximum - minimum)) return {};
    const double rough = (maximum - minimum) / 5, power = std::pow(10, std::floor(std::log10(rough)));
    // Rounds a fifth of the range up to 1, 2, 5 or 10 times a power of ten. For -3 to 12 the fifth
    // is 3, the step becomes 5, and the ends are moved outwards to -5 and 15.
    const double step = power * (rough <= power ? 1 : rough <= 2 * power ? 2 : rough <= 5 * power ? 5 : 10);
    return {std::floor(minimum / step) * step, std::ceil(maximum / step) * step, step};
}

// Rounds because the quotient of fractional steps can fall just below a whole number; truncating
// would lose the last step.
int ValueScale::Steps() const { return int(std::lround((maximum - minimum) / step)); }

void PaintChart(QPainter& painter, const QRect& place, const Chart& chart) {
    painter.save();
    painter.setRenderHint(QPainter::Antialiasing);
    // Takes its metrics from the painter's current font, so the caller has to set the font before.
    ChartPainter drawing(painter, place, chart);
    switch (chart.kind) {
        using enum Chart::Kind;
        case Figure: drawing.Figure(); break;
        case Gauge: drawing.Gauge(); break;
        case Pie:
        case Donut: drawing.DrawSlices(chart.kind == Donut); break;
        case HorizontalBars: drawing.DrawHorizontalBars(); break;
        case Bars:
        case Lines:
        case BarsAndLine: drawing.DrawVerticalChart(); break;
    }
    painter.restore();
}
