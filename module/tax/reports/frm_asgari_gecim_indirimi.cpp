/*
 * Prints a yearly list of allowances for the employees chosen on the form. A click on the report
 * button builds one query over SICILAYOTR, narrows and sorts it by the form's selection, and
 * passes the open rows with the form's options to FillAllowanceList. That fills a graphic form,
 * which is printed at the end.
 */
#include "module/tax/reports/frm_asgari_gecim_indirimi.h"

#include "framework/controls/zel_bit_button.h"
#include "framework/data/sql.h"
#include "module/common/employments.h"
#include "module/selection/graphic_form.h"
#include "module/selection/print_offsets.h"
#include "module/selection/leavers.h"
#include "module/shell/batch_window.h"
#include "module/tax/reports/allowance_list.h"
#include "platform/controls/standard.h"
#include "platform/runtime/string_list.h"

#include "module/tax/reports/frm_asgari_gecim_indirimi.form.inc"

namespace {
const ProgramForm<TfrmAsgariGecimIndirimi> registration;
}

void TfrmAsgariGecimIndirimi::FormCreate(TObject* Sender) {
    TZuvuOnSorguFormEk::FormCreate(Sender);
    ShowGraphicOutputOnly(*this, true);
    GirCikKisitAt = false;
}

void TfrmAsgariGecimIndirimi::RaporBtn1Click(TObject* Sender) {
    TZuvuOnSorguFormEk::RaporBtn1Click(Sender);
    const YearMonth current = CompanyMonth::Current();
    // Ticking the box widens the period given to WorksIn. In October it then runs from January to
    // October of the same year, otherwise from October to October.
    const YearMonth earliestExit = cbIstencikmis->Checked() ? YearMonth{current.year, 1} : current;
    if (cbIstencikmis->Checked()) IncludeLeavers(*this);

    TXQuery employees(nullptr);
    employees.SQL()->SetText(
        Sql(u"SELECT * FROM SICILAYOTR WHERE %1", WorksIn(u"SICILAYOTR"_s, earliestExit, current)));
    // The query already has its WHERE, so this condition can begin with AND. It has to be added
    // before the sort order, because SQL allows no condition after ORDER BY.
    if (cbOraniSifirdanBuyuk->Checked()) employees.SQL()->Add(u"AND GECINDORAN > 0"_s);
    SetWhereClause_NoSheet(employees);
    SetOrderByClause_NoSheet(employees);
    employees.Open();

    GraphicForm form(u"AsgariGecimIndirimi"_s, u"Asgari Geçim İndirimi"_s);
    FillAllowanceList(form, employees,
                      {.year = current.year,
                       .includesClosedParts = cbAyici->Checked(),
                       .hasRunningTotals = cbGenelToplam->Checked(),
                       .isCumulated = sirkum->Checked()},
                      [this](const QString& step) { ShowStatus(*this, step); });
    form.Print(*this, Koordinat, {u"AsgariGecimIndirimi"_s, 29});
}

#include "moc_frm_asgari_gecim_indirimi.cpp"
