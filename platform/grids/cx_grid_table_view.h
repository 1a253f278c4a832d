#pragma once

#include <QRect>
#include <span>

#include "platform/data/field.h"
#include "platform/data/record_store.h"
#include "platform/grids/cx_grid_column.h"
#include "platform/grids/cx_rows.h"

class CxGridWidget;
class TCanvas;
class TcxCustomDataSource;

// What a grid shows: records under columns. Records keep the numbers in which they came; rows are what is seen of them
// now, with the titles and footers of groups among them. It is bound to the fields of a data set, whose records
// are handed to it, or reads them from a data source, or is filled cell by cell.
class TcxGridTableView : public TComponent {
    Q_OBJECT

public:
    using TCellEvent = Event<TObject*, int /*record*/, TcxGridColumn*>;
    using TEditingEvent = Event<TObject*, int /*record*/, TcxGridColumn*, bool& /*allow*/>;
    using TStyleEvent = Event<TObject*, int /*record*/, TcxGridColumn*, TcxStyle&>;
    using TDrawCellEvent = Event<TObject*, TCanvas&, const QRect&, int /*record*/, TcxGridColumn*, bool& /*done*/>;
    using TCompareEvent = Event<TcxGridColumn*, int /*record*/, int /*other*/, int& /*order*/>;

    TcxGridTableView(TComponent* owner, CxGridWidget& widget);
    ~TcxGridTableView() override;

    // Nothing is sorted or filtered anew between the two; calls may nest.
    void BeginUpdate() { ++openUpdateCount_; }
    void EndUpdate();

    // --- Columns, in the order in which they are shown ---
    const std::vector<TcxGridColumn*>& Columns() const { return columns_; }
    int ColumnCount() const { return int(columns_.size()); }
    TcxGridColumn* Column(int index) const;  // raises EListError
    TcxGridColumn* CreateColumn();
    std::function<TcxGridColumn*(TcxGridTableView&)> NewColumn;  // for a grid whose columns are of a class of its own
    int IndexOf(const TcxGridColumn* column) const;
    int IndexOfField(QStringView fieldName) const;  // -1 for none
    int IndexOfCaption(QStringView caption) const;
    TcxGridColumn* ColumnOfSection(int section) const;  // as the widget counts them; null for none
    struct Place {
        TcxGridColumn* column = nullptr;
        QRect below;  // the first cell under its title
    };
    Place ColumnAt(int x) const;
    int LeftColumn() const;  // the first that is seen
    void SetLeftColumn(int index);
    void ApplyBestFit();
    const std::vector<TcxGridColumn*>& SortColumns() const { return sortedColumns_; }  // the most important first
    const std::vector<TcxGridColumn*>& GroupColumns() const { return groupedColumns_; }

    // --- Records ---
    // Drops all records; those that come now have these fields.
    void BindFields(const TFieldDefs& fields);
    const TFieldDefs& Fields() const { return fields_; }
    int RecordCount() const { return records_.Count(); }
    void AppendRecord() { InsertRecord(RecordCount()); }
    // Asks for one record after the other, in the order of the fields, until there is none. How many came.
    int AppendRecords(int atMost, const std::function<bool(std::vector<Variant>&)>& next);
    void InsertRecord(int at);
    void DeleteRecord(int record);
    void ClearRecords();
    void SetCustomDataSource(TcxCustomDataSource* source);  // not owned; null for none
    void DataChanged();                                     // in that source
    Variant Value(int record, int column) const;            // null outside
    Variant ValueOf(int record, const TcxGridColumn& column) const { return records_.Value(record, column.slot_); }
    // Converts it to what the column holds; false when that fails and the value stays.
    bool SetValue(int record, int column, const Variant& value);
    void SetDisplayText(int record, int column, const QString& text);  // in place of a value
    QString DisplayText(int record, const TcxGridColumn& column) const;
    QString DataText(int record, const TcxGridColumn& column) const;
    TcxStyle StyleOf(int record, const TcxGridColumn& column) const;

    // --- Master and detail: field names, parted by ";" ---
    QString KeyFieldNames;
    // A detail view shows the records whose detail fields are as the master fields of the master's focused record.
    // Without master fields those are the master's key.
    QString MasterKeyFieldNames, DetailKeyFieldNames;
    std::vector<int> RecordsOfMaster() const;  // all, in a view that is no detail

    // --- Rows ---
    const CxRows& Rows() const;
    int RowCount() const { return Rows().Count(); }
    int RecordAt(int row) const { return Rows().RecordAt(row); }  // -1 for the rows of a group itself, and outside
    int RowOf(int record) const { return Rows().RowOf(record); }
    int TopRecord() const;
    void ToggleGroup(int row);
    void FullExpand();
    void FullCollapse();
    // While records are still coming they are shown as they come; sorted and filtered when it ends.
    void SetGridMode(bool on);
    // For the widget, which must not find other rows than it was told of.
    const CxRows& ShownRows() const { return rows_; }

    // --- Filter ---
    bool IsFiltered() const;
    void ClearFilter();
    bool FilterCaseInsensitive() const { return filterCaseInsensitive_; }
    void SetFilterCaseInsensitive(bool on);  // no change of the filter for OnFilterChanged
    const QString& FindText() const { return findText_; }
    void SetFindText(const QString& text);  // stands in any of the visible columns

