#pragma once

#include <array>

#include "platform/workbook/sheet_pane.h"

class CellEditor;

// The active sheet on the screen: it scrolls, selects, and lets the user type. The sheet has the truth; what the
// user selects or drags is written there at once, and what code changes there is fetched by Show.
class SheetGrid : public SheetPane {
public:
    explicit SheetGrid(QWidget* parent);

    void Show(TdxSpreadSheetTableView* view);
    void DetachSheets();  // the sheets are about to go
    // Those that keys and the mouse come to.
    std::vector<QWidget*> InputWidgets();

    std::optional<CellPosition> CellAt(QPoint point) const;
    QRect RectOf(CellPosition cell) const;
    // The row or column whose heading is there, unless it is selected already.
    void SelectLineAt(QPoint point);

    int TopRow() const;
    void SetTopRow(int row);

    bool IsEditing() const;
    void BeginEdit(const std::optional<QString>& letters = std::nullopt);

    void scrollTo(const QModelIndex& index, ScrollHint hint) override;

protected:
    void keyPressEvent(QKeyEvent* event) override;
    QModelIndex moveCursor(CursorAction action, Qt::KeyboardModifiers modifiers) override;
    void currentChanged(const QModelIndex& current, const QModelIndex& previous) override;
    void selectionChanged(const QItemSelection& selected, const QItemSelection& deselected) override;
    void scrollContentsBy(int dx, int dy) override;
    void resizeEvent(QResizeEvent* event) override;

private:
    // What the panes were laid out for.
    struct Layout {
        quint64 revision;
        int zoom;
        CellPosition frozenAt;
        friend bool operator==(const Layout&, const Layout&) = default;
    };

    std::vector<SheetPane*> ActivePanes();
    void SwitchTo(TdxSpreadSheetTableView* view);
    void ShowSelection();
    void ReadSelection();
    void FitVisibleRows();
    void PlaceOverlays();
    int FrozenExtent(Axis axis) const;
    int LineAt(Axis axis, int pixel) const;
    int PixelOfLine(Axis axis, int line) const;

    std::array<FrozenPane*, 3> frozenPanes_ = {};
    CellEditor* editor_ = nullptr;
    std::optional<Layout> layout_;
    std::vector<CellArea> shownSelection_;
    std::map<const TdxSpreadSheetTableView*, CellPosition> scrolledTo_;  // in pixels
    bool isShowing_ = false;
};
