#pragma once

#include <array>

#include "platform/printing/page.h"

// A page header or footer that is described by codes:
//   &L &C &R       print the following text on the left, in the centre (the default) or on the right
//   &P &N          the page's number and the number of pages
//   &D &T &F &A    date, time, the book's title and the sheet's name
//   &B &I &U &S    switch bold, italic, underlined or struck-out letters on or off
//   &"Arial" &12   font and size
//   &&             the character & itself
// A line has only one font: the one that is set at its end.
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

    // Escapes a text that is to be printed unchanged.
    static QString EscapeCodes(QString text) { return text.replace(u'&', u"&&"_s); }

private:
    struct Line {
        QString text;
        PageFont font;
    };

    std::array<std::vector<Line>, 3> sections_;
};
