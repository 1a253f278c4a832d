#include "platform/controls/edit.h"

#include <QApplication>
#include <QKeyEvent>
#include <QLineEdit>
#include <QMenu>
#include <QStyleHints>

#include "platform/components/guarded.h"
#include "platform/controls/clipboard.h"
#include "platform/controls/look.h"
#include "platform/controls/one_line.h"
#include "platform/runtime/number_text.h"

namespace {

const ClassRegistration<TEdit> registration;

constexpr int Unlimited = 32767;

// The edit that was clicked last, if no key was pressed and no code selected its text since. The next click in it only
// places the caret.
const TCustomEdit* clickedEdit = nullptr;
quint64 lastPress = 0;
QPointF pressedAt;

QLineEdit& Line(const TControl& edit) { return static_cast<QLineEdit&>(*edit.Widget()); }

// Whether a click selects the whole text, so that typing replaces it: true for a number, a date or another masked text.
// In words, people correct single letters.
bool IsReplacedAsWhole(const TCustomEdit& edit) {
    const auto* const line = qobject_cast<const QLineEdit*>(edit.Widget());  // null for a memo
    return line && (!line->inputMask().isEmpty() ||
                    ParseFloat(line->text().remove(ProcessFormat().thousandSeparator)).has_value());
}

QString ApplyCharCase(const QString& text, TCustomEdit::TEditCharCase charCase) {
    if (charCase == TCustomEdit::ecUpperCase) return UpperTurkish(text);
    return charCase == TCustomEdit::ecLowerCase ? LowerTurkish(text) : text;
}

}  // namespace

TCustomEdit::TCustomEdit(TComponent* owner) : TCustomEdit(owner, new QLineEdit) {
    Line(*this).setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Fixed);
    Line(*this).setAcceptDrops(false);  // dropped text would avoid the checks for pasted text
    QObject::connect(&Line(*this), &QLineEdit::textChanged, this, &TCustomEdit::TextChanged);
}

TCustomEdit::TCustomEdit(TComponent* owner, QWidget* widget) : TWinControl(owner, widget, true) {}

void TCustomEdit::TextChanged() {
    if (ReplaceLineBreaksIn(Line(*this))) return;
    // Pasted text may still have letters of the wrong case. Typed letters have been converted already.
    if (const QString text = Line(*this).text(), wanted = ApplyCharCase(text, charCase_); text != wanted) {
        const int caret = Line(*this).cursorPosition();
        Line(*this).setText(wanted);
        Line(*this).setCursorPosition(caret);
        return;
    }
    Guarded([this] { Change(); });
}

QString TCustomEdit::Text() const { return Line(*this).text(); }
void TCustomEdit::SetText(const QString& text) {
    QLineEdit& line = Line(*this);
    if (text == line.text()) return;
    // A text that code sets is never cut, because an amount would lose digits.
    const auto lengthLimitFor = [this](const QString& shown) {
        return maxLength_ > 0 ? std::max(maxLength_, int(shown.size())) : Unlimited;
    };
    if (lengthLimitFor(text) > line.maxLength()) line.setMaxLength(lengthLimitFor(text));
    line.setText(text);
    // A handler of the change may have set a longer text.
    if (const int room = lengthLimitFor(line.text()); room < line.maxLength()) line.setMaxLength(room);
    if (!line.hasFocus()) line.setCursorPosition(0);  // a long text shows its beginning
}

int TCustomEdit::SelStart() const {
    return Line(*this).hasSelectedText() ? Line(*this).selectionStart() : Line(*this).cursorPosition();
}
void TCustomEdit::SetSelStart(int start) {
    Line(*this).setCursorPosition(std::clamp(start, 0, int(Line(*this).displayText().size())));
}
int TCustomEdit::SelLength() const { return Line(*this).selectionLength(); }
void TCustomEdit::SetSelLength(int length) { Line(*this).setSelection(SelStart(), length); }
QString TCustomEdit::SelText() const { return Line(*this).selectedText(); }
void TCustomEdit::SetSelText(const QString& text) { Line(*this).insert(text); }
void TCustomEdit::SelectAll() {
    Line(*this).selectAll();
    clickedEdit = nullptr;
}

