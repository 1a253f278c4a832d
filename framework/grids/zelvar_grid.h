#pragma once

#include <map>

#include "framework/data/query_provider.h"
#include "framework/grids/column_fit.h"
#include "framework/grids/str_grid.h"

class GridQueries;
class TGridColumnExtManager;
class TXQuery;
class TZelComQuery;
using IZelJastrel = std::shared_ptr<TZelComQuery>;
using RecordKey = std::vector<Variant>;

enum TGridOperation { goLineUp, goLineDown, goPageUp, goPageDown, goTop, goBottom, goFindKeyFirst };

// Shows the rows of a query without loading them all: the grid has as many rows as fit, and scrolls them over the
// query. It marks the record that the form edits. A record that the user clicks, or finds by a text typed under a
// title, is shown in the form.
class TZelvarGrid : public TStrGrid {
    Q_OBJECT
    Q_PROPERTY(TStrings* SQL READ SQL WRITE SetSQL)
    Q_PROPERTY(TXQuery* SourceQuery READ SourceQuery WRITE SetSourceQuery)
    Q_PROPERTY(bool Active READ Active WRITE SetActive)
    Q_PROPERTY(bool IntegratedWithQuery MEMBER IntegratedWithQuery)
    Q_PROPERTY(bool WMSizeEnabled MEMBER WMSizeEnabled)
    Q_PROPERTY(bool ShowLastRecord MEMBER ShowLastRecord)
    Q_PROPERTY(bool AutoAlignToClient MEMBER AutoAlignToClient)
    Q_PROPERTY(TWriteData OnWriteData MEMBER OnWriteData)
    Q_PROPERTY(TNotifyEvent OnAfterScroll MEMBER OnAfterScroll)

public:
    using TWriteData = Event<int /*row*/>;

    explicit TZelvarGrid(TComponent* owner = nullptr);
    ~TZelvarGrid() override;

    TStrings* SQL() const { return sql_.get(); }
    void SetSQL(TStrings* sql);  // another statement closes the grid

    // Setting another query closes the grid.
    TXQuery* SourceQuery() const;
    void SetSourceQuery(TXQuery* query);
    IZelJastrel SourceCQuery() const;  // the grid follows it instead of SourceQuery
    void SetSourceCQuery(IZelJastrel query);
    IZelJastrel LocalCQuery() const;  // the grid shows it instead of its own query
    void SetLocalCQuery(IZelJastrel query);
    void SetQueryInternalAddr();
    TXQuery* GridQuery() const;              // the grid's own query
    IZelJastrel GridCQuery() const;          // the query that is shown
    IZelJastrel SourceGenericQuery() const;  // the query that the grid follows; null for none

    bool Active() const { return active_; }
    void SetActive(bool active);
    const QString& OriginalQuerySQL() const { return originalSQL_; }
    QString GridUniqName() const;
    bool isImportData() const;

    void RetrieveData(TGridOperation GridOperation);
    int MarkCurrentRow();  // marks the form's record and returns its row; -1 when it isn't shown
    // Shows the record of the selected row in the form. Returns false when the form keeps another record.
    bool ShowChosenRecordInForm();
    // Calls `visit` for each record, also for those that don't fit into the grid, until it returns false. During the
    // call the texts of the record are in `row`.
    void ForEachRecord(const std::function<bool(int row)>& visit);

    bool IntegratedWithQuery = true;  // opens and closes with the source query
    bool WMSizeEnabled = true;        // the number of rows follows the grid's height
    bool ShowLastRecord = false;      // shows the last records when the source query opens
    bool AutoAlignToClient = true;    // without effect; kept for code that reads it
    QString SQLFilter;                // SQL condition for the search under a title

    TWriteData OnWriteData;
    TNotifyEvent OnAfterScroll;
    Event<bool&> OnBeforeShowRecord;            // before the form shows another record; may refuse that
    std::function<bool(int row)> IsCurrentRow;  // whether to mark the row, for a grid that follows no query

protected:
    void Loaded() override;
    void PreparePopupMenu(TPopupMenu& menu) override;
    bool HandleWidgetEvent(QEvent& event) override;
    bool VertScroll(TScrollCode code, int position) override;
    void KeyDown(quint16& key, TShiftState shift) override;
    void MouseDown(TMouseButton button, TShiftState shift, int x, int y) override;
    void MouseUp(TMouseButton button, TShiftState shift, int x, int y) override;
    void MouseMove(TShiftState shift, int x, int y) override;
    void DblClick() override;
    void DoExit() override;
    void Paint(TCanvas& canvas) override;
    QSize PreferredSize() const override;

private:
    // Positions of the scroll bar. It has only three, because the number of rows is unknown.
    enum ScrollBarPosition { Top = 0, Middle = 500, Bottom = 1000 };

    void Open();
    void Close();
    void OpenQuery();
    void SetUpPaging(TXQuery& query);
    void ReadUserColumns();
    bool HasUserColumns() const;
    void AddUserColumns(TGridColumnExtManager& manager);
    void RemoveUserColumns();
    void GridSQLGenerated(TXQuery*, QString& sql);

    ScrollBarPosition Scroll(TGridOperation operation);
    ScrollBarPosition MoveLineUp();
    ScrollBarPosition MoveLineDown();
    ScrollBarPosition FillUpwards();
    ScrollBarPosition FillDownwards(TGridOperation operation);
    void MoveQueryBeforeRows();
    void MoveQueryBehindRows();
    void WriteRow(int row);
    void WriteCells(int row);
    void CopyLine(int from, int to);
    void ColWidthsChanged() override;
    void FitRowCount();
    void FitColumns(TCanvas& canvas);
    bool IsEmptyRow(int row) const;

    void SourceRetrieveData(TFetchOperation operation, bool findKeyState);
    void SyncToSourceRecord();
    void SelectCurrentRow();
    bool MayShowRecordInForm(TXQuery& source);
    RecordKey SourceKey() const;  // empty unless the source query is on a stored record
    void ShowCurrentRowSignAt(int row);
    void SearchEditExit(TObject* sender);
    RecordKey FindInGrid(int col, const QString& text);

    std::unique_ptr<TStrings> sql_;
    std::unique_ptr<GridQueries> queries_;
    std::unique_ptr<TGridColumnExtManager> userColumns_;
    std::map<int, RecordKey> keys_;          // keys of the shown records, by row
    std::vector<ColumnToFit> columnsToFit_;  // the columns that are not fixed
    std::vector<int> fittedWidths_;          // the widths that FitColumns gave them
    bool fitsColumns_ = true;
    QString originalSQL_;
    QString extendedSQL_;  // originalSQL_ with the users' columns
    bool opensWhenLoaded_ = false;
    bool active_ = false;
    bool atTop_ = false;     // the query is before the first row shown, otherwise behind the last
    bool multiPage_ = true;  // there are more records than rows
    bool resizing_ = false;
};
