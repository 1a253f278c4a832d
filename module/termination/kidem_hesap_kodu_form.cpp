/*
 * Maintains the wage codes used for severance, with a page for the code itself and two pages for
 * its earnings and allowances. The item pages depend on the chosen code: their queries are opened
 * when their page is entered and closed when it is left. The main form's buttons follow the source
 * of the visible page. Both item pages share one set of handlers, which tell them apart by the
 * sender. Saving an item recalculates its amounts if a relevant column has changed, and deleting
 * one removes them.
 */
#include "module/termination/kidem_hesap_kodu_form.h"

#include "framework/data/unsaved_input.h"
#include "framework/forms/bas_gfrm_dm.h"
#include "module/shell/payroll_lookups.h"
#include "module/shell/save_transaction.h"
#include "module/shell/table_editor_parts.h"
#include "module/termination/fr_hizmet_suresi.h"
#include "platform/controls/field_note.h"

#include "module/termination/kidem_hesap_kodu_form.form.inc"

namespace {

const ProgramForm<TKidemHesapKoduForm> registration;

enum { FailedText = 392 };

// No value means that the code doesn't exist in the current month, which HesKodExit relies on;
// other callers turn that into an empty description.
std::optional<QString> DescriptionOf(const QString& code) {
    return ReadText(
        Sql(u"SELECT HESAPACIK FROM HESAP WHERE %1 AND HESAPKODU=%2", CompanyMonth::Current().Condition(), code));
}

void FillMultiplierList(TZelComboBox& box) {
    constexpr int byWageText = 1236, firstOtherText = 416;
    const QString letters = u"UBAGSMCOIRLKVET"_s;
    // Items and values are matched by position, so the order of the letters must follow the order
    // of the texts: U gets text 1236, B 416, A 417, and so on up to T with 429.
    for (int i = 0; i < letters.size(); ++i) {
        box.Items()->Add(GetIdText(i == 0 ? byWageText : firstOtherText + i - 1));
        box.Values()->Add(letters[i]);
    }
}

// The cast to a reference throws if the sender isn't a query, so these handlers may be attached to
// queries only.
TXQuery& QueryOf(TObject* sender) { return dynamic_cast<TXQuery&>(*sender); }

}  // namespace

QString TKidemHesapKoduForm::WageCode() const { return Text(*Qu_Hesap, u"HESAPKODU"); }

TDataSource& TKidemHesapKoduForm::SourceOfPage() const {
    const TTabSheet* page = TanimPControl->ActivePage();
    return page == KazancTabSheet ? *Kazanc_ds : page == YardimTabSheet ? *Yardim_ds : *Hesap_ds;
}

// --- The form ---

void TKidemHesapKoduForm::FormCreate(TObject*) {
    SetItemCaptions(*Esas->Items(), {271, 593, 1492});
    FillMultiplierList(*KazancCarpan);
    FillMultiplierList(*YardimCarpan);
    CompleteColumns(*KazancGrid, *Kazanc_ds);
    CompleteColumns(*YardimGrid, *Yardim_ds);
    IhbarSureFrameOlustur(*Qu_Hesap, *this, *PnlIhbarSureleri);
    KidemSureFrameOlustur(*Qu_Hesap, *this, *PnlKidemSureleri);
    // Both pages must exist before the clerk can change pages, because TanimPControlChange uses
    // them without a test.
    earnings_.emplace(SeveranceItemPage::Controls{*Qu_Kazanc, *SirNo, *KazancReh, *KazancGolge, *KazancGrid, 2}, 1);
    allowances_.emplace(SeveranceItemPage::Controls{*Qu_Yardimlar, *SiraNo2, *YardimReh, *YardimGolge, *YardimGrid, 2},
                        2);
    TanimPControl->SetActivePage(HesKodTabSheet);
    EditTable({.source = Hesap_ds,
               .select = u"Select * from KIDHESAP where "_s + BuildWorkplaceFilter(),
               .list = HesapGrid,
               .newRow = {{u"ISYERI"_s, CurrentCompany()}, {u"KIDG"_s, 30}},
               .firstField = HesKod});
}

void TKidemHesapKoduForm::Activate() {
    TTableEditorForm::Activate();
    Navigate();
}

void TKidemHesapKoduForm::Navigate() {
    GetMainForm()->SetDS(&SourceOfPage());
    SourceStateChange(this);
}

void TKidemHesapKoduForm::SourceStateChange(TObject*) {
    TBasGFrmDM* module = GetMainForm();
    // A state change in a source whose page isn't shown must not alter the buttons.
    if (!module || module->GlobInQ() != SourceOfPage().DataSet()) return;
    // Wage codes can't be deleted in this window, so their page gets the buttons without deletion;
    // Qu_HesapBeforeDelete blocks it as well.
    module->GlobInQ() == Qu_Hesap ? module->ZelButonSetNotDelete() : module->ZelButonSet();
}

