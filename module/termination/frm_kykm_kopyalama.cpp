/*
 * Copies the definition of one item to another item or wage code in the chosen companies. Leaving
 * a source field fills its empty target field, and leaving a number refreshes the item names. The
 * final button repeats these steps, checks both items and the source definition, asks the clerk
 * and hands the copy to CopyItem, all inside RunCopy.
 */
#include "module/termination/frm_kykm_kopyalama.h"

#include "framework/controls/rehber_btn.h"
#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_edit.h"
#include "framework/data/sql.h"
#include "framework/forms/program_forms.h"
#include "framework/foundation/messages.h"
#include "module/common/payroll_items.h"
#include "module/common/payroll_session.h"
#include "module/common/questions.h"
#include "module/shell/batch_window.h"
#include "module/shell/payroll_lookups.h"
#include "module/shell/refusal.h"
#include "module/termination/company_copies.h"
#include "platform/controls/standard.h"

#include "module/termination/frm_kykm_kopyalama.form.inc"

namespace {

const ProgramForm<TfrmKYKMKopyalama> registration;

// Text that can't be read as a number gives 0, which KYKNoExit takes as nothing entered.
int NumberIn(const TZelEdit& edit) { return int(ParseInt(edit.Text().trimmed()).value_or(0)); }

}  // namespace

// The list counts from 0 and the kinds from 1, so the first choice is kind 1.
int TfrmKYKMKopyalama::Kind() const { return kyks->ItemIndex() + 1; }

// TamamClick takes a missing value as the sign that the item isn't defined.
std::optional<QString> TfrmKYKMKopyalama::NameOf(const TZelEdit& number) const {
    return ReadText(Sql(u"SELECT KYKM_ADI FROM KYKM_AD WHERE %1", ItemKey{Kind(), NumberIn(number)}.Condition()));
}

void TfrmKYKMKopyalama::FormCreate(TObject* Sender) {
    TPFormChild::FormCreate(Sender);
    targets_.Fill(*SirketList, TargetCompanies::SameMonth);
    Sirketler->SetVisible(PayrollSession().MerkezMi);
}

// Fills only an empty target, so a code that the clerk has typed there is kept.
void TfrmKYKMKopyalama::HesKodExit(TObject*) {
    if (HedefHesKod->Text().trimmed().isEmpty()) HedefHesKod->SetText(HesKod->Text());
}

void TfrmKYKMKopyalama::KYKNoExit(TObject* Sender) {
    if (HedefKYKNo->Text().trimmed().isEmpty() && NumberIn(*KYKNo) != 0) HedefKYKNo->SetText(KYKNo->Text());
    HedefKYKNoExit(Sender);
}

// Looks up both names, because KYKNoExit ends here too. A number without an item clears its name.
void TfrmKYKMKopyalama::HedefKYKNoExit(TObject*) {
    Kykmadi->SetText(NameOf(*KYKNo).value_or(QString()));
    HedefKykmadi->SetText(NameOf(*HedefKYKNo).value_or(QString()));
}

void TfrmKYKMKopyalama::RehHesKodClick(TObject*) { PickInto(*HesKod, WageCodeLookup(CompanyMonth::Current())); }

// Offers the wage codes of all companies that can be a target.
void TfrmKYKMKopyalama::RehHedefHesKodClick(TObject*) {
    const CompanyMonth month = CompanyMonth::Current();
    TLookup codes = WageCodeLookup(month);
    // The restriction names the month but no company, so the same code can appear for several
    // companies. The added column tells them apart.
    codes.restriction = Sql(u"YIL=%1 AND AY=%2 AND AYICI=0", month.year, month.month);
    codes.columns.push_back({u"ISYERI"_s, u"İşyeri"_s});
    PickInto(*HedefHesKod, codes);
}

// Serves both lookup buttons: KYNo_Reh fills the source number, the other one the target number.
void TfrmKYKMKopyalama::KYNo_RehClick(TObject* Sender) {
    PickInto(Sender == KYNo_Reh ? *KYKNo : *HedefKYKNo, ItemLookup(Kind()));
    KYKNoExit(Sender);
}

void TfrmKYKMKopyalama::btnHepsiClick(TObject* Sender) { SirketList->CheckAll(Sender == btnHepsi); }

void TfrmKYKMKopyalama::TamamClick(TObject* Sender) {
    const bool done = RunCopy(*this, u"İşlem tamamlandı!..."_s, [&](BatchRun& run) {
        // Empty targets must take over the source's values before the copy is read. With source
        // item 12 and no target number, the target becomes 12 as well.
        HesKodExit(Sender);
        KYKNoExit(Sender);
        const ItemCopy copy{ReadSourceWageCode(*HesKod), HedefHesKod->Text().trimmed(), Kind(), NumberIn(*KYKNo),
                            NumberIn(*HedefKYKNo),       cbKYKMInsert->Checked()};
        if (!NameOf(*KYKNo)) Refuse(*KYKNo, u"Kykm numarası tanımlı değil.Lütfen tanımlı bir kykm numarası seçiniz!"_s);
        if (!NameOf(*HedefKYKNo))
            Refuse(*HedefKYKNo, u"Hedef Kykm numarası tanımlı değil.Lütfen tanımlı bir hedef kykm numarası seçiniz!"_s);
        // An item can have a name without being defined for this wage code in the current month,
        // so the source definition is looked up separately.
        if (!HasRow(Sql(u"SELECT TIP FROM HESAPDET WHERE %1 AND HESAPKODU=%2 AND %3",
                        CompanyMonth::Current().Condition(), copy.source,
                        ItemKey{copy.kind, copy.sourceNumber}.Condition())))
            Refuse(*KYKNo, u"Verilen hesap koduna ait Kykm tanımı bulunamadı."_s);
        const std::vector<CompanyMonth> companies = targets_.ChosenCompanies();
        const QString question =
            u"Kaynak hesap kodundaki %1 nolu KYKM, hedef hesap koduna kopyalanacak ya da tanımlanacaktır, "
            "işleme devam etmek istiyor musunuz?"_s.arg(copy.sourceNumber);
        if (Agrees(question)) CopyItem(run, copy, companies);
    });
    if (done) Close();
}

#include "moc_frm_kykm_kopyalama.cpp"
