#pragma once

#include "platform/controls/keys.h"
#include "platform/workbook/cell_area.h"

class TdxSpreadSheetTableView;
class TPopupMenu;
struct PasteOptions;

enum class SheetCommand {
    Cut,
    Copy,
    Paste,
    Clear,
    Format,
    Merge,
    Unmerge,
    // For whole rows or whole columns.
    Insert,
    Delete,
    Hide,
    Unhide,
    // For the focused cell.
    EditComment,
    DeleteComment,
    EditLink,
    OpenLink,
    RemoveLink,
    // For the sheet.
    Rename,
    Protect,
    Unprotect,
};

// What the user may do to the selection of a sheet, and by which keys and menu items.
class TdxSpreadSheetTableViewController {
public:
    explicit TdxSpreadSheetTableViewController(TdxSpreadSheetTableView& view) : view_(view) {}
    virtual ~TdxSpreadSheetTableViewController() = default;

    bool Allows(SheetCommand command) const;
    void Execute(SheetCommand command);  // does nothing when it isn't allowed
    void PasteSpecial(const PasteOptions& options);
    // False for a key that is no command.
    bool KeyDown(quint16 key, TShiftState shift);
    void FillMenu(TPopupMenu& menu);

private:
    std::optional<Axis> SelectedLineAxis() const;
    void ChangeLines(SheetCommand command, Axis axis);
    CellPosition CellOfNote() const;
    void MergeSelection();
    void AskForText(SheetCommand command);

    TdxSpreadSheetTableView& view_;
};
