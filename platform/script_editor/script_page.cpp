#include "platform/script_editor/script_page.h"

#include <QAbstractItemView>
#include <QFontDatabase>
#include <QPainter>
#include <QScrollBar>
#include <QTextBlock>

#include "platform/controls/look.h"
#include "platform/runtime/text.h"
#include "platform/script/script_token.h"

namespace {

constexpr int TabLetters = 4;
constexpr int MaxVisibleNames = 12;

bool IsEnterKey(const QKeyEvent& event) { return event.key() == Qt::Key_Return || event.key() == Qt::Key_Enter; }

}  // namespace

class ScriptPage::LineNumbers : public QWidget {
public:
    explicit LineNumbers(ScriptPage& page) : QWidget(&page), page_(page) {}

protected:
    void paintEvent(QPaintEvent* event) override { page_.PaintLineNumbers(event->rect()); }

private:
    ScriptPage& page_;
};

ScriptPage::ScriptPage() : lineNumbers_(new LineNumbers(*this)) {
    setLineWrapMode(NoWrap);
    setFont(QFontDatabase::systemFont(QFontDatabase::FixedFont));
    setTabStopDistance(TabLetters * fontMetrics().horizontalAdvance(u' '));
    completer_.setWidget(this);
    completer_.setModel(&names_);
    completer_.setMaxVisibleItems(MaxVisibleNames);
    completer_.setCaseSensitivity(Qt::CaseInsensitive);
    connect(&completer_, qOverload<const QString&>(&QCompleter::activated), this, &ScriptPage::InsertName);
    connect(this, &QPlainTextEdit::blockCountChanged, this, &ScriptPage::PlaceLineNumbers);
    connect(this, &QPlainTextEdit::updateRequest, this, [this](const QRect& part, int scrolled) {
        if (scrolled)
            lineNumbers_->scroll(0, scrolled);
        else
            lineNumbers_->update(0, part.y(), lineNumbers_->width(), part.height());
    });
    PlaceLineNumbers();
}

// --- Line numbers ---

int ScriptPage::LineNumbersWidth() const {
    const int digits = std::max(2, int(QString::number(blockCount()).size()));
    return digits * fontMetrics().horizontalAdvance(u'0') + 2 * Look::NeighbourGap;
}

void ScriptPage::PlaceLineNumbers() {
    setViewportMargins(LineNumbersWidth(), 0, 0, 0);
    const QRect inside = contentsRect();
    lineNumbers_->setGeometry(inside.left(), inside.top(), LineNumbersWidth(), inside.height());
}

void ScriptPage::resizeEvent(QResizeEvent* event) {
    QPlainTextEdit::resizeEvent(event);
    PlaceLineNumbers();
}

void ScriptPage::PaintLineNumbers(const QRect& part) {
    QPainter painter(lineNumbers_);
    painter.setFont(font());
    painter.fillRect(part, palette().color(QPalette::Window));
    painter.setPen(palette().color(QPalette::PlaceholderText));
    for (QTextBlock line = firstVisibleBlock(); line.isValid(); line = line.next()) {
        const QRectF place = blockBoundingGeometry(line).translated(contentOffset());
        if (place.top() > part.bottom()) break;
        painter.drawText(QRectF(0, place.top(), lineNumbers_->width() - Look::NeighbourGap, place.height()),
                         Qt::AlignRight | Qt::AlignTop, QString::number(line.blockNumber() + 1));
    }
}

// --- Keys ---

void ScriptPage::keyPressEvent(QKeyEvent* event) {
    const int key = event->key();
    const bool isChoosing = completer_.popup()->isVisible();
    const bool isForList = key == Qt::Key_Tab || key == Qt::Key_Escape || (IsEnterKey(*event) && !IsNameComplete());
    if (isChoosing && isForList) {
        event->ignore();  // the list of names handles this key
        return;
    }
    HandleEditKey(*event);
    event->accept();  // so that the form doesn't react to keys typed here
    UpdateNameList(*event, isChoosing);
}

void ScriptPage::HandleEditKey(QKeyEvent& event) {
    const bool hasLines = textCursor().selectedText().contains(QChar::ParagraphSeparator);
    if (event.key() == Qt::Key_Backtab || (event.key() == Qt::Key_Tab && hasLines))
        Indent(event.key() == Qt::Key_Tab && !event.modifiers().testFlag(Qt::ShiftModifier));
    else if (IsEnterKey(event))  // also with Shift, for which Qt would add a line without a number
        insertPlainText(u'\n' + Indentation());
    else
        QPlainTextEdit::keyPressEvent(&event);
}

QString ScriptPage::LineBeforeCaret() const {
    return textCursor().block().text().first(textCursor().positionInBlock());
}

QString ScriptPage::Indentation() const {
    const QString line = LineBeforeCaret();
    return line.first(std::ranges::find_if_not(line, [](QChar c) { return c.isSpace(); }) - line.begin());
}

void ScriptPage::InsertBlock(QString lines) {
    lines.replace(u'\n', u'\n' + Indentation());
    const qsizetype caret = lines.indexOf(u'|');
    QTextCursor cursor = textCursor();
    const int start = cursor.selectionStart();
    cursor.insertText(lines.remove(u'|'));
    cursor.setPosition(start + int(caret));
    setTextCursor(cursor);
}

// Indents the selected lines by one step more or less.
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

// Whether the name chosen in the list is already typed in full. Then Enter begins a new line and doesn't complete the
// name.
bool ScriptPage::IsNameComplete() const {
    return SameScriptName(completer_.popup()->currentIndex().data().toString(), LastWordOf(LineBeforeCaret()));
}

// Opens the list of names after a dot. Closes it when the user no longer types a name.
void ScriptPage::UpdateNameList(const QKeyEvent& event, bool wasChoosing) {
    const bool writesName = !LastWordOf(event.text()).isEmpty() || event.key() == Qt::Key_Backspace;
    const QString line = LineBeforeCaret();
    const bool isAtName = !LastWordOf(line).isEmpty() || line.endsWith(u'.');
    const int key = event.key();
    const bool isModifier = key == Qt::Key_Shift || key == Qt::Key_AltGr || key == Qt::Key_CapsLock;
    if (event.text() == u"." || (wasChoosing && writesName && isAtName))
        Complete();
    else if (!isModifier)
        completer_.popup()->hide();
}

void ScriptPage::Complete() {
    const QString text = toPlainText();
    const int caret = textCursor().position();
    names_.setStringList(Completion.NamesAt(text.first(caret), text.sliced(caret)));
    completer_.setCompletionPrefix(LastWordOf(LineBeforeCaret()));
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

void ScriptPage::InsertName(const QString& name) {
    QTextCursor cursor = textCursor();
    cursor.movePosition(QTextCursor::Left, QTextCursor::KeepAnchor, int(LastWordOf(LineBeforeCaret()).size()));
    cursor.insertText(name);
}
