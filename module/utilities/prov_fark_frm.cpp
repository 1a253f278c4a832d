/*
 * Collects the items, the first month and the employees, and calls AccrueDifferences for each
 * company. The base window supplies three items, and this one adds the item that receives the
 * difference.
 */
#include "module/utilities/prov_fark_frm.h"

#include "module/utilities/provision_lines.h"
#include "module/utilities/tool_window.h"

#include "module/utilities/prov_fark_frm.form.inc"

namespace {
const ProgramForm<TProvFarkFrm> registration;
}

void TProvFarkFrm::FormCreate(TObject* Sender) {
    TProvisionToolForm::FormCreate(Sender);
    BindItemName(*FarkAdi, *FarkSira, *FarkKy);
    // Unless the user picks an earlier month, only this month's provisions are compared with the
    // payment.
    ShowMonth(CompanyMonth::Current(), *BasAy, *BasYil);
}

// The index starts at 0 and the kinds at 1.
void TProvFarkFrm::FarkRehClick(TObject*) { PickInto(*FarkSira, ItemLookup(FarkKy->ItemIndex() + 1)); }

void TProvFarkFrm::RaporBtn1Click(TObject* Sender) {
    TProvisionToolForm::RaporBtn1Click(Sender);
    const auto accrue = [this](BatchRun& run) {
        const YearMonth since = MonthIn(*BasAy, *BasYil);
        Selected().Together(run, [&](const CompanyRun& company) {
            AccrueDifferences(company, Items(), EnteredItem(*FarkKy, *FarkSira), since);
        });
    };
    if (RunBatch(*this, {.logKind = PayrollLog}, accrue) == BatchEnd::Done) Close();
}

#include "moc_prov_fark_frm.cpp"