    // --- Summaries ---
    bool Footer() const { return footer_; }
    void SetFooter(bool shown);
    void SetGroupFooters(bool shown);  // under open groups, as soon as a column has a summary
    bool ShowsGroupFooters() const;
    Variant FooterValue(const TcxGridColumn& column) const { return Rows().Summary(column, nullptr); }

    // --- Focus and selection ---
    int FocusedRecord() const;  // -1 for none
    int FocusedRow() const;
    TcxGridColumn* FocusedColumn() const;
    void FocusRecord(int record, int column = -1);  // and selects it alone; its groups open
    void SelectRecord(int record, bool selected);   // beside the others
    std::vector<int> SelectedRecords() const;       // from top to bottom
    int FirstSelected() const;
    bool IsHighlighted(int record) const;  // selected, and that is to be seen
    void ClearSelection();

    // --- Editing ---
    bool Editing = true;  // in the columns that allow it
    bool MayEdit(int record, TcxGridColumn& column);
    bool Inserting = false;  // by the key Insert
    bool Deleting = false;   // the selected records, by Ctrl+Delete
    bool DeletingConfirmation = true;
    void DeleteSelection();
    void SetEditValue(int record, TcxGridColumn& column, const Variant& value);  // the user's; raises EConvertError

    // --- Options ---
    void SetGroupByBox(bool shown);
    bool GroupByBox() const;
    void SetFilterRow(bool shown);
    bool FilterRow() const;
    void SetFindPanel(bool shown, const QString& prompt = {});
    void SetIndicator(bool shown);
    void SetQuickCustomization(bool on);  // a button above the indicator lists the columns
    void SetMultiSelect(bool on);
    bool ColumnAutoWidth() const { return columnAutoWidth_; }
    void SetColumnAutoWidth(bool on);  // the columns share the width of the view
    bool CellAutoHeight() const { return cellAutoHeight_; }
    void SetCellAutoHeight(bool on);  // long texts take several lines
    bool HideSelection = false;       // while the focus is elsewhere
    bool IncSearch = false;           // typing goes to the next cell that begins so

    // The user's arrangement of columns, sorting, groups, filter and summaries as a text. One of another number of
    // columns is refused, as is a text that is no layout, and nothing changes.
    QString StoreLayout() const;
    bool RestoreLayout(const QString& text);

    TNotifyEvent OnFocusedRecordChanged, OnSelectionChanged, OnTopRecordChanged, OnColumnMoved, OnSortingChanged,
        OnFilterChanged;
    TCellEvent OnCellClick, OnCellDblClick, OnEditValueChanged;
    TEditingEvent OnEditing;
    TStyleEvent OnGetContentStyle;
    TDrawCellEvent OnCustomDrawCell;  // unless it is done, the cell is drawn with the canvas's brush and font
    TCompareEvent OnCompare;          // may change the order that two records have by a column

private:
    friend class CxGridWidget;
    friend class TcxGrid;
    friend class TcxGridColumn;

    void DetachColumn(const TcxGridColumn& column);
    void MoveColumn(TcxGridColumn& column, int index);
    void ColumnChanged(const TcxGridColumn& column);
    void BindColumn(TcxGridColumn& column);
    void SortingChanged(TcxGridColumn& column);
    int GroupIndexOf(const TcxGridColumn& column) const;
    void SetGroupIndexOf(TcxGridColumn& column, int index);
    void FilterChanged();
    void FootersChanged();
    void FocusChanged();

    void MarkRowsOutdated();
    void UpdateOutdatedRows() const;
    void Rebuild();
    void LayOutGroups();
    bool ShowsAllInOrder() const;
    bool AffectsRows(const TcxGridColumn& column) const;
    bool HasCell(int record, int column) const;
    void StoreValue(int record, const TcxGridColumn& column, const Variant& value);
    void SetSlotCount(int count);
    std::vector<int> FindSlots(const QString& fieldNames) const;

    CxGridWidget& widget_;
    std::vector<TcxGridColumn*> columns_;
    std::vector<TcxGridColumn*> columnsBySection_;
    std::vector<TcxGridColumn*> sortedColumns_;
    std::vector<TcxGridColumn*> groupedColumns_;
    TFieldDefs fields_;
    RecordStore records_;
    CxRows rows_;
    TcxCustomDataSource* source_ = nullptr;
    TcxGridTableView* master_ = nullptr;
    TcxGridTableView* detail_ = nullptr;
    QString findText_;
    int openUpdateCount_ = 0;
    bool areRowsOutdated_ = false;  // the rows are no longer those that filter and order would give
    bool gridMode_ = false;
    bool filterCaseInsensitive_ = false;
    bool footer_ = false;
    bool groupFooters_ = false;
    bool columnAutoWidth_ = false;
    bool cellAutoHeight_ = false;
};

// BeginUpdate and EndUpdate around a block.
class ViewUpdate {
public:
    explicit ViewUpdate(TcxGridTableView& view) : view_(view) { view_.BeginUpdate(); }
    ~ViewUpdate();
    ViewUpdate(const ViewUpdate&) = delete;
    ViewUpdate& operator=(const ViewUpdate&) = delete;

private:
    TcxGridTableView& view_;
};
