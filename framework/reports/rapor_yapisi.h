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

    bool IsDefaultIn(const IRaporBook& book) const;  // cells look so without being told
};

// The fonts of a report: four sections, each with its heading, its rows and its totals.
struct TRaporYapisi {
    std::array<std::array<TRaporYapisiPart, 3>, 4> Bolum;
};

void InitRaporYapisiParts(TRaporYapisi& R, const QString& FontName);
void SetDefaultRaporYapisi(TRaporYapisi& R);
// Nothing happens to a rectangle without cells.
void ApplyRaporYapisi(IRaporBook& Book, int Row1, int Row2, int Col1, int Col2, int Section, int Part,
                      const TRaporYapisi& R);

// With those characters in the place of the Turkish letters that have, in code page 1254, the letters' bytes of page
// 857.
QString TurkishToOemChars(QString Text);
