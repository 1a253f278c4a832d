/*
 * Edits a table's cells by laying controls of the form over them. Keys, typed characters, double
 * clicks and SetValue lead to ShowCellEditor, which borrows the column's control, takes over its
 * exit handler and keys, and fills it from the cell. CloseCellEditor gives the control back and,
 * unless the input is discarded, stores the text and moves on. At most one editor is open, held in
 * editor_, and opening_ keeps the focus changes and scrolling caused by opening from closing it
 * again.
 */
#include "framework/grids/zel_comp_grid.h"

#include <QScopedValueRollback>

#include "framework/controls/zel_edit.h"
#include "platform/components/type_info.h"
#include "platform/controls/clipboard.h"
#include "platform/controls/look.h"
#include "platform/controls/screen.h"
#include "platform/runtime/exceptions.h"

namespace {

const ClassRegistration<TZelCompGrid> registration;

constexpr QStringView TextProperty = u"Text";

// Reads the text by property name, so unrelated control classes can serve as editors. One that
// doesn't publish the property gives an empty text and needs OnGetDataValue and OnSetDataValue to
// exchange its value.
QString TextOf(const TWinControl& control) {
    return IsPublished(&control, TextProperty) ? PropertyValue(&control, TextProperty).ToText() : QString();
}
void SetTextOf(TWinControl& control, const QString& text) {
    if (IsPublished(&control, TextProperty)) SetPropertyValue(&control, TextProperty, text);
}

}  // namespace

void TZCGCtrl::SetCtrl(TWinControl* control) {
    // The collection's owner is the grid itself, which can't lie over its own cells. Null is
    // accepted and leaves the column without a control.
    if (control && Collection() && control == Collection()->Owner())
        throw EComponentError(u"Cannot set circular reference object"_s);
    control_ = control;
    Changed();
}

void TZCGCtrl::Assign(TPersistent* source) {
    const auto* other = qobject_cast<TZCGCtrl*>(source);
    if (!other) return TCollectionItem::Assign(source);
    SetCtrl(other->Ctrl());
}

TZelCompGrid::TZelCompGrid(TComponent* owner) : TStrGrid(owner), controls_(std::make_unique<TZCGCtrls>(this)) {
    SetDefaultRowHeight(Look::FieldHeight);  // editors get the size of their cell
}

TZelCompGrid::~TZelCompGrid() {
    // The control belongs to the form, so it gets its own exit handler back and no longer calls
    // into this grid. Input still in it is not stored.
    if (TWinControl* control = ReleaseEditor()) control->SetVisible(false);
}

void TZelCompGrid::Loaded() {
    TStrGrid::Loaded();
    for (int i = 0; i < controls_->Count(); ++i)
        if (TWinControl* control = controls_->Item(i)->Ctrl()) control->SetVisible(false);
}

TWinControl* TZelCompGrid::FindCellControl(int col) {
    TWinControl* control = nullptr;
    // The handler has the first say and ColumnControls is only the fallback. With one fixed
    // column, column 3 takes the control at index 2, and fixed columns have no entry there.
    OnFindControl(this, col, control);
    const int index = col - FixedCols();
    if (!control && index >= 0 && index < controls_->Count()) control = controls_->Item(index)->Ctrl();
    return control;
}

// --- Showing and closing the cell's editor ---

void TZelCompGrid::MakeCellReadyToUse(int ACol, int ARow) { ShowCellEditor(FindCellControl(ACol), ACol, ARow); }

void TZelCompGrid::SetValue(const QString& text) { ShowCellEditor(FindCellControl(Col()), Col(), Row(), &text); }

bool TZelCompGrid::SetText(const QString& text) {
    if (!FindCellControl(Col())) return false;
    // Drops what an open editor holds, then opens the current cell afresh. The second close stores
    // the text and moves on.
    CloseCellEditor(true);
    SetValue(text);
    CloseCellEditor(false);
    return true;
}

