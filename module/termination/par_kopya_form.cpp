/*
 * Lets the user tick parameter kinds and target companies, and copies the chosen kinds to the
 * chosen companies in one run.
 */
#include "module/termination/par_kopya_form.h"

#include "framework/controls/zel_bit_button.h"
#include "framework/forms/program_forms.h"
#include "module/shell/refusal.h"
#include "module/termination/company_copies.h"
#include "platform/controls/standard.h"

#include "module/termination/par_kopya_form.form.inc"

namespace {
const ProgramForm<TParKopyaForm> registration;
}

void TParKopyaForm::FormCreate(TObject* Sender) {
    TPFormChild::FormCreate(Sender);
    targets_.Fill(*SirketList, TargetCompanies::OtherCompanies);
}

// Serves more than one button: BitBtn1 ticks all companies, any other sender clears them.
void TParKopyaForm::btnHepsiClick(TObject* Sender) { SirketList->CheckAll(Sender == BitBtn1); }

void TParKopyaForm::TamamClick(TObject*) {
    RunCopy(*this, u"İŞLEM TAMAMLANDI !..."_s, [this](BatchRun& run) {
        std::vector<ParameterKind> kinds;
        // The position in the list is cast to the kind, so the form's items must stand in the
        // order of ParameterKind.
        for (int i = 0; i < Parametreler->Items()->Count(); ++i)
            if (Parametreler->Checked(i)) kinds.push_back(ParameterKind(i));
        // Counts on RefuseQuietly not returning, or CopyParameters would run without any kind.
        if (kinds.empty()) RefuseQuietly(*Parametreler, u"Kopyalanacak parametreleri seçiniz."_s);
        CopyParameters(run, kinds, targets_.ChosenCompanies());
    });
}

#include "moc_par_kopya_form.cpp"
