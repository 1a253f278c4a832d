/*
 * Writes one entered number as the fixed value or the fixed amount of a single item, or of all
 * fixed items, for the selected employees. The choice in DegerTutar decides both how many decimals
 * the number takes and which field of LineAmounts is filled. RaporBtn1Click reads the entries
 * inside the batch and hands them to SetFixedItems.
 */
#include "module/utilities/hiz_kyk_sabit_form.h"

#include "framework/foundation/amounts.h"
#include "module/common/payroll_session.h"
#include "module/common/questions.h"
#include "module/utilities/fixed_items.h"
#include "module/utilities/tool_window.h"

#include "module/utilities/hiz_kyk_sabit_form.form.inc"

namespace {
const ProgramForm<THizKYKSabitForm> registration;
}

void THizKYKSabitForm::FormCreate(TObject* Sender) {
    TCompanyToolForm::FormCreate(Sender);
    SetItemCaptions(*kyks->Items(), {492, 493, 494, 524});
    SetItemCaptions(*DegerTutar->Items(), {505, 491});
    BindItemName(*KYKAdi, *KYKNo, *kyks);
}

// The list counts from 0 and item kinds count from 1, so the first entry looks up kind 1.
void THizKYKSabitForm::KYNo_RehClick(TObject*) { PickInto(*KYKNo, ItemLookup(kyks->ItemIndex() + 1)); }

void THizKYKSabitForm::DegerTutarClick(TObject*) {
    Sabit->ZDSType = DegerTutar->ItemIndex() == 0 ? zdstMiktar : zdstTutar;
    Sabit->Decimal = quint8(PayrollSession().ZDSVal[Sabit->ZDSType]);
}

void THizKYKSabitForm::TumKykmClick(TObject*) {
    for (TControl* control : std::initializer_list<TControl*>{kyks, KYKNo, KYNo_Reh})
        control->SetEnabled(!TumKykm->Checked());
}

void THizKYKSabitForm::RaporBtn1Click(TObject* Sender) {
    TCompanyToolForm::RaporBtn1Click(Sender);
    const auto fix = [this](BatchRun& run) {
        // No item stands for all fixed items. The number in KYKNo is then neither read nor
        // checked.
        const std::optional<ItemKey> item =
            TumKykm->Checked() ? std::nullopt : std::optional(EnteredItem(*kyks, *KYKNo));
        if (item && !item->Name()) Refuse(*KYKNo, u"Tanımsız puantaj !..."_s);
        LineAmounts fixed;
        (DegerTutar->ItemIndex() == 0 ? fixed.deger : fixed.tutar) = Sabit->AsFloat();
        // Asks first: pressing Enter is enough to start the run, and it overwrites values that differ from item to
        // item.
        const int count = item ? 0 : CountFixedItemOwners(Selected());
        // The count stays 0 for a single item, so only a run over all fixed items asks.
        if (count > 0 &&
            !Agrees(
                u"%1 personelin bütün sabit kalemlerine aynı sayı (%2) yazılacak. Devam edilsin mi?"_s.arg(count).arg(
                    FloatToText(Sabit->AsFloat()))))
            return;
        Selected().Together(run, [&](const CompanyRun& company) { SetFixedItems(company, item, fixed); });
    };
    if (RunBatch(*this, {.logKind = PayrollLog}, fix) == BatchEnd::Done) Close();
}

#include "moc_hiz_kyk_sabit_form.cpp"
