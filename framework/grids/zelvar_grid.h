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

// Shows the rows of a query without loading them: it has as many rows as there is room for, and moves them over the
// query. It follows the query of the record that the form edits, marks that record, and leads the form to the record
// on which the user clicks or which he looks for under a title.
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
    void SetSQL(TStrings* sql);  // closes the grid when it differs

    // Another one closes the grid.
    TXQuery* SourceQuery() const;
    void SetSourceQuery(TXQuery* query);
    IZelJastrel SourceCQuery() const;  // followed in place of SourceQuery
    void SetSourceCQuery(IZelJastrel query);
    IZelJastrel LocalCQuery() const;  // shown in place of the grid's own
    void SetLocalCQuery(IZelJastrel query);
    void SetQueryInternalAddr();
    TXQuery* GridQuery() const;              // its own
    IZelJastrel GridCQuery() const;          // the one that is shown
    IZelJastrel SourceGenericQuery() const;  // the one that is followed; null for none

    bool Active() const { return active_; }
    void SetActive(bool active);
    const QString& OriginalQuerySQL() const { return originalSQL_; }
    QString GridUniqName() const;
    bool isImportData() const;

    void RetrieveData(TGridOperation GridOperation);
    int MarkCurrentRow();  // and answers with it; -1 when it isn't among those shown
    // Leads the form to the record of the row on which the user stands. False when the form keeps another one.
    bool ShowChosenRecordInForm();
    // All records, also those that don't fit into the window, until one is enough: each stands in the given row while
    // it is visited.
    void ForEachRecord(const std::function<bool(int row)>& visit);

    bool IntegratedWithQuery = true;  // opens and closes with the source query
    bool WMSizeEnabled = true;        // has as many rows as there is room for
    bool ShowLastRecord = false;      // when the source query opens
    bool AutoAlignToClient = true;    // of no effect; kept for those who read it back
    QString SQLFilter;                // narrows the search under a title

    TWriteData OnWriteData;
    TNotifyEvent OnAfterScroll;
    Event<bool&> OnBeforeShowRecord;            // before another record is shown in the form, which may refuse
    std::function<bool(int row)> IsCurrentRow;  // for a grid that follows no query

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
    // Of the scroll bar, which does not know how many rows there are.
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
    RecordKey SourceKey() const;  // empty while it stands on no stored record
    void ShowCurrentRowSignAt(int row);
    void SearchEditExit(TObject* sender);
    RecordKey FindInGrid(int col, const QString& text);

    std::unique_ptr<TStrings> sql_;
    std::unique_ptr<GridQueries> queries_;
    std::unique_ptr<TGridColumnExtManager> userColumns_;
    std::map<int, RecordKey> keys_;          // of the records, by row
    std::vector<ColumnToFit> columnsToFit_;  // of the columns that are not fixed,
    std::vector<int> fittedWidths_;          // and the widths that they were given
    bool fitsColumns_ = true;
    QString originalSQL_;
    QString extendedSQL_;  // what the shown query was given in its place
    bool opensWhenLoaded_ = false;
    bool active_ = false;
    bool atTop_ = false;     // the query stands before the first row shown, otherwise behind the last
    bool multiPage_ = true;  // there is more than fits
    bool resizing_ = false;
};
