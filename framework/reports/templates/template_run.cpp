/*
 * Runs a saved template as a report and turns the finished book into a file.
 * CreateTemplateReportForm fills the selection form and presses its report button;
 * RaporTaslagiCalistir then waits for the report's thread and picks the output. Forms can be freed
 * while their own handlers or the thread run, so both functions keep a handle and ask ObjectOf
 * before they touch the form again.
 */
#include "framework/reports/templates/template_run.h"

#include <QScopedValueRollback>

#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_edit.h"
#include "framework/forms/bas_gfrm_dm.h"
#include "framework/foundation/messages.h"
#include "framework/reports/book_choice.h"
#include "framework/reports/navigator_columns.h"
#include "framework/reports/on_sorgu_form.h"
#include "framework/reports/rapor_form.h"
#include "framework/reports/rapor_thread.h"
#include "framework/reports/templates/rapor_taslak_engine.h"
#include "platform/controls/standard.h"
#include "platform/runtime/handles.h"
#include "platform/services/json.h"
#include "platform/services/whole_file.h"

namespace {

QString SendToNavigator(TRaporForm& report, int sirano, const QString& path) try {
    IRaporBook& book = *report.RaporBook;
    // Only a general report sheet knows its columns; for other reports the book keeps its own way
    // of describing them. The callback refers to the report and must not be called after that is
    // gone.
    if (const auto* sheet = dynamic_cast<const IGeneralReportSheet*>(&report))
        book.SetOnGetNavigatorColumnsInfo([&report, sheet](TObject*, bool isTemplate, Json& columns) {
            columns = GetSheetNavigatorColumns(report, sheet->SheetColumns(), isTemplate);
        });
    const QString data = book.ExportToWebNavigatorData();
    const RaporTaslak taslak = TRaporTaslakEngine::FindRaporTaslakBilgi(sirano);
    // A template without a navigator report skips the upload and still gets its file. If the
    // upload is refused, the function returns before any file is written.
    if (!taslak || (taslak->WebNavigatorReport() && !taslak->UpdateNavigatorReport(ParseJson(data)))) return {};
    WriteWholeFile(path, data.toUtf8());
    return path;
} catch (const Exception&) {
    // Every error ends as an empty path, the same result as a refused upload, so the caller has
    // one case to test.
    return {};
}

}  // namespace

TRaporForm* CreateTemplateReportForm(TBasGFrmDM& module, int TaslakId) {
    auto* const form =
        module.OpenFormList().empty() ? nullptr : dynamic_cast<TOnSorguForm*>(module.GetActiveOnSorguForm());
    if (!form) return nullptr;
    form->CanDoSaveFormLayout = false;
    // Places the form outside the screen with no size.
    form->SetBounds(-255, -255, 0, 0);
    // Off only while the report is being started; the old value comes back on return.
    const QScopedValueRollback book(ThreadUsesClassicBook, false);
    // Has to come before the outputs are cleared, or the template would fill them in again.
    form->TaslakIDForRaporCalistir(TaslakId);
    // Clears the template's own output, because the caller wants only one file and a printed report would close itself.
    form->EkranYazici->SetItemIndex(yiYazMa);
    for (TZelEdit* file : {form->ExcelDosya, form->TextDosya, form->HTMLDosya, form->PdfDosya}) file->Clear();
    // The click may free the selection form, so the pointer can't be used afterwards without this
    // check.
    const qint32 handle = HandleOf(form);
    form->RaporBtn1->OnClick(form->RaporBtn1);
    return ObjectOf(handle) ? form->ActiveRaporForm() : nullptr;
}

QString RaporTaslagiCalistir(TBasGFrmDM& module, int TaslakId, TRaporTaslakSonucuCiktiTipi CiktiTipi,
                             const QString& DosyaYolu) {
    TRaporForm* const report = CreateTemplateReportForm(module, TaslakId);
    if (!report) throw Exception(u"Rapor bulunamadı"_s);
    report->CanDoSaveFormLayout = false;
    report->Hide();
    const qint32 handle = HandleOf(report);
    // Input by the user waits until the thread has ended, because the windows that it opens would be invisible, too.
    if (TRaporThread* const thread = FindRaporThread(handle)) {
        thread->WaitFor();
        thread->StopAndFree();
    }
    // The handle is tested first, because Failed and Bitti may be read only while the report still
    // exists. If no thread was found, these flags alone decide.
    if (!ObjectOf(handle) || report->Failed || !report->Bitti) RaiseWarning(u"Rapor tamamlanamadı."_s);
    IRaporBook& book = *report->RaporBook;
    switch (CiktiTipi) {
        case SpreadsheetOutput: return book.Write(DosyaYolu, IRaporBook::SpreadsheetFile);
        case PdfOutput: return book.Write(DosyaYolu, IRaporBook::PdfFile);
        case NavigatorOutput: return SendToNavigator(*report, TaslakId, DosyaYolu);
    }
    // Reached only with a value outside the enumeration.
    return {};
}
