/*
 * Turns a report into pages of text with control codes for a dot matrix printer. The constructor
 * of DraftWriter does all the work: it reads the header and title rows from the first sheet, then
 * writes the rows of each sheet, ending a page with WriteFooter and opening the next with
 * WriteHeader. The line count of the current page decides where it ends. ColWidthArr and CharCount
 * of the report must have been measured before. The book's sheet and selection move meanwhile; the
 * sheet is restored, the selection ends on the first cell.
 */
#include "framework/reports/draft_pages.h"

#include <QRegularExpression>

#include "framework/reports/basis_rapor_form.h"
#include "platform/printing/frame_characters.h"

namespace {

// PageLengthCode must be followed by one character whose code is the number of lines.
const QString PageLengthCode = u"\033C"_s, DoubleStrike = u"\033G"_s, SingleStrike = u"\033H"_s;
constexpr QChar NormalPitch(18), CondensedPitch(15), FormFeed(12);
constexpr int UsualLineCount = 66;
constexpr int TimeStampWidth = 20;

// Returns the part of a page header that follows "&L", "&C" or "&R"; `code` is that letter.
std::optional<QString> FindHeaderSection(const QString& header, QChar code) {
    // Stays empty if the section is missing, which differs from a section without text. If a
    // section occurs twice, the last one wins.
    std::optional<QString> text;
    bool inside = false;
    for (qsizetype i = 0; i < header.size(); ++i) {
        // A doubled ampersand stands for one, and a single one at the very end is kept. For L,
        // "&LSales && Co&RPage" gives "Sales & Co". The check for the end comes before ++i, which
        // would otherwise step past the text.
        if (header[i] != u'&' || i + 1 == header.size() || header[++i] == u'&') {
            if (inside) *text += header[i];
        } else if ((inside = header[i] == code)) {
            text.emplace();
        }
    }
    return text;
}

// Converts letters such as "Â", which the printer would print as a piece of a frame.
QString WithoutFrameCharacters(const QString& text) { return TurkishToOemChars(ToOem(text)); }
QStringList LinesOf(const QString& text) { return WithoutFrameCharacters(text).remove(u'\r').split(u'\n'); }

class DraftWriter {
public:
    explicit DraftWriter(const TBasisRaporForm& report) : report_(report), book_(*report.RaporBook) {
        static const QRegularExpression titleRows(uR"((\d+):\D*(\d+))"_s);
        const int current = book_.Sheet();
        book_.SetSheet(1);
        header_ = book_.PrintHeader();
        hasFooter_ = !book_.PrintFooter().isEmpty();
        // "$1:$3" gives rows 1 and 3. Without a match both numbers become 0, and the loop below
        // collects no titles.
        const QRegularExpressionMatch titles = titleRows.match(book_.PrintTitles());
        firstTitle_ = titles.captured(1).toInt();
        lastTitle_ = std::min(titles.captured(2).toInt(), book_.LastRow());
        length_ = report.Perfore >= 7 && report.Perfore <= 100 ? report.Perfore : UsualLineCount;
        // Keeps 6 lines free at the bottom on paper longer than 59 lines, otherwise 2, and 2 more
        // for a footer. With 66 lines and a footer the last line is 58.
        lastLine_ = length_ - (report.AltSatSifirla ? 0 : length_ > 59 ? 6 : 2) - (hasFooter_ ? 2 : 0);
        pitch_ = PitchAt(1, 1);
        // Rendered once while the first sheet is current, since WriteHeader repeats them on each
        // page.
        for (int row = firstTitle_; row > 0 && row <= lastTitle_; ++row) titles_.append(TitleRow(row));

        page_ = PageLengthCode + QChar(length_);
        WriteHeader();
        for (int sheet = 1; sheet <= book_.NumSheets(); ++sheet) WriteSheet(sheet);
        // A page filled to its last line gets no form feed, as that would eject an empty sheet.
        if (lines_ <= lastLine_)
            WriteFooter();
        else if (lines_ < length_)
            page_ += FormFeed;  // otherwise the next job would begin on this page
        // Sets the printer back to 66 lines for the next job.
        Pages.append(page_ + PageLengthCode + QChar(UsualLineCount));
        book_.SetSheet(current);
        book_.SetSelection(1, 1, 1, 1);
    }

    QStringList Pages;

private:
    void WriteLine(const QString& text) {
        page_ += text + u"\r\n"_s;
        ++lines_;
    }

    // Also selects the cell, so that the caller can read more of its font.
    QChar PitchAt(int row, int col) {
        book_.SetSelection(row, col, row, col);
        return book_.FontSize() > 9 ? NormalPitch : CondensedPitch;
    }

    int WidthOf(int col) const {
        // Columns beyond the measured ones have width 0.
        return size_t(col) <= report_.ColWidthArr.size() ? report_.ColWidthArr[size_t(col - 1)] : 0;
    }

