#pragma once

#include <QLineEdit>
#include <QPointer>

#include "platform/workbook/spread_sheet_table_view.h"

// The input field in which the user types the content of a cell.
class CellEditor : public QLineEdit {
public:
    explicit CellEditor(QWidget* grid);

    bool IsOpen() const { return view_; }
    CellPosition Cell() const { return cell_; }
    // Begins a new entry with `letters`, or without them lets the user edit the cell's content.
    void Open(TdxSpreadSheetTableView& view, CellPosition cell, const std::optional<QString>& letters);
    // Stores the entry. An invalid formula is stored as a text, since the user has already left the cell and what he
    // typed must not be lost.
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
    std::optional<QString> originalEntry_;  // empty when a new entry replaces the old one
};
