#pragma once

#include <QLineF>
#include <QRectF>
#include <vector>

#include "platform/controls/color.h"

class QPainter;

// The contents of printed pages, measured in points from the upper left corner of the paper. Preview, printer and PDF
// file all use PaintPage, so the clerk gets what the preview shows.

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

// A text that is too long for `place` isn't cut, since paper can't be scrolled: it is printed narrower or smaller.
// Frame characters are drawn as lines over the whole height of `place`.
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

// Boxes are painted first, then lines, and texts on top of both.
struct Page {
    QSizeF size = A4Portrait;
    std::vector<PageBox> boxes;
    std::vector<PageLine> lines;
    std::vector<PageText> texts;

    void AddFrame(const QRectF& place, double width = PageLine::Thin);
    void MoveBy(QPointF distance);
};

// The pages that are printed, previewed or saved together.
class PrintDocument {
public:
    virtual ~PrintDocument() = default;
    virtual int PageCount() const = 0;
    virtual Page PageAt(int index) const = 0;  // the first page has index 0

    QString Title;
    QString PdfPassword;  // encrypts PDF files; these also can't be printed, copied from or changed
};

double TextWidth(const QString& text, const PageFont& font);
double WrappedHeight(const QString& text, const PageFont& font, double width);

// Expects a painter whose unit is one point.
void PaintPage(QPainter& painter, const Page& page);
