#include "platform/charts/chart.h"

#include <gtest/gtest.h>

#include <QImage>
#include <QPainter>

namespace {

QImage Painted(const Chart& chart, QSize size) {
    QImage image(size, QImage::Format_RGB32);
    image.fill(Qt::white);
    QPainter painter(&image);
    PaintChart(painter, image.rect(), chart);
    return image;
}

TEST(Charts, AScaleTakesInZeroAndAllValuesInRoundSteps) {
    const double cases[][5] = {
        {600, 710, 0, 800, 200}, {-6000, 42000, -10000, 50000, 10000}, {-9, -2, -10, 0, 2}, {0, 0, 0, 1, 1}};
    for (const auto& [least, most, from, to, step] : cases) {
        const ValueScale scale = ValueScale::Around(least, most);
        EXPECT_EQ(std::tuple(scale.least, scale.most, scale.step), std::tuple(from, to, step));
    }
}

TEST(Charts, NoFiguresAndNoRoomBreakThePainter) {
    for (int kind = 0; kind <= int(Chart::Kind::BarsAndLine); ++kind)
        for (const std::vector<double>& values : {{0.0}, {-5.0, 1e15}, std::vector<double>(2000, 0.25)}) {
            const Chart chart{Chart::Kind(kind), QStringList(qsizetype(values.size()), u"Ad"_s), {{u"A"_s, values}}};
            Painted(chart, {5, 5});
            EXPECT_FALSE(Painted(chart, {400, 300}).allGray()) << kind;
        }
}

}  // namespace
