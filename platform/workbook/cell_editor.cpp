#include "platform/workbook/cell_editor.h"

#include <QCoreApplication>
#include <QKeyEvent>

#include "platform/components/guarded.h"
#include "platform/workbook/cell_text.h"
#include "platform/workbook/spread_sheet.h"

CellEditor::CellEditor(QWidget* grid) : QLineEdit(grid) { hide(); }

void CellEditor::Open(TdxSpreadSheetTableView& view, CellPosition cell, const std::optional<QString>& letters) {
    view_ = &view;
    cell_ = cell;
    originalEntry_ = letters ? std::nullopt : std::optional(EntryText(view.Cells(), cell));
    setFont(FontOf(view.Cells().Style(cell).font, view.ZoomFactor()));
    setText(letters ? *letters : *originalEntry_);
    show();
    raise();
    setFocus();
}

void CellEditor::Close() {
    view_ = nullptr;
    if (hasFocus()) parentWidget()->setFocus();
    hide();
}

// An unchanged text isn't stored again, since it shows only 15 digits of a number that may have more.
bool CellEditor::HasChangedEntry() const { return view_ && view_->IsEditable() && text() != originalEntry_; }

void CellEditor::Commit() {
    if (HasChangedEntry()) EnterTextLeniently(view_->Cells(), cell_, text());
    Close();
}

// While a new value replaces the old one, the left and right arrow keys end the entry. While the old value is edited,
// or a formula typed, they move the cursor.
bool CellEditor::EndsEntry(int key) const {
    if (key == Qt::Key_Left || key == Qt::Key_Right) return !originalEntry_ && !text().startsWith(u'=');
    return QList{Qt::Key_Return, Qt::Key_Enter, Qt::Key_Tab,    Qt::Key_Backtab,
                 Qt::Key_Up,     Qt::Key_Down,  Qt::Key_PageUp, Qt::Key_PageDown}
        .contains(Qt::Key(key));
}

bool CellEditor::event(QEvent* event) {
    if (event->type() != QEvent::KeyPress) return QLineEdit::event(event);
    const auto& key = static_cast<QKeyEvent&>(*event);
    if (key.key() == Qt::Key_Escape) {
        Close();
    } else if (EndsEntry(key.key())) {
        Guarded([&] {
            if (HasChangedEntry()) EnterText(view_->Cells(), cell_, text());
            Close();
            QKeyEvent forGrid(QEvent::KeyPress, key.key(), key.modifiers());
            QCoreApplication::sendEvent(parentWidget(), &forGrid);
        });
    } else {
        QLineEdit::event(event);
    }
    event->accept();
    return true;
}

void CellEditor::focusOutEvent(QFocusEvent* event) {
    QLineEdit::focusOutEvent(event);
    const bool comesBack = event->reason() == Qt::ActiveWindowFocusReason || event->reason() == Qt::PopupFocusReason;
    if (IsOpen() && !comesBack) Guarded([this] { Commit(); });
}
