#pragma once

#include <QPointer>

#include "platform/controls/control.h"
#include "platform/data/field_type.h"

class TcxGridTableView;

// A column of a grid's view.
class TcxGridColumn : public TComponent {
    Q_OBJECT
    Q_PROPERTY(QString Caption READ Caption WRITE SetCaption)
    Q_PROPERTY(bool Visible READ Visible WRITE SetVisible)
    Q_PROPERTY(int Width READ Width WRITE SetWidth)
    Q_PROPERTY(TSortOrder SortOrder READ SortOrder WRITE SetSortOrder)
    Q_PROPERTY(int GroupIndex READ GroupIndex WRITE SetGroupIndex)
    Q_PROPERTY(QString FieldName READ FieldName WRITE SetFieldName)
    Q_PROPERTY(TControl::TAlignment Alignment READ Alignment WRITE SetAlignment)
    Q_PROPERTY(TEditor Editor READ Editor WRITE SetEditor)
    Q_PROPERTY(QString DisplayFormat MEMBER DisplayFormat)
    Q_PROPERTY(bool Editing MEMBER Editing)
    Q_PROPERTY(bool Sorting MEMBER Sorting)
    Q_PROPERTY(bool Filtering MEMBER Filtering)
    Q_PROPERTY(bool Moving MEMBER Moving)

public:
    enum TSortOrder { soNone, soAscending, soDescending };
    Q_ENUM(TSortOrder)
    enum TEditor { edText, edCalculator, edCheckBox, edButton };
    Q_ENUM(TEditor)
    using TTextEvent = Event<TcxGridColumn*, int /*record*/, QString&>;

    explicit TcxGridColumn(TcxGridTableView& view);
    ~TcxGridColumn() override;

    TcxGridTableView& View() const { return view_; }
    int Index() const;  // the place in which it is shown, hidden ones counted
    void SetIndex(int index);
    const QString& Caption() const { return caption_; }
    void SetCaption(const QString& caption);
    bool Visible() const { return visible_; }
    void SetVisible(bool visible);
    int Width() const;
    void SetWidth(int width);
    TControl::TAlignment Alignment() const { return alignment_; }
    void SetAlignment(TControl::TAlignment alignment);

    // What the values are; ftUnknown takes all. Values that are there already stay as they are.
    TFieldType ValueType = ftUnknown;
    // Of the rows that the view is bound to. A column without one has values of its own.
    const QString& FieldName() const { return fieldName_; }
    void SetFieldName(const QString& name);
    TEditor Editor() const { return editor_; }
    void SetEditor(TEditor editor);
    QString DisplayFormat;  // of numbers: "#,###,0.00"
    bool Editing = false;

    // A sorted column comes behind those that are sorted already. -1 leaves the column out of the groups.
    TSortOrder SortOrder() const { return sortOrder_; }
    void SetSortOrder(TSortOrder order);
    int GroupIndex() const;
    void SetGroupIndex(int index);
    // In the filter row: only records that have it somewhere in this column are shown.
    const QString& FilterText() const { return filterText_; }
    void SetFilterText(const QString& text);
    bool Sorting = true;  // by the user, and so on
    bool Filtering = true;
    bool Moving = true;

    QPointer<TObject> TagObject;  // whatever the grid's owner hangs on it

    // May change the text of a cell: as it is shown, and as it is searched and written to files.
    TTextEvent OnGetDisplayText;
    TTextEvent OnGetDataText;

private:
    friend class TcxGridTableView;

    TcxGridTableView& view_;
    QString caption_;
    QString fieldName_;
    QString filterText_;
    TControl::TAlignment alignment_ = TControl::taLeftJustify;
    TEditor editor_ = edText;
    TSortOrder sortOrder_ = soNone;
    bool visible_ = true;
    int section_ = 0;  // of the widget, whatever its place
    int slot_ = 0;     // in the records
};
