/*
 * Lists the earnings and allowances with check boxes and grosses up the ticked ones for the
 * selected employees in one batch run. FormCreate fills the list, and RaporBtn1Click turns the
 * ticks into item keys and hands them to GrossUpItems.
 */
#include "module/utilities/frm_tek_ky_brut.h"

#include "module/common/questions.h"
#include "module/utilities/gross_up_runs.h"
#include "module/utilities/tool_window.h"

#include "module/utilities/frm_tek_ky_brut.form.inc"

namespace {
const ProgramForm<TFrmTekKYBrut> registration;
}

void TFrmTekKYBrut::FormCreate(TObject* Sender) {
    TCompaniesToolForm::FormCreate(Sender);
    for (const TXQuery& row : Rows(u"SELECT * FROM KYKM_AD WHERE (TIP=1 OR TIP=2) ORDER BY TIP,SIRA_NO"_s)) {
        // The key and its list line are added together, because RaporBtn1Click uses the position
        // in the list as the index into items_.
        const ItemKey item = items_.emplace_back(ItemKey::OfRow(row));
        KYKMList->Items()->Add((item.kind == Earning ? u"1-Kazanç "_s : u"2-Yardım "_s) +
                               QString::number(item.number).leftJustified(4) + Text(row, u"KYKM_ADI"));
    }
}

void TFrmTekKYBrut::RaporBtn1Click(TObject* Sender) {
    TCompaniesToolForm::RaporBtn1Click(Sender);
    std::vector<ItemKey> ticked;
    for (size_t i = 0; i < items_.size(); ++i)
        if (KYKMList->Checked(int(i))) ticked.push_back(items_[i]);
    const BatchJob job = {.name = Caption() + u'(' + CurrentCompany() + u')', .logKind = u"TEKKYKBRUT"_s};
    const auto grossUp = [&](BatchRun& run) {
        const SelectedEmployees employees = Selected();
        // The question comes up only if such amounts exist. Without them the flag is false and
        // nothing depends on it.
        const bool treatsAmountsAsNets =
            HasAmountsWithoutNet(employees, ticked) &&
            Agrees(
                u"İşaretlediğiniz kalemlerde bazı personelin \"Tutar\" alanı dolu, \"Neti\" alanı boş. Bu "
                "tutarlar net sayılıp brüte çevrilsin mi? \"Hayır\" derseniz bu tutarlar değişmez."_s);
        employees.Together(run, [&](const CompanyRun& company) { GrossUpItems(company, ticked, treatsAmountsAsNets); });
    };
    // If the batch didn't run, the window stays open with its ticks.
    if (RunBatch(*this, job, grossUp) != BatchEnd::NotRun) Close();
}

#include "moc_frm_tek_ky_brut.cpp"
