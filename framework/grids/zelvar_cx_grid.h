#pragma once

#include "framework/foundation/session_types.h"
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
};

class TZelvarCxGridColumn : public TcxGridColumn {
    Q_OBJECT

public:
    using TcxGridColumn::TcxGridColumn;

    TZelvarCxColumnOptions ZelvarOptions;
};

// The component grid with the cells and rows of a string grid. Its columns are TZelvarCxGridColumn.
class TZelvarCxGridBase : public TcxGrid {
    Q_OBJECT

public:
    explicit TZelvarCxGridBase(TComponent* owner = nullptr);

    TZelvarCxGridColumn* CreateColumn();
    TZelvarCxGridColumn* GetColumn(int index) const;  // raises EListError

    // Rows are read as they are seen, filtered and grouped, and written as records.
    int GetRowCount() const { return View()->RowCount(); }
    void SetRowCount(int count);
    Variant GetCells(int ACol, int ARow) const;               // 0 in the row of a group; raises EListError
    void SetCells(int ACol, int ARow, const Variant& value);  // adds the records that are missing; raises

    void DeleteRow(int ARowIndex) { View()->DeleteRecord(ARowIndex); }
    void SelectRow(int ARowIndex);  // takes the filter away, so that it can be seen
    virtual void DeSelectRow(int ARowIndex);
};

// For grids that fill themselves: they override what this one leaves empty.
class TZelvarCxGrid : public TZelvarCxGridBase {
    Q_OBJECT
    Q_PROPERTY(QString SQLText READ SQLText WRITE SetSQLText)

public:
    explicit TZelvarCxGrid(TComponent* owner = nullptr) : TZelvarCxGridBase(owner) {}

    const QString& SQLText() const { return FSQLText; }
    virtual void SetSQLText(const QString& text) { FSQLText = text; }
    void Refresh() { DoRefresh(); }
    virtual TStrings* SelectedIndexList() { return &selectedIndexes_; }
    virtual TStrings* CheckedIndexList() { return &checkedIndexes_; }
    virtual QString FilterText() const { return {}; }

protected:
    virtual void DoRefresh() {}

private:
    QString FSQLText;
    TStringList selectedIndexes_;
    TStringList checkedIndexes_;
};
