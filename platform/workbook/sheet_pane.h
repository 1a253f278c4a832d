#pragma once

#include <QTableView>

#include "platform/workbook/sheet_model.h"

// A window on the cells of a sheet, with their headings.
class SheetPane : public QTableView {
public:
    SheetPane(QWidget* parent, SheetModel& model);

    QHeaderView& Header(Axis axis) const;
    QScrollBar& ScrollBar(Axis axis) const;
    // Sizes and hides the lines as the sheet says. Rows without a height of their own get the usual one.
    void ApplyLayout();
    void ShowHeadings(const QFont& font);
    int ToZoomedPixels(int pixels) const;

    // What the user does to the headings.
    std::function<void(Axis axis, int line, int pixels)> OnLineDragged;
    std::function<void(int column)> OnFitColumn;

    void keyboardSearch(const QString&) override {}
    void SetLineSize(Axis axis, int line, int pixels);

protected:
    SheetModel& model_;

private:
    bool isSizing_ = false;
};

// Lies over the grid and keeps its first rows or columns in view.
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
