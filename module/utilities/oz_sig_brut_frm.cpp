/*
 * Turns insurance amounts into allowance lines for the chosen employees. FormCreate ties each item
 * number box to its name box and narrows four of the lookups to items defined for the current
 * month. RaporBtn1Click reads the boxes when the batch runs and hands each company to
 * GrossUpInsurances.
 */
#include "module/utilities/oz_sig_brut_frm.h"

#include "module/common/questions.h"
#include "module/entry/sigorta_brut_frm.h"
#include "module/utilities/gross_up_runs.h"
#include "module/utilities/tool_window.h"

#include "module/utilities/oz_sig_brut_frm.form.inc"

namespace {
const ProgramForm<TOzSigBrutFrm> registration;
}

void TOzSigBrutFrm::FormCreate(TObject* Sender) {
    TCompanyToolForm::FormCreate(Sender);
    const auto offer = [month = CompanyMonth::Current()](TZelEdit& number, TRehberBtn& lookup, TZelEdit& name,
                                                         int kind) {
        BindItemName(name, number, kind);
        // %1 stands here twice, so the outer list and the subquery ask for the same kind.
        lookup.LURestriction = Sql(u" tip = %1 and sira_no in (select sira_no from hesapdet where %2 and tip = %1)",
                                   kind, month.Condition());
    };
    offer(*SiraNo1, *SiraNo1_Reh, *SiraNo1_Adi, Allowance);
    offer(*SiraNo2, *SiraNo2_Reh, *SiraNo2_Adi, Allowance);
    offer(*SiraNo3, *SiraNo3_Reh, *SiraNo3_Adi, Allowance);
    offer(*SiraNo4, *SiraNo4_Reh, *SiraNo4_Adi, Deduction);
    // This box gets a name but no lookup restriction, so it doesn't go through `offer`.
    BindItemName(*nedtYardBrut_Adi, *nedtYardBrut, Allowance);
}

void TOzSigBrutFrm::RaporBtn1Click(TObject* Sender) {
    TCompanyToolForm::RaporBtn1Click(Sender);
    const auto grossUp = [this](BatchRun& run) {
        const InsuranceItems items = ReadInsuranceItems(*SiraNo1, *SiraNo2, *nedtYardBrut, *SiraNo3, *SiraNo4);
        const SelectedEmployees employees = Selected();
        // The question comes before Together, so a refusal returns before GrossUpInsurances is
        // called for a company.
        if (HaveAmountsNotFromInsurance(employees, items) &&
            !Agrees(u"Seçilen yardımlarda özel sigortadan gelmeyen tutarlar var. Bu tutarlar silinip yerlerine "
                    "sigorta tutarları yazılsın mı?"_s))
            return;
        employees.Together(run, [&](const CompanyRun& company) { GrossUpInsurances(company, items); });
    };
    if (RunBatch(*this, {.logKind = PayrollLog}, grossUp) == BatchEnd::Done) Close();
}

#include "moc_oz_sig_brut_frm.cpp"