int TCustomEdit::MaxLength() const { return Line(*this).inputMask().isEmpty() ? maxLength_ : Line(*this).maxLength(); }
void TCustomEdit::SetMaxLength(int length) {
    maxLength_ = std::max(length, 0);
    Line(*this).setMaxLength(maxLength_ > 0 ? std::max(maxLength_, int(Line(*this).text().size())) : Unlimited);
    ReportSizeChange();
}
bool TCustomEdit::ReadOnly() const { return Line(*this).isReadOnly(); }
void TCustomEdit::SetReadOnly(bool readOnly) { Line(*this).setReadOnly(readOnly); }
bool TCustomEdit::Modified() const { return Line(*this).isModified(); }
void TCustomEdit::SetModified(bool modified) { Line(*this).setModified(modified); }
QString TCustomEdit::TextHint() const { return Line(*this).placeholderText(); }
void TCustomEdit::SetTextHint(const QString& hint) { Line(*this).setPlaceholderText(hint); }

TControl::TAlignment TCustomEdit::Alignment() const {
    const Qt::Alignment alignment = Line(*this).alignment();
    if (alignment & Qt::AlignRight) return taRightJustify;
    return alignment & Qt::AlignHCenter ? taCenter : taLeftJustify;
}
void TCustomEdit::SetAlignment(TAlignment alignment) {
    Line(*this).setAlignment(alignment == taRightJustify ? Qt::AlignRight
                             : alignment == taCenter     ? Qt::AlignHCenter
                                                         : Qt::AlignLeft);
}

void TCustomEdit::SetCharCase(TEditCharCase charCase) {
    charCase_ = charCase;
    SetText(ApplyCharCase(Text(), charCase));
}

QString TCustomEdit::PasswordChar() const {
    const auto* const line = qobject_cast<const QLineEdit*>(Widget());  // null for a memo
    return line && line->echoMode() == QLineEdit::Password ? u"*"_s : QString();
}
void TCustomEdit::SetPasswordChar(const QString& letter) {
    Line(*this).setEchoMode(letter.isEmpty() || letter == u"#0" ? QLineEdit::Normal : QLineEdit::Password);
}

TCustomEdit::TBorderStyle TCustomEdit::BorderStyle() const { return Line(*this).hasFrame() ? bsSingle : bsNone; }
void TCustomEdit::SetBorderStyle(TBorderStyle style) { Line(*this).setFrame(style == bsSingle); }

void TCustomEdit::Undo() { Line(*this).undo(); }
void TCustomEdit::ClearUndo() {
    const bool modified = Modified();
    Line(*this).setText(Line(*this).text());
    SetModified(modified);
}
void TCustomEdit::CopyToClipboard() { Line(*this).copy(); }
void TCustomEdit::CutToClipboard() { Line(*this).cut(); }
void TCustomEdit::PasteFromClipboard() {
    QString pasted = ReplaceLineBreaks(Clipboard().AsText());
    // If the pasted text replaces the whole text, it loses the blanks around it. An identity number would otherwise be
    // stored with them.
    if (Line(*this).selectedText().size() >= Line(*this).text().size()) pasted = pasted.trimmed();
    if (!pasted.isEmpty() && !Line(*this).isReadOnly()) Line(*this).insert(pasted);
}

void TCustomEdit::Enter() {
    if (AutoSelect) SelectAll();
    TWinControl::Enter();
}

void TCustomEdit::KeyPress(QChar& key) {
    TWinControl::KeyPress(key);
    if (!key.isNull() && charCase_ != ecNormal) key = ApplyCharCase(QString(key), charCase_).at(0);
}

