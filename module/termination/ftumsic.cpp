/*
 * Passes the entered date to ShortenNumbers inside a logged batch.
 */
#include "module/termination/ftumsic.h"

#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_mask_edit.h"
#include "framework/forms/program_forms.h"
#include "module/common/payroll_session.h"
#include "module/shell/batch_window.h"
#include "module/shell/entered_dates.h"
#include "module/termination/employee_numbers.h"
#include "platform/controls/standard.h"

#include "module/termination/ftumsic.form.inc"

namespace {
const ProgramForm<Tftumsic> registration;
}

void Tftumsic::FormActivate(TObject*) { PayrollSession().SetZelvar_Program(190); }

void Tftumsic::tamambtnClick(TObject*) {
    // The date is read inside the batch, so an exception from EnteredDate reaches RunBatch first.
    const BatchEnd end =
        RunBatch(*this, {.logKind = u"SICIL"_s}, [this](BatchRun& run) { ShortenNumbers(run, EnteredDate(*btar)); });
    // If the batch didn't run, the window stays open with its entry.
    if (end != BatchEnd::NotRun) Close();
}

#include "moc_ftumsic.cpp"
