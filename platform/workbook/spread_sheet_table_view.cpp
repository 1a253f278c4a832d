/*
 * Holds the selection, focus and zoom of one sheet beside a reference to its worksheet, and does
 * the clipboard work. Changes to what is displayed end in NotifyChange, which gets the window
 * updated. The commands ask the controller's Allows themselves, so they obey the same rules
 * whether code calls them or the controller does.
 */
#include "platform/workbook/spread_sheet_table_view.h"

#include "moc_spread_sheet_table_view.cpp"
#include "platform/grids/cx_texts.h"
#include "platform/workbook/cell_clipboard.h"
#include "platform/workbook/spread_sheet.h"
#include "platform/workbook/table_view_controller.h"

namespace {

constexpr int SmallestZoom = 10;
constexpr int LargestZoom = 400;

// A workbook that was read from a file already has its sheets, so the next view gets the first one without a view.
Worksheet& CellsForNextView(TdxSpreadSheet& owner) {
    Workbook& book = owner.Book();
    // A view is constructed before it enters the owner's list, so the count is the index of the
    // new view: with three sheets in the book and one view, it gets Sheet(1).
    if (owner.SheetCount() < book.SheetCount()) return book.Sheet(owner.SheetCount());
    return book.AddSheet(CxText(u"Sheet%d"_s).remove(u"%d"_s));
}

}  // namespace

TdxSpreadSheetTableView::TdxSpreadSheetTableView(TdxSpreadSheet& owner)
    : owner_(owner), cells_(CellsForNextView(owner)) {}

TdxSpreadSheetTableView::~TdxSpreadSheetTableView() = default;

TdxSpreadSheetTableViewController& TdxSpreadSheetTableView::Controller() {
    // Created at the first use, because a call to the virtual CreateController in the constructor
    // wouldn't reach a derived class.
    if (!controller_) controller_ = CreateController();
    return *controller_;
}

std::unique_ptr<TdxSpreadSheetTableViewController> TdxSpreadSheetTableView::CreateController() {
    return std::make_unique<TdxSpreadSheetTableViewController>(*this);
}

void TdxSpreadSheetTableView::EndUpdate() {
    // After two calls of BeginUpdate, the first EndUpdate only counts down to 1 and the second
    // notifies. At 0 nothing happens.
    if (updates_ > 0 && --updates_ == 0) owner_.Book().NotifyChange();
}

void TdxSpreadSheetTableView::Select(std::vector<CellArea> areas, std::optional<CellPosition> focus) {
    selection_ = std::move(areas);
    focus_ = focus;
    owner_.Book().NotifyChange();
}

void TdxSpreadSheetTableView::SetZoomFactor(int percent) {
    zoom_ = std::clamp(percent, SmallestZoom, LargestZoom);
    owner_.Book().NotifyChange();
}

void TdxSpreadSheetTableView::FreezePanes(CellPosition at) {
    cells_.FrozenAt = at;
    owner_.Book().NotifyChange();
}

bool TdxSpreadSheetTableView::IsEditable() const {
    // An empty password protects as well; only an absent one leaves the sheet open.
    return owner_.OptionsBehavior.Editing && !cells_.ProtectionPassword;
}

void TdxSpreadSheetTableView::ClearCells() {
    if (!Controller().Allows(SheetCommand::Clear)) return;
    for (const CellArea& area : selection_) cells_.ClearValues(area);
}

void TdxSpreadSheetTableView::CopyToClipboard() {
    // Allows refuses an empty selection, so `front` is valid here and in the commands below.
    if (Controller().Allows(SheetCommand::Copy)) CopyCells(cells_, selection_.front(), false);
}

void TdxSpreadSheetTableView::CutToClipboard() {
    if (!Controller().Allows(SheetCommand::Cut)) return;
    CopyCells(cells_, selection_.front(), true);
    cells_.ClearValues(selection_.front());
}

void TdxSpreadSheetTableView::PasteFromClipboard() {
    if (!Controller().Allows(SheetCommand::Paste)) return;
    if (const std::optional<CellArea> place = PasteCells(cells_, selection_.front())) Select(*place);
}
