#include "framework/reports/on_sorgu_form.h"

#include "framework/controls/zel_bit_button.h"
#include "framework/data/xquery.h"
#include "platform/controls/standard.h"

#include "framework/reports/on_sorgu_form.form.inc"

void TOnSorguForm::FormCreate(TObject*) { SetEnableDbNavigationMenu(false); }

void TOnSorguForm::FormShow(TObject*) {
    if (stquery->SQL()->Text().trimmed().isEmpty()) return;
    ReadColumns();
    ClearRestrictions();
    ClearSorting();
}

void TOnSorguForm::FormClose(TObject*, TCloseAction& Action) { Action = caFree; }

void TOnSorguForm::ReadColumns() {
    stquery->Open();
    const QString table = stquery->TableName.trimmed();
    columnNames_.clear();
    for (int i = 0; i < stquery->GetFieldCount(); ++i) {
        const QString column = stquery->Field(i)->FieldName;
        columnNames_.append(table.isEmpty() ? column : table + u'.' + column);
    }
}

void TOnSorguForm::ClearRestrictions() {
    restrictions_.fill({});
    KisitLB->Clear();
}

void TOnSorguForm::ClearSorting() {
    sorting_.fill({});
    OrderLB->Clear();
}

#include "moc_on_sorgu_form.cpp"
