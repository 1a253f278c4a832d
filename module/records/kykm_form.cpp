#include "module/records/kykm_form.h"

#include "module/common/payroll_items.h"
#include "module/shell/table_editor_parts.h"

#include "module/records/kykm_form.form.inc"

namespace {
const ProgramForm<TKYKMForm> registration;
}

void TKYKMForm::FormCreate(TObject*) {
    SetItemCaptions(*Tip->Items(), {168, 169, 170, 171});
    EditTable({.source = KYKM_ds, .select = u"Select * from KYKM_AD"_s, .list = Liste, .firstField = Tip});
}

// A new item gets the kind of the item that was stored last.
void TKYKMForm::Qu_KYKMAfterInsert(TObject*) {
    if (Count(*Qu_KYKM, u"TIP") == 0) Qu_KYKM->FieldByName(u"TIP")->SetAsInteger(storedKind_);
}

// The kind is part of the row's key. Choosing another one shows another item, and never changes the current one.
void TKYKMForm::TipClick(TObject*) {
    try {
        ChooseKeyPart(u"TIP"_s, Tip->ItemIndex() + 1);
    } catch (const EAbort&) {
        ShowKind();
    }
}

void TKYKMForm::KYKM_dsDataChange(TObject*, TField*) { ShowKind(); }

void TKYKMForm::ShowKind() {
    const int kind = Count(*Qu_KYKM, u"TIP");
    if (kind < 1 || kind > Tip->Items()->Count()) return;
    Tip->SetItemIndex(kind - 1);
    if (std::exchange(listedKind_, kind) == kind) return;
    Liste->SQL()->SetText(Sql(u"select * from kykm_ad where tip = %1", kind));
    Liste->SetActive(true);
}

void TKYKMForm::ListeWriteData(int Row) {
    constexpr int nameColumn = 2;
    Liste->SetCells(nameColumn, Row, Tip->Items()->ToList().value(Count(*Liste->GridQuery(), u"TIP") - 1));
}

void TKYKMForm::SiraNoExit(TObject*) {
    if (SiraNo->TypedKey().isEmpty()) Refuse(*SiraNo, u"Bu alan boş geçilemez."_s);
}

void TKYKMForm::Qu_KYKMBeforePost(TObject*) {
    if (Count(*Qu_KYKM, u"TIP") == 0) Refuse(*Tip, EmptyFieldText);
    if (Count(*Qu_KYKM, u"SIRA_NO") == 0) Refuse(*SiraNo, EmptyFieldText);
    storedKind_ = Count(*Qu_KYKM, u"TIP");
}

// An item that wage codes use keeps its name, since it would no longer be paid without one.
void TKYKMForm::Qu_KYKMBeforeDelete(TObject*) {
    if (HasRow(Sql(u"SELECT TIP FROM TBLHESAPDET WHERE %1", ItemKey::OfRow(*Qu_KYKM).Condition())))
        Refuse(*SiraNo, u"Bu kalem hesap kodlarında kullanılıyor; silinemez."_s);
}

#include "moc_kykm_form.cpp"