void TZelCompGrid::ShowCellEditor(TWinControl* control, int col, int row, const QString* text) {
    bool can = control != nullptr;
    if (can) OnCheckDataValue(this, col, row, can);
    if (!can) return;
    // Scrolling and moving the focus below would otherwise end in CloseCellEditor. The old value
    // comes back even when a handler raises.
    const QScopedValueRollback opening(opening_, true);
    // The hooks are set only when the control changes. Setting them twice would save EditorExit as
    // the form's own handler, and it would then call itself.
    if (editor_ != control) {
        if (editor_) CloseCellEditor(true);
        editor_ = control;
        editorsExit_ = std::exchange(control->OnExit, TNotifyEvent(this, &TZelCompGrid::EditorExit));
        editorsKeys_ =
            std::make_unique<KeyFilter>(*control, [this](quint16 key, TShiftState) { return EditorKeyDown(key); });
    }
    // PlaceCellEditor and TopLeftChanged read these, so they are set before the grid scrolls.
    editedCol_ = col;
    editedRow_ = row;
    // An empty rectangle means that the cell is out of sight. It is scrolled into view first, as
    // the editor takes its place and size from it.
    if (CellRect(col, row).isEmpty()) SetTopRow(row);
    if (CellRect(col, row).isEmpty()) SetLeftCol(col);
    control->SetVisible(true);
    PlaceCellEditor();
    if (OnGetDataValue)
        OnGetDataValue(this, col, row, Cells(col, row));
    else
        SetTextOf(*control, Cells(col, row));
    control->SetFocus();
    control->BringToFront();
    // Comes last, so that the given text replaces the one that was just filled in from the cell.
    if (text) SetTextOf(*control, *text);
}

void TZelCompGrid::PlaceCellEditor() {
    auto* const control = static_cast<TWinControl*>(editor_.data());
    const QRect cell = CellRect(editedCol_, editedRow_);
    // The control is a child of the grid's parent, so the corner goes from the grid's coordinates
    // through the screen's to the parent's.
    const QPoint corner = control->Parent()->ScreenToClient(ClientToScreen(cell.topLeft()));
    control->SetBounds(corner.x(), corner.y(), cell.width(), cell.height());
}

// Gives the editor back to its form and returns it; null when no editor was open.
TWinControl* TZelCompGrid::ReleaseEditor() {
    auto* const control = static_cast<TWinControl*>(editor_.data());
    if (!control) return nullptr;
    // Cleared first, so a nested call finds no editor and does nothing.
    editor_.clear();
    control->OnExit = std::exchange(editorsExit_, {});
    editorsKeys_.release()->deleteLater();  // it may be handling a key right now
    return control;
}

// The editor closes before the form's handler is called, so a handler that raises leaves the cell unchanged.
void TZelCompGrid::CloseCellEditor(bool discard) {
    TWinControl* const control = ReleaseEditor();
    if (!control) return;
    const int col = std::exchange(editedCol_, -1);
    const int row = std::exchange(editedRow_, -1);
    // The focus leaves the control before it is hidden. The exit handler is the form's again by
    // now, so this doesn't lead back through EditorExit.
    if (control->Focused()) SetFocus();
    control->SetVisible(false);
    if (discard) return;
    // A handler starts with the cell's present text and may replace it; if it doesn't, the cell
    // keeps its text.
    QString text = OnSetDataValue ? Cells(col, row) : TextOf(*control);
    OnSetDataValue(this, col, row, text);
    SetZelCells(col, row, text);
    SetFocus();
    GoToNextCell(col, row);
}

void TZelCompGrid::ClearActiveControl() {
    if (!opening_) CloseCellEditor(false);
}

// Moves to the next cell that can be edited, from left to right and row by row. The first row follows the last.
void TZelCompGrid::GoToNextCell(int col, int row) {
    // The limit ends the search when no column can be edited, and the current cell then stays.
    // With four columns, one of them fixed, and three rows, one of them fixed, the cell after
    // column 3 of row 1 is column 1 of row 2; after column 3 of row 2 it is column 1 of row 1.
    for (int tried = 0; tried <= ColCount() * 2; ++tried) {
        if (++col >= ColCount()) {
            col = FixedCols();
            if (++row >= RowCount()) row = FixedRows();
        }
        const TStrColumn* const column = ColumnAt(col);
        if (column && (!column->ColVisible() || !column->ColEnabled || column->Width() <= 0)) continue;
        if (!FindCellControl(col)) continue;
        MoveTo(col, row);
        return;
    }
}

