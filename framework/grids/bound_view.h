#pragma once

#include <QHash>

#include "platform/grids/cx_data_source.h"
#include "platform/runtime/object.h"

class TDataSet;
class TZelvarCxGrid;
class TZelvarCxGridColumn;

// Shows objects as the records of a grid. The grid owns this view: see TZelvarCxGrid::ListView and QueryView.
class TZelvarDataBoundedView : public TObject, private TcxCustomDataSource {
    Q_OBJECT

public:
    using TOnZelCxGridListDataDelete = Event<TObject* /*row*/, bool& /*mayDelete*/>;

    explicit TZelvarDataBoundedView(TZelvarCxGrid& grid) : grid_(grid) {}

    int SelectedIndex() const;  // -1 when no row is selected
    TObject* SelectedItem() const { return GetItem(SelectedIndex()); }
    TObject* GetItem(int AnIndex) const;  // null outside the list
    void ApplyChanges();                  // call it after code has changed the list or its objects
    void InsertRow(TObject* AnObject);    // must be of the list's class; a list of owning pointers takes ownership
    void DeleteRow(int AnIndex);
    // Writes the values of the selected row into the controls that its columns name in ZelvarOptions.
    void SelectionToControls();

    TOnZelCxGridListDataDelete OnDataDelete;
    TNotifyEvent OnAfterBind;  // raised after BindToQuery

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

// Each cell shows the property of its row's object that the column names in DataPropName. Edits are written back to it.
class TZelvarCxGridListView : public TZelvarDataBoundedView {
    Q_OBJECT

public:
    using TZelvarDataBoundedView::TZelvarDataBoundedView;

    // The list holds plain or owning pointers. The caller keeps it, and it must exist as long as the grid is used.
    template <class Pointer>
    void BindToList(std::vector<Pointer>& Alist) {
        Bind(Alist);
    }

private:
    Variant GetItemValue(const TObject& row, const TZelvarCxGridColumn& column) const override;
    void SetItemValue(TObject& row, const TZelvarCxGridColumn& column, const Variant& value) override;
};

// The values of one query row by field name. Names are case-sensitive.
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
