#pragma once

#include "framework/foundation/session_types.h"
#include "framework/grids/bound_view.h"
#include "platform/grids/cx_grid.h"
#include "platform/runtime/string_list.h"

// What the framework knows of a column beyond what its grid does.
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

    QString DataFieldName;  // in the row of a query
    QString DataPropName;   // of an object in a list
    TZelvar_GridColumType GridColumnType = CtypeNone;
    TZDSType ZDSType = zdstNone;
    bool EnableEditing = false;
    bool ZDSTypeCustom = false;  // the decimals are those of ZDSVal, not the user's
    TZDSVal ZDSVal{};
    std::array<QString, 2> BoolToStr{u"H"_s, u"E"_s};  // how a query says no and yes
    QPointer<TWinControl> Control;                     // gets the value of the row that is double-clicked
    int DataPropListIndex = -1;                        // the line of a property that is a list of texts
};

class TZelvarCxGridColumn : public TcxGridColumn {
    Q_OBJECT

public:
    using TOnSetControlValues = Event<TObject*, TWinControl*, const Variant&>;
    using TcxGridColumn::TcxGridColumn;

    TZelvarCxColumnOptions ZelvarOptions;
    TOnSetControlValues OnSetControlValues;  // for a control that is no edit
};

// The component grid with the cells and rows of a string grid. Its columns are TZelvarCxGridColumn.
// Its menu exports, groups, filters and keeps the user's layout.
class TZelvarCxGridBase : public TcxGrid {
    Q_OBJECT
    Q_PROPERTY(bool LayoutFromRegistry MEMBER LayoutFromRegistry)

public:
    explicit TZelvarCxGridBase(TComponent* owner = nullptr);

    TZelvarCxGridColumn* CreateColumn();
    // With the editor, value type and number format that the options ask for.
    TZelvarCxGridColumn* AddColumn(const QString& caption, const TZelvarCxColumnOptions& options, int width = 0);
    TZelvarCxGridColumn* GetColumn(int index) const;  // raises EListError
    void ApplyZelvarOptions();                        // after those of a column were changed
    void ApplyBestFit() { View()->ApplyBestFit(); }

    // Rows are read as they are seen, filtered and grouped, and written as records.
    int GetRowCount() const { return View()->RowCount(); }
    void SetRowCount(int count);
    Variant GetCells(int ACol, int ARow) const;               // 0 in the row of a group; raises EListError
    void SetCells(int ACol, int ARow, const Variant& value);  // adds the records that are missing; raises

    void DeleteRow(int ARowIndex) { View()->DeleteRecord(ARowIndex); }
    void SelectRow(int ARowIndex);  // takes the filter away, so that it can be seen
    virtual void DeSelectRow(int ARowIndex);
    void SetCellValue(int ACol, int ARow, const Variant& value);  // of a row as it is seen
    void CheckAll(int Acolumn, bool AValue);                      // in the rows that the filter leaves
    void ClearItems() { SetRowCount(0); }
    void CopyFocusedCellToClipboard() const;

    QString CreateExcelFile() const;  // in the folder for temporary files
    void SendToExcel();

    bool LayoutFromRegistry = true;
    QString GetRegKey() const;
    void GenerateDefaultPopup();
    void DisableLayoutOptionsOnPopupMenu();
    void SaveLayoutGrid();
    void LoadLayoutGrid();  // when the columns are there; binding does it by itself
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
// Grids that fill themselves override what this one leaves empty.
class TZelvarCxGrid : public TZelvarCxGridBase {
    Q_OBJECT
    Q_PROPERTY(QString SQLText READ SQLText WRITE SetSQLText)

public:
    explicit TZelvarCxGrid(TComponent* owner = nullptr) : TZelvarCxGridBase(owner) {}

    // A grid has one of the two: that which was asked for last.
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
