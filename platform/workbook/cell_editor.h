#pragma once

#include <QLineEdit>
#include <QPointer>

#include "platform/workbook/spread_sheet_table_view.h"

// The line in which a cell is typed.
class CellEditor : public QLineEdit {
public:
    explicit CellEditor(QWidget* grid);

    bool IsOpen() const { return view_; }
    CellPosition Cell() const { return cell_; }
    // With the letters that replace what the cell holds, or without any to change that.
    void Open(TdxSpreadSheetTableView& view, CellPosition cell, const std::optional<QString>& letters);
    // A wrong formula is kept as a text: nobody is there to correct it, and what was typed must not be lost.
    void Commit();
    void Close();

protected:
    bool event(QEvent* event) override;
    void focusOutEvent(QFocusEvent* event) override;

private:
    bool EndsEntry(int key) const;
    bool HasChangedEntry() const;

    QPointer<TdxSpreadSheetTableView> view_;
    CellPosition cell_;
    std::optional<QString> originalEntry_;  // the entry that is being changed
};
