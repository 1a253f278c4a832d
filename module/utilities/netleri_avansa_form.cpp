/*
 * Checks the deduction and the rate entered in the form, then has PayAdvances write the advances
 * for the selected companies.
 */
#include "module/utilities/netleri_avansa_form.h"

#include "module/utilities/advances.h"
#include "module/utilities/tool_window.h"

#include "module/utilities/netleri_avansa_form.form.inc"

namespace {
const ProgramForm<TNetleriAvansaForm> registration;
}

void TNetleriAvansaForm::FormCreate(TObject* Sender) {
    TCompaniesToolForm::FormCreate(Sender);
    BindItemName(*Kesinti, *kesno, Deduction);
}

void TNetleriAvansaForm::RaporBtn1Click(TObject* Sender) {
    TCompaniesToolForm::RaporBtn1Click(Sender);
    RunBatch(*this, {.logKind = PayrollLog}, [this](BatchRun& run) {
        RequireNumber(*kesno);
        const Advance advance{kesno->AsInteger(), neOran->AsFloat(), MinTutar->AsFloat(), cbAgiDahilMi->Checked()};
        // The rate is a percentage, so 100 is still accepted while 0 is refused. The check stands
        // before the companies are processed, so a wrong rate changes no payroll.
        if (advance.rate <= 0 || advance.rate > 100) Refuse(*neOran, u"Oran Değeri doğru değildir"_s);
        Selected().Together(run, [&](const CompanyRun& company) { PayAdvances(company, advance); });
    });
}

#include "moc_netleri_avansa_form.cpp"
