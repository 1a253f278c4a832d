/*
 * Fills the grid of a modal form with the distinct values of one column and frees the form once
 * the user has closed it.
 */
#include "module/selection/disp_data_form.h"

#include "framework/controls/zel_bit_button.h"
#include "framework/foundation/sql_text.h"
#include "framework/grids/zelvar_grid.h"
#include "platform/controls/standard.h"

#include "module/selection/disp_data_form.form.inc"

void TDispDataForm::ShowValues(TComponent* owner, const QString& table, const QString& column, const QString& caption,
                               const QString& condition) {
    const std::unique_ptr<TDispDataForm> form(CreateComponent<TDispDataForm>(owner, -1, -1));
    TZelvarGrid& grid = *form->DataDisp_Grid;
    // The condition goes into the SQL as it is and the WHERE is written even when it is empty, so
    // a caller that wants all rows must pass a condition that is true.
    grid.SQL()->SetText(Sql(u"select DISTINCT %1 FROM %2 WHERE %3", Raw(column), Raw(table), Raw(condition)));
    grid.StrColumns()->Item(0)->SetTitle(caption);
    grid.StrColumns()->Item(0)->DataField = column;
    grid.SetActive(true);
    form->ShowModal();
}

#include "moc_disp_data_form.cpp"
