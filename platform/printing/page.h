#pragma once

#include <QLineF>
#include <QRectF>
#include <vector>

#include "platform/controls/color.h"

class QPainter;

// What is printed, in points from the upper left corner of the paper. The preview, the printer and the PDF file all
// get it from PaintPage, so what the clerk sees is what he gets.

constexpr double PointsPerInch = 72;
constexpr double PointsPerMillimetre = PointsPerInch / 25.4;
constexpr QSizeF A4Portrait(210 * PointsPerMillimetre, 297 * PointsPerMillimetre);

struct PageFont {
    QString name = u"Arial"_s;
    double size = 10;
    bool bold = false;
    bool italic = false;
    bool underline = false;
    bool strikeOut = false;

    static constexpr double LineHeightOf(double size) { return size * 1.2; }
    double LineHeight() const { return LineHeightOf(size); }
};

// Paper can't be scrolled, so nothing is cut: a text that needs more room than it has is printed narrower, and then
// smaller. Frame characters are drawn as lines over the whole height of the place.
struct PageText {
    QRectF place;
    QString text;
    PageFont font;
    int alignment = Qt::AlignLeft | Qt::AlignVCenter;
    TColor color = clBlack;
    bool wraps = false;
};

struct PageLine {
    static constexpr double Thin = 0.5;

    QLineF line;
    double width = Thin;
    TColor color = clBlack;
    Qt::PenStyle style = Qt::SolidLine;
};

struct PageBox {
    QRectF place;
    TColor color = clSilver;
    Qt::BrushStyle pattern = Qt::SolidPattern;
};

// Boxes lie lowest, texts on top.
struct Page {
    QSizeF size = A4Portrait;
    std::vector<PageBox> boxes;
    std::vector<PageLine> lines;
    std::vector<PageText> texts;

    void AddFrame(const QRectF& place, double width = PageLine::Thin);
    void MoveBy(QPointF distance);
};

// Pages that belong together.
class PrintDocument {
public:
    virtual ~PrintDocument() = default;
    virtual int PageCount() const = 0;
    virtual Page PageAt(int index) const = 0;  // from 0

    QString Title;
    QString PdfPassword;  // a file of it opens only with this, and can't be printed, copied from or changed
};

double TextWidth(const QString& text, const PageFont& font);
double WrappedHeight(const QString& text, const PageFont& font, double width);

// The painter's unit is the point.
void PaintPage(QPainter& painter, const Page& page);
