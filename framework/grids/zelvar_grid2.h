#pragma once

#include <QElapsedTimer>
#include <set>

#include "framework/data/query_provider.h"
#include "framework/grids/str_grid2.h"

class RowReader;
class TGridColumnExtManager;
class TXQuery;

// Shows all rows of a statement, which may still be on their way when the first ones are seen. It keeps in step with
// the query of the record that the form edits: what is stored there changes here, and each leads the other to its
// record.
class TZelvarGrid2 : public TStrGrid2 {
    Q_OBJECT
    Q_PROPERTY(TStrings* SQL READ SQL WRITE SetSQL)
    Q_PROPERTY(TXQuery* SourceQuery READ SourceQuery WRITE SetSourceQuery)
    Q_PROPERTY(bool Active READ Active WRITE SetActive)
    Q_PROPERTY(bool FetchAll READ FetchAll WRITE SetFetchAll)
    Q_PROPERTY(bool AsyncBinding MEMBER AsyncBinding)
    Q_PROPERTY(bool MainGrid MEMBER MainGrid)
    Q_PROPERTY(bool IntegratedWithQuery MEMBER IntegratedWithQuery)
    Q_PROPERTY(bool ShowLastRecord MEMBER ShowLastRecord)
    Q_PROPERTY(bool RemoveWildCharFromQuery MEMBER RemoveWildCharFromQuery)
    Q_PROPERTY(bool AfterPostFocusLastRecord MEMBER AfterPostFocusLastRecord)
    Q_PROPERTY(bool DataLoadEnable MEMBER DataLoadEnable)
    Q_PROPERTY(bool ShowDataLoadMenu MEMBER ShowDataLoadMenu)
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
    TXQuery* SourceQuery() const { return source_; }
    void SetSourceQuery(TXQuery* query);
    bool Active() const { return active_; }
    void SetActive(bool active);
    void Refresh();
    bool IsLoadingRows() const { return reader_ != nullptr; }  // more are on their way
    const QString& OriginalQuerySQL() const { return originalSQL_; }
    QString GridUniqName() const;

    // 0 for all rows.
    void RetrieveData(int FetchRecCount);
    void ApplyBestFitColumns(bool AfullData) override;
    int ColumnIndexByFieldName(const QString& fieldName) const { return View()->IndexOfField(fieldName); }
    int ColumnIndexByCaption(const QString& caption) const { return View()->IndexOfCaption(caption); }
    int StrColIndexByVisibleColIndex(int visibleColIndex) const;
    QString SortedFieldName() const;
    QString SortedOrder() const;  // ASC or DESC; empty without sorting
    void SetCells(int ACol, int ARow, const QString& Value) override;
    int TopRecordIndex() const { return View()->TopRecord(); }

    bool FetchAll() const { return fetchAll_; }
    void SetFetchAll(bool all);
    bool AsyncBinding = true;  // the next load shows the first rows before the last are read
    bool MainGrid = true;      // loads when its form is ready
    bool IntegratedWithQuery = true;
    bool ShowLastRecord = false;           // the new record is focused
    bool PartialDataLoading = false;       // a reload keeps the columns as they are
    bool RemoveWildCharFromQuery = false;  // only the columns that are shown are asked for
    bool AfterPostFocusLastRecord = false;
    bool DataLoadEnable = true;  // the user may switch loading off
    bool ShowDataLoadMenu = false;
    QString SQLFilter;  // narrows the search under a title

    TWriteData OnWriteData;  // once for each record that is seen
    TNotifyEvent OnAfterScroll, OnFilterChanged, OnSortingChanged, OnFocusRowChanged, AfterNavigate,
        OnAfterScrollAfterSelect;

    void WndProc(TMessage& message) override;

protected:
    void Loaded() override;
    void Notification(TComponent* component, Operation operation) override;
    void PreparePopupMenu(TPopupMenu& menu) override;
    void AfterSaveLayout() override;
    void AfterLoadLayout() override;
    void AfterDeleteLayout() override;
    void FilterChanged() override;
    void KeyDown(quint16& key, TShiftState shift) override;
    void DblClick() override;
    bool WidgetEvent(QEvent& event) override;

private:
    // Loading
    void InitGridColumns();
    void AddUserColumns(TGridColumnExtManager& manager);
    void ShowAsNumbers(TStrColumn2& definition, TcxGridColumn& column);
    QString Statement();
    void OpenReader(int atMost);
    void BindColumnsToFields();
    bool ReadOn(int atMost);
    void ReadSlice();
    void FinishLoading();
    void ShowGridMetrics(const QString& text);
    void Scrolled();
    void WriteVisibleRows();

    // Keeping in step
    void QueryDataChanged(const QString& values, const QString& newValues, int kind);
    void QueryRetrieved(TFetchOperation, bool);
    void QueryActivated();
    void QueryNavigateData(TFetchOperation operation);
    int FindRecordByKey(const QString& values) const;
    void WriteRecordValues(int record);
    void FocusFoundRecord(int record);
    void SyncFormQueryToSelection();
    void SearchEditExit(TObject* sender);

    std::unique_ptr<TStrings> sql_;
    TXQuery* source_ = nullptr;
    std::unique_ptr<TXQuery> ownConnection_;  // when the form has none
    std::unique_ptr<RowReader> reader_;
    std::unique_ptr<TGridColumnExtManager> userColumns_;
    std::set<int> written_;  // records that OnWriteData knows
    QString originalSQL_;
    QString lastSQL_;  // at the last opening of the source query
    QElapsedTimer clock_;
    bool opensWhenLoaded_ = false;
    bool active_ = false;
    bool fetchAll_ = false;
    bool bound_ = false;  // the columns know their fields
    bool loadsAsync_ = false;
    bool leadsForm_ = false;    // the grid moves the form's query
    bool followsForm_ = false;  // and the other way round
};
