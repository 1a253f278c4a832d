/*
 * Extends Qt's table view with its own painting, keys, mouse presses and row geometry, and ties it
 * to one grid. Qt calls the overrides itself in answer to events, so whatever has to last from one
 * event to the next sits in the private members.
 */
#pragma once

#include <QElapsedTimer>
#include <QTableView>

class CxGridWidget;
class CxModel;
class TcxGridColumn;

// The table of cells, with group titles across the cells and the indicator at their side.
class CxTable : public QTableView {
public:
    CxTable(CxGridWidget& grid, CxModel& model);

    int RowHeight() const;
    bool IsPainting() const { return isPainting_; }
    bool IsSelected(int row) const;
    void SetCurrentInPlace(const QModelIndex& index);  // neither selects nor scrolls
    void ScrollToRow(int row);
    void SetColumnButtonShown(bool shown);
    void keyboardSearch(const QString& letters) override;

protected:
    void paintEvent(QPaintEvent* event) override;
    void changeEvent(QEvent* event) override;
    void resizeEvent(QResizeEvent* event) override;
    void updateGeometries() override;
    void focusInEvent(QFocusEvent* event) override;
    void focusOutEvent(QFocusEvent* event) override;
    void keyPressEvent(QKeyEvent* event) override;
    void mousePressEvent(QMouseEvent* event) override;
    void mouseDoubleClickEvent(QMouseEvent* event) override;

private:
    void SizeShownRows();
    void PaintGroupTitleOrFocus(QPainter& painter, int row);
    bool HandleGroupKey(int key);
    bool HandleRecordKey(const QKeyEvent& event);
    bool PressCell(const QModelIndex& index);  // false where there is nothing to press

    // A reference, so the grid must live longer than the table.
    CxGridWidget& grid_;
    QWidget* columnButton_;
    bool hasColumnButton_ = false;
    bool isPainting_ = false;
    bool mayHaveHighRows_ = false;
    QString searchText_;
    // Qt leaves it invalid until the first start, and elapsed() has no defined result before that.
    QElapsedTimer sinceLastKey_;
};
