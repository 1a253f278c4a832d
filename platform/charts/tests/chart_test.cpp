/*
 * Tests the value scale by exact numbers and the painting only roughly, by drawing into an image
 * in memory and looking for colour.
 */
#include "platform/charts/chart.h"

#include <gtest/gtest.h>

#include <QImage>
#include <QPainter>

namespace {

QImage PaintToImage(const Chart& chart, QSize size) {
    QImage image(size, QImage::Format_RGB32);
    image.fill(Qt::white);
    QPainter painter(&image);
    PaintChart(painter, image.rect(), chart);
    return image;
}

TEST(Charts, ScaleCoversZeroAndAllValuesInRoundSteps) {
    // Each row holds the smallest and largest value, then the expected start, end and step. 600 to
    // 710 must start at 0, and 0 to 0 must still give a range that isn't empty.
    const double cases[][5] = {
        {600, 710, 0, 800, 200}, {-6000, 42000, -10000, 50000, 10000}, {-9, -2, -10, 0, 2}, {0, 0, 0, 1, 1}};
    for (const auto& [minimum, maximum, from, to, step] : cases) {
        const ValueScale scale = ValueScale::CoverRange(minimum, maximum);
        EXPECT_EQ(std::tuple(scale.minimum, scale.maximum, scale.step), std::tuple(from, to, step));
    }
}

TEST(Charts, PainterSurvivesExtremeValuesAndTinySize) {
    for (int kind = 0; kind <= int(Chart::Kind::BarsAndLine); ++kind)
        for (const std::vector<double>& values : {{0.0}, {-5.0, 1e15}, std::vector<double>(2000, 0.25)}) {
            const Chart chart{Chart::Kind(kind), QStringList(qsizetype(values.size()), u"Ad"_s), {{u"A"_s, values}}};
            // At this size it is enough that painting returns.
            PaintToImage(chart, {5, 5});
            // A picture that is still blank would be all grey, since white counts as grey, too.
            EXPECT_FALSE(PaintToImage(chart, {400, 300}).allGray()) << kind;
        }
}

}  // namespace
