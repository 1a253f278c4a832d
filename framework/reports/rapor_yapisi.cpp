/*
 * Sets up the font table of a report, applies one of its fonts to a rectangle of cells, and
 * recodes Turkish letters. The table is indexed by section and part, both counted from 0.
 */
#include "framework/reports/rapor_yapisi.h"

#include "framework/foundation/basis_class.h"
#include "framework/foundation/thread_session.h"
#include "framework/reports/rapor_book.h"

namespace {

QString UsualFont() {
    constexpr int azerbaijani = 4;
    return Session().Zelvar_Dil() == azerbaijani ? u"ZelvarTahoma-AZ-Win7"_s : u"ARIAL"_s;
}

}  // namespace

bool TRaporYapisiPart::IsDefaultIn(const IRaporBook& book) const {
    return !Bold && !Italic && !Underline && !Strikeout && Color == clBlack && Size == book.DefaultFontSize() &&
           SameName(FontName, book.DefaultFontName());
}

void InitRaporYapisiParts(TRaporYapisi& R, const QString& FontName) {
    // Replaces whole parts, so sizes, colours and styles set earlier are lost. Defaults must
    // therefore be coloured after this call.
    for (auto& section : R.Bolum) section.fill({.FontName = FontName});
}

void SetDefaultRaporYapisi(TRaporYapisi& R) {
    constexpr TColor colors[] = {clNavy, clRed, clPurple, clGreen};
    InitRaporYapisiParts(R, UsualFont());
    for (size_t section = 0; section < R.Bolum.size(); ++section) {
        // Headings and totals become bold and coloured; part 1, the rows, stays plain black.
        for (const size_t part : {0, 2}) {
            R.Bolum[section][part].Bold = true;
            R.Bolum[section][part].Color = colors[section];
        }
    }
}

void ApplyRaporYapisi(IRaporBook& Book, int Row1, int Row2, int Col1, int Col2, int Section, int Part,
                      const TRaporYapisi& R) {
    if (Row1 < 1 || Col1 < 1 || Row1 > Row2 || Col1 > Col2) return;
    // A section outside 0 to 3 or a part outside 0 to 2 throws here, before the selection is
    // changed.
    const TRaporYapisiPart& part = R.Bolum.at(size_t(Section)).at(size_t(Part));
    // The selection ends on the last used cell, or on row 1, column 1 if the book is empty.
    const int lastRow = std::max(Book.LastRow(), 1), lastCol = std::max(Book.LastCol(), 1);
    Book.SetSelection(Row1, Col1, Row2, Col2);
    Book.SetFont(part.FontName.isEmpty() ? UsualFont() : part.FontName, qint16(part.Size), part.Bold, part.Italic,
                 part.Underline, part.Strikeout, part.Color, false, false);
    Book.SetSelection(lastRow, lastCol, lastRow, lastCol);
}

QString TurkishToOemChars(QString Text) {
    // Both lists have the same order. Ö, at index 6, is byte 0x99 in code page 857, which code
    // page 1254 shows as U+2122.
    constexpr QStringView letters = u"ÇüçıöİÖÜŞşĞğ";
    constexpr char16_t signs[] = {0x20AC, 0x81, 0x2021, 0x8D, 0x201D, 0x2DC, 0x2122, 0x161, 0x9E, 0x178, 0xA6, 0xA7};
    for (QChar& c : Text)
        if (const qsizetype at = letters.indexOf(c); at >= 0) c = signs[at];
    return Text;
}
