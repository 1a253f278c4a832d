/*
 * Holds the settings of a grid column and converts between its values and their texts. Most
 * setters store a setting and tell the view, which also answers for the column's position and
 * group index. TextOf turns a value into the text to show, and ValueOfText turns a typed text into
 * a value, guided by the editor and the value type. The column keeps a reference to its view and
 * detaches itself in its destructor, so the view must still exist then.
 */
#include "platform/grids/cx_grid_column.h"

#include <QRegularExpression>
#include <cmath>

#include "platform/grids/cx_grid_table_view.h"
#include "platform/grids/cx_texts.h"
#include "platform/runtime/exceptions.h"
#include "platform/runtime/number_text.h"

namespace {

QString DateText(TDateTime date, bool isTime) {
    if (date <= EmptyDate) return {};
    // The fraction is the time of day: 45000 is written as a date alone, 45000.5 as date and time.
    // With isTime only the time is written, even at midnight.
    const bool hasTime = date != std::trunc(date);
    if (!isTime && !hasTime) return DateToText(date);
    const QString time = FormatDateTime(ProcessFormat().shortTimeFormat, date);
    return isTime || std::trunc(date) == 0 ? time : DateToText(date) + u' ' + time;
}

// Returns the number of decimals if the mask only groups thousands and sets the decimals, as "#,###,0.00" does.
std::optional<int> DecimalsOfAmountMask(const QString& mask) {
    // The part after ";" must repeat the first one behind a minus sign. So ",0.00;-,0.00" gives 2
    // decimals and "#,##0" gives 0, while a mask with a different negative part gives nothing and
    // is left to FormatFloat.
    static const QRegularExpression amount(uR"(^(#*,[#,]*0(?:\.(0+))?)(?:;-\1)?$)"_s);
    const QRegularExpressionMatch match = amount.match(mask);
    return match.hasMatch() ? std::optional(int(match.capturedLength(2))) : std::nullopt;
}

double RequireValue(std::optional<double> value, const QString& text) {
    if (!value) throw EConvertError(u"%1: %2"_s.arg(CxText(u"Invalid value"_s), text));
    return *value;
}

}  // namespace

TcxGridColumn::TcxGridColumn(TcxGridTableView& view) : TComponent(&view), view_(view) {}
TcxGridColumn::~TcxGridColumn() { view_.DetachColumn(*this); }

int TcxGridColumn::Index() const { return view_.IndexOf(this); }
void TcxGridColumn::SetIndex(int index) { view_.MoveColumn(*this, index); }

void TcxGridColumn::SetCaption(const QString& caption) {
    // std::exchange stores the new value and returns the old one, so the view is told only of real
    // changes. The setters below work the same way.
    if (std::exchange(caption_, caption) != caption) view_.ColumnChanged(*this);
}
void TcxGridColumn::SetVisible(bool visible) {
    if (std::exchange(visible_, visible) != visible) view_.ColumnChanged(*this);
}
void TcxGridColumn::SetWidth(int width) {
    // The check comes first, so a width of zero or less leaves the old one in place.
    if (width > 0 && std::exchange(width_, width) != width) view_.ColumnChanged(*this);
}
void TcxGridColumn::SetAlignment(TControl::TAlignment alignment) {
    if (std::exchange(alignment_, alignment) != alignment) view_.ColumnChanged(*this);
}
void TcxGridColumn::SetEditor(TEditor editor) {
    // A format that is already set is kept. The default is set before the view is told, so the
    // view finds it in place.
    if (editor == edCurrency && DisplayFormat.isEmpty()) DisplayFormat = u",0.00;-,0.00"_s;
    if (std::exchange(editor_, editor) != editor) view_.ColumnChanged(*this);
}

void TcxGridColumn::SetFieldName(const QString& name) {
    fieldName_ = name;
    view_.BindColumn(*this);
}

// --- Values and texts ---

