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

// Shows all rows of a statement, which may still be on their way when the first ones are seen. It keeps in step with
// the query of the record that the form edits: what is stored there changes here, and each leads the other to its
// record.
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
    void SetSQL(TStrings* sql);  // closes the grid when it differs
    const QString& OriginalQuerySQL() const { return originalSQL_; }
    QString GridUniqName() const;

    // --- Queries; another one closes the grid ---
    TXQuery* SourceQuery() const;
    void SetSourceQuery(TXQuery* query);
    IZelJastrel SourceCQuery() const;  // followed in place of SourceQuery
    void SetSourceCQuery(IZelJastrel query);
    IZelJastrel LocalCQuery() const;  // the statement runs with its login, and the grid follows nothing
    void SetLocalCQuery(IZelJastrel query);
    void SetQueryInternalAddr();
    TXQuery* GridQuery() const;             // its own
    IZelJastrel GridDataSource() const;     // the one that holds the statement
    IZelJastrel DetailsDataSource() const;  // the one that is followed; null for none

    // --- Loading ---
    bool Active() const { return active_; }
    void SetActive(bool active);
    void Refresh();
    void RetrieveData(int FetchRecCount);                       // 0 for all rows
    bool IsLoadingRows() const { return fetcher_ != nullptr; }  // more are on their way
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
    bool WMSizeEnabled = true;             // rows that a larger window shows are written
    bool ShowLastRecord = false;           // the new record is focused
    bool PartialDataLoading = false;       // a reload keeps the columns as they are
    bool UseDataKeyField = true;           // a reload finds the focused record again by its key
    bool RemoveWildCharFromQuery = false;  // only the columns that are shown are asked for
    bool AfterPostFocusLastRecord = false;
    bool DataLoadEnable = true;  // the user may switch loading off
    bool ShowDataLoadMenu = false;
    QString SQLFilter;  // narrows the search under a title
    // A second statement, whose rows are shown for the focused record under the columns of level 1.
    QString MD_DetailSQL, MD_MasterKeyFieldNames, MD_DetailKeyFieldNames;

    TWriteData OnWriteData;  // once for each record that is seen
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
    using KeyTexts = QStringList;  // as the query tells them; null is the empty text

    // zelvar_grid2.cpp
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

    // zelvar_grid2_columns.cpp
    void InitGridColumns();
    void AddKeyColumns();
    void ReadUserColumns();
    void HideUserColumns();
    void ShowNewDefinitions();
    void BindColumnsToFields();
    static const TFieldDef* FieldOf(const TcxGridColumn& column);  // null for none
    void SizeColumns(bool fullData);

    // zelvar_grid2_load.cpp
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

    // zelvar_grid2_sync.cpp
    void QueryDataChanged(const QString& values, const QString& newValues, int kind);
    void ShowInsertedRecord(KeyTexts key);
    void QueryRetrieved(TFetchOperation, bool);
    void QueryActivated();
    void QueryNavigateData(TFetchOperation operation);
    int RowToMoveTo(TFetchOperation operation) const;
    QStringList KeyFields() const;
    std::vector<const TcxGridColumn*> KeyColumns() const;  // none when the statement lacks one of them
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
    std::unique_ptr<TXQuery> ownLogin_;  // while no query of the form has a connection
    std::unique_ptr<RowFetcher> fetcher_;
    std::unique_ptr<TGridColumnExtManager> userColumns_;
    std::set<int> written_;  // records that OnWriteData knows
    QString originalSQL_;
    QString statement_;    // that of the rows, with the users' columns
    QString lastSQL_;      // at the last opening
    KeyTexts focusedKey_;  // before the load
    TStopWatch loadWatch_;
    int pageSize_ = 50;
    int maxRows_ = 0;
    bool opensWhenLoaded_ = false;
    bool active_ = false;
    bool fetchAll_ = false;
    bool columnsMade_ = false;
    bool columnsBound_ = false;   // the columns know their fields
    bool hasRowsOfLoad_ = false;  // not those of the one before
    bool loadsAsync_ = false;
    bool leadsForm_ = false;    // the grid moves the form's query
    bool followsForm_ = false;  // and the other way round
};
