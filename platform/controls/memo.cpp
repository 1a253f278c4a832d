/*
 * Keeps the text of a memo in two places, the document of a QPlainTextEdit and the string list
 * behind Lines, and copies each change from one to the other. PageChanged carries the user's
 * typing to the list, LinesChanged carries changes of the list to the widget, and copying_ stops
 * either from answering the other. Callers count a line end as two characters, Qt as one, so the
 * selection methods convert positions both ways.
 */
#include "platform/controls/memo.h"

#include <QMenu>
#include <QPlainTextEdit>
#include <QTextBlock>

#include "platform/components/guarded.h"
#include "platform/controls/look.h"
#include "platform/controls/strings_model.h"

namespace {

const ClassRegistration<TMemo> registration;
constexpr int ShownLines = 4;

QPlainTextEdit& Page(const TControl& memo) { return static_cast<QPlainTextEdit&>(*memo.Widget()); }

}  // namespace

TCustomMemo::TCustomMemo(TComponent* owner)
    : TCustomEdit(owner, new QPlainTextEdit), lines_(std::make_unique<ControlStrings>([this] { LinesChanged(); })) {
    AutoSelect = false;
    Page(*this).setTabChangesFocus(true);
    // A scroll area paints its contents and receives the mouse on its viewport, not on itself.
    SetSurface(Page(*this).viewport());
    QObject::connect(&Page(*this), &QPlainTextEdit::textChanged, this, &TCustomMemo::PageChanged);
}

TCustomMemo::~TCustomMemo() = default;

void TCustomMemo::PageChanged() {
    // characterCount includes the closing paragraph mark, hence the 1. A line end counts once
    // here: with a limit of 5, "ab", a line end and "cdef" make 7 and are cut after "cd".
    if (const int length = Page(*this).document()->characterCount() - 1; maxLength_ > 0 && length > maxLength_) {
        QTextCursor rest(Page(*this).document());
        rest.setPosition(maxLength_);
        rest.movePosition(QTextCursor::End, QTextCursor::KeepAnchor);
        rest.removeSelectedText();
        // Removing the rest has emitted textChanged again, and that inner call has already copied
        // the shortened text and reported the change.
        return;
    }
    // When the change comes from LinesChanged the list is up to date already, but Change must
    // still run.
    if (!copying_) {
        copying_ = true;
        lines_->SetText(Page(*this).toPlainText());
        copying_ = false;
    }
    Guarded([this] { Change(); });
}

void TCustomMemo::LinesChanged() {
    if (copying_) return;
    copying_ = true;
    Page(*this).setPlainText(lines_->ToList().join(u'\n'));
    copying_ = false;
}

TStrings* TCustomMemo::Lines() const { return lines_.get(); }

QString TCustomMemo::Text() const { return Page(*this).toPlainText().replace(u'\n', u"\r\n"_s); }
void TCustomMemo::SetText(const QString& text) { Page(*this).setPlainText(text); }

namespace {

// Converts a position in Text to one in Qt's text. A line end has two characters in Text and one in Qt's text.
int ToPagePosition(const QString& text, qint64 place) {
    // Positions outside the text are moved to its nearest end, as QTextCursor doesn't accept them.
    const QStringView before = QStringView(text).first(std::clamp<qint64>(place, 0, text.size()));
    // In "ab\r\ncd", place 4 is the letter c: four characters before it less one CR give 3. Place
    // 3, between CR and LF, gives 2, the end of the first line.
    return int(before.size() - before.count(u'\r'));
}

}  // namespace

int TCustomMemo::SelStart() const {
    const int start = Page(*this).textCursor().selectionStart();
    // Each earlier line adds the one character that Qt doesn't count, so 3 in the second line
    // becomes 4.
    return start + Page(*this).document()->findBlock(start).blockNumber();
}
// Drops any selection, so the start must be set before the length.
void TCustomMemo::SetSelStart(int start) {
    QTextCursor cursor = Page(*this).textCursor();
    cursor.setPosition(ToPagePosition(Text(), start));
    Page(*this).setTextCursor(cursor);
}
int TCustomMemo::SelLength() const { return int(SelText().size()); }
void TCustomMemo::SetSelLength(int length) {
    QTextCursor cursor = Page(*this).textCursor();
    cursor.setPosition(cursor.selectionStart());
    // The sum is 64 bits wide, so a huge length meant as "to the end" can't overflow before it is
    // clamped.
    cursor.setPosition(ToPagePosition(Text(), qint64(SelStart()) + length), QTextCursor::KeepAnchor);
    Page(*this).setTextCursor(cursor);
}
QString TCustomMemo::SelText() const {
    // Qt separates the lines of a selection with U+2029 instead of a line feed.
    return Page(*this).textCursor().selectedText().replace(QChar::ParagraphSeparator, u"\r\n"_s);
}
void TCustomMemo::SetSelText(const QString& text) { Page(*this).insertPlainText(text); }

bool TCustomMemo::ReadOnly() const { return Page(*this).isReadOnly(); }
void TCustomMemo::SetReadOnly(bool readOnly) { Page(*this).setReadOnly(readOnly); }
bool TCustomMemo::Modified() const { return Page(*this).document()->isModified(); }
void TCustomMemo::SetModified(bool modified) { Page(*this).document()->setModified(modified); }
QString TCustomMemo::TextHint() const { return Page(*this).placeholderText(); }
void TCustomMemo::SetTextHint(const QString& hint) { Page(*this).setPlaceholderText(hint); }
bool TCustomMemo::WordWrap() const { return Page(*this).lineWrapMode() == QPlainTextEdit::WidgetWidth; }
void TCustomMemo::SetWordWrap(bool wrap) {
    Page(*this).setLineWrapMode(wrap ? QPlainTextEdit::WidgetWidth : QPlainTextEdit::NoWrap);
}

void TCustomMemo::SelectAll() { Page(*this).selectAll(); }
void TCustomMemo::Undo() { Page(*this).undo(); }
void TCustomMemo::ClearUndo() { Page(*this).document()->clearUndoRedoStacks(); }
void TCustomMemo::CopyToClipboard() { Page(*this).copy(); }
void TCustomMemo::CutToClipboard() { Page(*this).cut(); }
void TCustomMemo::PasteFromClipboard() { Page(*this).paste(); }

// Without the right to edit, Enter can't start a line, so a read-only memo doesn't claim it.
bool TCustomMemo::WantsKey(quint16 key) const { return key == Key::Return && WantReturns && !ReadOnly(); }

QWidget* TCustomMemo::CreateStandardMenu() { return Page(*this).createStandardContextMenu(); }

QSize TCustomMemo::PreferredSize() const {
    const QFontMetrics metrics = Widget()->fontMetrics();
    return QSize(Look::FieldWidth(Look::WideField) * metrics.horizontalAdvance(u'0') + Look::FieldPadding,
                 ShownLines * metrics.lineSpacing() + Look::FieldPadding);
}

#include "moc_memo.cpp"
