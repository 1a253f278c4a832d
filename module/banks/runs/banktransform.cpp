/*
 * Edits the amounts that each employee is paid through his bank slots, stored in BANKA. EditTable
 * connects the query, the grid and new rows. An unknown employee number is caught when the clerk
 * leaves the edit and again before the row is posted, while the data change handler keeps the
 * names and the total in step with the row.
 */
#include "module/banks/runs/banktransform.h"

#include "framework/data/unsaved_input.h"
#include "framework/foundation/amounts.h"
#include "module/banks/formats/bank_payment.h"
#include "module/banks/runs/bank_names.h"
#include "module/shell/iban_edits.h"
#include "module/shell/payroll_lookups.h"
#include "module/shell/table_editor_parts.h"

#include "module/banks/runs/banktransform.form.inc"

namespace {

const ProgramForm<TBanktransform> registration;

QString EmployeeSql(const QString& columns, const QString& number) {
    return Sql(u"SELECT %1 FROM SICIL WHERE %2 AND SICILNO = %3", Raw(columns), Raw(BuildWorkplaceFilter()), number);
}

// Empty if the current workplace filter finds no such employee, so it also serves as the check of
// a number.
std::optional<QString> NameOf(const QString& number) {
    TXQuery employee(nullptr);
    if (!employee.RecSQL(EmployeeSql(u"ADI, SOYADI"_s, number))) return {};
    return NameOf(employee);
}

QString UnknownEmployeeText(const QString& number) { return u"%1 sicil numaralı personel yok."_s.arg(number); }

}  // namespace

void TBanktransform::FormCreate(TObject*) {
    int slot = 0;
    for (const auto& [edit, label] :
         {std::pair{IBAN1, IBAN1_L}, {IBAN2, IBAN2_L}, {IBAN3, IBAN3_L}, {IBAN4, IBAN4_L}}) {
        // Slots are counted from 1, so the first edit gets the column of slot 1.
        if (IsVersionAtLeast4014()) edit->SetDataField(SlotColumn(u"IBAN", ++slot));
        edit->SetVisible(IsVersionAtLeast4014());
        label->SetVisible(IsVersionAtLeast4014());
    }
    EditTable({.source = Banktra_ds,
               .select = u"SELECT * FROM BANKA WHERE "_s + BuildWorkplaceFilter(),
               .list = Banktra_grid,
               .newRow = {{u"ISYERI"_s, CurrentCompany()}}});
}

// After an unknown employee number, an empty row is shown. Otherwise the amount that the clerk enters next would go to
// the employee shown before.
void TBanktransform::SicilnoExit(TObject*) {
    const QString number = SicilNo->TypedKey();
    if (number.isEmpty() || NameOf(number)) return;
    // If the clerk chooses to stay, the row is kept, but the number is refused all the same.
    if (MayLeaveRecord(Row())) IsNewRow() ? Row().Cancel() : Row().Insert();
    RefuseQuietly(*SicilNo, UnknownEmployeeText(number));
}

void TBanktransform::RehberBtn1Click(TObject*) { PickInto(*SicilNo, EmployeeLookup()); }

void TBanktransform::Qu_BanktransBeforePost(TObject*) {
    // Checked again here, since a row can be posted without SicilnoExit having refused its number.
    if (const QString number = Text(Row(), u"SICILNO"); !NameOf(number)) Refuse(*SicilNo, UnknownEmployeeText(number));
    for (int slot = 1; slot <= BankSlotCount; ++slot) {
        TField& amount = *Row().FieldByName(SlotColumn(u"TUTAR", slot));
        // Stores whole cents: 100.456 becomes 100.46. An amount that is already exact isn't
        // assigned again.
        if (const double cents = RoundDecimal(amount.AsFloat(), 2); cents != amount.AsFloat()) amount.SetAsFloat(cents);
    }
}

void TBanktransform::Banktra_dsDataChange(TObject*, TField* Field) {
    // A missing field means that the whole row changed. Typing an amount only renews the total and
    // spares the employee queries.
    if (!Field || SameName(Field->FieldName, u"SICILNO")) ShowEmployee(Text(*Qu_Banktrans, u"SICILNO"));
    double total = 0;
    for (int slot = 1; slot <= BankSlotCount; ++slot) total += Amount(*Qu_Banktrans, SlotColumn(u"TUTAR", slot));
    Toplam_tutar->SetText(FloatToText(RoundAmount(total)));
}

// An unknown number clears the name. Branches are looked up by bank and branch code together.
void TBanktransform::ShowEmployee(const QString& number) {
    ad->SetText(Qu_sicil->RecSQL(EmployeeSql(u"*"_s, number)) ? NameOf(*Qu_sicil) : QString());
    int slot = 0;
    for (const auto& [bankName, branchName] : {std::pair{BnkKod1_Adi, SubKod1_Adi},
                                               {BnkKod2_Adi, SubKod2_Adi},
                                               {BnkKod3_Adi, SubKod3_Adi},
                                               {BnkKod4_Adi, SubKod4_Adi}}) {
        const QString bank = Text(*Qu_sicil, SlotColumn(u"BANKA", ++slot));
        bankName->SetText(BankNameOf(bank).value_or(QString()));
        branchName->SetText(BranchNameOf(bank, Text(*Qu_sicil, SlotColumn(u"SUBE", slot))).value_or(QString()));
    }
}

// The name isn't a column of BANKA, so it is queried for each row drawn and left blank for an
// unknown number.
void TBanktransform::Banktra_gridWriteData(int Row) {
    constexpr int nameColumn = 2;
    Banktra_grid->SetCells(nameColumn, Row, NameOf(Text(*Banktra_grid->GridQuery(), u"SICILNO")).value_or(QString()));
}

#include "moc_banktransform.cpp"
