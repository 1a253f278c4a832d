/*
 * Turns a look-up into a grid box with ticks and joins the distinct ticked values.
 */
#include "framework/forms/multiple_lookup.h"

#include "framework/controls/lookup_window.h"
#include "framework/forms/grid_box_params.h"

QString PickSeveralValues(const TLookup& lookup) {
    TZelGridBoxParams box(nullptr);
    box.Caption = lookup.title;
    // Fields are named by the number of columns so far: F0, F1 and so on. F0, the first column, is
    // what is returned.
    for (const QString& title : LookupTitles(lookup))
        box.AddGridBoxColumn({.Caption = title, .FieldName = u"F%1"_s.arg(box.Columns.size())});
    box.ListSource = ReadLookupRows(lookup);
    box.ReturnField = u"F0"_s;
    box.SelectionField = box.FilterRow = true;
    // Joining before splitting turns an entry such as "5;8" into two values and drops empty ones.
    box.PreSelectedList = lookup.values.join(u';').split(u';', Qt::SkipEmptyParts);
    box.Width = 620;
    ShowGridBox(box);
    QStringList picked = box.ResultValues();
    picked.removeDuplicates();
    return picked.join(u';');
}
