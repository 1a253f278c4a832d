#pragma once

#include "framework/grids/str_column2.h"
#include "platform/controls/menu.h"
#include "platform/grids/cx_grid.h"

class TZelEdit;

// A grid of cells that users sort, group, filter and arrange as they like. There is no row of titles: columns have
// their captions. A cell comes into being when it is written. The first column is the narrow one at the side, so that
// column numbers are those of the other string grid.
class TStrGrid2 : public TcxGrid {
    Q_OBJECT
    Q_PROPERTY(int FixedCols READ FixedCols WRITE SetFixedCols)
    Q_PROPERTY(bool FixedColEnable MEMBER FixedColEnable)
    Q_PROPERTY(bool AutoBestFitAllColumns MEMBER AutoBestFitAllColumns)
    Q_PROPERTY(bool Indicator READ Indicator WRITE SetIndicator)
    Q_PROPERTY(bool GonderEnable MEMBER GonderEnable)
    Q_PROPERTY(bool SaveLayoutEnable MEMBER SaveLayoutEnable)
    Q_PROPERTY(int DefaultColWidth MEMBER DefaultColWidth)
    Q_PROPERTY(int ColCount READ ColCount WRITE SetColCount)
    Q_PROPERTY(TStrColumns2* StrColumns READ StrColumns WRITE SetStrColumns)
    Q_PROPERTY(TNotifyEvent OnFilter MEMBER OnFilter)
    Q_PROPERTY(TNotifyEvent OnSelectionChanged MEMBER OnSelectionChanged)
    Q_PROPERTY(TNotifyEvent OnBeforeExport MEMBER OnBeforeExport)

public:
    using TTextEvent = TcxGridColumn::TTextEvent;

    explicit TStrGrid2(TComponent* owner = nullptr);
    ~TStrGrid2() override;

    // --- Cells: columns as the view shows them, records as they came ---
    int RowCount() const { return View()->RecordCount(); }
    int ColCount() const { return View()->ColumnCount(); }
    void SetColCount(int count);              // one more, when there are fewer
    QString Cells(int ACol, int ARow) const;  // empty outside
    virtual void SetCells(int ACol, int ARow, const QString& Value);
    // The same by the rows that the filter leaves.
    QString FilteredCells(int ACol, int ARow) const { return Cells(ACol, View()->RecordAt(ARow)); }
    virtual void SetFilteredCells(int ACol, int ARow, const QString& Value);
    void ClearAllLines() { View()->ClearRecords(); }
    bool IsGridLoaded() const { return ColCount() > 0; }
    void InitGrid2();  // empty, with the columns of StrColumns, arranged by the user

    int Row() const { return View()->FocusedRecord(); }
    void SetRow(int row) { View()->FocusRecord(row); }
    int Col() const;
    void SetCol(int col) { View()->FocusRecord(Row(), col); }
    void SelectAndFocusCell(int R, int C);
    int SelectedRecord() const { return View()->FirstSelected(); }  // -1 for none

    // --- Columns ---
    TStrColumns2* StrColumns() const { return columns_.get(); }
    void SetStrColumns(TStrColumns2* columns) { columns_->Assign(columns); }
    // Shows what was added to StrColumns, behind the column at the side.
    void AddNewCol(TStrColumn2& definition);
    int FixedCols() const { return fixedCols_; }
    void SetFixedCols(int count) { fixedCols_ = std::clamp(count, 0, 1); }
    int ColWidths(int index) const { return index < ColCount() ? View()->Column(index)->Width() : DefaultColWidth; }
    void SetColWidths(int index, int width);  // 0 or less hides the column
    void RefreshColumnsZDSValues() { RefreshNumberFormats(*this, *columns_); }
    void ApplyColumnRule(int column, bool enabled, bool visible);
    bool CustomColumnsEnabled() const;
    void SetCustomColumnsEnabled(bool enabled) { customColumnsEnabled_ = enabled; }
    virtual void ApplyBestFitColumns(bool AfullData);

    // --- Check boxes ---
    void CheckAllValue(bool Value, int CheckBoxColItemIndex);  // in the rows that the filter leaves
    void CheckRowValue(bool Value, int CheckBoxColItemIndex, int row);
    struct TCheckedValue {
        QString Text;
        int Record = -1;
    };
    // The values of one column where another one is checked; quoted for SQL when asked.
    std::vector<TCheckedValue> GetCheckedValueList(int ACheckBoxColIndex, int AValueColIndex, bool WithQuated) const;

    // --- Look-up by a column's text ---
    TZelEdit* ZelEdit() const { return searchEdit_.get(); }
    TNotifyEvent& OnZelEditExit() const;
    bool ShowZelEdit(int MouseX);
    void OnDefaultZelEditExit(TObject* sender);

    // --- What the menu of the right mouse button offers ---
    void SaveLayoutGrid();
    void LoadLayoutGrid();
    void DeleteLayoutGrid();
    QString LayoutRegName() const;
    virtual void SendIt(TObject* Sender);
    virtual QString ExportToFile(const QString& AfileName);  // empty when that fails
    virtual void SetGrouping(TObject* Sender);
    void ToggleFilterRow(TObject* Sender);
    void DoLoadLanguages();
    TMenuItem* MenuItem() const { return sendItem_.data(); }
    TMenuItem* MenuGridProperty() const { return groupingItem_.data(); }

    bool FixedColEnable = false;  // the column at the side is shown
    bool AutoBestFitAllColumns = true;
    bool AutoBestAlreadyDone = false;
    bool GonderEnable = true;
    bool SaveLayoutEnable = true;
    int DefaultColWidth = 60;
    bool Indicator() const { return indicator_; }
    void SetIndicator(bool shown);

    TNotifyEvent OnFilter, OnSelectionChanged, OnBeforeExport;
    TTextEvent OnGetDisplayText, OnGetDataText;

protected:
    virtual void PreparePopupMenu(TPopupMenu&) {}
    virtual void AfterSaveLayout() {}
    virtual void AfterLoadLayout() {}
    virtual void AfterDeleteLayout() {}
    virtual void FilterChanged() { OnFilter(this); }

    // Makes records and columns up to this cell; a row of -1 makes columns only.
    void EnsureCell(int ARow, int ACol, TStrColumn2* Column);
    void SetTypedCell(int ACol, int ARow, TFieldType FieldType, const QString& Text);
    static TFieldType ValueTypeOfFieldType(TFieldType type);
    void RefreshOrderIndexes();
    QString LayoutName(const QString& prefix) const;

    void Loaded() override;
    bool WidgetEvent(QEvent& event) override;
    void KeyPress(QChar& key) override;
    void DblClick() override;

private:
    TcxGridColumn* AddColumn(TStrColumn2* definition);
    void BuildPopupItems();
    void ContextPopup();

    std::unique_ptr<TStrColumns2> columns_;
    std::unique_ptr<TZelEdit> searchEdit_;
    std::unique_ptr<TPopupMenu> ownMenu_;
    QPointer<TMenuItem> sendItem_, groupingItem_, layoutItem_, fitItem_, filterRowItem_;
    int fixedCols_ = 1;
    bool indicator_ = true;
    mutable bool customColumnsEnabled_ = true;
};
