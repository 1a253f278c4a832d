/*
 * Edits the rows of BANKA_SUBE and shows with each the name of its bank, which is looked up by
 * code in BANKA_ISIM. BankName serves the check on leaving the code field, the name beside that
 * field and the name column of the grid.
 */
#include "module/records/bank_sube_form.h"

#include "framework/foundation/sql_dialect.h"
#include "module/shell/payroll_lookups.h"
#include "module/shell/table_editor_parts.h"

#include "module/records/bank_sube_form.form.inc"

namespace {

const ProgramForm<TBankSubeForm> registration;

constexpr QStringView BankWithUrf = u"046";

// No value means that the bank is not defined. Callers that only show the name turn this into an
// empty text.
std::optional<QString> BankName(const QString& code) {
    return ReadText(Sql(u"Select BANKAISIM From BANKA_ISIM Where BANKAKODU=%1", code));
}

}  // namespace

void TBankSubeForm::FormCreate(TObject*) {
    EditTable({.source = Sube_ds, .select = u"Select * from BANKA_SUBE"_s, .list = Liste});
}

void TBankSubeForm::BankaKoduExit(TObject*) {
    const QString code = BankaKodu->TypedKey();
    // An empty code passes here; only a typed code without a bank is refused.
    if (!code.isEmpty() && !BankName(code))
        RefuseQuietly(
            *BankaKodu,
            u"%1 kodlu banka tanımlı değil. Listeden seçiniz ya da 9 numaralı programda tanımlayınız."_s.arg(code));
}

void TBankSubeForm::Sube_dsDataChange(TObject*, TField*) {
    const QString bank = Text(*Qu_Sube, u"BANKAKODU");
    BankaAdi->SetText(BankName(bank).value_or(QString()));
    // Urf can be edited only while the row's bank code is 046.
    Urf->SetEnabled(bank == BankWithUrf);
}

// The code comes from the grid's own query, because Row is not necessarily the row that is being
// edited.
void TBankSubeForm::ListeWriteData(int Row) {
    constexpr int nameColumn = 2;
    Liste->SetCells(nameColumn, Row, BankName(Text(*Liste->GridQuery(), u"BANKAKODU")).value_or(QString()));
}

void TBankSubeForm::IlKodu_RehClick(TObject*) {
    constexpr int ownerOfCities = 22;
    const auto text = [](int number) { return GetTextById(number, ownerOfCities); };
    PickInto(*IlKodu, {.table = GetCrossDBTableName(u"ZELVAR"_s, u"SehirSabitOtr"_s),
                       .columns = {{u"SehirKodu"_s, text(125)}, {u"SehirAdi"_s, text(127)}},
                       .title = text(128)});
}

#include "moc_bank_sube_form.cpp"
