/*
 * Hands the form's selection and the gross-up routine to one batch job, named after the window and
 * the current company.
 */
#include "module/utilities/tum_ky_brut_frm.h"

#include "module/utilities/gross_up_runs.h"
#include "module/utilities/tool_window.h"

#include "module/utilities/tum_ky_brut_frm.form.inc"

namespace {
const ProgramForm<TTumKyBrutFrm> registration;
}

void TTumKyBrutFrm::RaporBtn1Click(TObject* Sender) {
    TCompaniesToolForm::RaporBtn1Click(Sender);
    const BatchJob job = {.name = Caption() + u'(' + CurrentCompany() + u')', .logKind = u"KYKBRUT"_s};
    // Any end other than Done leaves the window open.
    if (RunBatch(*this, job, [this](BatchRun& run) { Selected().Together(run, GrossUpAllLines); }) == BatchEnd::Done)
        Close();
}

#include "moc_tum_ky_brut_frm.cpp"
