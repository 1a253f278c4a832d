#pragma once

#include <QSize>
#include <QString>

class QApplication;
class QColor;
class QWidget;

// The look of the program: sizes, colours and the drawing of the standard controls. No other file defines colours or
// distances of its own.
namespace Look {

constexpr int Margin = 10;        // between the edge of a container and its controls
constexpr int RowGap = 6;         // from row to row
constexpr int CaptionGap = 8;     // from a caption to its control
constexpr int NeighbourGap = 4;   // between controls that belong together
constexpr int PairGap = 24;       // from one pair of caption and control to the next in the same row
constexpr int ButtonWidth = 88;   // smallest width of buttons in a line
constexpr int FieldHeight = 24;   // height of controls with one line of text
constexpr int FieldPadding = 14;  // width that an edit needs besides its text
constexpr int ArrowWidth = 20;    // width of the arrow that opens a list
constexpr int WideField = 32;     // letters in a field for texts of any length
constexpr QSize SmallestForm(240, 80);
constexpr QSize SmallestPage(320, 120);  // smallest page of a page control; what doesn't fit is scrolled

constexpr unsigned CurrentRow = 0xFFD2E0F2;  // background of the grid row whose record the form shows

// Returns the width, in letters, of a field for so many letters; 0 stands for any number. Fields have only a few
// widths, so that their ends line up.
constexpr int FieldWidth(int letters) {
    for (const int width : {4, 8, 12, 20, 32})
        if (letters > 0 && letters <= width) return width;
    return letters > 0 ? 44 : 20;
}

// Returns the height of an edit or a combo box in the widget's font.
int LineHeight(const QWidget& widget);

// The parts of a script's text, each with a colour of its own.
enum class Code { Word, Function, Text, Comment };
QColor ColorOf(Code part);

// The name of the visual style that the user has chosen. PlainStyle means that he has chosen none.
constexpr QStringView PlainStyle = u"Windows";
inline QString ActiveStyle = PlainStyle.toString();

// Sets the style, palette and font of the whole program.
void Apply(QApplication& application);

}  // namespace Look
