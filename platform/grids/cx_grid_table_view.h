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

// The content of a grid: records with columns. The number of a record doesn't depend on sorting and filtering. Rows are
// what the user sees now, including the titles and footers of groups. Records come from a data set (BindFields and
// AppendRecords) or from a data source, or the program fills them in cell by cell.
class TcxGridTableView : public TComponent {
    Q_OBJECT

public:
    using TCellEvent = Event<TObject*, int /*record*/, TcxGridColumn*>;
    using TEditingEvent = Event<TObject*, int /*record*/, TcxGridColumn*, bool& /*allow*/>;
    using TStyleEvent = Event<TObject*, int /*record*/, TcxGridColumn*, TcxStyle&>;
    using TDrawCellEvent = Event<TObject*, TCanvas&, const QRect&, int /*record*/, TcxGridColumn*, bool& /*isDrawn*/>;
    using TCompareEvent = Event<TcxGridColumn*, int /*record*/, int /*other*/, int& /*order*/>;

    TcxGridTableView(TComponent* owner, CxGridWidget& widget);
    ~TcxGridTableView() override;

    // Between these two calls, nothing is sorted or filtered again. Calls may be nested.
    void BeginUpdate() { ++openUpdateCount_; }
    void EndUpdate();

    // --- Columns, in the order in which they are shown ---
    const std::vector<TcxGridColumn*>& Columns() const { return columns_; }
    int ColumnCount() const { return int(columns_.size()); }
    TcxGridColumn* Column(int index) const;  // raises EListError
    TcxGridColumn* CreateColumn();
    std::function<TcxGridColumn*(TcxGridTableView&)> NewColumn;  // for a grid with its own class of columns
    int IndexOf(const TcxGridColumn* column) const;
    int IndexOfField(QStringView fieldName) const;  // -1 for none
    int IndexOfCaption(QStringView caption) const;
    TcxGridColumn* ColumnOfSection(int section) const;  // by its number in the widget; null for none
    struct Place {
        TcxGridColumn* column = nullptr;
        QRect below;  // the first cell under its title
    };
    Place ColumnAt(int x) const;
    int LeftColumn() const;  // the first one in sight
    void SetLeftColumn(int index);
    void ApplyBestFit();
    const std::vector<TcxGridColumn*>& SortColumns() const { return sortedColumns_; }  // the most important first
    const std::vector<TcxGridColumn*>& GroupColumns() const { return groupedColumns_; }

    // --- Records ---
    // Deletes all records. Those that are added from now on have these fields.
    void BindFields(const TFieldDefs& fields);
    const TFieldDefs& Fields() const { return fields_; }
    int RecordCount() const { return records_.Count(); }
    void AppendRecord() { InsertRecord(RecordCount()); }
    // Adds up to `atMost` records. `next` fills in one record, in the order of the fields, and returns false when there
    // are no more. Returns how many records were added.
    int AppendRecords(int atMost, const std::function<bool(std::vector<Variant>&)>& next);
    void InsertRecord(int at);
    void DeleteRecord(int record);
    void ClearRecords();
    void SetCustomDataSource(TcxCustomDataSource* source);  // not owned; null for none
    void DataChanged();                                     // call this after the source has changed
    Variant Value(int record, int column) const;            // null if there is no such cell
    Variant ValueOf(int record, const TcxGridColumn& column) const { return records_.Value(record, column.slot_); }
    // Converts `value` to the type of the column. If that fails, returns false and keeps the old value.
    bool SetValue(int record, int column, const Variant& value);
    void SetDisplayText(int record, int column, const QString& text);  // stores a text as the value
    QString DisplayText(int record, const TcxGridColumn& column) const;
    QString DataText(int record, const TcxGridColumn& column) const;
    TcxStyle StyleOf(int record, const TcxGridColumn& column) const;

    // --- Master and detail: field names, separated by ";" ---
    QString KeyFieldNames;
    // A detail view shows the records whose DetailKeyFieldNames have the values of the MasterKeyFieldNames in the
    // master's focused record. If MasterKeyFieldNames is empty, the KeyFieldNames of the master are used.
    QString MasterKeyFieldNames, DetailKeyFieldNames;
    std::vector<int> RecordsOfMaster() const;  // all records, if this is no detail view

