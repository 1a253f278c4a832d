#pragma once

#include <QTableView>

#include "platform/workbook/sheet_model.h"

// Shows the cells of a sheet with their row and column headings.
class SheetPane : public QTableView {
public:
    SheetPane(QWidget* parent, SheetModel& model);

    QHeaderView& Header(Axis axis) const;
    QScrollBar& ScrollBar(Axis axis) const;
    // Sets the sizes of rows and columns, and hides them, as the sheet says. Rows without a height of their own get the
    // usual one.
    void ApplyLayout();
    void ShowHeadings(const QFont& font);
    int ToZoomedPixels(int pixels) const;

    // Called when the user drags the edge of a heading, or double-clicks it to fit a column's width.
    std::function<void(Axis axis, int line, int pixels)> OnLineDragged;
    std::function<void(int column)> OnFitColumn;

    void keyboardSearch(const QString&) override {}
    void SetLineSize(Axis axis, int line, int pixels);

protected:
    SheetModel& model_;

private:
    bool isSizing_ = false;
};

// Covers part of the grid and keeps the first rows, columns or both visible while the grid scrolls.
class FrozenPane : public SheetPane {
public:
    FrozenPane(SheetPane& grid, SheetModel& model, bool freezesRows, bool freezesColumns);

    bool Freezes(Axis axis) const { return axis == Axis::Rows ? freezesRows_ : freezesColumns_; }
    void FollowScrolling();
    void scrollTo(const QModelIndex&, ScrollHint) override {}

protected:
    void wheelEvent(QWheelEvent* event) override;
    void paintEvent(QPaintEvent* event) override;

private:
    SheetPane& grid_;
    bool freezesRows_;
    bool freezesColumns_;
};