void TKidemHesapKoduForm::TanimPControlChanging(TObject*, bool& AllowChange) {
    // This event comes before the switch, so the active page is still the one being left.
    auto& shown = dynamic_cast<TXQuery&>(*SourceOfPage().DataSet());
    if (&shown != Qu_Hesap) {
        AllowChange = MayLeaveRecord(shown);
        // Closed here because the wage code may change before the page is entered again, and
        // TanimPControlChange then opens it for the new code.
        if (AllowChange) shown.Close();
        return;
    }
    // Items are stored under the wage code, so the first page can be left only with a code that is
    // chosen and saved.
    AllowChange = shown.State() == TDataSetState::Browse && !WageCode().isEmpty();
    if (!AllowChange) ShowNoteAt(*HesKod, u"Önce bir hesap kodu seçiniz ve değişikliklerinizi kaydediniz."_s);
}

void TKidemHesapKoduForm::TanimPControlChange(TObject*) {
    if (TanimPControl->ActivePage() == KazancTabSheet) earnings_->Open(WageCode(), false);
    if (TanimPControl->ActivePage() == YardimTabSheet) allowances_->Open(WageCode(), false);
    Navigate();
}

// --- The wage code ---

void TKidemHesapKoduForm::HesKodExit(TObject*) {
    const QString code = HesKod->TypedKey();
    // An empty box passes, so the clerk can leave it without choosing a code.
    if (!code.isEmpty() && !DescriptionOf(code)) RefuseQuietly(*HesKod, u"Bu ayda böyle bir hesap kodu yok: "_s + code);
}

void TKidemHesapKoduForm::HesKodRehClick(TObject*) { PickInto(*HesKod, WageCodeLookup(CompanyMonth::Current())); }
void TKidemHesapKoduForm::Qu_HesapBeforeDelete(TObject*) { Abort(); }

void TKidemHesapKoduForm::Hesap_dsDataChange(TObject*, TField* Field) {
    // No field means that the whole row may have changed. A change in another column can't affect
    // the description, which saves a query.
    if (Field && !SameName(Field->FieldName, u"HESAPKODU")) return;
    const QString description = DescriptionOf(WageCode()).value_or(QString());
    HesapAcik->SetText(description);
    // Shows the code and its description on the two item pages, where the code can't be seen
    // otherwise.
    for (TZelEdit* box : {KazancHesapKodu, YardimHesapKodu}) box->SetText(WageCode() + u" - "_s + description);
}

void TKidemHesapKoduForm::HesapGridWriteData(int Row) {
    constexpr int descriptionColumn = 2;
    HesapGrid->SetCells(descriptionColumn, Row,
                        DescriptionOf(Text(*HesapGrid->GridQuery(), u"HESAPKODU")).value_or(QString()));
}

// --- Items of the wage code ---

void TKidemHesapKoduForm::ItemDataChange(TObject* Sender, TField*) {
    const bool isEarning = Sender == Kazanc_ds;
    const TXQuery& item = isEarning ? *Qu_Kazanc : *Qu_Yardimlar;
    // A closed query has no row to take a key from.
    if (item.Active()) (isEarning ? KazancAdi : YardimAdi)->SetText(ItemKey::OfRow(item).Name().value_or(QString()));
}

void TKidemHesapKoduForm::ItemAfterInsert(TObject* Sender) {
    QueryOf(Sender).FieldByName(u"CARPAN")->SetAsString(u"B"_s);
}

void TKidemHesapKoduForm::ItemBeforePost(TObject* Sender) {
    TXQuery& item = QueryOf(Sender);
    (&item == Qu_Kazanc ? earnings_ : allowances_)->CheckNumber();
    TXQuery stored(nullptr);
    // Compared before the row is posted, since afterwards the stored values would equal the new
    // ones. A new item, or one whose key has changed, finds no stored row and counts as changed; a
    // change outside the three columns doesn't.
    changesAmounts_ = !stored.RecSQL(Sql(u"SELECT * FROM KIDEMDET WHERE ISYERI=%1 AND HESAPKODU=%2 AND %3",
                                         CurrentCompany(), WageCode(), ItemKey::OfRow(item).Condition())) ||
                      Text(stored, u"CARPAN") != Text(item, u"CARPAN") ||
                      Amount(stored, u"ISCI") != Amount(item, u"ISCI") ||
                      Amount(stored, u"MEMUR") != Amount(item, u"MEMUR");
    BeginSave(item);
}

void TKidemHesapKoduForm::ItemAfterPost(TObject* Sender) {
    TXQuery& item = QueryOf(Sender);
    CompleteSave(item, [&] {
        try {
            // Uses the answer worked out in ItemBeforePost, and runs within the save, so an error
            // here reaches CompleteSave.
            if (changesAmounts_) CalculateItemAmounts(WageCode(), ItemKey::OfRow(item));
        } catch (Exception& error) {
            error.SetMessage(GetIdText(FailedText) + u"\r\n"_s + error.Message());
            throw;
        }
    });
}

void TKidemHesapKoduForm::ItemBeforeDelete(TObject* Sender) {
    TXQuery& item = QueryOf(Sender);
    // The amounts are removed while the row is still there to give its key; after the deletion the
    // query stands elsewhere.
    BeginSave(item, [&] { DeleteItemAmounts(WageCode(), ItemKey::OfRow(item)); });
}

void TKidemHesapKoduForm::ItemAfterDelete(TObject* Sender) { CompleteSave(QueryOf(Sender)); }

#include "moc_kidem_hesap_kodu_form.cpp"
