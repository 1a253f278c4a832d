/*
 * Lets the clerk choose a month, at first the one before the current month, and builds the totals
 * of its difference payroll as a batch run. The clerk needs the insert right for this.
 */
#include "module/utilities/fpuan_hazirlik.h"

#include "module/common/payroll_session.h"
#include "module/utilities/difference_merge.h"
#include "module/utilities/tool_window.h"

#include "module/utilities/fpuan_hazirlik.form.inc"

namespace {
const ProgramForm<TFpuanHazirlik> registration;
}

void TFpuanHazirlik::FormCreate(TObject* Sender) {
    TPFormChild::FormCreate(Sender);
    ShowMonth(CompanyMonth::Current().Shifted(-1), *Ay, *yil);
}

void TFpuanHazirlik::FormActivate(TObject*) { PayrollSession().SetZelvar_Program(ZelPrgNo()); }

CompanyMonth TFpuanHazirlik::Yil_ay_kontrol() const {
    const CompanyMonth current = CompanyMonth::Current();
    const YearMonth month = MonthIn(*Ay, *yil);
    if (month.year > current.year) RefuseQuietly(*yil, u"Yıl geçersiz."_s);
    return {month, current.company};
}

void TFpuanHazirlik::TamamClick(TObject*) {
    // The month is read when the batch runs, so a refused year stops the work before any totals
    // are built.
    RunBatch(*this, {.right = InsertOperation, .doneText = 1612},
             [this](BatchRun& run) { BuildDifferenceTotals(run, Yil_ay_kontrol()); });
}

void TFpuanHazirlik::IptalClick(TObject*) { Close(); }

#include "moc_fpuan_hazirlik.cpp"