    // --- Rows ---
    const CxRows& Rows() const;
    int RowCount() const { return Rows().Count(); }
    int RecordAt(int row) const { return Rows().RecordAt(row); }  // -1 for group titles and footers, and outside
    int RowOf(int record) const { return Rows().RowOf(record); }
    int TopRecord() const;
    void ToggleGroup(int row);
    void FullExpand();
    void FullCollapse();
    // While this is on, records are shown in the order in which they are loaded. They are sorted and filtered when it
    // is turned off.
    void SetGridMode(bool on);
    // For the widget. Unlike Rows, this never rebuilds the rows, since the widget needs those that it was last told of.
    const CxRows& ShownRows() const { return rows_; }

    // --- Filter ---
    bool IsFiltered() const;
    void ClearFilter();
    bool FilterCaseInsensitive() const { return filterCaseInsensitive_; }
    void SetFilterCaseInsensitive(bool on);  // doesn't call OnFilterChanged
    const QString& FindText() const { return findText_; }
    void SetFindText(const QString& text);  // shows only records with this text in a visible column

    // --- Summaries ---
    bool Footer() const { return footer_; }
    void SetFooter(bool shown);
    void SetGroupFooters(bool shown);  // under open groups, if a column has a summary
    bool ShowsGroupFooters() const;
    Variant FooterValue(const TcxGridColumn& column) const { return Rows().Summary(column, nullptr); }

    // --- Focus and selection ---
    int FocusedRecord() const;  // -1 for none
    int FocusedRow() const;
    TcxGridColumn* FocusedColumn() const;
    void FocusRecord(int record, int column = -1);  // also selects only this record and opens its groups
    void SelectRecord(int record, bool selected);   // other records stay selected
    std::vector<int> SelectedRecords() const;       // from top to bottom
    int FirstSelected() const;
    bool IsHighlighted(int record) const;  // selected, unless HideSelection hides it now
    void ClearSelection();

    // --- Editing ---
    bool Editing = true;  // in the columns that allow it
    bool MayEdit(int record, TcxGridColumn& column);
    bool Inserting = false;  // whether the key Insert adds a record
    bool Deleting = false;   // whether Ctrl+Delete deletes the selected records
    bool DeletingConfirmation = true;
    void DeleteSelection();
    void SetEditValue(int record, TcxGridColumn& column, const Variant& value);  // user input; may raise EConvertError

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
    bool IncSearch = false;           // typing moves to the next cell that begins with the typed letters

    // Store the user's arrangement of columns, sorting, groups, filter and summaries as a text, and restore it. A text
    // that is no layout or has another number of columns is refused and changes nothing.
    QString StoreLayout() const;
    bool RestoreLayout(const QString& text);

    TNotifyEvent OnFocusedRecordChanged, OnSelectionChanged, OnTopRecordChanged, OnColumnMoved, OnSortingChanged,
        OnFilterChanged;
    TCellEvent OnCellClick, OnCellDblClick, OnEditValueChanged;
    TEditingEvent OnEditing;
    TStyleEvent OnGetContentStyle;
    TDrawCellEvent OnCustomDrawCell;  // unless it sets `done`, the cell is drawn with the canvas's brush and font
    TCompareEvent OnCompare;          // may change the order of two records when sorting by a column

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
    bool areRowsOutdated_ = false;  // the rows must be sorted and filtered again
    bool gridMode_ = false;
    bool filterCaseInsensitive_ = false;
    bool footer_ = false;
    bool groupFooters_ = false;
    bool columnAutoWidth_ = false;
    bool cellAutoHeight_ = false;
};

// Calls BeginUpdate now and EndUpdate at the end of the block.
class ViewUpdate {
public:
    explicit ViewUpdate(TcxGridTableView& view) : view_(view) { view_.BeginUpdate(); }
    ~ViewUpdate();
    ViewUpdate(const ViewUpdate&) = delete;
    ViewUpdate& operator=(const ViewUpdate&) = delete;

private:
    TcxGridTableView& view_;
};
