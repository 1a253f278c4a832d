#pragma once

#include <QHash>

#include "platform/grids/cx_data_source.h"
#include "platform/runtime/object.h"

class TDataSet;
class TZelvarCxGrid;
class TZelvarCxGridColumn;

// Shows objects as the records of a grid, which owns it: see TZelvarCxGrid::ListView and QueryView.
class TZelvarDataBoundedView : public TObject, private TcxCustomDataSource {
    Q_OBJECT

public:
    using TOnZelCxGridListDataDelete = Event<TObject* /*row*/, bool& /*goes*/>;

    explicit TZelvarDataBoundedView(TZelvarCxGrid& grid) : grid_(grid) {}

    int SelectedIndex() const;  // -1 for none
    TObject* SelectedItem() const { return GetItem(SelectedIndex()); }
    TObject* GetItem(int AnIndex) const;  // null outside the list
    void ApplyChanges();                  // after the list or its objects were changed by code
    void InsertRow(TObject* AnObject);    // of the list's class, and as owned as the others
    void DeleteRow(int AnIndex);
    // The values of the selected row go to the controls that its columns name.
    void SelectionToControls();

    TOnZelCxGridListDataDelete OnDataDelete;
    TNotifyEvent OnAfterBind;  // of a query

protected:
    template <class Pointer>
    void Bind(std::vector<Pointer>& list) {
        using Row = typename std::pointer_traits<Pointer>::element_type;
        rows_ = {.count = [&list] { return int(list.size()); },
                 .at = [&list](int index) -> TObject* { return std::to_address(list[size_t(index)]); },
                 .add = [&list](TObject* row) { list.emplace_back(&dynamic_cast<Row&>(*row)); },
                 .remove = [&list](int index) { list.erase(list.begin() + index); }};
        Show();
    }
    virtual Variant GetItemValue(const TObject& row, const TZelvarCxGridColumn& column) const = 0;
    virtual void SetItemValue(TObject& row, const TZelvarCxGridColumn& column, const Variant& value) = 0;
    virtual Variant ValueForControl(const TObject& row, const TZelvarCxGridColumn& column) const {
        return GetItemValue(row, column);
    }

private:
    void Show();
    int GetRecordCount() const override { return rows_.count ? rows_.count() : 0; }
    Variant GetValue(int record, const TcxGridColumn& column) const override;
    void SetValue(int record, const TcxGridColumn& column, const Variant& value) override;
    void InsertRecord(int) override {}
    void DeleteRecord(int record) override;

    TZelvarCxGrid& grid_;
    struct {
        std::function<int()> count;
        std::function<TObject*(int)> at;
        std::function<void(TObject*)> add;
        std::function<void(int)> remove;
    } rows_;
};

// Each cell is the published property that its column names in DataPropName; edits are written back to it.
class TZelvarCxGridListView : public TZelvarDataBoundedView {
    Q_OBJECT

public:
    using TZelvarDataBoundedView::TZelvarDataBoundedView;

    // Of plain or owning pointers. The list stays the caller's and must be there as long as the grid is used.
    template <class Pointer>
    void BindToList(std::vector<Pointer>& Alist) {
        Bind(Alist);
    }

private:
    Variant GetItemValue(const TObject& row, const TZelvarCxGridColumn& column) const override;
    void SetItemValue(TObject& row, const TZelvarCxGridColumn& column, const Variant& value) override;
};

// One row of a query, by the exact names of its fields.
class TQueryData : public TObject {
    Q_OBJECT

public:
    Variant GetValueDef(const QString& AKeyname, const Variant& ADefaultValue) const;
    void SetValue(const QString& AKeyname, const Variant& AValue) { FValues.insert(AKeyname, AValue); }
    QString ToJson() const;

private:
    QHash<QString, Variant> FValues;
};

// Shows a copy of a query's rows, as TQueryData; columns name their fields in DataFieldName. Edits stay in the copy.
class TZelvarCxGridXQueryView : public TZelvarDataBoundedView {
    Q_OBJECT

public:
    using TZelvarDataBoundedView::TZelvarDataBoundedView;

    void BindToQuery(TDataSet& AQuery);

private:
    Variant GetItemValue(const TObject& row, const TZelvarCxGridColumn& column) const override;
    void SetItemValue(TObject& row, const TZelvarCxGridColumn& column, const Variant& value) override;
    Variant ValueForControl(const TObject& row, const TZelvarCxGridColumn& column) const override;

    std::vector<std::unique_ptr<TQueryData>> copies_;
};
