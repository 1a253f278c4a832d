#pragma once

#include <QHeaderView>

class CxGridWidget;
class QLineEdit;
class TcxGridColumn;

// The column titles, and below them the fields of the filter row. A click on a title sorts by its column, Shift+click
// sorts by it in addition to other columns, and Ctrl+click ends its sorting. The funnel that appears under the mouse
// opens the list of the column's values.
class CxHeader : public QHeaderView {
public:
    explicit CxHeader(CxGridWidget& grid);

    void SetFiltersShown(bool shown);
    bool AreFiltersShown() const { return filtersShown_; }
    void UpdateFilters();
    void PlaceFilters();
    void OpenValueList(int section);
    int FittingWidth(const TcxGridColumn& column) const;
    bool IsOverGroupBar() const { return overGroupBar_; }  // while the user drops a title on it
    QSize sizeHint() const override;

protected:
    void paintSection(QPainter* painter, const QRect& rect, int section) const override;
    void updateGeometries() override;
    bool viewportEvent(QEvent* event) override;
    bool eventFilter(QObject* watched, QEvent* event) override;
    void mousePressEvent(QMouseEvent* event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;

private:
    TcxGridColumn* ColumnOf(int section) const;
    QRect FilterButtonRect(int section) const;
    void AddFilter();
    void Sort(TcxGridColumn& column, Qt::KeyboardModifiers heldKeys);

    CxGridWidget& grid_;
    std::vector<QLineEdit*> filters_;  // by section
    bool filtersShown_ = false;
    bool overGroupBar_ = false;
    int hoveredSection_ = -1;
    int pressedSection_ = -1;  // by a click on the title, not on its edge
    Qt::KeyboardModifiers heldKeys_;
};
