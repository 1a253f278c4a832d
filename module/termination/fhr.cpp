/*
 * Offers the plant's person numbers in two boxes and passes both entries, with the chosen import
 * mode, to ImportPlant inside a logged batch.
 */
#include "module/termination/fhr.h"

#include "framework/forms/program_forms.h"
#include "module/common/payroll_session.h"
#include "module/shell/batch_window.h"
#include "module/termination/plant_import.h"
#include "platform/controls/standard.h"

#include "module/termination/fhr.form.inc"

namespace {
const ProgramForm<TFHR> registration;
}

// This window replaces program 110, so it uses the rights of that program.
void TFHR::FormActivate(TObject*) { PayrollSession().SetZelvar_Program(110); }

void TFHR::isyeriClick(TObject*) {
    const QStringList numbers = PlantPersonNumbers();
    // Each box is emptied before it is filled, so another click doesn't list the numbers twice.
    for (TComboBox* bound : {sno1, sno2}) {
        bound->Items()->Clear();
        bound->Items()->Append(numbers);
    }
}

void TFHR::Button1Click(TObject*) {
    RunBatch(*this, {.logKind = u"SICIL"_s}, [this](BatchRun& run) {
        ImportPlant(run, {sno1->Text().trimmed(), sno2->Text().trimmed(), aktarim->ItemIndex() == 1});
    });
}

#include "moc_fhr.cpp"
