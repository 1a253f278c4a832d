#pragma once

#include <QRect>
#include <span>

#include "platform/data/field.h"
#include "platform/data/record_store.h"
#include "platform/grids/cx_grid_column.h"
#include "platform/grids/cx_rows.h"

class CxGridWidget;
class TCanvas;

// How a cell looks where it differs from the others.
struct TcxStyle {
    TColor Color = clNone;
    TColor TextColor = clNone;
    bool Bold = false;
};

// What a grid shows: records under columns. Records keep the numbers in which they came; rows are what is seen of them
// now, with the titles of groups among them. It is either bound to the fields of a data set, whose records are handed
// to it, or filled cell by cell.
class TcxGridTableView : public TComponent {
    Q_OBJECT

public:
    using TCellEvent = Event<TObject*, int /*record*/, TcxGridColumn*>;
    using TStyleEvent = Event<TObject*, int /*record*/, TcxGridColumn*, TcxStyle&>;
    using TDrawCellEvent = Event<TObject*, TCanvas&, const QRect&, int /*record*/, TcxGridColumn*, bool& /*done*/>;

    TcxGridTableView(TComponent* owner, CxGridWidget& widget);
    ~TcxGridTableView() override;

    // Nothing is shown anew between the two; calls may nest.
    void BeginUpdate() { ++locks_; }
    void EndUpdate();

    // --- Columns, in the order in which they are shown ---
    const std::vector<TcxGridColumn*>& Columns() const { return columns_; }
    int ColumnCount() const { return int(columns_.size()); }
    TcxGridColumn* Column(int index) const;  // raises EListError
    TcxGridColumn* CreateColumn();
    int IndexOf(const TcxGridColumn* column) const;
    int IndexOfField(QStringView fieldName) const;  // -1 for none
    int IndexOfCaption(QStringView caption) const;
    TcxGridColumn* ColumnOfSection(int section) const;  // as the widget counts them; null for none
    struct Place {
        TcxGridColumn* column = nullptr;
        QRect below;  // the first cell under its title
    };
    Place ColumnAt(int x) const;
    void ApplyBestFit();
    const std::vector<TcxGridColumn*>& SortColumns() const { return sorted_; }  // the most important first
    const std::vector<TcxGridColumn*>& GroupColumns() const { return grouped_; }

    // --- Records ---
    // Drops all records; those that come now have these fields.
    void BindFields(const TFieldDefs& fields);
    const TFieldDefs& Fields() const { return fields_; }
    int RecordCount() const { return records_.Count(); }
    void AppendRecord() {
        AppendRecords(1, [](std::vector<Variant>&) { return true; });
    }
    // Asks for one record after the other, in the order of the fields, until there is none. How many came.
    int AppendRecords(int atMost, const std::function<bool(std::vector<Variant>&)>& next);
    void InsertRecord(int at);
    void DeleteRecord(int record);
    void ClearRecords();
    Variant Value(int record, int column) const;  // null outside
    Variant ValueOf(int record, const TcxGridColumn& column) const { return records_.Value(record, column.slot_); }
    // Converts it to what the column holds; false when that fails and the value stays.
    bool SetValue(int record, int column, const Variant& value);
    QString DisplayText(int record, const TcxGridColumn& column) const;
    QString DataText(int record, const TcxGridColumn& column) const;

    // --- Rows ---
    const CxRows& Rows() const { return rows_; }
    int RowCount() const { return rows_.Count(); }
    int RecordAt(int row) const;  // -1 for the title of a group, and outside
    int RowOf(int record) const { return rows_.RowOf(record); }
    int TopRecord() const;
    void ToggleGroup(int row);
    void FullExpand();
    void FullCollapse();
    bool IsFiltered() const;
    void ClearFilter();
    // While records are still coming they are shown as they come; sorted and filtered when it ends.
    bool GridMode() const { return gridMode_; }
    void SetGridMode(bool on);

    // --- Focus and selection ---
    int FocusedRecord() const;  // -1 for none
    TcxGridColumn* FocusedColumn() const;
    void FocusRecord(int record, int column = -1);  // and selects it alone
    std::vector<int> SelectedRecords() const;       // from top to bottom
    int FirstSelected() const;
    void ClearSelection();

    // --- Options ---
    void SetGroupByBox(bool shown);
    bool GroupByBox() const;
    void SetFilterRow(bool shown);
    bool FilterRow() const;
    void SetIndicator(bool shown);
    void SetMultiSelect(bool on);

    // The user's arrangement of columns, sorting, groups and filter as a text. One of another number of columns is
    // refused, and nothing changes.
    QString StoreLayout() const;
    bool RestoreLayout(const QString& text);

    TNotifyEvent OnFocusedRecordChanged, OnSelectionChanged, OnTopRecordChanged, OnColumnMoved, OnSortingChanged,
        OnFilterChanged;
    TCellEvent OnCellClick, OnEditValueChanged;
    TStyleEvent OnGetContentStyle;
    TDrawCellEvent OnCustomDrawCell;

private:
    friend class CxGridWidget;
    friend class CxModel;
    friend class TcxGridColumn;

    void Forget(const TcxGridColumn& column);
    void MoveColumn(TcxGridColumn& column, int index);
    void ColumnChanged(const TcxGridColumn& column);
    int WidthOf(const TcxGridColumn& column) const;
    void SetWidthOf(const TcxGridColumn& column, int width);
    void Bind(TcxGridColumn& column);
    void SortingChanged(TcxGridColumn& column);
    int GroupIndexOf(const TcxGridColumn& column) const;
    void SetGroupIndexOf(TcxGridColumn& column, int index);
    void FilterChanged();

    void Rebuild();
    bool IsPlain() const { return gridMode_ || (sorted_.empty() && grouped_.empty() && !IsFiltered()); }
    void TakeSlots(int count);
    QString Text(int record, const TcxGridColumn& column) const;

    CxGridWidget& widget_;
    std::vector<TcxGridColumn*> columns_;
    std::vector<TcxGridColumn*> sorted_;
    std::vector<TcxGridColumn*> grouped_;
    TFieldDefs fields_;
    RecordStore records_;
    CxRows rows_;
    int locks_ = 0;
    bool changed_ = false;
    bool gridMode_ = false;
};
