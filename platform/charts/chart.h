#pragma once

#include <array>
#include <vector>

#include "platform/runtime/text.h"

class QPainter;
class QRect;

struct ChartSeries {
    QString name;                // without one it is not in the legend
    std::vector<double> values;  // one for each label
};

// What is to be drawn, wherever it came from.
struct Chart {
    enum class Kind {
        Figure,  // the first label, large
        Gauge,   // the first value, named by the first label
        Pie,     // these two show the first series
        Donut,
        Bars,
        HorizontalBars,
        Lines,
        BarsAndLine,  // the second series is the line, on a scale of its own
    };
    struct GaugeScale {
        double minimum = 0;
        double maximum = 0;
        std::array<double, 3> bandEnds{};  // green, yellow, red
    };

    Kind kind = Kind::Bars;
    QStringList labels;
    std::vector<ChartSeries> series;
    QString labelsTitle;
    QString valuesTitle;
    GaugeScale gauge;

    bool IsEmpty() const { return labels.isEmpty() || (kind != Kind::Figure && series.empty()); }
};

// Round steps that take in zero and all values.
struct ValueScale {
    double minimum = 0;
    double maximum = 1;
    double step = 1;

    static ValueScale CoverRange(double minimum, double maximum);
    double ToFraction(double value) const { return (value - minimum) / (maximum - minimum); }
    int Steps() const;
};

// With the painter's font. The chart must not be empty.
void PaintChart(QPainter& painter, const QRect& place, const Chart& chart);
