#pragma once

#include <QSize>

class QApplication;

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
constexpr QSize SmallestForm(240, 80);

// The style, palette and font of the whole program.
void Apply(QApplication& application);

}  // namespace Look
