#pragma once

#include <QPointer>

#include "platform/controls/control.h"
#include "platform/data/field_type.h"
#include "platform/grids/cx_filter.h"

class TcxGridTableView;

// How a cell looks where it differs from the others.
struct TcxStyle {
    TColor Color = clNone;
    TColor TextColor = clNone;
    bool Bold = false;
    TFont* Font = nullptr;  // follows the grid's in all that was not set
};

// A column of a grid's view.
class TcxGridColumn : public TComponent {
    Q_OBJECT
    Q_PROPERTY(QString Caption READ Caption WRITE SetCaption)
    Q_PROPERTY(bool Visible READ Visible WRITE SetVisible)
    Q_PROPERTY(bool VisibleForCustomization MEMBER VisibleForCustomization)
    Q_PROPERTY(int Width READ Width WRITE SetWidth)
    Q_PROPERTY(TSortOrder SortOrder READ SortOrder WRITE SetSortOrder)
    Q_PROPERTY(int GroupIndex READ GroupIndex WRITE SetGroupIndex)
    Q_PROPERTY(QString FieldName READ FieldName WRITE SetFieldName)
    Q_PROPERTY(TControl::TAlignment Alignment READ Alignment WRITE SetAlignment)
    Q_PROPERTY(TEditor Editor READ Editor WRITE SetEditor)
    Q_PROPERTY(QString DisplayFormat MEMBER DisplayFormat)
    Q_PROPERTY(TSummaryKind SummaryKind READ SummaryKind WRITE SetSummaryKind)
    Q_PROPERTY(QString SummaryFormat MEMBER SummaryFormat)
    Q_PROPERTY(bool Editing MEMBER Editing)
    Q_PROPERTY(bool Sorting MEMBER Sorting)
    Q_PROPERTY(bool Filtering MEMBER Filtering)
    Q_PROPERTY(bool Moving MEMBER Moving)

public:
    enum TSortOrder { soNone, soAscending, soDescending };
    Q_ENUM(TSortOrder)
    enum TEditor {
        edText,
        edCalculator,
        edCheckBox,
        edButton,
        edDate,
        edTime,
        edSpin,
        edFloatSpin,
        edCurrency,
        edComboBox,
        edHyperLink,
    };
    Q_ENUM(TEditor)
    enum TSummaryKind { skNone, skSum, skMin, skMax, skCount, skAverage };
    Q_ENUM(TSummaryKind)
    struct TItem {
        Variant Value;
        QString Description;
    };
    using TTextEvent = Event<TcxGridColumn*, int /*record*/, QString&>;
    using TRecordEvent = Event<TcxGridColumn*, int /*record*/>;

    explicit TcxGridColumn(TcxGridTableView& view);
    ~TcxGridColumn() override;

    TcxGridTableView& View() const { return view_; }
    int Index() const;  // the place in which it is shown, hidden ones counted
    void SetIndex(int index);
    const QString& Caption() const { return caption_; }
    void SetCaption(const QString& caption);
    bool Visible() const { return visible_; }
    void SetVisible(bool visible);
    // Without it neither the user nor a stored layout shows, hides, groups or filters the column.
    bool VisibleForCustomization = true;
    bool IsMargin = false;                // only room beside the others: never fitted, never written to a file
    int Width() const { return width_; }  // also while it is hidden
    void SetWidth(int width);
    bool AutoSizable = true;  // when all columns are fitted to their texts
    TControl::TAlignment Alignment() const { return alignment_; }
    void SetAlignment(TControl::TAlignment alignment);
    TcxStyle Style;

    // What the values are; ftUnknown takes all. Values that are there already stay as they are.
    TFieldType ValueType = ftUnknown;
    // Of the rows that the view is bound to. A column without one has values of its own.
    const QString& FieldName() const { return fieldName_; }
    void SetFieldName(const QString& name);

    TEditor Editor() const { return editor_; }
    void SetEditor(TEditor editor);
    bool Editing = false;
    QString DisplayFormat;     // of numbers: "#,###,0.00"
    QString ButtonCaption;     // without one a button shows the text of its cell
    std::vector<TItem> Items;  // of a combo box
    // What a check box is called in lists and files.
    QString CheckedText = u"True"_s;
    QString UncheckedText = u"False"_s;
    // How a value reads in this column.
    QString TextOf(const Variant& value) const;
    // The value that the user means by a text. Raises EConvertError.
    Variant ValueOfText(const QString& text) const;
    static bool IsChecked(const Variant& value);

    // A sorted column comes behind those that are sorted already. -1 leaves the column out of the groups.
    TSortOrder SortOrder() const { return sortOrder_; }
    void SetSortOrder(TSortOrder order);
    int GroupIndex() const;
    void SetGroupIndex(int index);
    const TcxColumnFilter& Filter() const { return filter_; }
    void SetFilter(const TcxColumnFilter& filter);
    const QString& FilterText() const { return filter_.Text; }
    void SetFilterText(const QString& text);
    bool Sorting = true;  // by the user, and so on
    bool Filtering = true;
    bool Moving = true;

    // What stands under the column in the footer of the view and in those of its groups.
    TSummaryKind SummaryKind() const { return summaryKind_; }
    void SetSummaryKind(TSummaryKind kind);
    QString SummaryFormat;  // without one, as the column's values
    QString TextOfSummary(const Variant& value) const;

    QPointer<TObject> TagObject;  // whatever the grid's owner hangs on it

    // May change the text of a cell: as it is shown, and as it is searched and written to files.
    TTextEvent OnGetDisplayText;
    TTextEvent OnGetDataText;
    TRecordEvent OnEditValueChanged;  // by the user
    TRecordEvent OnButtonClick;       // or its link

private:
    friend class CxGridWidget;
    friend class TcxGridTableView;

    QString NumberText(double value) const;

    TcxGridTableView& view_;
    QString caption_;
    QString fieldName_;
    TcxColumnFilter filter_;
    TControl::TAlignment alignment_ = TControl::taLeftJustify;
    TEditor editor_ = edText;
    TSortOrder sortOrder_ = soNone;
    TSummaryKind summaryKind_ = skNone;
    bool visible_ = true;
    mutable QString parsedFormat_;  // the display format that the next was read from
    mutable std::optional<int> amountDecimals_;
    int width_ = 100;
    int section_ = 0;  // of the widget, whatever its place
    int slot_ = 0;     // in the records
};
