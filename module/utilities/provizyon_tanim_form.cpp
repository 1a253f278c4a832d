/*
 * Edits the provision definitions of the current company and keeps each row consistent. Each data
 * change offers only the months that fit the row and shows the names of its items. The month boxes
 * write through SetSpan, which sets all three month fields together. The item lookups are limited
 * to the entered wage code, and the same conditions are checked again before a row is saved,
 * because a number can also be typed.
 */
#include "module/utilities/provizyon_tanim_form.h"

#include "framework/controls/code_name.h"
#include "module/shell/item_names.h"
#include "module/shell/payroll_lookups.h"
#include "module/shell/table_editor_parts.h"
#include "module/utilities/payroll_lines.h"
#include "platform/data_controls/db_memo.h"

#include "module/utilities/provizyon_tanim_form.form.inc"

namespace {

const ProgramForm<TProvizyonTanimForm> registration;

// A provision is deducted again, so its item must cost neither premium nor tax.
const QString ProvisionItemCondition = u" AND SSK='H' AND GV='H' AND DV='H' AND NAKDI='E' AND CARPAN='B' "_s;

// Offers the numbers from `first` to `last`, but none above 12, and shows each by its text. If
// `last` is below `first`, the list becomes empty.
void OfferNumbers(TZelComboBox& box, int first, int last, const std::function<QString(int)>& text) {
    QStringList items, values;
    for (int number = first; number <= std::min(last, 12); ++number) {
        items.append(text(number));
        values.append(QString::number(number));
    }
    // This runs on every data change, so the lists are replaced only when the numbers differ.
    if (values != box.Values()->ToList()) {
        box.Values()->SetText(values.join(u'\n'));
        box.Items()->SetText(items.join(u'\n'));
    }
    // Replacing the lists can lose the choice, so it is taken from the field again. A stored
    // number that isn't offered gives -1, which means no choice.
    if (box.Field()) box.SetItemIndex(int(values.indexOf(box.Field()->AsString())));
}

// Without a choice the first entry counts; an empty list gives 0.
int ChosenNumber(const TZelComboBox& box) { return box.Values()->ToList().value(std::max(box.ItemIndex(), 0)).toInt(); }

}  // namespace

TLookup ProvisionLookup() {
    return {.table = u"PERPROVIZYON"_s,
            .columns = {{u"PROVIZYONKODU"_s, GetIdText(1924)}, {u"ACIKLAMA"_s, GetIdText(173)}},
            .title = GetIdText(1920),
            .restriction = BuildWorkplaceFilter()};
}

void TProvizyonTanimForm::FormCreate(TObject*) {
    // A provision may start in any month, so this list is filled once. The other two depend on the
    // row and are filled by OfferMonths.
    OfferNumbers(*cmbBaslangicAy, 1, 12, GetMonthName);
    for (TDBRadioGroup* kinds : {rgHesTip, rgProTip}) SetItemCaptions(*kinds->Items(), {492, 493});
    SetItemCaptions(*rgBrutNet->Items(), {1767, 1768});
    xqPerProvizyon->OprTableName = u"TBLPERPROVIZYON"_s;
    // A new row starts with a span that SetSpan would accept: January and February, paid in
    // February.
    EditTable({.source = dsPerprovizyon,
               .select = Sql(u"SELECT * FROM PERPROVIZYON WHERE ISYERI = %1 ORDER BY PROVIZYONKODU", CurrentCompany()),
               .list = xgPerProvizyon,
               .newRow = {{u"ISYERI"_s, CurrentCompany()},
                          {u"BASLANGICAY"_s, 1},
                          {u"AYSAYISI"_s, 2},
                          {u"ODENECEKAY"_s, 2},
                          {u"BRUTNET"_s, 0},
                          {u"HESAPLANACAKTIP"_s, Earning},
                          {u"PROVIZYONTIP"_s, Earning}}});
}

// --- The provision's months ---

void TProvizyonTanimForm::OfferMonths() {
    // A row without a first month is treated as starting in January. A start in October offers 1
    // to 3 months, and with 3 chosen, October to December as the month of payment.
    const int first = std::max(Count(*xqPerProvizyon, u"BASLANGICAY"), 1);
    OfferNumbers(*cmbAySayisi, 1, 13 - first, [](int count) { return QString::number(count); });
    OfferNumbers(*cmbOdenecekAy, first, first + Count(*xqPerProvizyon, u"AYSAYISI") - 1, GetMonthName);
}

// A number of months or a month of payment that no longer fits is reset to the first choice.
void TProvizyonTanimForm::SetSpan(int first, int count) {
    // A span must end by December. From October, 3 months give 13 and fit, while 4 give 14 and are
    // reset to 1. A payment in December then lies outside the span and moves to October.
    if (count < 1 || first + count > 13) count = 1;
    const int paid = Count(Row(), u"ODENECEKAY");
    Row().FieldByName(u"BASLANGICAY")->SetAsInteger(first);
    Row().FieldByName(u"AYSAYISI")->SetAsInteger(count);
    Row().FieldByName(u"ODENECEKAY")->SetAsInteger(paid >= first && paid < first + count ? paid : first);
}

void TProvizyonTanimForm::cmbBaslangicAyChange(TObject*) {
    // Moving the start keeps the number of months if it still fits.
    SetSpan(ChosenNumber(*cmbBaslangicAy), Count(Row(), u"AYSAYISI"));
}
void TProvizyonTanimForm::cmbAySayisiChange(TObject*) {
    SetSpan(Count(Row(), u"BASLANGICAY"), ChosenNumber(*cmbAySayisi));
}

