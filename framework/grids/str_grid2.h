#pragma once

#include "framework/grids/rows_manager.h"
#include "framework/grids/str_column2.h"
#include "platform/controls/menu.h"
#include "platform/controls/string_grid.h"
#include "platform/grids/cx_grid.h"

class TZelEdit;

// The colours of all cells whose column has none of its own.
class TCellStyle : public TPersistent {
    Q_OBJECT
    Q_PROPERTY(TColor Color MEMBER Color)
    Q_PROPERTY(TColor TextColor MEMBER TextColor)

public:
    TColor Color = clNone;
    TColor TextColor = clNone;
};

// A grid of cells that users can sort, group, filter and arrange. Columns have captions; there is no row of titles.
// Writing a cell creates it. The first column is the narrow margin, so columns have the same numbers as in TStrGrid.
class TStrGrid2 : public TcxGrid {
    Q_OBJECT
    Q_PROPERTY(int FixedCols READ FixedCols WRITE SetFixedCols)
    Q_PROPERTY(bool FixedColEnable MEMBER FixedColEnable)
    Q_PROPERTY(bool AutoBestFitAllColumns MEMBER AutoBestFitAllColumns)
    Q_PROPERTY(bool Indicator READ Indicator WRITE SetIndicator)
    Q_PROPERTY(bool GonderEnable MEMBER GonderEnable)
    Q_PROPERTY(bool SaveLayoutEnable MEMBER SaveLayoutEnable)
    Q_PROPERTY(bool Enabled READ Enabled WRITE SetEnabled)
    Q_PROPERTY(int DefaultColWidth MEMBER DefaultColWidth)
    Q_PROPERTY(int DefaultRowHeight MEMBER DefaultRowHeight)
    Q_PROPERTY(int ColCount READ ColCount WRITE SetColCount)
    Q_PROPERTY(int RowCount READ RowCount WRITE SetRowCount)
    Q_PROPERTY(QString Text READ Text)
    Q_PROPERTY(TStrColumns2* StrColumns READ StrColumns WRITE SetStrColumns)
    Q_PROPERTY(TCellStyle* CellStyle READ CellStyle)
    Q_PROPERTY(TNotifyEvent OnFilter MEMBER OnFilter)
    Q_PROPERTY(TNotifyEvent OnSelectionChanged MEMBER OnSelectionChanged)
    Q_PROPERTY(TNotifyEvent OnBeforeExport MEMBER OnBeforeExport)
    Q_PROPERTY(TTextEvent OnGetDisplayText MEMBER OnGetDisplayText)
    Q_PROPERTY(TTextEvent OnGetDataText MEMBER OnGetDataText)
    Q_PROPERTY(TStyleEvent OnGetContentStyle MEMBER OnGetContentStyle)
    Q_PROPERTY(TDrawCellEvent OnCustomDrawCell MEMBER OnCustomDrawCell)
    Q_PROPERTY(bool Ctl3D MEMBER Ctl3D)
    Q_PROPERTY(bool ParentCtl3D MEMBER ParentCtl3D)
    Q_PROPERTY(TCustomGrid::TGridOptions Options MEMBER Options)
    Q_PROPERTY(TCustomGrid::TScrollStyle ScrollBars MEMBER ScrollBars)
    Q_PROPERTY(TColor OddRowColor MEMBER OddRowColor)
    Q_PROPERTY(TColor TitleColor MEMBER TitleColor)
    Q_PROPERTY(TMovedEvent OnRowMoved MEMBER OnRowMoved)

public:
    using TTextEvent = TcxGridColumn::TTextEvent;
    using TStyleEvent = TcxGridTableView::TStyleEvent;
    using TDrawCellEvent = TcxGridTableView::TDrawCellEvent;
    using TMovedEvent = Event<TObject*, int, int>;

    explicit TStrGrid2(TComponent* owner = nullptr);
    ~TStrGrid2() override;

    TcxGridTableView* DataView() const { return View(); }
    TcxGridTableView* DetailDataView() const { return DetailView(); }  // null until a derived grid adds it
    TcxGridTableView& ViewOfLevel(int level) const { return level == 1 && DetailView() ? *DetailView() : *View(); }

