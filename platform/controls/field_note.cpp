/*
 * Keeps at most one note: ShowNoteAt deletes the previous label and creates a new one in the
 * control's window. The label places and shows itself later, from the event loop. The first key or
 * mouse press hides it and schedules its deletion.
 */
#include "platform/controls/field_note.h"

#include <QApplication>
#include <QEvent>
#include <QLabel>
#include <QPointer>
#include <algorithm>

#include "platform/controls/dialog_answers.h"
#include "platform/controls/look.h"
#include "platform/controls/win_control.h"

namespace {

class FieldNote : public QLabel {
public:
    FieldNote(QWidget& field, const QString& text) : QLabel(text, field.window()), field_(&field) {
        setTextFormat(Qt::PlainText);
        setFrameShape(QFrame::Box);
        setMargin(Look::NeighbourGap);
        setAutoFillBackground(true);
        QPalette colors = palette();
        colors.setColor(QPalette::Window, colors.color(QPalette::ToolTipBase));
        colors.setColor(QPalette::WindowText, colors.color(QPalette::ToolTipText));
        setPalette(colors);
        setAttribute(Qt::WA_TransparentForMouseEvents);  // clicks reach the field below the note
        // Queued, since the field's page may only just have come to the front. It is arranged with the next events.
        QMetaObject::invokeMethod(
            this, [this] { MoveToField(); }, Qt::QueuedConnection);
        qApp->installEventFilter(this);
    }

    const QWidget* Field() const { return field_; }

protected:
    // A key event goes to the window first and then to the widgets in it. Only the first one counts here.
    bool eventFilter(QObject* receiver, QEvent* event) override {
        const bool isInput = event->type() == QEvent::KeyPress || event->type() == QEvent::MouseButtonPress;
        if (isInput && receiver->isWindowType()) {
            // Cleared at once, since deleteLater leaves the object alive for a while. Otherwise
            // NoteAt would still report the text, and a MoveToField still queued would show the
            // note again.
            field_ = nullptr;
            hide();
            deleteLater();
        }
        // The press still does its normal work.
        return false;
    }

private:
    void MoveToField() {
        if (!field_) return;
        const QRect room = parentWidget()->rect().adjusted(Look::Margin, 0, -Look::Margin, 0);
        // Word wrap is still off here, so sizeHint gives the unwrapped width. A text of 420 pixels
        // in a room of 300 wraps to 300.
        setWordWrap(sizeHint().width() > room.width());
        resize(wordWrap() ? QSize(room.width(), heightForWidth(room.width())) : sizeHint());
        const QRect field(field_->mapTo(parentWidget(), QPoint()), field_->size());
        const bool fitsBelow = field.bottom() + 1 + height() <= room.bottom();
        // The inner max keeps clamp's upper bound from falling below its lower one when the note
        // fills the room.
        move(std::clamp(field.left(), room.left(), std::max(room.left(), room.right() - width())),
             fitsBelow ? field.bottom() + 1 : std::max(0, field.top() - height()));
        show();
        raise();
    }

    QPointer<QWidget> field_;
};

QPointer<FieldNote> currentNote;

}  // namespace

void ShowNoteAt(TWinControl& control, const QString& text) {
    // The QPointer is null if the note has already gone, also with its window, and delete then
    // does nothing.
    delete currentNote;
    if (text.isEmpty()) return;
    currentNote = new FieldNote(*control.Widget(), text);
    if (auto* const answers = DialogAnswers::Current()) answers->Note(text);
}

QString NoteAt(const TWinControl& control) {
    return currentNote && currentNote->Field() == control.Widget() ? currentNote->text() : QString();
}
