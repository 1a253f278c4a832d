/*
 * Connects the key controls of the form with the current row of HesapCalSure. A choice in a
 * control goes through Choose to the table editor; a change of row comes back through
 * CalSourceDataChange to ShowKey, which sets the controls. The flag isShowingKey_ keeps the second
 * path from starting the first again. FormCreate fills the lists that both paths search, and
 * CalSureQBeforePost refuses rows whose key is incomplete.
 */
#include "module/entry/cal_sure_frm.h"

#include <QScopedValueRollback>

#include "module/common/payroll_items.h"
#include "module/shell/mir_main_form.h"
#include "module/shell/table_editor_parts.h"

#include "module/entry/cal_sure_frm.form.inc"

namespace {

const ProgramForm<TCalSureFrm> registration;

// With nothing selected the index is -1, for which value() returns an empty string; SiraNoChange
// turns that into 0.
QString ChosenValue(const TZelComboBox& list) { return list.Values()->ToList().value(list.ItemIndex()); }

}  // namespace

void TCalSureFrm::FormCreate(TObject*) {
    SetItemCaptions(*tip->Items(), {492, 493});
    const CompanyMonth month = MirMainForm->Month();
    for (const TXQuery& code : Rows(Sql(u"SELECT HESAPKODU FROM HESAP WHERE %1 ORDER BY HESAPKODU", month.Condition())))
        for (TStrings* list : {HesapKodu->Items(), HesapKodu->Values()}) list->Add(Text(code, u"HESAPKODU"));
    // The items must be loaded before ShowKey first meets a kind: it remembers the kind it has
    // listed, so a list built too early would stay empty until the kind changes.
    for (const TXQuery& row : Rows(u"SELECT * FROM KYKM_AD where tip<3 ORDER BY TIP,SIRA_NO "_s)) {
        Item item{Count(row, u"TIP"), Text(row, u"SIRA_NO"), Text(row, u"KYKM_ADI")};
        if (item.name.isEmpty()) item.name = NameOfKind(item.kind) + u' ' + item.number;
        KykmIsim.push_back(item);
    }
    EditTable({.source = CalSource,
               .select = Sql(u"Select * from HesapCalSure Where %1", month.Condition()),
               .list = CalSureGrid,
               .newRow = {{u"ISYERI"_s, month.company},
                          {u"YIL"_s, month.year},
                          {u"AY"_s, month.month},
                          {u"AYICI"_s, 0},
                          {u"TIP"_s, Earning},
                          {u"YILSAY"_s, 0},
                          {u"ISCICARPAN"_s, 0},
                          {u"MEMURCARPAN"_s, 0}}});
}

// --- Key fields ---

// Wage code, kind and item are parts of the row's key, so choosing another one leads to another row and never changes
// this one.
void TCalSureFrm::Choose(const QString& column, const Variant& value) {
    // ShowKey is setting the controls, so this change isn't the user's choice.
    if (isShowingKey_) return;
    try {
        ChooseKeyPart(column, value);
    } catch (const EAbort&) {
        // The choice was given up, so the controls go back to the key of the row that is still
        // current.
        ShowKey();
    }
}

void TCalSureFrm::HesapKoduChange(TObject*) { Choose(u"HESAPKODU"_s, ChosenValue(*HesapKodu)); }
// List positions 0 and 1 are kinds 1 and 2. No selection (-1) gives 0, which the checks before
// storing treat as empty.
void TCalSureFrm::tipChange(TObject*) { Choose(u"TIP"_s, tip->ItemIndex() + 1); }
void TCalSureFrm::SiraNoChange(TObject*) { Choose(u"SIRA_NO"_s, ChosenValue(*SiraNo).toInt()); }

void TCalSureFrm::CalSourceDataChange(TObject*, TField*) { ShowKey(); }

void TCalSureFrm::ShowKey() {
    // Resets the flag on every way out, including the early return below.
    const QScopedValueRollback showing(isShowingKey_, true);
    const int kind = Count(*CalSureQ, u"TIP");
    HesapKodu->SetItemIndex(HesapKodu->Values()->IndexOf(Text(*CalSureQ, u"HESAPKODU")));
    if (kind == 0) return;  // a new row that has no key yet
    tip->SetItemIndex(kind - 1);
    // Stores the new kind and compares the previous one, so the item list is rebuilt only when the
    // kind differs.
    if (std::exchange(offeredKind_, kind) != kind) {
        SiraNo->Items()->Clear();
        SiraNo->Values()->Clear();
        for (const Item& item : KykmIsim) {
            if (item.kind != kind) continue;
            SiraNo->Items()->Add(item.name);
            SiraNo->Values()->Add(item.number);
        }
    }
    SiraNo->SetItemIndex(SiraNo->Values()->IndexOf(Text(*CalSureQ, u"SIRA_NO")));
}

void TCalSureFrm::YilSayExit(TObject*) {
    if (YilSay->TypedKey().isEmpty()) YilSay->SetTypedKey(u"0"_s);
}

void TCalSureFrm::PanUstExit(TObject*) { ShowStoredRowOfKey(); }

// --- Storing and listing ---

void TCalSureFrm::CalSureQBeforePost(TObject*) {
    // While the focus is still in the key panel, PanUstExit hasn't run yet, so the stored row of
    // this key hasn't been looked up.
    if (PanUst->ContainsControl(ActiveControl()))
        RefuseQuietly(*ActiveControl(), u"Henüz kaydedilmedi: Tab'a basınız, sonra yeniden kaydediniz."_s);
    if (Text(*CalSureQ, u"HESAPKODU").trimmed().isEmpty()) RefuseQuietly(*HesapKodu, GetIdText(EmptyFieldText));
    if (Count(*CalSureQ, u"TIP") == 0) RefuseQuietly(*tip, GetIdText(EmptyFieldText));
    // A stored row may keep an item that is no longer in the list; a new row must have one from
    // the list.
    if (SiraNo->ItemIndex() < 0 && (IsNewRow() || Count(*CalSureQ, u"SIRA_NO") == 0))
        RefuseQuietly(*SiraNo, GetIdText(EmptyFieldText));
}

void TCalSureFrm::CalSureGridWriteData(int Row) {
    constexpr int kindColumn = 2;
    CalSureGrid->SetCells(kindColumn, Row, NameOfKind(Count(*CalSureGrid->GridQuery(), u"TIP")));
}

#include "moc_cal_sure_frm.cpp"
