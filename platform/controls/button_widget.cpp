/*
 * Measures and paints a push button whose picture may be on any side, whose text may wrap and
 * which may end in a menu arrow. ContentSize measures text and picture as one block; sizeHint adds
 * the style's frame and the arrow to it, and paintEvent divides the same block again within the
 * real width. A set openMenu turns on the arrow and sends presses on it, and the Down key, to the
 * menu.
 */
#include "platform/controls/button_widget.h"

#include <QKeyEvent>
#include <QStyleOptionButton>
#include <QStylePainter>

#include "platform/controls/look.h"

namespace {
constexpr int TextFlags = Qt::AlignCenter | Qt::TextShowMnemonic;
}

QRect ButtonWidget::MenuRect() const {
    return openMenu ? rect().adjusted(width() - Look::ArrowWidth, 0, 0, 0) : QRect();
}

QSize ButtonWidget::ContentSize(int width) const {
    QSize size(0, 0);
    if (!text().isEmpty()) {
        const QRect room(0, 0, width, QWIDGETSIZE_MAX);
        size = fontMetrics().boundingRect(room, TextFlags | (wordWrap ? Qt::TextWordWrap : 0), text()).size();
    }
    if (icon().isNull()) return size;
    const QSize glyph = iconSize();
    // A picture without text needs no gap. With a text of 60 x 16, a glyph of 24 x 24 and a
    // spacing of 4, the block is 88 x 24 across or 60 x 44 stacked.
    const int gap = text().isEmpty() ? 0 : spacing;
    return IsAcross() ? QSize(size.width() + gap + glyph.width(), std::max(size.height(), glyph.height()))
                      : QSize(std::max(size.width(), glyph.width()), size.height() + gap + glyph.height());
}

QSize ButtonWidget::sizeHint() const {
    // The style may still change the font, so it has to be applied before the text is measured.
    ensurePolished();
    QStyleOptionButton option;
    initStyleOption(&option);
    // A text that may wrap gets room for two lines rather than one long one.
    const int line = fontMetrics().size(TextFlags, text()).width();
    // A line of 200 pixels gets a width of 116. The extra 16 leave room for a break that does not
    // fall in the exact middle.
    const QSize content = ContentSize(wordWrap ? line / 2 + 16 : QWIDGETSIZE_MAX);
    const QSize size = style()->sizeFromContents(QStyle::CT_PushButton, &option, content, this);
    return QSize(size.width() + MenuRect().width(), size.height());
}

void ButtonWidget::paintEvent(QPaintEvent* event) {
    // QPushButton can paint this plain case itself.
    if (glyphSide == Side::Left && !wordWrap && !openMenu) return QPushButton::paintEvent(event);
    QStylePainter painter(this);
    QStyleOptionButton option;
    initStyleOption(&option);
    painter.drawControl(QStyle::CE_PushButtonBevel, option);

    const QRect room = rect().adjusted(4, 2, -4 - MenuRect().width(), -2);
    const QSize all = ContentSize(room.width());
    QRect words = QRect(QPoint(), all);
    // Centres text and picture together. The glyph then takes its side of the block, and the words
    // keep the rest.
    words.moveCenter(room.center());
    if (!icon().isNull()) {
        QRect glyph(words.topLeft(), iconSize());
        if (glyphSide == Side::Right) glyph.moveRight(words.right());
        if (glyphSide == Side::Bottom) glyph.moveBottom(words.bottom());
        IsAcross() ? glyph.moveTop(words.center().y() - glyph.height() / 2)
                   : glyph.moveLeft(words.center().x() - glyph.width() / 2);
        // right() is the last pixel inside: in a block from 0 to 87, a glyph of 24 ends at 23, and
        // with a spacing of 4 the words start at 28.
        if (glyphSide == Side::Left) words.setLeft(glyph.right() + 1 + spacing);
        if (glyphSide == Side::Right) words.setRight(glyph.left() - 1 - spacing);
        if (glyphSide == Side::Top) words.setTop(glyph.bottom() + 1 + spacing);
        if (glyphSide == Side::Bottom) words.setBottom(glyph.top() - 1 - spacing);
        icon().paint(&painter, glyph, Qt::AlignCenter, isEnabled() ? QIcon::Normal : QIcon::Disabled);
    }
    option.rect = words;
    option.icon = {};
    const bool onAccent = isDefault() && isEnabled();
    painter.setPen(onAccent ? palette().color(QPalette::HighlightedText) : option.palette.color(QPalette::ButtonText));
    // The flags must match those in ContentSize, or the text would not fit the measured block.
    painter.drawText(words, TextFlags | (wordWrap ? Qt::TextWordWrap : 0), text());
    if (!openMenu) return;
    option.rect = MenuRect();
    painter.drawLine(MenuRect().left(), 5, MenuRect().left(), height() - 6);
    painter.drawPrimitive(QStyle::PE_IndicatorArrowDown, option);
}

void ButtonWidget::mousePressEvent(QMouseEvent* event) {
    // QPushButton never sees this press, so opening the menu does not click the button.
    if (openMenu && MenuRect().contains(event->position().toPoint()))
        openMenu(mapToGlobal(rect().bottomLeft()));
    else
        QPushButton::mousePressEvent(event);
}

void ButtonWidget::keyPressEvent(QKeyEvent* event) {
    // Without a menu, Down keeps its usual meaning in Qt and moves the focus.
    if (openMenu && event->key() == Qt::Key_Down)
        openMenu(mapToGlobal(rect().bottomLeft()));
    else
        QPushButton::keyPressEvent(event);
}
