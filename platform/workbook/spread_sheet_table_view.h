#pragma once

#include "platform/runtime/object.h"
#include "platform/workbook/cell_metrics.h"

class TdxSpreadSheet;
class TdxSpreadSheetTableViewController;

// A sheet as the user works with it: its cells, what is selected, and how it is displayed. TdxSpreadSheet::AddSheet
// creates the views.
class TdxSpreadSheetTableView : public TObject {
    Q_OBJECT

public:
    explicit TdxSpreadSheetTableView(TdxSpreadSheet& owner);
    ~TdxSpreadSheetTableView() override;

    TdxSpreadSheet& SpreadSheet() const { return owner_; }
    Worksheet& Cells() const { return cells_; }
    TdxSpreadSheetTableViewController& Controller();

    // Between these two calls the window is updated only a few times a second. Calls may nest, and an additional
    // EndUpdate does no harm.
    void BeginUpdate() { ++updates_; }
    void EndUpdate();
    bool IsUpdating() const { return updates_ > 0; }

    // A new sheet has neither a selection nor a focused cell.
    const std::vector<CellArea>& Selection() const { return selection_; }
    std::optional<CellPosition> FocusedCell() const { return focus_; }
    void Select(const CellArea& area) { Select({area}, area.first); }
    void Select(std::vector<CellArea> areas, std::optional<CellPosition> focus);

    int ZoomFactor() const { return zoom_; }  // percent
    void SetZoomFactor(int percent);
    // The rows above this cell and the columns before it don't scroll; A1 freezes none.
    CellPosition FrozenAt() const { return cells_.FrozenAt; }
    void FreezePanes(CellPosition at);

    bool IsEditable() const;  // by the user: the options allow it and the sheet isn't protected
    // The commands below do nothing if these functions or the spreadsheet's options forbid them.
    virtual bool CanClearCells() const { return true; }
    virtual bool CanCopyToClipboard() const { return true; }
    virtual bool CanCutToClipboard() const { return true; }
    void ClearCells();
    // These work on the first selected area.
    virtual void CopyToClipboard();
    virtual void CutToClipboard();
    virtual void PasteFromClipboard();

protected:
    virtual std::unique_ptr<TdxSpreadSheetTableViewController> CreateController();

private:
    TdxSpreadSheet& owner_;
    Worksheet& cells_;
    std::unique_ptr<TdxSpreadSheetTableViewController> controller_;
    std::vector<CellArea> selection_;
    std::optional<CellPosition> focus_;
    int zoom_ = NaturalZoom;
    int updates_ = 0;
};
