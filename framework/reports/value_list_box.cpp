/*
 * Reads the distinct values of a look-up column, shows them in a grid box with tick marks and
 * returns the ticked ones. Values are turned into text before they enter the box, so ticks and
 * results use that same text.
 */
#include "framework/reports/value_list_box.h"

#include "framework/data/sql.h"
#include "framework/forms/grid_box_params.h"
#include "framework/reports/selection_sql.h"

namespace {

QString TypedValueOf(TFieldType type, const TField& field) {
    return IsDayFieldType(type) ? DateToText(field.AsDateTime()) : field.AsString();
}

}  // namespace

std::optional<QStringList> PickValues(const TLookup& lookup, const TLookupColumn& column, const QStringList& ticked) {
    TZelGridBoxParams box(nullptr);
    // The condition is appended after AND, so an empty one is replaced by one that is true for all
    // rows.
    const Raw restriction{lookup.restriction.isEmpty() ? u"1=1"_s : lookup.restriction};
    const QString select = Sql(u"SELECT DISTINCT %1 FROM %2 WHERE %1 IS NOT NULL AND %3 ORDER BY %1", Raw{column.field},
                               Raw{lookup.table}, restriction);
    for (const TXQuery& row : Rows(select)) box.ListSource.push_back({TypedValueOf(column.type, *row.Field(0))});
    box.Caption = lookup.title;
    box.AddGridBoxColumn(
        {.Caption = column.caption, .FieldType = column.type, .FieldName = column.field, .Width = 300});
    box.ReturnField = column.field;
    box.SelectionField = true;
    box.MaxAllowedSelection = 1000;
    box.PreSelectedList = ticked;
    box.Width = 600;
    box.Height = 400;
    box.FormBorderStyle = TForm::bsSizeable;
    box.ApplyBestFit = box.DblClkOk = box.ColumnAutoWidth = false;
    if (!ShowGridBox(box) || box.ReturnValue != 1) return std::nullopt;
    return box.ResultValues();
}

// Only a number that ParseFloat can't read is taken to be grouped. If "." separates thousands and
// "1.234.567" is refused, it becomes "1234567". Texts that can be read, and values of other types,
// stay as they are.
QString TypedValueOf(TFieldType type, const QString& shown) {
    const bool isGrouped = IsNumberType(type) && !ParseFloat(shown);
    return isGrouped ? QString(shown).remove(ProcessFormat().thousandSeparator) : shown;
}
