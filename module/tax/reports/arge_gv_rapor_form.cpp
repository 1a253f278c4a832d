/*
 * Collects the zone, the dates and three column choices, and passes them with a query of employees
 * to the workbook's builder. FormCreate fills the lists with captions and, in parallel, the names
 * of database columns, and the report button reads the chosen names back.
 */
#include "module/tax/reports/arge_gv_rapor_form.h"

#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_combo_box.h"
#include "framework/controls/zel_edit.h"
#include "framework/data/sql.h"
#include "framework/foundation/sql_dialect.h"
#include "module/common/parameter_row.h"
#include "module/common/payroll_settings.h"
#include "module/common/payroll_text.h"
#include "module/payslips/list_reports.h"
#include "module/shell/batch_window.h"
#include "module/shell/mir_main_form.h"
#include "module/shell/refusal.h"
#include "module/tax/reports/arge_gv_excel_rapor.h"
#include "platform/controls/date_time_picker.h"
#include "platform/controls/standard.h"
#include "platform/runtime/clock.h"

#include "module/tax/reports/arge_gv_rapor_form.form.inc"

namespace {

const ProgramForm<TArgeGVRaporForm> registration;

enum Caption { ProjectCode = 1494, Duty = 1754, FirstOwnColumn = 1968 };

// Items and Values have the same order, so the index of the chosen caption also finds its column.
QString ColumnIn(const TZelComboBox& list) { return (*list.Values())[list.ItemIndex()]; }

}  // namespace

void TArgeGVRaporForm::FormCreate(TObject* Sender) {
    TZuvuOnSorguFormEk2::FormCreate(Sender);
    OfferColumns(*cbPersonelMeslekSaha, Duty, u"GOREVI"_s);
    OfferColumns(*cbPersonelProjedekiGorevSaha, Duty, u"GOREVI"_s);
    OfferColumns(*cbPersonelProjeKoduSaha, ProjectCode, u"PROJE_KODU"_s);
    for (TDateTimePicker* date : {dtTeknokentSozlesmeTarihi, dtTeknokentSozlesmeBitisi, dtTarih})
        date->SetDate(Today());
}

// Offers one suitable column first, then five code columns and eight columns of the company's own.
// The first is preselected, so ColumnIn has a valid index even if the user chooses nothing.
void TArgeGVRaporForm::OfferColumns(TZelComboBox& list, int firstText, const QString& firstColumn) {
    const auto offer = [&](const QString& caption, const QString& column) {
        list.Items()->Add(caption);
        list.Values()->Add(column);
    };
    offer(PayrollText(firstText), firstColumn);
    int code = 0;
    for (const int text : {275, 276, 269, 277, 278}) offer(PayrollText(text), u"KOD_"_s + QString::number(++code));
    for (int i = 0; i < 8; ++i) {
        const QString own = Text(*MirMainForm->xqPerGenel, u"BASLIK"_s + QString::number(i + 1));
        // For i = 5, the caption is BASLIK6 or, if that is empty, text 1973, and the column is
        // KUL_STRING_2.
        offer(own.isEmpty() ? PayrollText(FirstOwnColumn + i) : own,
              (i < 4 ? u"KUL_NUMERIC_"_s : u"KUL_STRING_"_s) + QString::number(i % 4 + 1));
    }
    list.SetItemIndex(0);
}

void TArgeGVRaporForm::RaporBtn1Click(TObject* Sender) {
    const QString zone = txtTeknolojiGelistirmeBolge->Text().trimmed();
    // The zone appears in the heading and closing text of the form, so an empty field is refused
    // before the query is built.
    if (zone.isEmpty()) RefuseQuietly(*txtTeknolojiGelistirmeBolge, PayrollText(EmptyFieldText));
    TZuvuOnSorguFormEk2::RaporBtn1Click(Sender);
    // Employees who left earlier in the year are included, because they may still be paid for research in this month.
    FarkYilAyKisitAyar(CompanyMonth::Current().year, 1);

    TXQuery xqSicilayotr(nullptr);
    // A missing YERINDE_ARGE counts as 0, so these employees are included, and those with research
    // on the company's own site are left out.
    xqSicilayotr.SQL()->SetText(Sql(u"SELECT * FROM SICILAYOTR WHERE %1 AND %2(YERINDE_ARGE, 0) = 0",
                                    Raw(BuildWorkplaceFilter()), Raw(GetIsNullFunc())));
    SetWhereClause_NoSheet(xqSicilayotr);
    SetOrderByClause_NoSheet(xqSicilayotr);
    xqSicilayotr.Open();
    // The builder is a temporary object, destroyed at the end of this statement. The workbook
    // therefore opens after BuildWorkbook has finished, and while the query it refers to still
    // exists.
    TArgeGVExcelRapor(xqSicilayotr, {.zone = zone,
                                     .contractStart = dtTeknokentSozlesmeTarihi->Date(),
                                     .contractEnd = dtTeknokentSozlesmeBitisi->Date(),
                                     .date = dtTarih->Date(),
                                     .professionColumn = ColumnIn(*cbPersonelMeslekSaha),
                                     .taskColumn = ColumnIn(*cbPersonelProjedekiGorevSaha),
                                     .projectColumn = ColumnIn(*cbPersonelProjeKoduSaha)})
        .BuildWorkbook([this](const QString& step) { ShowStatus(*this, step); });
    ShowStatus(*this, {});
}

#include "moc_arge_gv_rapor_form.cpp"
