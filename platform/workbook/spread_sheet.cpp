/*
 * Joins a workbook, one view for each of its sheets and the widget that shows the active one. A
 * change in the book only reaches the widget as a note through OnChange and is shown later, so the
 * functions that ask the grid for positions call ShowChanges first. Keys and the built-in menu go
 * to the controller of the active sheet, which decides what is allowed. Views hold references to
 * worksheets of the book, so they are destroyed before the worksheets.
 */
#include "platform/workbook/spread_sheet.h"

#include <QContextMenuEvent>
#include <QPointer>

#include "moc_spread_sheet.cpp"
#include "platform/controls/key_numbers.h"
#include "platform/controls/menu.h"
#include "platform/workbook/sheet_grid.h"
#include "platform/workbook/spread_sheet_widget.h"
#include "platform/workbook/table_view_controller.h"

namespace {

constexpr QSize UsualSize(640, 320);

}  // namespace

TdxSpreadSheet::TdxSpreadSheet(TComponent* owner)
    : TWinControl(owner, new SpreadSheetWidget, true), menu_(std::make_unique<TPopupMenu>()) {
    for (QWidget* inner : SheetWidget().Grid().InputWidgets()) Watch(inner);
    SheetWidget().Attach(this);
    // NoteChange uses the attached control without testing it for null, so Attach comes first. The
    // destructor goes the opposite way.
    book_.OnChange = [this] { SheetWidget().NoteChange(); };
    AddSheet();
}

TdxSpreadSheet::~TdxSpreadSheet() {
    book_.OnChange = nullptr;
    SheetWidget().Attach(nullptr);
}

SpreadSheetWidget& TdxSpreadSheet::SheetWidget() const { return static_cast<SpreadSheetWidget&>(*Widget()); }

TdxSpreadSheetTableView& TdxSpreadSheet::Sheet(int index) const {
    // Without sheets even index 0 is out of range, so ActiveSheet raises this too. Callers that
    // may meet an empty control test for it beforehand.
    if (index < 0 || index >= SheetCount()) throw EListError(u"List index out of bounds (%1)"_s.arg(index));
    return *sheets_[size_t(index)];
}

void TdxSpreadSheet::RemoveLastSheet() {
    SheetWidget().Grid().DetachSheets();
    sheets_.pop_back();
    // If the third of three sheets was active, the second becomes active. The inner `max` keeps
    // the upper limit at 0 when no sheet is left, since `clamp` needs limits in order.
    active_ = std::clamp(active_, 0, std::max(SheetCount() - 1, 0));
    book_.RemoveLastSheet();
}

int TdxSpreadSheet::TopRow() {
    ShowChanges();
    return SheetWidget().Grid().TopRow();
}

void TdxSpreadSheet::SetTopRow(int row) {
    ShowChanges();
    SheetWidget().Grid().SetTopRow(row);
}

void TdxSpreadSheet::ScrollTo(CellPosition cell) {
    ShowChanges();
    SheetGrid& grid = SheetWidget().Grid();
    grid.scrollTo(grid.model()->index(cell.row, cell.column), SheetGrid::EnsureVisible);
}

void TdxSpreadSheet::ClearAll() {
    sheets_.clear();
    book_.Clear();
    // AddSheet doesn't touch the index, so 0 makes the next added sheet the active one.
    active_ = 0;
    ShowChanges();
}

void TdxSpreadSheet::SetActiveSheetIndex(int index) {
    // Called only for its exception, which leaves the active sheet as it was.
    Sheet(index);
    active_ = index;
    book_.NotifyChange();
}

void TdxSpreadSheet::SetShowZeroValues(bool show) {
    showZeroValues_ = show;
    book_.NotifyChange();
}

void TdxSpreadSheet::ShowChanges() { SheetWidget().CatchUp(); }
bool TdxSpreadSheet::IsEditing() const { return SheetWidget().Grid().IsEditing(); }
QSize TdxSpreadSheet::PreferredSize() const { return UsualSize; }

std::optional<CellPosition> TdxSpreadSheet::CellAt(int x, int y) {
    ShowChanges();
    // The grid counts from its own corner, so the position is converted here, and converted back
    // in CellRect.
    return SheetWidget().Grid().CellAt(SheetWidget().Grid().mapFromParent(QPoint(x, y)));
}

QRect TdxSpreadSheet::CellRect(CellPosition cell) {
    ShowChanges();
    return SheetWidget().Grid().RectOf(cell).translated(SheetWidget().Grid().pos());
}

bool TdxSpreadSheet::HandleWidgetEvent(QEvent& event) {
    // Pending changes by code are shown first, so that the user's key or click applies to the present cells and
    // selection.
    if (event.type() == QEvent::KeyPress || event.type() == QEvent::MouseButtonPress) ShowChanges();
    if (event.type() == QEvent::MouseButtonDblClick) {
        // The event may come from an inner widget and have that widget's coordinates, so the
        // position is taken by way of the screen.
        const QPoint at = ScreenToClient(static_cast<QMouseEvent&>(event).globalPosition().toPoint());
        if (IsEditing() || !CellAt(at.x(), at.y())) return false;
        TWinControl::HandleWidgetEvent(event);
        return true;
    }
    if (event.type() == QEvent::ContextMenu) {
        const auto& menu = static_cast<QContextMenuEvent&>(event);
        if (IsEditing()) return false;
        // The built-in menu appears only if the control has no PopupMenu of its own.
        if (!PopupMenu()) return ShowMenu(menu.globalPos(), menu.reason() == QContextMenuEvent::Mouse);
    }
    return TWinControl::HandleWidgetEvent(event);
}

bool TdxSpreadSheet::ShowMenu(QPoint screenPoint, bool byMouse) {
    ShowChanges();
    SheetGrid& grid = SheetWidget().Grid();
    const QPoint point = grid.mapFromGlobal(screenPoint);
    // A right click on the tabs is outside the grid and gets no menu. A menu opened by a key has
    // no such condition and leaves the selection alone.
    if (sheets_.empty() || (byMouse && !grid.rect().contains(point))) return false;
    if (byMouse) grid.SelectLineAt(point);
    ActiveSheet().Controller().FillMenu(*menu_);
    menu_->Popup(screenPoint);
    return true;
}

void TdxSpreadSheet::DblClick() {
    // The handler of the double click may destroy this control.
    const QPointer<TdxSpreadSheet> alive(this);
    TWinControl::DblClick();
    // Editing doesn't begin if the handler has opened another window.
    if (alive && Focused()) SheetWidget().Grid().BeginEdit();
}

bool TdxSpreadSheet::WantsKey(quint16 key) const { return key == Key::Return || (key == Key::Escape && IsEditing()); }

bool TdxSpreadSheet::HandleKeyCommand(const QKeyEvent& event) {
    if (IsEditing() || sheets_.empty()) return false;
    const quint16 key = KeyNumberOf(event);
    const TShiftState held = ShiftStateOf(event);
    if (held.ctrl && (key == Key::PageUp || key == Key::PageDown)) {
        // At the first or last sheet the index stays the same, and the key still counts as
        // handled. The test for empty sheets above keeps the upper limit from being -1.
        SetActiveSheetIndex(std::clamp(active_ + (key == Key::PageUp ? -1 : 1), 0, SheetCount() - 1));
        return true;
    }
    return ActiveSheet().Controller().KeyDown(key, held);
}
