#pragma once

#include <array>

#include "platform/printing/page.h"

// A page header or footer, read from its codes:
//   &L &C &R       what follows stands left, in the centre (as it does at first) or right
//   &P &N          the page's number and the number of pages
//   &D &T &F &A    date, time, the book's title and the sheet's name
//   &B &I &U &S    bold, italic, underlined, struck out: on and off
//   &"Arial" &12   font and size
//   &&             the sign itself
// A line has one font: the one that is set when it ends.
class HeaderSections {
public:
    struct Values {
        int page = 1;
        int pages = 1;
        QString date, time, title, sheet;
    };

    HeaderSections(QStringView codes, const Values& values);

    double Height() const;
    void AddTo(Page& page, const QRectF& place) const;

    // A text that is to be printed as it stands.
    static QString EscapeCodes(QString text) { return text.replace(u'&', u"&&"_s); }

private:
    struct Line {
        QString text;
        PageFont font;
    };

    std::array<std::vector<Line>, 3> sections_;
};