    void WriteSheet(int sheet) {
        book_.SetSheet(sheet);
        for (int row = 1; row <= book_.LastRow(); ++row) {
            // These rows are already printed by WriteHeader.
            if (sheet == 1 && row >= firstTitle_ && row <= lastTitle_) continue;
            // A full page continues into its bottom margin if the report's own page break follows before the end of the
            // paper.
            const int nextBreak = book_.NextRowPageBreak(row);
            // A break of 0 means that none follows. With 66 lines, 61 of them used, and row 100
            // next, a break at row 104 or later starts a new page now; one at row 102 lets rows
            // 100 and 101 still go into the margin.
            if (nextBreak == row ||
                (lines_ > lastLine_ && (nextBreak == 0 || nextBreak >= row + length_ - lines_ - 1))) {
                // The footer takes its page number from the size of Pages, so it has to be written
                // before the page is appended. The line count is reset before WriteHeader, whose
                // lines belong to the new page.
                WriteFooter();
                Pages.append(std::exchange(page_, {}));
                lines_ = 0;
                WriteHeader();
            }
            WriteLine(Row(row));
        }
    }

    QString CellText(int row, int col) const {
        constexpr int oemCharSet = 255;  // character set of reports that draw frames
        const QString text = book_.GetFormatedTextRC(row, col);
        return book_.DefaultFontCharSet() == oemCharSet ? TurkishToOemChars(text) : WithoutFrameCharacters(text);
    }

    QString Row(int row) {
        // Leaves out empty cells at the end, so short rows don't print trailing blanks.
        int last = book_.LastCol();
        while (last > 0 && book_.GetTextRC(row, last).isEmpty()) --last;
        QString line;
        for (int col = 1; col <= last; ++col) {
            QString text = CellText(row, col);
            if (!book_.ShowZeroValues() && ParseFloat(text) == 0.0) text.clear();
            // A number is never cut, because the rest would look like another amount.
            text = book_.IsNumberRC(row, col) ? text.rightJustified(WidthOf(col)) + u' '
                                              : text.leftJustified(WidthOf(col), u' ', col < last);
            while (col == last && text.endsWith(u' ')) text.chop(1);
            // PitchAt selects the cell, so it must run before FontBold is read in the next
            // statement.
            line += PitchAt(row, col);
            line += (book_.FontBold() ? DoubleStrike : SingleStrike) + text;
        }
        return line;
    }

    QString TitleRow(int row) {
        QString line;
        for (int col = 1; col <= book_.LastCol(); ++col) {
            // A title may run on over an empty neighbour. It is cut where the next cell has text,
            // and in the last column.
            const bool cut = col == book_.LastCol() || !book_.GetTextRC(row, col + 1).isEmpty();
            line += PitchAt(row, col);
            line += CellText(row, col).leftJustified(WidthOf(col), u' ', cut);
        }
        return line;
    }

    void WriteHeader() {
        page_ += pitch_;
        const auto left = FindHeaderSection(header_, u'L'), centre = FindHeaderSection(header_, u'C'),
                   right = FindHeaderSection(header_, u'R');
        if (left || right) {
            page_ += DoubleStrike;
            QStringList lines = LinesOf(left.value_or(QString()));
            // The last line on the left is padded to leave 20 characters for the time stamp: 60 +
            // 20 for a CharCount of 80. The stamp replaces the text of the right section, which
            // only decides whether it appears.
            const int width = report_.CharCount - TimeStampWidth;
            const QString last = lines.takeLast().leftJustified(width, u' ', width > 0);
            for (const QString& line : lines) WriteLine(line);
            WriteLine(last + (right ? TBasisRaporForm::HeaderTimeStamp().left(TimeStampWidth) : QString()));
            page_ += SingleStrike;
        }
        if (centre) {
            // Only the last line of the centre section is printed. A title of 20 characters in 80
            // gets (80 - 20) / 2 = 30 blanks; a title wider than the report gets none.
            const QString title = LinesOf(*centre).last();
            WriteLine(DoubleStrike + QString(std::max<qsizetype>((report_.CharCount - title.size()) / 2, 0), u' ') +
                      title);
            WriteLine({});
            page_ += SingleStrike;
        }
        if (titles_.isEmpty()) return;
        page_ += DoubleStrike;
        for (const QString& line : titles_) WriteLine(line);
        page_ += SingleStrike;
    }

    void WriteFooter() {
        page_ += pitch_;
        if (hasFooter_) {
            WriteLine({});
            // The current page is not in Pages yet, hence the 1.
            WriteLine(DoubleStrike + QString::number(Pages.size() + 1).rightJustified(report_.CharCount) + u' ');
        }
        page_ += SingleStrike + FormFeed;
    }

    const TBasisRaporForm& report_;
    // The report is const, but its book is not: reading fonts and sheets changes the selection and
    // the current sheet.
    IRaporBook& book_;
    QString header_;
    bool hasFooter_ = false;
    int firstTitle_ = 0, lastTitle_ = 0;
    QStringList titles_;
    QChar pitch_;
    int length_ = 0, lastLine_ = 0;
    QString page_;
    // Lines written to page_ so far, including those of the header.
    int lines_ = 0;
};

}  // namespace

QStringList DraftPages(const TBasisRaporForm& report) { return DraftWriter(report).Pages; }
