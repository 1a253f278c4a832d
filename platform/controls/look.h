#pragma once

#include <QSize>
#include <QString>

class QApplication;
class QColor;
class QWidget;

// How everything looks: sizes, colours and the drawing of the standard controls. No other file names a colour
// or a distance of its own.
namespace Look {

constexpr int Margin = 10;        // between the edge of a container and its controls
constexpr int RowGap = 6;         // from row to row
constexpr int CaptionGap = 8;     // from a caption to its control
constexpr int NeighbourGap = 4;   // between controls that belong together
constexpr int PairGap = 24;       // from one pair of caption and control to the next in the same row
constexpr int ButtonWidth = 88;   // at least, where buttons stand in a line
constexpr int FieldHeight = 24;   // of everything that is one line of text high
constexpr int FieldPadding = 14;  // what is not text in the width of an edit
constexpr int ArrowWidth = 20;    // of the arrow that opens a list
constexpr int WideField = 32;     // letters, where any text may stand
constexpr QSize SmallestForm(240, 80);
constexpr QSize SmallestPage(320, 120);  // of a page control; what doesn't fit then is scrolled

constexpr unsigned CurrentRow = 0xFFD2E0F2;  // behind the record of a grid that the form shows

// Fields have few widths, so that their ends line up: the letters that one for so many is wide; 0 for any number.
constexpr int FieldWidth(int letters) {
    for (const int width : {4, 8, 12, 20, 32})
        if (letters > 0 && letters <= width) return width;
    return letters > 0 ? 44 : 20;
}

// How high an edit or a combo box is in the widget's font.
int LineHeight(const QWidget& widget);

// The parts of a program text.
enum class Code { Word, Function, Text, Comment };
QColor ColorOf(Code part);

// The name of the visual style that the user chose; the first one stands for none.
constexpr QStringView PlainStyle = u"Windows";
inline QString ActiveStyle = PlainStyle.toString();

// The style, palette and font of the whole program.
void Apply(QApplication& application);

}  // namespace Look