// --- Keys and mouse ---

bool TZelCompGrid::EditorKeyDown(quint16 key) {
    if (key != Key::Tab && key != Key::Return && key != Key::Escape) return false;
    // The key filter is deleted later than the editor is released, so a key can still arrive when
    // no editor is open.
    if (editor_) CloseCellEditor(key == Key::Escape);
    return true;
}

// Moving the focus back to the grid keeps the input; moving it to another control discards it.
void TZelCompGrid::EditorExit(TObject* editor) {
    // Works on a copy, because the form's handler may close the editor, which empties editorsExit_
    // during the call.
    const TNotifyEvent own = editorsExit_;
    own(editor);
    if (!opening_) CloseCellEditor(Screen().ActiveControl() != this);
}

void TZelCompGrid::Exit() {
    ClearActiveControl();
    TStrGrid::Exit();
}

bool TZelCompGrid::SelectCell(int col, int row) {
    // The value is stored before the current cell changes.
    ClearActiveControl();
    return TStrGrid::SelectCell(col, row);
}

void TZelCompGrid::ColWidthsChanged() {
    TStrGrid::ColWidthsChanged();
    // A new width makes the editor's bounds wrong, so it closes and keeps its value.
    if (controls_) ClearActiveControl();
}

// The editor moves with its cell. It closes and keeps its value when the cell is scrolled out of sight.
void TZelCompGrid::TopLeftChanged() {
    TStrGrid::TopLeftChanged();
    if (!editor_ || opening_) return;
    CellRect(editedCol_, editedRow_).isEmpty() ? CloseCellEditor(false) : PlaceCellEditor();
}

void TZelCompGrid::MouseDown(TMouseButton button, TShiftState shift, int x, int y) {
    const Cell cell = MouseToCell(x, y);
    // Remembered for DblClick, which isn't told where the mouse is.
    pressedFixedCell_ = cell.col < FixedCols() || cell.row < FixedRows();
    TStrGrid::MouseDown(button, shift, x, y);
}

void TZelCompGrid::KeyDown(quint16& key, TShiftState shift) {
    if ((key == Key::F2 || key == Key::Space) && FindCellControl(Col())) {
        MakeCellReadyToUse(Col(), Row());
        // Takes the key, so that it is not handled a second time as input.
        key = Key::None;
        return;
    }
    TStrGrid::KeyDown(key, shift);
}

void TZelCompGrid::KeyPress(QChar& key) {
    // The character that Ctrl+V produces. Space is left out of the text characters below because
    // KeyDown already opens the editor with it.
    constexpr QChar paste(22);
    const bool isText = key.isPrint() && !key.isSpace();
    TWinControl* const control = key == paste || isText ? FindCellControl(Col()) : nullptr;
    if (!control) return TStrGrid::KeyPress(key);
    const QChar typed = std::exchange(key, QChar());
    auto* const edit = dynamic_cast<TZelEdit*>(control);
    // Other controls get the trimmed clipboard text through their property, while a TZelEdit
    // pastes by its own rules further down.
    if (typed == paste && !edit) return SetValue(Clipboard().AsText().trimmed());
    MakeCellReadyToUse(Col(), Row());
    // OnCheckDataValue may have refused the cell.
    if (!editor_) return;
    if (typed != paste) return SendCharacter(*control, typed);
    edit->SelectAll();
    edit->PasteFromClipboard();  // a number editor refuses other texts
}

void TZelCompGrid::DblClick() {
    TStrGrid::DblClick();
    if (std::exchange(pressedFixedCell_, false))
        ClearActiveControl();
    else
        MakeCellReadyToUse(Col(), Row());
}

#include "moc_zel_comp_grid.cpp"
