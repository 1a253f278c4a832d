#pragma once

#include <QWidget>
#include <functional>
#include <vector>

class CxFilterBar;
class CxFooter;
class CxGroupBar;
class CxHeader;
class CxModel;
class CxTable;
class QLineEdit;
class TcxGridColumn;
class TcxGridTableView;

// The Qt widget that shows a view: a table with bars above and below it. It knows each column by its section, a number
// that stays the same when the column is moved.
class CxGridWidget : public QWidget {
    Q_OBJECT  // TControl passes no mouse events to a widget without its own meta-object

        public : CxGridWidget();
    ~CxGridWidget() override;
    void SetView(TcxGridTableView& view);
    void Release();  // call this before the view is deleted
    TcxGridTableView* View() const { return view_; }
    QWidget* Table() const;
    QWidget* Viewport() const;
    CxHeader& Header() const { return *header_; }
    CxGridWidget& AddDetailWidget();

    // While the widget paints or changes its rows, the rows must not be rebuilt.
    bool IsBusy() const;
    // These announce a change of rows or columns to Qt and then run `change`.
    void Reset(const std::function<void()>& change);
    void InsertRows(int row, int count, const std::function<void()>& change);
    void RemoveRow(int row, const std::function<void()>& change);  // row -1: the record isn't shown
    void AddSection(const std::function<void()>& change);
    void RemoveSection(int section, const std::function<void()>& change);
    void Redraw();

    void UpdateSection(const TcxGridColumn& column);
    void SizeSections();
    void MoveSection(int section, int place);
    void ScrollToSection(int section);
    int SectionAt(int x) const;
    QRect FirstCell(int section) const;
    int FittingWidth(const TcxGridColumn& column) const;
    void ShowFilters();
    // Groups by a column whose title the user drops. Returns false if the title is dropped outside the group bar.
    bool DropOnGroupBar(TcxGridColumn& column, QPoint screenPoint);

    int TopRow() const;
    int FocusedRow() const;
    int FocusedSection() const;
    void FocusRow(int row, int section);
    void SelectRow(int row, bool selected);
    std::vector<int> SelectedRecords() const;
    bool IsHighlighted(int row) const;
    void ClearSelection();

    void SetGroupBarShown(bool shown);
    bool IsGroupBarShown() const;
    void SetFilterRowShown(bool shown);
    bool IsFilterRowShown() const;
    void SetFindPanelShown(bool shown, const QString& prompt);
    void SetFooterShown(bool shown);
    void SetIndicatorShown(bool shown);
    void SetColumnButtonShown(bool shown);
    void SetMultiSelect(bool on);

private:
    void NotifyView(const std::function<void()>& event);
    void SectionMoved(int section);
    void SectionResized(int section, int width);
    int FindShownSection(int wanted) const;
    void RestoreSelection(const std::vector<int>& records);

    TcxGridTableView* view_ = nullptr;
    CxModel* model_;
    QLineEdit* findPanel_;
    CxGroupBar* groupBar_;
    CxHeader* header_;
    CxTable* table_;
    CxFooter* footer_;
    CxFilterBar* filterBar_;
    bool isProgramChange_ = false;  // the current change was not made by the user
};
