#pragma once

#include <array>

#include "platform/workbook/sheet_pane.h"

class CellEditor;

// Shows the active sheet and lets the user scroll, select and type. What he selects or drags is stored in the sheet at
// once. What code changes in the sheet is displayed by Show.
class SheetGrid : public SheetPane {
public:
    explicit SheetGrid(QWidget* parent);

    void Show(TdxSpreadSheetTableView* view);
    void DetachSheets();  // call this before sheets are destroyed
    // The widgets that receive keys and mouse clicks.
    std::vector<QWidget*> InputWidgets();

    std::optional<CellPosition> CellAt(QPoint point) const;
    QRect RectOf(CellPosition cell) const;
    // Selects the row or column whose heading is at `point`, unless it is already selected.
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
    // The state for which the panes were last laid out.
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
    std::map<const TdxSpreadSheetTableView*, CellPosition> scrolledTo_;  // scroll positions in pixels
    bool isShowing_ = false;
};
