/*
 * Converts texts between the default code page and the one of line printers, and draws frame
 * characters as lines. ArmsOf describes such a character by the directions in which its lines
 * leave the middle, and the measuring and drawing functions both rely on it. Measuring counts a
 * frame character as one digit and drawing advances by the same amount, so aligned text ends where
 * it was measured to end.
 */
#include "platform/printing/frame_characters.h"

#include <QFontMetricsF>
#include <QPainter>

#include "platform/runtime/code_page.h"

namespace {

// Each arm is one bit, so that a character's arms can be combined in one number.
enum Arm { Left = 1, Right = 2, Up = 4, Down = 8 };

// Returns 0 for other characters, which lets the searches below use it directly as a condition.
int ArmsOf(QChar c) {
    switch (c.unicode()) {
        case u'─': return Left | Right;
        case u'│': return Up | Down;
        case u'┌': return Right | Down;
        case u'┐': return Left | Down;
        case u'└': return Right | Up;
        case u'┘': return Left | Up;
        case u'├': return Right | Up | Down;
        case u'┤': return Left | Up | Down;
        case u'┬': return Left | Right | Down;
        case u'┴': return Left | Right | Up;
        case u'┼': return Left | Right | Up | Down;
        default: return 0;
    }
}

// Each line runs from edge to edge, or stops at the middle where an arm is missing. For ┌ one line
// goes from the middle to the right edge and another from the middle to the bottom.
void DrawArms(QPainter& painter, const QRectF& box, int arms) {
    const QPointF middle = box.center();
    if (arms & (Left | Right))
        painter.drawLine(QLineF(arms & Left ? box.left() : middle.x(), middle.y(),
                                arms & Right ? box.right() : middle.x(), middle.y()));
    if (arms & (Up | Down))
        painter.drawLine(QLineF(middle.x(), arms & Up ? box.top() : middle.y(), middle.x(),
                                arms & Down ? box.bottom() : middle.y()));
}

bool IsTurkishOrPlain(QChar c) { return c.unicode() < 128 || QStringView(u"ÇĞİÖŞÜçğıöşü").contains(c); }

}  // namespace

QString FromOem(const QString& text) {
    QString printed = text;
    for (QChar& c : printed) {
        if (IsTurkishOrPlain(c)) continue;
        const QByteArray byte = Encode(QStringView(&c, 1));
        // A "?" here means that the character has no byte in the default code page, since a real
        // question mark was skipped above as ASCII. Such a character stays as it is.
        if (byte != "?") c = Decode(byte, CodePage::Dos857).front();
    }
    return printed;
}

QString ToOem(QString text) {
    for (QChar& c : text) {
        if (IsTurkishOrPlain(c)) continue;
        // Looks for the character that has, in the default code page, the byte that the printer
        // needs for `c`.
        const QString sign = Decode(Encode(QStringView(&c, 1), CodePage::Dos857));
        // Converts back to check that the printer really prints `c`; equality also proves that
        // `sign` isn't empty. Otherwise the first character of the decomposition is taken, so "ā"
        // becomes "a", and the added "?" serves characters that have no decomposition.
        c = FromOem(sign) == c ? sign.front() : (c.decomposition() + u'?').front();
    }
    return text;
}

bool HasFrameCharacters(QStringView text) { return std::ranges::any_of(text, ArmsOf); }

double FramedTextWidth(const QFontMetricsF& metrics, const QString& text) {
    if (!HasFrameCharacters(text)) return metrics.horizontalAdvance(text);
    QString digits = text;
    // "│12│" is measured as "0120".
    std::ranges::replace_if(digits, ArmsOf, QChar(u'0'));
    return metrics.horizontalAdvance(digits);
}

void DrawFramedText(QPainter& painter, const QRectF& place, int alignment, const QString& text) {
    const QFontMetricsF metrics(painter.font());
    // With 10 units to spare, text starts at 10 for the far edge, at 5 for the middle and at 0
    // otherwise. Text that is too long has a negative spare, so it sticks out on the left or on
    // both sides.
    const auto start = [](double spare, bool atEnd, bool inMiddle) { return atEnd ? spare : inMiddle ? spare / 2 : 0; };
    double x = place.left();
    if (alignment & (Qt::AlignRight | Qt::AlignHCenter))
        x += start(place.width() - FramedTextWidth(metrics, text), alignment & Qt::AlignRight, true);
    const double baseline =
        place.top() + metrics.ascent() +
        start(place.height() - metrics.height(), alignment & Qt::AlignBottom, alignment & Qt::AlignVCenter);
    if (!HasFrameCharacters(text)) return painter.drawText(QPointF(x, baseline), text);

    const double digit = metrics.horizontalAdvance(u'0');
    // The lines are a tenth of a digit thick but at least one unit. The painter keeps this pen
    // after the call.
    painter.setPen(QPen(painter.pen().color(), std::max(digit / 10, 1.0)));
    for (auto run = text.begin(); run != text.end();) {
        const int arms = ArmsOf(*run);
        const bool goesOn = arms == 0 || arms == (Left | Right);
        // Letters are drawn together, and so are neighbouring ─, which form one line. The others
        // go one by one, since each needs its own middle: "┌──┐" is drawn in three steps.
        const auto end = goesOn ? std::find_if(run, text.end(), [=](QChar c) { return ArmsOf(c) != arms; }) : run + 1;
        const QString letters(run, end - run);
        const double width = arms ? digit * double(letters.size()) : metrics.horizontalAdvance(letters);
        if (arms)
            DrawArms(painter, {x, place.top(), width, place.height()}, arms);
        else
            painter.drawText(QPointF(x, baseline), letters);
        x += width;
        run = end;
    }
}
