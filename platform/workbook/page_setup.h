#pragma once

#include "platform/workbook/cell_area.h"

// How a sheet is printed on A4 paper.
struct PageSetup {
    QString header;  // see HeaderSections
    QString footer;
    // In inches. Header and footer are printed within the top and bottom margins, which grow if these need more room.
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
    bool leftToRight = false;  // prints the pages to the right of a page before those below it
    int scale = 100;           // percent; ignored if fitsToPages
    bool fitsToPages = false;
    int pagesWide = 1;  // the most pages side by side if fitsToPages; 0 for any number
    int pagesTall = 0;
    QString titles;  // repeated on each page: "A1:IV2" for two rows, "A1:A16384" for a column, or both with a comma

    struct Lines {
        int first = 0;
        int last = -1;
        bool IsEmpty() const { return last < first; }
    };
    // The rows or columns that are repeated on every page.
    Lines TitleLines(Axis axis) const;

    friend bool operator==(const PageSetup&, const PageSetup&) = default;
};

// Reports and scripts were written for sheets of 16,384 rows and 256 columns, and name this end when they mean the
// sheet's end. Returns the area that they mean.
CellArea ExtendFromClassicLimits(CellArea area);