    // --- Cells: columns in the order shown, records in the order in which they were added ---
    int RowCount() const { return View()->RecordCount(); }
    void SetRowCount(int) {}  // without effect: writing a cell creates its row
    int ColCount() const { return View()->ColumnCount(); }
    void SetColCount(int count);              // adds one column when there are fewer
    QString Cells(int ACol, int ARow) const;  // empty for a cell that doesn't exist
    virtual void SetCells(int ACol, int ARow, const QString& Value);
    // The same, but `ARow` counts the rows as they are shown, filtered and sorted.
    QString FilteredCells(int ACol, int ARow) const { return Cells(ACol, View()->RecordAt(ARow)); }
    virtual void SetFilteredCells(int ACol, int ARow, const QString& Value);
    TRowsManager Rows(int Index) { return TRowsManager(Index, *this); }
    int LastCol = 0;  // column into which Rows().Add() writes next
    void ClearAllLines() { View()->ClearRecords(); }
    bool IsGridLoaded() const { return ColCount() > 0; }
    void InitGrid2();  // clears the grid and shows StrColumns in the user's layout

    int Row() const { return View()->FocusedRecord(); }
    void SetRow(int row) { View()->FocusRecord(row); }
    int Col() const;
    void SetCol(int col) { View()->FocusRecord(Row(), col); }
    int LeftCol() const { return View()->LeftColumn(); }
    void SetLeftCol(int col) { View()->SetLeftColumn(col); }
    void SelectAndFocusCell(int R, int C);
    int SelectedRecord() const { return View()->FirstSelected(); }  // -1 for none

    // --- Columns ---
    TStrColumns2* StrColumns() const { return columns_.get(); }
    void SetStrColumns(TStrColumns2* columns) { columns_->Assign(columns); }
    TStrColumn2* Cols(int Index) const;  // with the current title of its column
    void SetCols(int Index, TStrColumn2* Value) { columns_->SetStrColumn(Index, Value); }
    // Adds a column at the end of the view for a definition that was added to StrColumns.
    void AddNewCol(TStrColumn2& definition);
    int FixedCols() const { return fixedCols_; }
    void SetFixedCols(int count) { fixedCols_ = std::clamp(count, 0, 1); }
    void SetFixedColWidth(int TextWidth);
    int ColWidths(int index) const;
    void SetColWidths(int index, int width);  // 0 or less hides the column
    int RowHeights(int) const { return DefaultRowHeight; }
    void RefreshColumnsZDSValues() { RefreshNumberFormats(*this, *columns_); }
    // Applies a security rule of the form. `column` is the column's index in the view.
    void ApplyColumnRule(int column, bool enabled, bool visible);
    bool CustomColumnsEnabled() const;
    void SetCustomColumnsEnabled(bool enabled) { customColumnsEnabled_ = enabled; }
    virtual void ApplyBestFitColumns(bool AfullData);

    // --- Check boxes ---
    void CheckAllValue(bool Value, int CheckBoxColItemIndex);  // only in the rows that the filter shows
    void CheckRowValue(bool Value, int CheckBoxColItemIndex, int row);
    struct TCheckedValue {
        QString Text;
        int Record = -1;
    };
    // The values of one column in the records whose check box is set, quoted for SQL if wanted. Reads the main view
    // when `aview` is null.
    std::vector<TCheckedValue> GetCheckedValueList(int ACheckBoxColIndex, int AValueColIndex, bool WithQuated,
                                                   const TcxGridTableView* aview = nullptr) const;

    // --- Search in a column ---
    TZelEdit* ZelEdit() const { return searchEdit_.get(); }
    TNotifyEvent& OnZelEditExit() const;
    bool ShowZelEdit(int MouseX);
    void OnDefaultZelEditExit(TObject* sender);

    // --- Commands of the popup menu ---
    void SaveLayoutGrid();
    void LoadLayoutGrid();
    void DeleteLayoutGrid();
    using TcxGrid::SetLayout;
    void SetLayout(TObject* Sender);  // saves or deletes the layout, by the menu item's tag
    QString LayoutRegName() const;
    QString LayoutInfoRegName() const;  // name for settings that derived grids keep beside the layout
    virtual void SendIt(TObject* Sender);
    virtual QString ExportToFile(const QString& AfileName);  // returns the file's name; empty when it fails
    virtual void SetGrouping(TObject* Sender);
    void ToggleFilterRow(TObject* Sender);
    virtual void SetSkin(const QString& ASkinName);
    void DoLoadLanguages();
    TMenuItem* MenuItem() const { return sendItem_.data(); }
    TMenuItem* MenuGridProperty() const { return groupingItem_.data(); }

    bool FixedColEnable = false;  // shows the narrow column at the side
    bool AutoBestFitAllColumns = true;
    bool AutoBestAlreadyDone = false;
    bool GonderEnable = true;
    bool SaveLayoutEnable = true;
    int DefaultColWidth = 60;
    const QMetaObject* CustomDataType = nullptr;  // when set, the grid offers no menu and fits no widths
    bool Indicator() const { return indicator_; }
    void SetIndicator(bool shown);
    TCellStyle* CellStyle() { return &cellStyle_; }
    // Forms disable the grid with their entry controls, but it can still be read and scrolled.
    bool Enabled() const { return enabled_; }
    void SetEnabled(bool enabled) { enabled_ = enabled; }