bool TCustomEdit::HandleKeyCommand(const QKeyEvent& event) {
    if (ReadOnly()) return false;
    if (event.matches(QKeySequence::Paste))
        PasteFromClipboard();
    else if (event.matches(QKeySequence::Cut))
        CutToClipboard();
    else
        return false;
    return true;
}

QWidget* TCustomEdit::CreateStandardMenu() { return Line(*this).createStandardContextMenu(); }

bool TCustomEdit::HandleWidgetEvent(QEvent& event) {
    const bool isOtherWindow = event.type() == QEvent::WindowActivate && qobject_cast<QLineEdit*>(Widget());
    if (isOtherWindow || event.type() == QEvent::KeyPress) clickedEdit = nullptr;  // any key counts, such as F5
    // When two windows come to the front one after the other, Qt would remove the selection in the first one's field.
    // What is typed there later would be added to the old number instead of replacing it.
    if (isOtherWindow) return true;
    if (event.type() == QEvent::MouseButtonPress || event.type() == QEvent::MouseButtonDblClick) {
        pressedAt = static_cast<QMouseEvent&>(event).globalPosition();
        const quint64 now = static_cast<QMouseEvent&>(event).timestamp();
        const bool isDouble = now - std::exchange(lastPress, now) < quint64(QApplication::doubleClickInterval());
        clickedEdit = isDouble || (SelLength() > 0 && clickedEdit != this) ? nullptr : this;
    }
    // The click has placed the caret in the text or selected some digits. Selects the whole text instead, since a 5
    // typed into a 0 would make 50.
    if (event.type() == QEvent::MouseButtonRelease && std::exchange(clickedEdit, this) != this &&
        IsReplacedAsWhole(*this))
        Line(*this).selectAll();
    // On X11 the middle button pastes without any checks, which would turn 12.5 into 1250 in an amount.
    if (event.type() == QEvent::MouseButtonRelease && static_cast<QMouseEvent&>(event).button() == Qt::MiddleButton)
        return true;
    if (TWinControl::HandleWidgetEvent(event)) return true;
    // A small movement of the mouse must not select digits, since the next key would replace them.
    if (event.type() == QEvent::MouseMove &&
        (static_cast<QMouseEvent&>(event).globalPosition() - pressedAt).manhattanLength() <
            QGuiApplication::styleHints()->mouseDoubleClickDistance())
        return true;
    // Qt takes 42.000 for two words and would select only one. Typing 43000 over it would give a wage of millions.
    if (event.type() == QEvent::MouseButtonDblClick && IsReplacedAsWhole(*this)) {
        SelectAll();
        return true;
    }
    if (event.type() != QEvent::ContextMenu) return false;
    auto* const menu = static_cast<QMenu*>(CreateStandardMenu());
    menu->setAttribute(Qt::WA_DeleteOnClose);
    const auto replace = [&](const char16_t* name, void (TCustomEdit::*command)()) {
        if (auto* action = menu->findChild<QAction*>(QString::fromUtf16(name))) {
            action->disconnect();
            // Queued, since the menu is freed while the command shows a message.
            QObject::connect(
                action, &QAction::triggered, this, [=, this] { Guarded([=, this] { (this->*command)(); }); },
                Qt::QueuedConnection);
        }
    };
    replace(u"edit-cut", &TCustomEdit::CutToClipboard);
    replace(u"edit-paste", &TCustomEdit::PasteFromClipboard);
    menu->popup(static_cast<QContextMenuEvent&>(event).globalPos());
    return true;
}

QSize TCustomEdit::PreferredSize() const {
    const int letter = Widget()->fontMetrics().horizontalAdvance(u'0');
    return QSize(Look::FieldWidth(VisibleLetters()) * letter + Look::FieldPadding, Look::LineHeight(*Widget()));
}

#include "moc_edit.cpp"
