#pragma once

#include <array>

#include "platform/controls/color.h"
#include "platform/runtime/text.h"

class IRaporBook;

struct TRaporYapisiPart {
    QString FontName;
    int Size = 10;
    TColor Color = clBlack;
    bool Bold = false;
    bool Italic = false;
    bool Underline = false;
    bool Strikeout = false;

    bool IsDefaultIn(const IRaporBook& book) const;  // whether the book's cells look like this by default
};

// The fonts of a report: four sections, each with its heading, its rows and its totals.
struct TRaporYapisi {
    std::array<std::array<TRaporYapisiPart, 3>, 4> Bolum;
};

void InitRaporYapisiParts(TRaporYapisi& R, const QString& FontName);
void SetDefaultRaporYapisi(TRaporYapisi& R);
// Sets the font of the cells in a rectangle. Does nothing if the rectangle is empty.
void ApplyRaporYapisi(IRaporBook& Book, int Row1, int Row2, int Col1, int Col2, int Section, int Part,
                      const TRaporYapisi& R);

// Replaces each Turkish letter by the character whose byte in code page 1254 is the letter's byte in code page 857.
QString TurkishToOemChars(QString Text);
