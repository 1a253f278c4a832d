#pragma once

#include <set>

#include "framework/controls/stop_watch.h"
#include "framework/data/query_provider.h"
#include "framework/grids/str_grid2.h"

class GridQueries;
class RowFetcher;
class RowReader;
class IGridForm;
class TGridColumnExtManager;
class TXQuery;
class TZelComQuery;
using IZelJastrel = std::shared_ptr<TZelComQuery>;

// Shows all rows of a statement, the first ones while others are still being loaded. It stays in step with the query of
// the record that the form edits: changes stored there appear here, and moving to a record in one moves the other.
class TZelvarGrid2 : public TStrGrid2 {
    Q_OBJECT
    Q_PROPERTY(TStrings* SQL READ SQL WRITE SetSQL)
    Q_PROPERTY(TXQuery* SourceQuery READ SourceQuery WRITE SetSourceQuery)
    Q_PROPERTY(bool Active READ Active WRITE SetActive)
    Q_PROPERTY(bool FetchAll READ FetchAll WRITE SetFetchAll)
    Q_PROPERTY(int PageSize READ PageSize)
    Q_PROPERTY(bool AsyncBinding MEMBER AsyncBinding)
    Q_PROPERTY(bool MainGrid MEMBER MainGrid)
    Q_PROPERTY(bool IntegratedWithQuery MEMBER IntegratedWithQuery)
    Q_PROPERTY(bool WMSizeEnabled MEMBER WMSizeEnabled)
    Q_PROPERTY(bool ShowLastRecord MEMBER ShowLastRecord)
    Q_PROPERTY(bool PartialDataLoading MEMBER PartialDataLoading)
    Q_PROPERTY(bool UseDataKeyField MEMBER UseDataKeyField)
    Q_PROPERTY(bool RemoveWildCharFromQuery MEMBER RemoveWildCharFromQuery)
    Q_PROPERTY(bool AfterPostFocusLastRecord MEMBER AfterPostFocusLastRecord)
    Q_PROPERTY(bool DataLoadEnable MEMBER DataLoadEnable)
    Q_PROPERTY(bool ShowDataLoadMenu MEMBER ShowDataLoadMenu)
    Q_PROPERTY(QString MD_DetailSQL MEMBER MD_DetailSQL)
    Q_PROPERTY(QString MD_MasterKeyFieldNames MEMBER MD_MasterKeyFieldNames)
    Q_PROPERTY(QString MD_DetailKeyFieldNames MEMBER MD_DetailKeyFieldNames)
    Q_PROPERTY(TWriteData OnWriteData MEMBER OnWriteData)
    Q_PROPERTY(TNotifyEvent OnAfterScroll MEMBER OnAfterScroll)
    Q_PROPERTY(TNotifyEvent OnFilterChanged MEMBER OnFilterChanged)
    Q_PROPERTY(TNotifyEvent OnSortingChanged MEMBER OnSortingChanged)
    Q_PROPERTY(TNotifyEvent OnFocusRowChanged MEMBER OnFocusRowChanged)
    Q_PROPERTY(TNotifyEvent AfterNavigate MEMBER AfterNavigate)
    Q_PROPERTY(TNotifyEvent OnAfterScrollAfterSelect MEMBER OnAfterScrollAfterSelect)

public:
    using TWriteData = Event<int /*record*/>;

    explicit TZelvarGrid2(TComponent* owner = nullptr);
    ~TZelvarGrid2() override;

    TStrings* SQL() const { return sql_.get(); }
    void SetSQL(TStrings* sql);  // another statement closes the grid
    const QString& OriginalQuerySQL() const { return originalSQL_; }
    QString GridUniqName() const;

    // --- Queries; setting another one closes the grid ---
    TXQuery* SourceQuery() const;
    void SetSourceQuery(TXQuery* query);
    IZelJastrel SourceCQuery() const;  // the grid follows it instead of SourceQuery
    void SetSourceCQuery(IZelJastrel query);
    IZelJastrel LocalCQuery() const;  // runs the statement with this login; the grid then follows no query
    void SetLocalCQuery(IZelJastrel query);
    void SetQueryInternalAddr();
    TXQuery* GridQuery() const;             // the grid's own query
    IZelJastrel GridDataSource() const;     // the query that holds the statement
    IZelJastrel DetailsDataSource() const;  // the query that the grid follows; null for none

    // --- Loading ---
    bool Active() const { return active_; }
    void SetActive(bool active);
    void Refresh();
    void RetrieveData(int FetchRecCount);  // 0 for all rows
    bool IsLoadingRows() const { return fetcher_ != nullptr; }
    void WaitForRows();
    bool FetchAll() const { return fetchAll_; }
    void SetFetchAll(bool all);
    int PageSize() const { return pageSize_; }

    // --- Columns and cells ---
    void ApplyBestFitColumns(bool AfullData) override;
    int ColumnIndexByFieldName(const QString& fieldName) const { return View()->IndexOfField(fieldName); }
    int ColumnIndexByCaption(const QString& caption) const { return View()->IndexOfCaption(caption); }
    int StrColIndexByVisibleColIndex(int visibleColIndex) const;
    QString SortedFieldName() const;
    QString SortedOrder() const;  // ASC or DESC; empty without sorting
    void SetCells(int ACol, int ARow, const QString& Value) override;
    int TopRecordIndex() const { return View()->TopRecord(); }

