/*
 * Edits the current company's KARTX rows of year 0 and month 0. Names are looked up in SICIL by
 * employee number, both for the current row and for the list. The number is checked when its field
 * is left, the first deduction month before a row is posted.
 */
#include "module/utilities/oncekiisyeri.h"

#include "module/shell/payroll_lookups.h"
#include "module/shell/table_editor_parts.h"
#include "module/utilities/ledger_form.h"

#include "module/utilities/oncekiisyeri.form.inc"

namespace {

const ProgramForm<TOncekiisyeri> registration;

// An empty result means that the company has no such employee. SicilNoExit refuses the number
// then, while the displays show a blank name.
std::optional<QString> NameOf(const QString& number) {
    TXQuery card(nullptr);
    if (!card.RecSQL(
            Sql(u"SELECT ADI, SOYADI FROM SICIL WHERE ISYERI = %1 AND SICILNO = %2", CurrentCompany(), number)))
        return std::nullopt;
    return NameOf(card);
}

}  // namespace

void TOncekiisyeri::FormCreate(TObject*) {
    // New rows get the same keys that the query filters by, or they would be missing from the
    // list.
    EditTable({.source = kartx_ds,
               .select = Sql(u"SELECT * FROM KARTX WHERE ISYERI = %1 AND YIL = 0 AND AY = 0", CurrentCompany()),
               .list = Liste,
               .newRow = {{u"ISYERI"_s, CurrentCompany()}, {u"YIL"_s, 0}, {u"AY"_s, 0}}});
}

void TOncekiisyeri::SicilNo_RehClick(TObject*) { PickInto(*SicilNo, EmployeeLookup()); }

void TOncekiisyeri::SicilNoExit(TObject*) {
    if (const QString number = SicilNo->TypedKey(); !number.isEmpty() && !NameOf(number))
        RefuseQuietly(*SicilNo, u"%1 sicil numaralı personel yok."_s.arg(number));
}

void TOncekiisyeri::kartx_dsDataChange(TObject*, TField*) {
    AdSoyad->SetText(NameOf(Text(*kartx, u"SICILNO")).value_or(QString()));
    ShowPremiumTotals(*this, *kartx);
}

void TOncekiisyeri::ListeWriteData(int Row) {
    constexpr int nameColumn = 2;
    Liste->SetCells(nameColumn, Row, NameOf(Text(*Liste->GridQuery(), u"SICILNO")).value_or(QString()));
}

// Months 1 and 12 pass, 0 and 13 are refused.
void TOncekiisyeri::kartxBeforePost(TObject*) {
    if (const int month = Count(Row(), u"BASAY"); month < 1 || month > 12)
        RefuseQuietly(*basay, u"İlk kesinti ayı 1 ile 12 arasında olmalı."_s);
}

#include "moc_oncekiisyeri.cpp"