    // These properties don't change what the grid shows or does.
    QString Text() const { return {}; }
    int DefaultRowHeight = 14;
    bool Ctl3D = true;
    bool ParentCtl3D = true;
    TCustomGrid::TGridOptions Options =
        TCustomGrid::goFixedVertLine | TCustomGrid::goFixedHorzLine | TCustomGrid::goVertLine | TCustomGrid::goHorzLine;
    TCustomGrid::TScrollStyle ScrollBars = TCustomGrid::ssBoth;
    TColor OddRowColor = clBtnFace;
    TColor TitleColor = clBtnFace;
    TMovedEvent OnRowMoved;

    TNotifyEvent OnFilter, OnSelectionChanged, OnBeforeExport;
    TTextEvent OnGetDisplayText, OnGetDataText;
    TStyleEvent OnGetContentStyle;
    TDrawCellEvent OnCustomDrawCell;

    void WndProc(TMessage& message) override;
    std::vector<ListProperty> ListProperties() const override;
    bool SetListProperty(QStringView name, const std::vector<Variant>& values) override;

protected:
    virtual void CheckBoxChange(TcxGridColumn*, int /*record*/) {}
    virtual void CheckBoxEditValueChanged(TcxGridColumn*, int /*record*/) {}
    virtual void ViewKeyDown(quint16& key, TShiftState shift) { TcxGrid::KeyDown(key, shift); }
    virtual void ViewKeyPress(QChar& key);
    virtual void FilterChanged() { OnFilter(this); }
    virtual void ViewSelectionChanged() { OnSelectionChanged(this); }
    virtual void ViewDblClick();
    virtual void ViewMouseDown(TMouseButton button, TShiftState shift, int x, int y);
    virtual void ContextPopup();
    virtual void ViewGetDisplayText(TcxGridColumn* column, int record, QString& text);
    virtual void ViewGetDataText(TcxGridColumn* column, int record, QString& text);
    virtual void ViewCustomDrawCell(TObject* view, TCanvas& canvas, const QRect& place, int record,
                                    TcxGridColumn* column, bool& done);
    virtual void ViewGetContentStyle(TObject* view, int record, TcxGridColumn* column, TcxStyle& style);
    virtual void PreparePopupMenu(TPopupMenu&) {}
    virtual void AfterSaveLayout() {}
    virtual void AfterLoadLayout() {}
    virtual void AfterDeleteLayout() {}

    void SetViewDefaults(TcxGridTableView& view);  // also called for the view that AddDetailView returns
    // Creates the records and columns that are missing up to this cell. A row of -1 creates only columns.
    void EnsureCell(int ARow, int ACol, TStrColumn2* Column, int Level = 0);
    void SetTypedCell(int ACol, int ARow, TFieldType FieldType, const QString& Text);
    static TFieldType ValueTypeOfFieldType(TFieldType type);
    QString KeyFieldNamesOfColumns() const;
    void RefreshOrderIndexes();
    QString LayoutName(const QString& prefix) const;

    void Loaded() override;
    bool HandleWidgetEvent(QEvent& event) override;
    void KeyDown(quint16& key, TShiftState shift) override { ViewKeyDown(key, shift); }
    void KeyPress(QChar& key) override { ViewKeyPress(key); }
    void MouseDown(TMouseButton button, TShiftState shift, int x, int y) override {
        ViewMouseDown(button, shift, x, y);
    }
    void DblClick() override { ViewDblClick(); }

private:
    void AddColumn(TcxGridTableView& view, TStrColumn2* definition);
    void MakeCheckBox(TcxGridColumn& column);
    void MakeMargin(TcxGridColumn& column);
    void BuildPopupItems();
    void FillOwnMenu();
    std::vector<TMenuItem*> MenuItems() const;

    std::unique_ptr<TStrColumns2> columns_;
    std::unique_ptr<TZelEdit> searchEdit_;
    std::unique_ptr<TPopupMenu> ownMenu_;
    QPointer<TMenuItem> sendItem_, groupingItem_, layoutItem_, fitItem_, filterRowItem_;
    TCellStyle cellStyle_;
    int fixedCols_ = 1;
    int fixedColWidth_ = 16;
    bool indicator_ = true;
    bool enabled_ = true;
    mutable bool customColumnsEnabled_ = true;
};
