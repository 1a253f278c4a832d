/*
 * Closes wage gaps on one payroll line for the selected employees. The click lets the base form
 * settle the selection, then a batch checks the entered line number, asks about lines that are
 * already filled and hands each company to CloseWageGaps.
 */
#include "module/utilities/brut_ucr_kapa_frm.h"

#include "module/utilities/gross_up_runs.h"
#include "module/utilities/tool_window.h"

#include "module/utilities/brut_ucr_kapa_frm.form.inc"

namespace {
const ProgramForm<TBrutUcrKapaFrm> registration;
}

void TBrutUcrKapaFrm::FormCreate(TObject* Sender) {
    TCompaniesToolForm::FormCreate(Sender);
    BindItemName(*FarkAdi, *FarkSira, *FarkKy);
    // Restricts the name lookup to the preselected kind before the clerk has clicked anything.
    FarkKyClick(Sender);
}

// ItemIndex counts from 0 but tip from 1.
void TBrutUcrKapaFrm::FarkKyClick(TObject*) { FarkReh->LURestriction = Sql(u" tip = %1", FarkKy->ItemIndex() + 1); }

void TBrutUcrKapaFrm::RaporBtn1Click(TObject* Sender) {
    TCompaniesToolForm::RaporBtn1Click(Sender);
    const auto close = [this](BatchRun& run) {
        RequireNumber(*FarkSira);
        const SelectedEmployees employees{.select = Selected().select};
        WageGap gap{.item = EnteredItem(*FarkKy, *FarkSira), .onlyWholeMonths = CBOtuzGun->Checked()};
        // The question appears only if there are filled lines, and once for all companies. Any
        // answer but Yes leaves those lines without the addition.
        gap.addsToFilledLines =
            HasFilledLines(employees, gap.item) &&
            ShowMessageBox(
                u"Bazı personelin bu ayki puantajında %1 için zaten tutar var. Ücret farkı bu tutarın üstüne "
                "eklensin mi? Fark daha önce kapatıldıysa \"Hayır\" deyiniz, yoksa ikinci kez ödenir."_s.arg(
                    ShortCaption(gap.item)),
                ConfirmationMessage) == mrYes;
        employees.Together(run, [&](const CompanyRun& company) { CloseWageGaps(company, gap); });
    };
    if (RunBatch(*this, {.logKind = PayrollLog, .right = InsertOperation}, close) == BatchEnd::Done) Close();
}

#include "moc_brut_ucr_kapa_frm.cpp"
