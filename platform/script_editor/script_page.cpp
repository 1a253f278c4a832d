#include "platform/script_editor/script_page.h"

#include <QAbstractItemView>
#include <QFontDatabase>
#include <QPainter>
#include <QRegularExpression>
#include <QScrollBar>
#include <QTextBlock>

#include "platform/controls/look.h"
#include "platform/runtime/text.h"

constexpr int TabLetters = 4;

class ScriptPage::Numbers : public QWidget {
public:
    explicit Numbers(ScriptPage& page) : QWidget(&page), page_(page) {}

protected:
    void paintEvent(QPaintEvent* event) override { page_.PaintNumbers(event->rect()); }

private:
    ScriptPage& page_;
};

ScriptPage::ScriptPage() : numbers_(new Numbers(*this)) {
    setLineWrapMode(NoWrap);
    setFont(QFontDatabase::systemFont(QFontDatabase::FixedFont));
    setTabStopDistance(TabLetters * fontMetrics().horizontalAdvance(u' '));
    completer_.setWidget(this);
    completer_.setModel(&names_);
    completer_.setCaseSensitivity(Qt::CaseInsensitive);
    connect(&completer_, qOverload<const QString&>(&QCompleter::activated), this, &ScriptPage::Insert);
    connect(this, &QPlainTextEdit::blockCountChanged, this, &ScriptPage::PlaceNumbers);
    connect(this, &QPlainTextEdit::updateRequest, this, [this](const QRect& part, int scrolled) {
        if (scrolled)
            numbers_->scroll(0, scrolled);
        else
            numbers_->update(0, part.y(), numbers_->width(), part.height());
    });
    PlaceNumbers();
}

// --- Numbers of the lines ---

int ScriptPage::NumbersWidth() const {
    const int digits = std::max(2, int(QString::number(blockCount()).size()));
    return digits * fontMetrics().horizontalAdvance(u'0') + 2 * Look::NeighbourGap;
}

void ScriptPage::PlaceNumbers() {
    setViewportMargins(NumbersWidth(), 0, 0, 0);
    const QRect inside = contentsRect();
    numbers_->setGeometry(inside.left(), inside.top(), NumbersWidth(), inside.height());
}

void ScriptPage::resizeEvent(QResizeEvent* event) {
    QPlainTextEdit::resizeEvent(event);
    PlaceNumbers();
}

void ScriptPage::PaintNumbers(const QRect& part) {
    QPainter painter(numbers_);
    painter.setFont(font());
    painter.fillRect(part, palette().color(QPalette::Window));
    painter.setPen(palette().color(QPalette::PlaceholderText));
    for (QTextBlock line = firstVisibleBlock(); line.isValid(); line = line.next()) {
        const QRectF place = blockBoundingGeometry(line).translated(contentOffset());
        if (place.top() > part.bottom()) break;
        painter.drawText(QRectF(0, place.top(), numbers_->width() - Look::NeighbourGap, place.height()),
                         Qt::AlignRight | Qt::AlignTop, QString::number(line.blockNumber() + 1));
    }
}

// --- Keys ---

void ScriptPage::keyPressEvent(QKeyEvent* event) {
    const bool isTab = event->key() == Qt::Key_Tab || event->key() == Qt::Key_Backtab;
    const bool isEnd = event->key() == Qt::Key_Return || event->key() == Qt::Key_Enter;
    const bool isChoosing = completer_.popup()->isVisible();
    if (isChoosing && (isTab || isEnd || event->key() == Qt::Key_Escape)) {
        event->ignore();  // the list takes it
        return;
    }
    const bool hasLines = textCursor().selectedText().contains(QChar::ParagraphSeparator);
    if (event->key() == Qt::Key_Backtab || (isTab && hasLines))
        Indent(event->key() == Qt::Key_Tab);
    else
        QPlainTextEdit::keyPressEvent(event);
    event->accept();  // nothing that is pressed here is meant for the form
    if (event->text() == u"." || (isChoosing && !event->text().isEmpty())) Complete();
}

// Moves the selected lines.
void ScriptPage::Indent(bool more) {
    QTextCursor cursor = textCursor();
    const QTextBlock last = document()->findBlock(std::max(cursor.selectionStart(), cursor.selectionEnd() - 1));
    QTextBlock line = document()->findBlock(cursor.selectionStart());
    cursor.beginEditBlock();
    for (; line.isValid() && line.blockNumber() <= last.blockNumber(); line = line.next()) {
        QTextCursor start(line);
        const QString text = line.text();
        if (more)
            start.insertText(u"\t"_s);
        else if (text.startsWith(u'\t'))
            start.deleteChar();
        else
            for (int i = 0; i < TabLetters && text.size() > i && text[i] == u' '; ++i) start.deleteChar();
    }
    cursor.endEditBlock();
}

// --- Completion ---

void ScriptPage::Complete() {
    static const QRegularExpression place(u"(?:(\\w+)\\s*\\.\\s*)?(\\w*)$"_s,
                                          QRegularExpression::UseUnicodePropertiesOption);
    const QTextCursor cursor = textCursor();
    const QRegularExpressionMatch found = place.match(cursor.block().text().first(cursor.positionInBlock()));
    QStringList names = Names ? Names(found.captured(1)) : QStringList();
    names.removeAll(found.captured(2));  // the word that is being written
    names.sort(Qt::CaseInsensitive);
    names_.setStringList(names);
    completer_.setCompletionPrefix(found.captured(2));
    QAbstractItemView& list = *completer_.popup();
    if (completer_.completionCount() == 0) {
        list.hide();
        return;
    }
    list.setCurrentIndex(completer_.completionModel()->index(0, 0));
    QRect below = cursorRect().translated(viewport()->pos());
    below.setWidth(list.sizeHintForColumn(0) + list.verticalScrollBar()->sizeHint().width() + Look::FieldPadding);
    completer_.complete(below);
}

void ScriptPage::Insert(const QString& name) {
    QTextCursor cursor = textCursor();
    cursor.movePosition(QTextCursor::Left, QTextCursor::KeepAnchor, int(completer_.completionPrefix().size()));
    cursor.insertText(name);
}
