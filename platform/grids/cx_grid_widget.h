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

// The toolkit's table that shows a view, with the bars above and below it. Columns are known to it by their section,
// which stays when they are moved.
class CxGridWidget : public QWidget {
    Q_OBJECT  // a control keeps the mouse from what it takes for a plain widget

        public : CxGridWidget();
    ~CxGridWidget() override;
    void SetView(TcxGridTableView& view);
    void Release();  // the view is about to go
    TcxGridTableView* View() const { return view_; }
    QWidget* Table() const;
    QWidget* Viewport() const;
    CxHeader& Header() const { return *header_; }
    CxGridWidget& AddDetailWidget();

    // While it paints or changes its rows, they must not be worked out anew.
    bool IsBusy() const;
    // Each does what it is given when the toolkit is ready for it.
    void Reset(const std::function<void()>& change);
    void InsertRows(int row, int count, const std::function<void()>& change);
    void RemoveRow(int row, const std::function<void()>& change);  // -1 for a record that has none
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
    // Of a title that the user lets go; false beside the group bar.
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
    bool isProgramChange_ = false;  // what happens now was not done by the user
};
