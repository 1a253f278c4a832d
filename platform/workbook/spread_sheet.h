#pragma once

#include "platform/controls/win_control.h"
#include "platform/workbook/spread_sheet_table_view.h"
#include "platform/workbook/workbook.h"

class SpreadSheetWidget;

// Shows a workbook, one sheet at a time, with a tab for each. When code changes the sheets, the window updates itself
// as soon as the program is idle. The control's font is used for the headings, since cells have their own fonts.
class TdxSpreadSheet : public TWinControl {
    Q_OBJECT

public:
    // What the user may do. Code may write to cells in any case.
    struct TOptionsBehavior {
        bool Editing = true;     // type, paste, cut and clear
        bool Inserting = true;   // rows and columns
        bool Deleting = true;    // rows and columns
        bool Protected = false;  // forbids renaming sheets, and hiding and showing rows and columns
    };

    explicit TdxSpreadSheet(TComponent* owner = nullptr);  // with one sheet
    ~TdxSpreadSheet() override;

    Workbook& Book() { return book_; }
    int SheetCount() const { return int(sheets_.size()); }
    TdxSpreadSheetTableView& Sheet(int index) const;  // raises EListError
    // The first sheet that is added becomes the active one.
    template <class View = TdxSpreadSheetTableView>
    View& AddSheet() {
        return static_cast<View&>(*sheets_.emplace_back(std::make_unique<View>(*this)));
    }
    void RemoveLastSheet();
    void ClearAll();  // leaves no sheet
    // Replaces the sheets by those of the other book, which loses them.
    template <class View = TdxSpreadSheetTableView>
    void MoveSheetsFrom(Workbook& other) {
        ClearAll();
        book_.MoveSheetsFrom(other);
        while (SheetCount() < book_.SheetCount()) AddSheet<View>();
    }

    int ActiveSheetIndex() const { return active_; }
    void SetActiveSheetIndex(int index);  // raises EListError
    TdxSpreadSheetTableView& ActiveSheet() const { return Sheet(active_); }

    TOptionsBehavior OptionsBehavior;
    bool ShowZeroValues() const { return showZeroValues_; }
    void SetShowZeroValues(bool show);

    // Updates the window immediately.
    void ShowChanges();
    // Positions are in pixels of this control. Returns nothing for headings, scroll bars and tabs.
    std::optional<CellPosition> CellAt(int x, int y);
    QRect CellRect(CellPosition cell);
    bool IsEditing() const;
    int TopRow();  // the first visible row below the frozen ones
    void SetTopRow(int row);
    void ScrollTo(CellPosition cell);

    void DblClick() override;

protected:
    QSize PreferredSize() const override;
    bool HandleWidgetEvent(QEvent& event) override;
    bool WantsKey(quint16 key) const override;
    bool HandleKeyCommand(const QKeyEvent& event) override;

private:
    SpreadSheetWidget& SheetWidget() const;
    bool ShowMenu(QPoint screenPoint, bool byMouse);

    Workbook book_;
    std::vector<std::unique_ptr<TdxSpreadSheetTableView>> sheets_;
    std::unique_ptr<TPopupMenu> menu_;
    int active_ = 0;
    bool showZeroValues_ = true;
};
