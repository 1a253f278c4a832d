/*
 * Lets the user choose a kind of code and one value of it, and turns them into an SQL condition on
 * employees. The chosen index in CBKisitSec selects the entry of Groupings for the look-up, the
 * check and the condition. AcceptValue is the one place that sets deger, after the code was found
 * in the chosen table or the field was left empty.
 */
#include "module/records/frm_sicil_kisit.h"

#include "framework/controls/zel_bit_button.h"
#include "module/shell/payroll_lookups.h"
#include "module/shell/table_editor_parts.h"

#include "module/records/frm_sicil_kisit.form.inc"

namespace {

struct Grouping {
    QString tblname;         // table of the codes
    QString donsaha;         // column on the employee's card
    int ack1, ack2, frmcap;  // text numbers for code, name and look-up
};

// The order is that of the items in CBKisitSec, whose index is used here directly.
const Grouping Groupings[] = {{u"PERGRUP"_s, u"grup"_s, 185, -245, 337}, {u"PERKOD1"_s, u"kod1"_s, 275, 173, 438},
                              {u"PERKOD2"_s, u"kod2"_s, 276, 173, 439},  {u"PERKOD3"_s, u"kod3"_s, 269, 173, 440},
                              {u"PERKOD4"_s, u"kod4"_s, 277, 173, 441},  {u"PERKOD5"_s, u"kod5"_s, 278, 173, 442}};

}  // namespace

void TFrmSicilKisit::FormCreate(TObject*) {
    for (const Grouping& grouping : Groupings) CBKisitSec->Items()->Add(GetIdText(grouping.ack1));
    CBKisitSec->SetItemIndex(0);
}

QString TFrmSicilKisit::SicilKisitStr() const {
    // The text starts with AND, so it must follow an existing condition. With item 2 and the code
    // B it is " AND kod2 = 'B'".
    return deger.isEmpty() ? QString() : Sql(u" AND %1 = %2", Raw(Groupings[CBKisitSec->ItemIndex()].donsaha), deger);
}

// Clears the value, since a code of one table has no meaning in another.
void TFrmSicilKisit::CBKisitSecChange(TObject*) {
    // The field must be emptied first, or AcceptValue would look for the old code in the new
    // table.
    NEKisitDeger->SetText({});
    AcceptValue();
}

void TFrmSicilKisit::NEKisitDegerExit(TObject*) {
    // No check on the way to the cancel button or to the list of kinds, so that a wrong code does
    // not keep the user from giving up or choosing another kind.
    if (ActiveControl() != IptalBtn && ActiveControl() != CBKisitSec) AcceptValue();
}

void TFrmSicilKisit::AcceptValue() {
    // An empty field yields an empty name rather than no name, so it is accepted and means no
    // restriction.
    const QString code = NEKisitDeger->Text().trimmed();
    const std::optional<QString> name = code.isEmpty()
                                            ? QString()
                                            : ReadText(Sql(u"SELECT GRUP_ISIM FROM %1 WHERE GRUP_KOD = %2",
                                                           Raw(Groupings[CBKisitSec->ItemIndex()].tblname), code));
    NEAciklama->SetText(name.value_or(u"Böyle bir kod yok."_s));
    if (!name) RefuseQuietly(*NEKisitDeger, NEAciklama->Text());
    deger = code;
}

void TFrmSicilKisit::KisitRehClick(TObject*) {
    const Grouping& chosen = Groupings[CBKisitSec->ItemIndex()];
    PickInto(*NEKisitDeger,
             {.table = chosen.tblname,
              .columns = {{u"GRUP_KOD"_s, GetIdText(chosen.ack1)}, {u"GRUP_ISIM"_s, GetIdText(chosen.ack2)}},
              .title = GetIdText(chosen.frmcap)});
}

void TFrmSicilKisit::TamamBtnClick(TObject*) {
    // Checks once more, since the exit event may not have run for the text now in the field.
    AcceptValue();
    ModalResult = mrOk;
}

#include "moc_frm_sicil_kisit.cpp"
