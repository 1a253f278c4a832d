#pragma once

#include "framework/foundation/session_types.h"
#include "framework/grids/bound_view.h"
#include "platform/grids/cx_grid.h"
#include "platform/runtime/string_list.h"

// Options of a column that the framework adds to those of TcxGridColumn.
struct TZelvarCxColumnOptions {
    enum TZelvar_GridColumType {
        CtypeNone,
        CtypeString,
        CtypeInt,
        CtypeDouble,
        CtypeDate,
        CtypeBoolean,
        CtypeImage,
        CtypeDropDown,
        CtypeButtonEdit,
        CtypeButton,
    };

    QString DataFieldName;  // field to show from the row of a query
    QString DataPropName;   // property to show from an object in a list
    TZelvar_GridColumType GridColumnType = CtypeNone;
    TZDSType ZDSType = zdstNone;
    bool EnableEditing = false;
    bool ZDSTypeCustom = false;  // uses the decimals in ZDSVal, not the user's
    TZDSVal ZDSVal{};
    std::array<QString, 2> BoolToStr{u"H"_s, u"E"_s};  // a query's values for no and yes
    QPointer<TWinControl> Control;                     // gets the value of the row that is double-clicked
    int DataPropListIndex = -1;                        // line to show when the property is a list of texts
};

class TZelvarCxGridColumn : public TcxGridColumn {
    Q_OBJECT

public:
    using TOnSetControlValues = Event<TObject*, TWinControl*, const Variant&>;
    using TcxGridColumn::TcxGridColumn;

    TZelvarCxColumnOptions ZelvarOptions;
    TOnSetControlValues OnSetControlValues;  // writes the value into a control that is not an edit
};

// A TcxGrid whose cells and rows are used like those of a string grid. Its columns are TZelvarCxGridColumn. Its menu
// exports, groups and filters the rows and saves the user's layout.
class TZelvarCxGridBase : public TcxGrid {
    Q_OBJECT
    Q_PROPERTY(bool LayoutFromRegistry MEMBER LayoutFromRegistry)

public:
    explicit TZelvarCxGridBase(TComponent* owner = nullptr);

    TZelvarCxGridColumn* CreateColumn();
    // Adds a column with the editor, value type and number format that the options ask for.
    TZelvarCxGridColumn* AddColumn(const QString& caption, const TZelvarCxColumnOptions& options, int width = 0);
    TZelvarCxGridColumn* GetColumn(int index) const;  // raises EListError
    void ApplyZelvarOptions();                        // call it after changing a column's options
    void ApplyBestFit() { View()->ApplyBestFit(); }

    // Rows are read in the order shown, filtered and grouped, but written by their record number.
    int GetRowCount() const { return View()->RowCount(); }
    void SetRowCount(int count);
    Variant GetCells(int ACol, int ARow) const;  // 0 in the row of a group; a wrong index raises EListError
    void SetCells(int ACol, int ARow, const Variant& value);  // adds missing records; raises if the value is unsuitable

    void DeleteRow(int ARowIndex) { View()->DeleteRecord(ARowIndex); }
    void SelectRow(int ARowIndex);  // clears the filter, so that the row is visible
    virtual void DeSelectRow(int ARowIndex);
    void SetCellValue(int ACol, int ARow, const Variant& value);  // `ARow` counts the rows as they are shown
    void CheckAll(int Acolumn, bool AValue);                      // only in the rows that the filter shows
    void ClearItems() { SetRowCount(0); }
    void CopyFocusedCellToClipboard() const;

    QString CreateExcelFile() const;  // returns a new file in the folder for temporary files
    void SendToExcel();

    bool LayoutFromRegistry = true;
    QString GetRegKey() const;
    void GenerateDefaultPopup();
    void DisableLayoutOptionsOnPopupMenu();
    void SaveLayoutGrid();
    void LoadLayoutGrid();  // call it when the columns exist; binding calls it by itself
    void DeleteLayoutGrid();

protected:
    void Loaded() override;
    void KeyDown(quint16& key, TShiftState shift) override;

private:
    void ApplyOptions(TZelvarCxGridColumn& column);
};

// Shows a list of objects or the rows of a query:
//   Liste->AddColumn(u"Adı"_s, {.DataPropName = u"Adi"_s});
//   Liste->ListView().BindToList(people_);
// A derived grid that loads its own rows overrides the virtual functions that are empty here.
class TZelvarCxGrid : public TZelvarCxGridBase {
    Q_OBJECT
    Q_PROPERTY(QString SQLText READ SQLText WRITE SetSQLText)

public:
    explicit TZelvarCxGrid(TComponent* owner = nullptr) : TZelvarCxGridBase(owner) {}

    // A grid has only one of these two views: the one that was requested last.
    TZelvarCxGridListView& ListView() { return GetOrCreateBoundView<TZelvarCxGridListView>(); }
    TZelvarCxGridXQueryView& QueryView() { return GetOrCreateBoundView<TZelvarCxGridXQueryView>(); }
    TZelvarDataBoundedView* BoundView() const { return bound_.get(); }
    void DblClick() override;

    const QString& SQLText() const { return FSQLText; }
    virtual void SetSQLText(const QString& text) { FSQLText = text; }
    void Refresh() { DoRefresh(); }
    virtual TStrings* SelectedIndexList() { return &selectedIndexes_; }
    virtual TStrings* CheckedIndexList() { return &checkedIndexes_; }
    virtual QString FilterText() const { return {}; }

protected:
    virtual void DoRefresh() {}

private:
    friend class TZelvarDataBoundedView;

    template <class Kind>
    Kind& GetOrCreateBoundView() {
        if (!qobject_cast<Kind*>(bound_.get())) {
            View()->SetCustomDataSource(nullptr);
            bound_ = std::make_unique<Kind>(*this);
        }
        return static_cast<Kind&>(*bound_);
    }
    void LoadLayoutOnce();

    std::unique_ptr<TZelvarDataBoundedView> bound_;
    bool layoutLoaded_ = false;
    QString FSQLText;
    TStringList selectedIndexes_;
    TStringList checkedIndexes_;
};