    bool AsyncBinding = true;  // the next load shows the first rows before the last are read
    bool MainGrid = true;      // loads when its form is ready
    bool IntegratedWithQuery = true;
    bool WMSizeEnabled = true;             // a larger window raises OnWriteData for its new rows
    bool ShowLastRecord = false;           // an inserted record is focused
    bool PartialDataLoading = false;       // a reload keeps the columns as they are
    bool UseDataKeyField = true;           // a reload finds the focused record again by its key
    bool RemoveWildCharFromQuery = false;  // replaces the statement's * by the grid's columns
    bool AfterPostFocusLastRecord = false;
    bool DataLoadEnable = true;  // rows are loaded; the user may switch this off
    bool ShowDataLoadMenu = false;
    QString SQLFilter;  // SQL condition for the search under a title
    // A second statement, which reads details of all records. Those of the focused record are shown in the columns of
    // level 1.
    QString MD_DetailSQL, MD_MasterKeyFieldNames, MD_DetailKeyFieldNames;

    TWriteData OnWriteData;  // raised once for each record that becomes visible
    TNotifyEvent OnAfterScroll, OnFilterChanged, OnSortingChanged, OnFocusRowChanged, AfterNavigate,
        OnAfterScrollAfterSelect;

    void WndProc(TMessage& message) override;

protected:
    void Loaded() override;
    void PreparePopupMenu(TPopupMenu& menu) override;
    void AfterSaveLayout() override;
    void AfterLoadLayout() override;
    void AfterDeleteLayout() override;
    void FilterChanged() override;
    void ViewKeyDown(quint16& key, TShiftState shift) override;
    void ViewDblClick() override;
    bool HandleWidgetEvent(QEvent& event) override;

private:
    enum Message { WMPopulateGrid = 1025, WMRowsArrived = 1026, WMApplyBestFit = 3040 };
    using KeyTexts = QStringList;  // texts of the key fields; null is the empty text

    // defined in zelvar_grid2.cpp
    void LoadWhenFormIsReady(IGridForm& form);
    void Open();
    void GiveStatementToQuery();
    void Close();
    void ChangeQueries(const std::function<void()>& change);
    void AttachToSource();
    void DetachFromSource();
    void HandleSortingChange();
    void HandleScroll();
    void WriteVisibleRows();
    void OfferDataLoadSwitch(TPopupMenu& menu);

    // defined in zelvar_grid2_columns.cpp
    void InitGridColumns();
    void AddKeyColumns();
    void ReadUserColumns();
    void HideUserColumns();
    void ShowNewDefinitions();
    void BindColumnsToFields();
    static const TFieldDef* FieldOf(const TcxGridColumn& column);  // null for none
    void SizeColumns(bool fullData);

    // defined in zelvar_grid2_load.cpp
    TXQuery& Login();
    QString Statement();
    QString ReplaceStarByColumns(const QString& statement) const;
    QString PrepareStatement(const QString& statement) const;
    void OpenReader(RowReader& reader, TXQuery& login, const QString& statement) const;
    void ReadDetails(TXQuery& login);
    void ReadAtOnce(TXQuery& login, int maxRows);
    void StartFetching(TXQuery& login, int maxRows);
    bool AppendNextPacket();
    void StopFetching();
    void PrepareViewForRows(const TFieldDefs& fields);
    void FocusAfterLoad();
    void FinishLoading();
    void ShowGridMetrics(const QString& text);
    bool ReadNewRecord(const KeyTexts& key);

    // defined in zelvar_grid2_sync.cpp
    void QueryDataChanged(const QString& values, const QString& newValues, int kind);
    void ShowInsertedRecord(KeyTexts key);
    void QueryRetrieved(TFetchOperation, bool);
    void QueryActivated();
    void QueryNavigateData(TFetchOperation operation);
    int RowToMoveTo(TFetchOperation operation) const;
    QStringList KeyFields() const;
    std::vector<const TcxGridColumn*> KeyColumns() const;  // empty when the statement lacks a key field
    KeyTexts KeyOfRecord(int record) const;
    std::vector<Variant> KeyValuesOf(int record) const;
    KeyTexts KeyOfSource() const;
    int FindRecordByKey(const KeyTexts& key) const;
    void WriteRecordValues(int record, const QString& newValues);
    void SetCellValue(int record, int column, const Variant& value);
    void FocusFoundRecord(int record);
    void SyncFormQueryToSelection();
    void SearchEditExit(TObject* sender);

    std::unique_ptr<TStrings> sql_;
    std::unique_ptr<GridQueries> queries_;
    std::unique_ptr<TXQuery> ownLogin_;  // used while no query of the form has a connection
    std::unique_ptr<RowFetcher> fetcher_;
    std::unique_ptr<TGridColumnExtManager> userColumns_;
    std::set<int> written_;  // records for which OnWriteData was raised
    QString originalSQL_;
    QString statement_;    // statement of the rows, with the users' columns
    QString lastSQL_;      // text of SQL at the last opening
    KeyTexts focusedKey_;  // key of the record that had the focus before the load
    TStopWatch loadWatch_;
    int pageSize_ = 50;
    int maxRows_ = 0;
    bool opensWhenLoaded_ = false;
    bool active_ = false;
    bool fetchAll_ = false;
    bool columnsMade_ = false;
    bool columnsBound_ = false;   // the columns are bound to the statement's fields
    bool hasRowsOfLoad_ = false;  // the view shows rows of this load, not of the one before
    bool loadsAsync_ = false;
    bool leadsForm_ = false;    // the grid is moving the form's query
    bool followsForm_ = false;  // the form's query is moving the grid
};
