#pragma once

#include <QHash>
#include <array>
#include <deque>

#include "platform/controls/color.h"

enum class HorizontalAlignment { General, Left, Center, Right, Fill, Justify, Distributed };
enum class VerticalAlignment { Top, Center, Bottom, Justify, Distributed };

// In the order in which files and the classic report book number these line styles.
enum class LineStyle : quint8 { None, Thin, Medium, Dashed, Dotted, Thick, Double, Hair };
enum CellSide { LeftSide, RightSide, TopSide, BottomSide };
constexpr CellSide CellSides[] = {LeftSide, RightSide, TopSide, BottomSide};

struct CellBorder {
    LineStyle style = LineStyle::None;
    TColor color = clBlack;

    friend bool operator==(const CellBorder&, const CellBorder&) = default;
};

struct CellFont {
    static constexpr int OemCharSet = 255;  // marks texts for a line printer; see FromOem

    QString name = u"Arial"_s;
    int size = 10;  // points
    bool bold = false;
    bool italic = false;
    bool underline = false;
    bool strikeOut = false;
    TColor color = clBlack;
    int charSet = 1;

    friend bool operator==(const CellFont&, const CellFont&) = default;
};

// How a cell looks.
struct CellStyle {
    CellFont font;
    QString numberFormat;  // see NumberFormat
    HorizontalAlignment horizontal = HorizontalAlignment::General;
    VerticalAlignment vertical = VerticalAlignment::Bottom;
    bool wordWrap = false;
    bool shrinksToFit = false;  // for other programs that open the file; not applied here
    TColor background = clNone;
    int pattern = 0;  // 0 is none and 1 solid; the others are shades and hatchings
    TColor patternColor = clNone;
    bool formulaHidden = false;
    bool locked = true;
    std::array<CellBorder, 4> borders;  // by CellSide

    bool HasBorder() const { return borders != decltype(borders)(); }
    // The colour that fills the cell, without the lines of its pattern; clNone if there is none.
    TColor Fill() const { return pattern == 1 && patternColor != clNone ? patternColor : background; }
    bool ShowsWhenEmpty() const { return HasBorder() || pattern > 1 || (Fill() != clNone && Fill() != clWhite); }

    friend bool operator==(const CellStyle&, const CellStyle&) = default;
};
size_t qHash(const CellStyle& style, size_t seed = 0);

using StyleId = quint32;
constexpr StyleId PlainStyle = 0;

// The styles of a workbook. Each is stored only once, since a report has millions of cells but about a dozen styles.
class CellStyles {
public:
    CellStyles() { IdOf({}); }

    StyleId IdOf(const CellStyle& style);
    const CellStyle& operator[](StyleId id) const { return styles_[id]; }  // stays valid when styles are added
    StyleId Count() const { return StyleId(styles_.size()); }
    StyleId WithNumberFormat(StyleId id, const QString& code);

private:
    std::deque<CellStyle> styles_;
    QHash<CellStyle, StyleId> ids_;
    QHash<std::pair<StyleId, QString>, StyleId> withFormat_;  // caches the results of WithNumberFormat
};
