#include "platform/controls/memo.h"

#include <QPlainTextEdit>

#include "platform/components/guarded.h"
#include "platform/controls/look.h"
#include "platform/controls/strings_model.h"

namespace {

const ClassRegistration<TMemo> registration;
constexpr int ShownLines = 4;

}  // namespace

TCustomMemo::TCustomMemo(TComponent* owner)
    : TCustomEdit(owner, new QPlainTextEdit), lines_(std::make_unique<ControlStrings>([this] { LinesChanged(); })) {
    AutoSelect = false;
    Page().setTabChangesFocus(true);
    SetSurface(Page().viewport());
    QObject::connect(&Page(), &QPlainTextEdit::textChanged, this, &TCustomMemo::PageChanged);
}

TCustomMemo::~TCustomMemo() = default;

QPlainTextEdit& TCustomMemo::Page() const { return static_cast<QPlainTextEdit&>(*Widget()); }

void TCustomMemo::PageChanged() {
    if (const int length = Page().document()->characterCount() - 1; maxLength_ > 0 && length > maxLength_) {
        QTextCursor rest(Page().document());
        rest.setPosition(maxLength_);
        rest.movePosition(QTextCursor::End, QTextCursor::KeepAnchor);
        rest.removeSelectedText();
        return;
    }
    if (!copying_) {
        copying_ = true;
        lines_->SetText(Page().toPlainText());
        copying_ = false;
    }
    Guarded([this] { Change(); });
}

void TCustomMemo::LinesChanged() {
    if (copying_) return;
    copying_ = true;
    Page().setPlainText(lines_->ToList().join(u'\n'));
    copying_ = false;
}

TStrings* TCustomMemo::Lines() const { return lines_.get(); }

QString TCustomMemo::Text() const { return Page().toPlainText().replace(u'\n', u"\r\n"_s); }
void TCustomMemo::SetText(const QString& text) { Page().setPlainText(text); }

int TCustomMemo::SelStart() const { return Page().textCursor().selectionStart(); }
void TCustomMemo::SetSelStart(int start) {
    QTextCursor cursor = Page().textCursor();
    cursor.setPosition(std::min(start, Page().document()->characterCount() - 1));
    Page().setTextCursor(cursor);
}
int TCustomMemo::SelLength() const { return int(Page().textCursor().selectedText().size()); }
void TCustomMemo::SetSelLength(int length) {
    QTextCursor cursor = Page().textCursor();
    const int start = cursor.selectionStart();
    cursor.setPosition(start);
    cursor.setPosition(std::min(start + length, Page().document()->characterCount() - 1), QTextCursor::KeepAnchor);
    Page().setTextCursor(cursor);
}
QString TCustomMemo::SelText() const {
    return Page().textCursor().selectedText().replace(QChar::ParagraphSeparator, u"\r\n"_s);
}
void TCustomMemo::SetSelText(const QString& text) { Page().insertPlainText(text); }

bool TCustomMemo::ReadOnly() const { return Page().isReadOnly(); }
void TCustomMemo::SetReadOnly(bool readOnly) { Page().setReadOnly(readOnly); }
bool TCustomMemo::Modified() const { return Page().document()->isModified(); }
void TCustomMemo::SetModified(bool modified) { Page().document()->setModified(modified); }
QString TCustomMemo::TextHint() const { return Page().placeholderText(); }
void TCustomMemo::SetTextHint(const QString& hint) { Page().setPlaceholderText(hint); }
bool TCustomMemo::WordWrap() const { return Page().lineWrapMode() == QPlainTextEdit::WidgetWidth; }
void TCustomMemo::SetWordWrap(bool wrap) {
    Page().setLineWrapMode(wrap ? QPlainTextEdit::WidgetWidth : QPlainTextEdit::NoWrap);
}

void TCustomMemo::SelectAll() { Page().selectAll(); }
void TCustomMemo::Undo() { Page().undo(); }
void TCustomMemo::ClearUndo() { Page().document()->clearUndoRedoStacks(); }
void TCustomMemo::CopyToClipboard() { Page().copy(); }
void TCustomMemo::CutToClipboard() { Page().cut(); }
void TCustomMemo::PasteFromClipboard() { Page().paste(); }

bool TCustomMemo::WantsKey(quint16 key) const { return key == Key::Return && WantReturns && !ReadOnly(); }

QMenu* TCustomMemo::StandardMenu() { return Page().createStandardContextMenu(); }

QSize TCustomMemo::PreferredSize() const {
    const QFontMetrics metrics = Widget()->fontMetrics();
    return QSize(Look::FieldWidth(Look::WideField) * metrics.horizontalAdvance(u'0') + Look::FieldPadding,
                 ShownLines * metrics.lineSpacing() + Look::FieldPadding);
}

#include "moc_memo.cpp"
