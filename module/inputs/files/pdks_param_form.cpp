/*
 * Editor for the PDKSDEVIR rows, which tell where each item stands in an attendance file. The item
 * kind and the target are parts of the row's key but are shown as radio groups, so the form
 * translates both ways: a click goes through Choose to ChooseKeyPart, and a change of the data
 * comes back through ShowChoices. isShowing_ separates the two directions, so that showing a row
 * doesn't count as a choice by the user.
 */
#include "module/inputs/files/pdks_param_form.h"

#include <QScopeGuard>
#include <QScopedValueRollback>
#include "module/shell/item_names.h"
#include "module/shell/table_editor_parts.h"
#include "module/shell/payroll_lookups.h"

#include "module/inputs/files/pdks_param_form.form.inc"

namespace {

const ProgramForm<Tpdksdevirparam> registration;

enum TextNo { ItemLookupText = 468, ItemNameText = 578, CodeText = 1303 };

// The order must match the captions of dt, as its index is used to look up the letter: index 0
// stores D and index 1 stores T.
const QStringList TargetLetters = {u"D"_s, u"T"_s};  // the payroll line's value, or its amount

}  // namespace

void Tpdksdevirparam::FormCreate(TObject*) {
    {
        // Makes Choose return at once if filling the groups triggers their click handlers. The
        // table is only opened further down.
        const QScopedValueRollback showing(isShowing_, true);
        SetItemCaptions(*tip->Items(), {492, 493, 494, 580, 579});
        SetItemCaptions(*dt->Items(), {505, 491});
    }
    EditTable(
        {.source = pdksdevir_ds,
         .select = u"SELECT * FROM PDKSDEVIR WHERE "_s + BuildWorkplaceFilter(),
         .list = devirgrid,
         .newRow = {
             {u"ISYERI"_s, CurrentCompany()}, {u"TIP"_s, Earning}, {u"DT"_s, TargetLetters[0]}, {u"KOD"_s, u"F"_s}}});
    // When another code is shown, the choices begin with the first kind again.
    pdkod->OnExit = [this, search = pdkod->OnExit](TObject* sender) {
        // The handler that was there before still does the search. The code is compared before and
        // after it, so merely passing through the field keeps the chosen kind and target.
        const QString before = Text(*pdksdevir_qu, u"PDKSKOD");
        search(sender);
        if (Text(*pdksdevir_qu, u"PDKSKOD") == before) return;
        Choose(u"TIP"_s, Earning);
        Choose(u"DT"_s, TargetLetters[0]);
    };
}

void Tpdksdevirparam::Choose(const QString& column, const Variant& value) {
    if (isShowing_) return;
    // Runs on every way out, also when ChooseKeyPart throws, so the radio groups return to what
    // the row really holds.
    const auto shows = qScopeGuard([this] { ShowChoices(); });
    ChooseKeyPart(column, value);
}

// TIP counts from 1 and the radio group from 0, so the third button stores 3. ShowChoices
// subtracts the 1 again.
void Tpdksdevirparam::tipClick(TObject*) { Choose(u"TIP"_s, tip->ItemIndex() + 1); }
void Tpdksdevirparam::dtClick(TObject*) { Choose(u"DT"_s, TargetLetters.value(dt->ItemIndex())); }

// The rows for employee and company need no item number, so a clerk with a mouse may never enter its field. Leaving the
// group shows their stored row.
void Tpdksdevirparam::PanUstExit(TObject*) { ShowStoredRowOfKey(); }

void Tpdksdevirparam::ShowChoices() {
    if (!pdksdevir_qu->Active()) return;
    const QScopedValueRollback showing(isShowing_, true);
    tip->SetItemIndex(Count(*pdksdevir_qu, u"TIP") - 1);
    // A letter that is not in TargetLetters gives -1, which leaves no button selected.
    dt->SetItemIndex(int(TargetLetters.indexOf(Text(*pdksdevir_qu, u"DT"))));
    SiraAdi->SetText(ItemKey::OfRow(*pdksdevir_qu).Name().value_or(QString()));
}

void Tpdksdevirparam::pdksdevir_dsDataChange(TObject*, TField*) { ShowChoices(); }

// Replaces the stored codes in columns 2 and 3 of the list with the captions of the radio groups.
// A value without a matching button is left as the grid shows it.
void Tpdksdevirparam::devirgridWriteData(int Row) {
    const auto showItem = [&](int column, const TRadioGroup& choice, qsizetype index) {
        if (index >= 0 && index < choice.Items()->Count())
            devirgrid->SetCells(column, Row, (*choice.Items())[int(index)]);
    };
    showItem(2, *tip, Count(*devirgrid->GridQuery(), u"TIP") - 1);
    showItem(3, *dt, TargetLetters.indexOf(Text(*devirgrid->GridQuery(), u"DT")));
}

// Start and length must both be at least 1 before a row is stored. An empty field counts as 0 and
// is refused as well.
void Tpdksdevirparam::pdksdevir_quBeforePost(TObject*) {
    if (Count(*pdksdevir_qu, u"ILK") <= 0)
        RefuseQuietly(*baslangic, u"Bilginin dosyadaki başlangıcı sıfırdan büyük olmalı."_s);
    if (Count(*pdksdevir_qu, u"SON") <= 0)
        RefuseQuietly(*length, u"Bilginin dosyadaki uzunluğu sıfırdan büyük olmalı."_s);
}

// Offers only the items of the kind selected in tip, so the kind has to be chosen before the
// number.
void Tpdksdevirparam::RehberBtn1Click(TObject*) {
    TLookup items = ItemLookup(tip->ItemIndex() + 1);
    items.title = GetIdText(ItemLookupText);
    items.columns.back().caption = GetIdText(ItemNameText);
    SetControlText(sirano, Pick(items));
}

void Tpdksdevirparam::RehberBtn2Click(TObject*) {
    PickInto(*pdkod, {.table = u"PDKSDEVIR"_s,
                      .columns = {{u"PDKSKOD"_s, GetIdText(CodeText)}},
                      .title = GetIdText(CodeText),
                      .restriction = BuildWorkplaceFilter() + u" and tip = 4"_s});
}

#include "moc_pdks_param_form.cpp"
