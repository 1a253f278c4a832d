#pragma once

#include <array>
#include <vector>

#include "platform/runtime/text.h"

class QPainter;
class QRect;

struct ChartSeries {
    QString name;                // a series without a name is not in the legend
    std::vector<double> values;  // one for each label
};

// The data of a chart, independent of where they come from.
struct Chart {
    enum class Kind {
        Figure,  // the first label, in large letters
        Gauge,   // the first value, named by the first label
        Pie,     // Pie and Donut show the first series
        Donut,
        Bars,
        HorizontalBars,
        Lines,
        BarsAndLine,  // the second series is the line, on a scale of its own
    };
    struct GaugeScale {
        double minimum = 0;
        double maximum = 0;
        std::array<double, 3> bandEnds{};  // the values at which the green, yellow and red bands end
    };

    Kind kind = Kind::Bars;
    QStringList labels;
    std::vector<ChartSeries> series;
    QString labelsTitle;
    QString valuesTitle;
    GaugeScale gauge;

    bool IsEmpty() const { return labels.isEmpty() || (kind != Kind::Figure && series.empty()); }
};

// The scale of an axis, with round steps. It includes zero and all values.
struct ValueScale {
    double minimum = 0;
    double maximum = 1;
    double step = 1;

    static ValueScale CoverRange(double minimum, double maximum);
    double ToFraction(double value) const { return (value - minimum) / (maximum - minimum); }
    int Steps() const;
};

// Draws a chart with the painter's font. The chart must not be empty.
void PaintChart(QPainter& painter, const QRect& place, const Chart& chart);
