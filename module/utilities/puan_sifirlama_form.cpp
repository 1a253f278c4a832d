/*
 * Empties the payroll lines of the selected employees for one kind of item or for all kinds
 * offered. The chosen radio button becomes an optional kind, which first serves to count the
 * employees for the question and then to reset the lines company by company.
 */
#include "module/utilities/puan_sifirlama_form.h"

#include "module/common/questions.h"
#include "module/utilities/line_moves.h"
#include "module/utilities/tool_window.h"

#include "module/utilities/puan_sifirlama_form.form.inc"

namespace {
const ProgramForm<TPuanSifirlamaForm> registration;
}

void TPuanSifirlamaForm::FormCreate(TObject* Sender) {
    TCompaniesToolForm::FormCreate(Sender);
    // The order matters: RaporBtn1Click takes the first three entries as kinds 1 to 3 and the
    // fourth as all kinds.
    SetItemCaptions(*KYKHRadioGroup->Items(), {492, 493, 494, 502});
}

void TPuanSifirlamaForm::RaporBtn1Click(TObject* Sender) {
    TCompaniesToolForm::RaporBtn1Click(Sender);
    constexpr int all = 3;
    const int chosen = KYKHRadioGroup->ItemIndex();
    const BatchJob job = {.logKind = PayrollLog,
                          .startedEntry = u"Hızlı Puantaj Sıfırlama başladı."_s,
                          .doneEntry = u"Hızlı Puantaj Sıfırlama yapıldı KYK Tür : %1"_s.arg(chosen),
                          .failedEntry = u"Hızlı Puantaj Sıfırlama yapılamadı KYK Tür : %1"_s.arg(chosen)};
    // Buttons count from 0 and kinds from 1, so index 1 gives kind 2, while index 3 gives no kind
    // at all.
    const std::optional<int> kind = chosen == all ? std::nullopt : std::optional(chosen + 1);
    const QString lines[] = {u"kazançları"_s, u"yardımları"_s, u"kesintileri"_s,
                             u"bütün kazanç, yardım ve kesintileri"_s};
    RunBatch(*this, job, [&](BatchRun& run) {
        // Emptied lines can't be restored, and without a filter the run covers all employees.
        const int count = CountEmployeesToReset(Selected(), kind);
        // With a count of 0 nothing is asked, but Together still runs and can note an empty
        // selection or a skipped company.
        if (count > 0 &&
            !Agrees(u"%1 personelin bu ayki %2 sıfırlanacak. Devam edilsin mi?"_s.arg(count).arg(lines[chosen])))
            return;
        Selected().Together(run, [&](const CompanyRun& company) { ResetLines(company, kind); });
    });
}

#include "moc_puan_sifirlama_form.cpp"