void TProvizyonTanimForm::dsPerprovizyonDataChange(TObject*, TField*) {
    OfferMonths();
    // An item that isn't found clears its name box, so the name of the previous row doesn't
    // remain.
    for (const auto& [name, item] :
         {std::pair{HesAdi, PaidItem()}, {ProAdi, ProvisionItem()}, {KesAdi, DeductionItem()}})
        name->SetText(item.Name().value_or(QString()));
}

// The list can't take the month's name from the box cmbOdenecekAy, which offers only the months of the row that is
// shown.
void TProvizyonTanimForm::xgPerProvizyonWriteData(int Row) {
    constexpr int paidColumn = 6;
    xgPerProvizyon->SetCells(paidColumn, Row, GetMonthName(Count(*xgPerProvizyon->GridQuery(), u"ODENECEKAY")));
}

// --- The items ---

ItemKey TProvizyonTanimForm::PaidItem() const {
    return {Count(*xqPerProvizyon, u"HESAPLANACAKTIP"), Count(*xqPerProvizyon, u"HESAPLANACAKSIRANO")};
}

ItemKey TProvizyonTanimForm::ProvisionItem() const {
    return {Count(*xqPerProvizyon, u"PROVIZYONTIP"), Count(*xqPerProvizyon, u"PROVIZYONSIRANO")};
}

ItemKey TProvizyonTanimForm::DeductionItem() const { return {Deduction, Count(*xqPerProvizyon, u"KESINTISIRANO")}; }

// PickItem uses the result as a subquery, and the check before saving uses it as a query of its
// own with one more condition appended. `condition` is inserted as raw SQL right after the kind,
// so it must be empty or begin with AND.
QString TProvizyonTanimForm::ItemNumbersSql(int kind, const QString& condition) const {
    return Sql(u"SELECT SIRA_NO FROM HESAPDET WHERE %1 AND HESAPKODU = %2 AND TIP = %3%4",
               CompanyMonth::Current().Condition(), txtHesapKodu->Text().trimmed(), kind, Raw(condition));
}

void TProvizyonTanimForm::PickItem(TDBNEdit& number, int kind, const QString& condition) {
    // Items are looked up within a wage code, so the user is sent to that box first.
    if (txtHesapKodu->Text().trimmed().isEmpty()) RefuseQuietly(*txtHesapKodu, u"Önce bir hesap kodu giriniz."_s);
    TLookup items = ItemLookup(kind);
    items.title = GetIdText(394);
    // Appended to the restriction that the lookup already has, so both apply.
    items.restriction += Sql(u" AND SIRA_NO IN (%1)", Raw(ItemNumbersSql(kind, condition)));
    PickInto(number, items);
}

void TProvizyonTanimForm::rbtnProvizyonKoduClick(TObject*) { PickInto(*txtProvizyonKodu, ProvisionLookup()); }
void TProvizyonTanimForm::rbtnHesapKoduClick(TObject*) {
    PickInto(*txtHesapKodu, WageCodeLookup(CompanyMonth::Current()));
}
void TProvizyonTanimForm::rbtnHesSiraNoClick(TObject*) { PickItem(*txtHesSiraNo, rgHesTip->ItemIndex() + 1); }
void TProvizyonTanimForm::rbtnProSiraNoClick(TObject*) {
    // Only the provision's own item must meet ProvisionItemCondition; the paid item and the
    // deduction just have to belong to the wage code.
    PickItem(*txtProSiraNo, rgProTip->ItemIndex() + 1, ProvisionItemCondition);
}
void TProvizyonTanimForm::rbtnKesintiSiraNoClick(TObject*) { PickItem(*txtKesintiSiraNo, Deduction); }

void TProvizyonTanimForm::xqPerProvizyonBeforePost(TObject*) {
    // Wage codes are defined by month, so a code that exists only in another month is refused.
    if (!HasRow(Sql(u"SELECT HESAPKODU FROM HESAP WHERE %1 AND HESAPKODU = %2", CompanyMonth::Current().Condition(),
                    txtHesapKodu->Text().trimmed())))
        RefuseQuietly(*txtHesapKodu, u"Bu ay böyle bir hesap kodu yok."_s);
    // Asks whether the wage code has exactly this item. The kind comes from the key, so a number
    // that exists under another kind doesn't count.
    const auto isDefined = [this](ItemKey item, const QString& condition = {}) {
        return HasRow(ItemNumbersSql(item.kind, condition) + u" AND "_s + item.Condition().text);
    };
    if (!isDefined(PaidItem())) RefuseQuietly(*txtHesSiraNo, u"Hesap kodunda bu kalem yok."_s);
    // Repeats the condition of the lookup for numbers that were typed.
    if (!isDefined(ProvisionItem(), ProvisionItemCondition))
        RefuseQuietly(*txtProSiraNo,
                      u"Bu kalem provizyonda kullanılamaz. Nakdi olan, SGK primi ve vergisi kesilmeyen, çarpanı \"B - "
                      "Sabit Brüt\" olan bir kalem seçiniz ya da 21 numaralı programda tanımlayınız."_s);
    // With one item for both, CalculateShare couldn't tell the payment from the accruals made for
    // it.
    if (ProvisionItem() == PaidItem())
        RefuseQuietly(*txtProSiraNo, u"Provizyon kalemi, hesaplanacak kalemle aynı olamaz. Başka bir kalem seçiniz."_s);
    if (!isDefined(DeductionItem())) RefuseQuietly(*txtKesintiSiraNo, u"Hesap kodunda bu kesinti yok."_s);
    // A total of 0 would make every share before the month of payment 0.
    if (Amount(Row(), u"TOPLAMTUTAR") == 0) RefuseQuietly(*txtToplamTutar, u"Toplam tutar sıfır olamaz."_s);
}

#include "moc_provizyon_tanim_form.cpp"
