/*
 * Fits grids and choice controls to the data they show. CompleteColumns pairs each column of a
 * list with the form field of the same name and takes title, number format and item texts from it.
 * Texts that differ from the stored value are written by handlers chained onto the list's
 * OnWriteData, which run for a row when it is written. The other functions fill the items of combo
 * boxes and other choices.
 */
#include "module/shell/list_columns.h"

#include "framework/controls/db_number.h"
#include "framework/controls/entry_control.h"
#include "framework/controls/zel_combo_box.h"
#include "framework/data/sql.h"
#include "framework/foundation/messages.h"
#include "framework/grids/zelvar_grid.h"
#include "platform/components/type_info.h"
#include "platform/controls/form.h"
#include "platform/data_controls/db_radio_group.h"
#include "framework/controls/control_text.h"

namespace {

// Prefers the caption of the label that belongs to the control, and drops the & that marks a
// shortcut key. Without a published caption the result is empty.
QString CaptionOf(TControl& control) {
    TControl* const named = FindLabelOf(control) ? FindLabelOf(control) : &control;
    return IsPublished(named, u"Caption") ? PropertyValue(named, u"Caption").ToText().remove(u'&') : QString();
}

template <class Choice>
void ShowAsItem(TZelvarGrid& list, int column, const Choice* choice) {
    if (!choice) return;
    // Each call wraps the handler set before it, so several columns can convert their own cell in
    // the same row. The choice control is read at that time and must still exist.
    list.OnWriteData = [&list, column, choice, before = list.OnWriteData](int row) {
        const int item = choice->Values()->IndexOf(list.GridQuery()->FieldByName(choice->DataField())->AsString());
        // With values 0, 1, 2 a stored 1 shows the second item. A value that is not in the list
        // leaves the cell as it was.
        if (item >= 0 && item < choice->Items()->Count()) list.SetCells(column, row, (*choice->Items())[item]);
        before(row);
    };
}

// Shows a year without a thousands separator: 2025, not 2.025.
void ShowAsYear(TZelvarGrid& list, int column, const QString& field) {
    list.OnWriteData = [&list, column, field, before = list.OnWriteData](int row) {
        if (!list.Cells(column, row).isEmpty())
            list.SetCells(column, row, list.GridQuery()->FieldByName(field)->AsString());
        before(row);
    };
}

}  // namespace

void CompleteColumns(TZelvarGrid& list, const TDataSource& source) {
    const TForm& form = *list.ParentForm();
    std::vector<TWinControl*> fields = form.TabControls();
    // Drops controls without a data link and those linked to another source. The order of the rest
    // becomes the column order if the list defines no columns.
    std::erase_if(fields, [&](TWinControl* c) { return !DataLinkOf(c) || DataLinkOf(c)->DataSource() != &source; });
    const auto nameOf = [](TWinControl* field) { return DataLinkOf(field)->FieldName(); };

    list.CustomAlignedTitle = true;
    TStrColumns& columns = *list.StrColumns();
    // One fixed column and five fields give six grid columns. Columns are numbered from 0, so grid
    // positions below add FixedCols.
    list.SetColCount(list.FixedCols() + (columns.Count() > 0 ? columns.Count() : int(fields.size())));
    if (columns.Count() == 0)
        for (TWinControl* field : fields) columns.Add()->DataField = nameOf(field);
    for (int i = 0; i < columns.Count(); ++i) {
        TStrColumn& column = *columns.Item(i);
        const auto field = std::ranges::find_if(fields, [&](auto* c) { return SameName(nameOf(c), column.DataField); });
        // The third column counts as untitled while its title is still Column2.
        const bool hasTitle = column.Title() != u"Column%1"_s.arg(i);  // the title of a new column
        if (!hasTitle && field != fields.end()) column.SetTitle(CaptionOf(**field));
        list.SetCells(list.FixedCols() + i, 0, ResolveTextIdCaption(column.Title(), true));
        list.SetColWidths(list.FixedCols() + i, column.Width());  // the form was read before the grid had all columns
        if (column.DataField.endsWith(u"YIL", Qt::CaseInsensitive))
            ShowAsYear(list, list.FixedCols() + i, column.DataField);
        if (field != fields.end()) {
            if (const auto* number = dynamic_cast<TDBNumber*>(*field)) {
                column.ZDSType = number->ZDSType;
                column.SetAlignment(TControl::taRightJustify);
            }
            // A field that is not of the type asked for gives null, which ShowAsItem ignores.
            ShowAsItem(list, list.FixedCols() + i, dynamic_cast<TZelComboBox*>(*field));
            ShowAsItem(list, list.FixedCols() + i, dynamic_cast<TDBRadioGroup*>(*field));
        }
    }
    list.RefreshColumnsZDSValues();
}

void FillWithRows(TZelComboBox& box, const QString& select) {
    // Both lists start with one entry and grow together, so an item and its value share the same
    // index.
    QStringList items = {QString()};
    QStringList values = {u"0"_s};
    for (const TXQuery& row : Rows(TXQuery::SQLWithNoLock(select))) {
        values.append(row.Field(0)->AsString());
        items.append(row.Field(1)->AsString());
    }
    box.Items()->Append(items);
    box.Values()->Append(values);
}

void SetItemCaptions(TStrings& items, std::initializer_list<int> texts) {
    int item = 0;
    for (const int text : texts) items.Set(item++, GetIdText(text));
}
