#pragma once

#include <QPointer>

#include "platform/controls/control.h"
#include "platform/data/field_type.h"
#include "platform/grids/cx_filter.h"

class TcxGridTableView;

// The look of a cell, where it differs from the other cells.
struct TcxStyle {
    TColor Color = clNone;
    TColor TextColor = clNone;
    bool Bold = false;
    TFont* Font = nullptr;  // whatever isn't set in it comes from the grid's font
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
    int Index() const;  // position among the view's columns, including hidden ones
    void SetIndex(int index);
    const QString& Caption() const { return caption_; }
    void SetCaption(const QString& caption);
    bool Visible() const { return visible_; }
    void SetVisible(bool visible);
    // If false, the user can't show or hide the column in the list of columns, and a stored layout can't show, hide,
    // group or filter it.
    bool VisibleForCustomization = true;
    bool IsMargin = false;                // only empty space: never fitted to its texts, never exported
    int Width() const { return width_; }  // also while it is hidden
    void SetWidth(int width);
    bool AutoSizable = true;  // whether ApplyBestFit fits it to its texts
    TControl::TAlignment Alignment() const { return alignment_; }
    void SetAlignment(TControl::TAlignment alignment);
    TcxStyle Style;

    // The type to which new values are converted; ftUnknown accepts all values. Existing values stay as they are.
    TFieldType ValueType = ftUnknown;
    // The field of the view's records that the column shows. A column without a field has its own values.
    const QString& FieldName() const { return fieldName_; }
    void SetFieldName(const QString& name);

    TEditor Editor() const { return editor_; }
    void SetEditor(TEditor editor);
    bool Editing = false;
    QString DisplayFormat;     // of numbers: "#,###,0.00"
    QString ButtonCaption;     // without one a button shows the text of its cell
    std::vector<TItem> Items;  // of a combo box
    // The texts of a checked and an unchecked box in lists and files.
    QString CheckedText = u"True"_s;
    QString UncheckedText = u"False"_s;
    // Returns the text that this column shows for a value.
    QString TextOf(const Variant& value) const;
    // Converts a text that the user has typed to a value. Raises EConvertError if that fails.
    Variant ValueOfText(const QString& text) const;
    static bool IsChecked(const Variant& value);

    // The view sorts by columns in the order in which their sorting was set. GroupIndex is -1 if the view isn't grouped
    // by the column.
    TSortOrder SortOrder() const { return sortOrder_; }
    void SetSortOrder(TSortOrder order);
    int GroupIndex() const;
    void SetGroupIndex(int index);
    const TcxColumnFilter& Filter() const { return filter_; }
    void SetFilter(const TcxColumnFilter& filter);
    const QString& FilterText() const { return filter_.Text; }
    void SetFilterText(const QString& text);
    bool Sorting = true;  // whether the user may sort by it; the next two likewise
    bool Filtering = true;
    bool Moving = true;

    // The summary of the column in the footer of the view and in the footers of its groups.
    TSummaryKind SummaryKind() const { return summaryKind_; }
    void SetSummaryKind(TSummaryKind kind);
    QString SummaryFormat;  // if empty, that of the column's values
    QString TextOfSummary(const Variant& value) const;

    QPointer<TObject> TagObject;  // any object that the grid's owner stores here

    // These may change the text of a cell: the first as it is shown, the second as it is filtered and exported.
    TTextEvent OnGetDisplayText;
    TTextEvent OnGetDataText;
    TRecordEvent OnEditValueChanged;  // by the user
    TRecordEvent OnButtonClick;       // also for a click on a link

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
    mutable QString parsedFormat_;  // the DisplayFormat that amountDecimals_ belongs to
    mutable std::optional<int> amountDecimals_;
    int width_ = 100;
    int section_ = 0;  // number in the widget, which stays when the column moves
    int slot_ = 0;     // position of its value in the records
};
