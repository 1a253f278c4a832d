#pragma once

#include "platform/workbook/cell_area.h"

// How a sheet comes on A4 paper.
struct PageSetup {
    QString header;  // see HeaderSections
    QString footer;
    // Inches. Header and footer stand inside the upper and lower one, and widen it when they need more.
    double leftMargin = 0.5;
    double rightMargin = 0.5;
    double topMargin = 0.75;
    double bottomMargin = 0.75;
    bool landscape = false;
    bool centersHorizontally = false;
    bool centersVertically = false;
    bool gridLines = false;
    bool noColor = false;
    bool rowHeadings = false;
    bool columnHeadings = false;
    bool leftToRight = false;  // the pages beside one come before those below it
    int scale = 100;           // percent, unless it is fitted
    bool fitsToPages = false;
    int pagesWide = 1;  // at most, when it is fitted; 0 for any number
    int pagesTall = 0;
    QString titles;  // "A1:IV2" for two rows, "A1:A16384" for a column, or both with a comma between

    struct Lines {
        int first = 0;
        int last = -1;
        bool IsEmpty() const { return last < first; }
    };
    // Those that every page repeats.
    Lines TitleLines(Axis axis) const;

    friend bool operator==(const PageSetup&, const PageSetup&) = default;
};

// Reports and scripts were written for sheets of 16,384 rows and 256 columns, and name that end when they mean all.
CellArea ExtendFromClassicLimits(CellArea area);
