/*
 * Builds the new line letter by letter. A run of breaks turns into one blank only when a letter
 * follows and the line has begun, so "\na\r\n\tb\n" becomes "a b".
 */
#include "platform/controls/one_line.h"

#include <QLineEdit>
#include <algorithm>

namespace {

bool IsBreak(QChar letter) {
    return letter.category() == QChar::Other_Control || letter == QChar::LineSeparator ||
           letter == QChar::ParagraphSeparator;
}

}  // namespace

QString ReplaceLineBreaks(const QString& text) {
    QString line;
    bool isBroken = false;
    for (const QChar letter : text) {
        if (IsBreak(letter)) {
            isBroken = true;
            continue;
        }
        if (isBroken && !line.isEmpty()) line += u' ';
        isBroken = false;
        line += letter;
    }
    return line;
}

bool ReplaceLineBreaksIn(QLineEdit& line) {
    const QString text = line.text();
    if (!line.isModified() || std::none_of(text.begin(), text.end(), IsBreak)) return false;
    // Cleaning just the text before the caret gives its new place: in "a\nb" it moves from 2 to 1.
    const auto caret =
        int(ReplaceLineBreaks(text.first(std::min<qsizetype>(line.cursorPosition(), text.size()))).size());
    // Unlike setText, selecting and inserting keeps the undo history.
    line.selectAll();
    line.insert(ReplaceLineBreaks(text));
    line.setCursorPosition(caret);
    return true;
}
