/*
 * Runs GrossUpWages for all employees of the current company's month as one logged batch, provided
 * that the box is ticked.
 */
#include "module/utilities/f_hizbrut.h"

#include "module/common/payroll_session.h"
#include "module/utilities/gross_up_runs.h"
#include "module/utilities/tool_window.h"

#include "module/utilities/f_hizbrut.form.inc"

namespace {
const ProgramForm<TF_hizbrut> registration;
}

void TF_hizbrut::FormActivate(TObject*) { PayrollSession().SetZelvar_Program(ZelPrgNo()); }

void TF_hizbrut::Button1Click(TObject*) {
    if (!CBNettenAnlasmali->Checked()) return;
    const auto grossUp = [](BatchRun& run) {
        SelectedEmployees::AllOf(CompanyMonth::Current()).Together(run, GrossUpWages);
    };
    // The window stays open if the batch doesn't finish, so the clerk can start it again.
    if (RunBatch(*this, {.logKind = PayrollLog}, grossUp) == BatchEnd::Done) Close();
}

void TF_hizbrut::iptalbtnClick(TObject*) { Close(); }

#include "moc_f_hizbrut.cpp"
