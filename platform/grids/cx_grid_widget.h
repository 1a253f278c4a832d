#pragma once

#include <QWidget>
#include <functional>
#include <vector>

class CxGroupBar;
class CxHeader;
class CxModel;
class CxTable;
class TcxGridColumn;
class TcxGridTableView;

// The toolkit's table that shows a view. Columns are known to it by their section, which stays when they are moved.
class CxGridWidget : public QWidget {
public:
    CxGridWidget();
    ~CxGridWidget() override;
    void SetView(TcxGridTableView& view);
    void Release();  // the view is about to go
    QWidget* Table() const;
    QWidget* Viewport() const;

    // Each does what it is given when the toolkit is ready for it.
    void Reset(const std::function<void()>& change);
    void InsertRows(int row, int count, const std::function<void()>& change);
    void RemoveRow(int row, const std::function<void()>& change);
    void AddSection(const std::function<void()>& change);
    void RemoveSection(int section, const std::function<void()>& change);

    void UpdateRow(int row);
    void UpdateSection(const TcxGridColumn& column);
    void MoveSection(int section, int place);
    int SectionAt(int x) const;
    QRect FirstCell(int section) const;
    int SectionWidth(int section) const;
    void SetSectionWidth(int section, int width);
    void FitSections();
    void ShowSorting();
    void ShowFilters();

    int TopRow() const;
    int FocusedRow() const;
    int FocusedSection() const;
    void FocusRow(int row, int section);
    std::vector<int> SelectedRows() const;
    void ClearSelection();

    void SetGroupBarShown(bool shown);
    bool IsGroupBarShown() const;
    void SetFilterRowShown(bool shown);
    bool IsFilterRowShown() const;
    void SetIndicatorShown(bool shown);
    void SetMultiSelect(bool on);

private:
    friend class CxGroupBar;
    friend class CxHeader;
    friend class CxTable;

    void SectionMoved(int section);
    void SortBySection(int section, bool asWell);
    bool GroupBySectionAt(int section, QPoint screenPoint);
    void RestoreSelection(const std::vector<int>& records);

    TcxGridTableView* view_ = nullptr;
    CxModel* model_;
    CxGroupBar* bar_;
    CxTable* table_;
    CxHeader* header_;
    bool busy_ = false;  // what changes now was not done by the user
};
