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
    // These commands apply to selected whole rows or columns.
    Insert,
    Delete,
    Hide,
    Unhide,
    // These commands apply to the focused cell.
    EditComment,
    DeleteComment,
    EditLink,
    OpenLink,
    RemoveLink,
    // These commands apply to the sheet.
    Rename,
    Protect,
    Unprotect,
};

// Decides which commands the user may apply to a sheet's selection, and offers them by keys and in a menu.
class TdxSpreadSheetTableViewController {
public:
    explicit TdxSpreadSheetTableViewController(TdxSpreadSheetTableView& view) : view_(view) {}
    virtual ~TdxSpreadSheetTableViewController() = default;

    bool Allows(SheetCommand command) const;
    void Execute(SheetCommand command);  // does nothing if the command isn't allowed
    void PasteSpecial(const PasteOptions& options);
    // Returns false if the key has no command.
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
