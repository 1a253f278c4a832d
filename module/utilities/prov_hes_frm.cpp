/*
 * Runs AccrueByDays for the chosen employees of each company; the box Maden decides which days
 * count.
 */
#include "module/utilities/prov_hes_frm.h"

#include "module/utilities/provision_lines.h"
#include "module/utilities/tool_window.h"

#include "module/utilities/prov_hes_frm.form.inc"

namespace {
const ProgramForm<TProvHesFrm> registration;
}

void TProvHesFrm::RaporBtn1Click(TObject* Sender) {
    TProvisionToolForm::RaporBtn1Click(Sender);
    const auto accrue = [this](BatchRun& run) {
        Selected().Together(run, [&](const CompanyRun& company) { AccrueByDays(company, Items(), Maden->Checked()); });
        // Shown once, after the last company, in place of the closing message that is turned off
        // below.
        ShowLines(run.Notes(), InformationMessage);
    };
    if (RunBatch(*this, {.logKind = PayrollLog, .doneText = BatchJob::NoClosingMessage}, accrue) == BatchEnd::Done)
        Close();
}

#include "moc_prov_hes_frm.cpp"