bool TcxGridColumn::IsChecked(const Variant& value) {
    try {
        // Nothing and empty text count as unchecked without a conversion, and so does a value
        // whose conversion fails.
        return !value.IsNothing() && !(value.IsText() && value.Text().isEmpty()) && value.ToBool();
    } catch (const Exception&) {
        return false;
    }
}

QString TcxGridColumn::TextOf(const Variant& value) const {
    if (editor_ == edCheckBox) return IsChecked(value) ? CheckedText : UncheckedText;
    // Values are compared by their texts, so a number 1 also finds an item whose value is the text
    // "1". The first match wins.
    for (const TItem& item : Items)
        if (item.Value.ToText() == value.ToText()) return item.Description;
    if (value.IsText()) return value.Text();
    if (value.VarType() == Variant::Type::Date) return DateText(value.Number(), editor_ == edTime);
    if (value.IsNumber() && !DisplayFormat.isEmpty()) return NumberText(value.ToDouble());
    return value.ToText();
}

// While the user types a filter, this runs for every record at each key. So the mask is parsed only when it changes.
QString TcxGridColumn::NumberText(double value) const {
    // TextOf calls this only with a mask that isn't empty, so the empty parsedFormat_ of a new
    // column never passes for a parsed one.
    if (parsedFormat_ != DisplayFormat) amountDecimals_ = DecimalsOfAmountMask(parsedFormat_ = DisplayFormat);
    return amountDecimals_ ? FloatToFixedText(value, *amountDecimals_, true) : FormatFloat(DisplayFormat, value);
}

Variant TcxGridColumn::ValueOfText(const QString& text) const {
    const QString typed = text.trimmed();
    const bool isDate = editor_ == edDate || editor_ == edTime || ValueType == ftDateTime;
    const bool isNumber = editor_ == edCalculator || editor_ == edCurrency || editor_ == edSpin ||
                          editor_ == edFloatSpin || IsNumberType(ValueType);
    // Other columns keep the text as typed, including spaces at its ends. For dates and numbers an
    // empty text becomes Null instead of an error.
    if (!isDate && !isNumber) return text;
    if (typed.isEmpty()) return Variant::Null();
    if (isDate) return Variant::Date(RequireValue(editor_ == edTime ? ParseTime(typed) : ParseDate(typed), typed));
    return RequireValue(ParseFloat(QString(typed).remove(ProcessFormat().thousandSeparator)), typed);
}

// --- Order, filter and summary ---

void TcxGridColumn::SetSortOrder(TSortOrder order) {
    if (std::exchange(sortOrder_, order) != order) view_.SortingChanged(*this);
}

int TcxGridColumn::GroupIndex() const { return view_.GroupIndexOf(*this); }
void TcxGridColumn::SetGroupIndex(int index) { view_.SetGroupIndexOf(*this, index); }

void TcxGridColumn::SetFilter(const TcxColumnFilter& filter) {
    if (filter == filter_) return;
    filter_ = filter;
    view_.FilterChanged();
}

void TcxGridColumn::SetFilterText(const QString& text) {
    // Starts from a copy, so that ticked values and conditions stay when only the typed text
    // changes.
    TcxColumnFilter filter = filter_;
    filter.Text = text;
    SetFilter(filter);
}

void TcxGridColumn::SetSummaryKind(TSummaryKind kind) {
    if (std::exchange(summaryKind_, kind) != kind) view_.FootersChanged();
}

QString TcxGridColumn::TextOfSummary(const Variant& value) const {
    if (value.IsNothing()) return {};
    if (value.IsNumber() && !SummaryFormat.isEmpty()) return FormatFloat(SummaryFormat, value.ToDouble());
    // A count is not a value of the column: with two decimals in DisplayFormat, TextOf would write
    // 3 records as an amount, and in a check box column as CheckedText or UncheckedText.
    return summaryKind_ == skCount ? value.ToText() : TextOf(value);
}

#include "moc_cx_grid_column.cpp"
