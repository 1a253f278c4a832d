/*
 * Edits the rows of BANKA_ISIM in the order of their codes; leaving the grid puts the focus on the
 * bank code.
 */
#include "module/records/bankisim_form.h"

#include "module/shell/table_editor_parts.h"

#include "module/records/bankisim_form.form.inc"

namespace {
const ProgramForm<TBankisimForm> registration;
}

void TBankisimForm::FormCreate(TObject*) {
    EditTable({.source = Banka_ds, .select = u"select * from BANKA_ISIM order by bankakodu"_s, .list = Liste});
}

void TBankisimForm::ListeExit(TObject*) { BankaKodu->SetFocus(); }

#include "moc_bankisim_form.cpp"
