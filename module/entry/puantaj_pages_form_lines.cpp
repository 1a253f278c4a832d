// The payroll lines of the month: finding, changing and storing them.

#include <QScopedValueRollback>

#include "framework/controls/db_number.h"
#include "framework/controls/key_edit.h"
#include "framework/controls/rehber_btn.h"
#include "framework/controls/zel_edit.h"
#include "framework/data/sql.h"
#include "framework/foundation/amounts.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/sql_text.h"
#include "framework/foundation/thread_session.h"
#include "framework/grids/zelvar_grid.h"
#include "module/common/parameter_row.h"
#include "module/common/payroll_settings.h"
#include "module/engine/lines/line_amounts.h"
#include "module/engine/lines/pension_contributions.h"
#include "module/entry/puantaj_pages_form.h"
#include "module/entry/puantaj_giris.h"
#include "platform/controls/standard.h"
#include "platform/data/data_source.h"
#include "module/shell/payroll_lookups.h"
#include "module/shell/refusal.h"
#include "module/shell/save_transaction.h"

namespace {

constexpr int NoSuchItemText = 501;

bool IsItemNumber(int number) { return number >= 1 && number <= 255; }

}  // namespace

bool TPuantajPagesForm::FindLine(TXQuery& lines, ItemKey item) const {
    std::vector<Variant> key = EmployeeKey();
    key.push_back(item.kind);
    key.push_back(item.number);
    return lines.FindKey(key);
}

// The row is read again, as a colleague may have changed it.
void TPuantajPagesForm::ReadLineAgain() {
    if (Puantaj_kyk->State() == TDataSetState::Browse && !FindLine(*Puantaj_kyk, ItemKey::OfRow(*Puantaj_kyk)))
        Puantaj_kyk->First();
}

bool TPuantajPagesForm::ReadItem() {
    return item_->RecSQL(ItemDefinitionSql(CurrentCompany(), *Qu_SicilAy, ItemKey::OfRow(*Puantaj_kyk)));
}

// --- Showing a line ---

// A changed line is stored together with the employee-month, so that is put into the edit state, too. Writing its
// AYICI, which is 0 already, does this without changing a value.
void TPuantajPagesForm::LineStateChange(TObject* Sender) {
    if (dynamic_cast<TDataSource&>(*Sender).State() == TDataSetState::Edit)
        Qu_SicilAy->FieldByName(u"AYICI")->SetAsInteger(0);
}

void TPuantajPagesForm::puantaj_kyk_dsDataChange(TObject*, TField*) {
    if (Puantaj_kyk->State() != TDataSetState::Browse) return;
    MarkCurrentLines();
    read_ = LineAmounts::OfRow(*Puantaj_kyk);
    eskiDeger_ = read_.deger;
    calculatedAmounts_.reset();
    KYKM_tur->SetItemIndex(Count(*Puantaj_kyk, u"TIP") - 1);
    if (Count(*Puantaj_kyk, u"SIRA_NO") <= 0) return;
    kyk_ad->SetText(ItemKey::OfRow(*Puantaj_kyk).Name().value_or(QString()));
    if (!ReadItem()) return;
    EnableLineFields();
    const TWinControl* const focused = ActiveControl();
    if (AllowsOnlyValueOrAmount() && focused && focused != SicNo && Kyk->ContainsControl(focused)) FocusLineField();
}

void TPuantajPagesForm::EnableLineFields() {
    const char kind = Letter(*item_, u"CARPAN", ' ');
    const int type = Count(*Puantaj_kyk, u"TIP");
    const bool isFixed = Text(*item_, u"CARPAN") == u"B";
    const bool onlyOne = AllowsOnlyValueOrAmount();
    const bool takesNet =
        Letter(*item_, u"SSK_GUN", ' ') == 'H' && TypedNetMultipliers.contains(QLatin1Char(kind)) && IsPay(type);
    const bool takesValue = onlyOne ? !isFixed : ValueMultipliers.contains(QLatin1Char(kind));
    const auto enable = [this](TWinControl& field, bool takesIt) {
        // If the focused field were disabled, the next input would be lost, so the focus moves first.
        if (!takesIt && ActiveControl() == &field) sira_no->SetFocus();
        field.SetEnabled(!isClosed_ && takesIt);
    };
    enable(*deger, takesValue);
    if (onlyOne) enable(*tutar, isFixed);
    enable(*Neti, takesNet && (!onlyOne || isFixed));
    Neti->SetVisible(IsPay(type));
    Neti_L->SetVisible(IsPay(type));
}

void TPuantajPagesForm::FocusLineField() {
    for (TWinControl* field : std::initializer_list<TWinControl*>{deger, tutar})
        if (field->CanFocus()) return field->SetFocus();
}

void TPuantajPagesForm::puantaj_m_dsDataChange(TObject*, TField*) {
    MarkCurrentLines();
    if (puantaj_m->State() == TDataSetState::Browse && Count(*puantaj_m, u"SIRA_NO") > 0)
        muafiyet_ad->SetText(ItemKey::OfRow(*puantaj_m).Name().value_or(QString()));
}

// --- Going to a line ---

// Whether the focus moves on from this field in tab order, not back to one before it.
bool TPuantajPagesForm::MovesForwardFrom(TWinControl& field) const {
    const std::vector<TWinControl*> order = TabControls();
    const auto place = [&](const TWinControl* control) { return std::ranges::find(order, control) - order.begin(); };
    return place(ActiveControl()) >= place(&field);
}

void TPuantajPagesForm::sira_noExit(TObject*) {
    const TWinControl* const next = ActiveControl();
    if (!MovesForwardFrom(*sira_no) || dynamic_cast<const TZelvarGrid*>(next)) return;
    const int number = TextToInt(sira_no->TypedKey());
    if (!IsItemNumber(number)) Refuse(*sira_no, NoItemNumberText());
    const int type = Count(*Puantaj_kyk, u"TIP");
    if (type < Earning || type > Deduction) return;  // an invalid kind was just refused, which moved the focus
    const bool goesOn = next == sira_no || next == FindNextControl(sira_no, true);  // a clicked control keeps the focus
    SaveChanges();
    if (!FindLine(*Puantaj_kyk, {type, number})) {
        Puantaj_kyk->First();
        Refuse(*sira_no, NoSuchItemText);
    }
    if (goesOn) FocusLineField();
}

// Choosing another kind of item shows its first line.
void TPuantajPagesForm::KYKM_turClick(TObject*) {
    const int type = KYKM_tur->ItemIndex() + 1;
    const int shown = Count(*Puantaj_kyk, u"TIP");
    if (type < 1 || type == shown || Puantaj_kyk->State() == TDataSetState::Insert) return;
    SaveChanges();
    std::vector<Variant> key = EmployeeKey();
    key.push_back(type);
    if (Puantaj_kyk->FindKey(key)) return;
    Puantaj_kyk->First();
    KYKM_tur->SetItemIndex(Count(*Puantaj_kyk, u"TIP") - 1);
    ShowMessageBox(GetIdText(NoSuchItemText), InformationMessage);
}

// This hidden edit follows the item kind in tab order. From here Tab goes on to the line's number.
void TPuantajPagesForm::golge_turEnter(TObject*) { sira_no->SetFocus(); }

void TPuantajPagesForm::PickItem(TKeyEdit& edit, int Tip, const QString& title) {
    TLookup ofWageCode = ItemLookup(Tip);
    ofWageCode.title = title;
    ofWageCode.restriction =
        Sql(u" tip = %1 and sira_no in (select sira_no from hesapdet where %2 and tip = %1 And hesapkodu = %3)", Tip,
            Raw(OfMonth()), Text(*Qu_SicilAy, u"HESAPKODU"));
    PickInto(edit, ofWageCode);
}

void TPuantajPagesForm::sira_no_rehberClick(TObject*) { PickItem(*sira_no, KYKM_tur->ItemIndex() + 1, GetIdText(394)); }
void TPuantajPagesForm::sira_no2_rehberClick(TObject*) { PickItem(*sira_no2, Exemption, GetIdText(394)); }

void TPuantajPagesForm::sira_no2Exit(TObject*) {
    if (!MovesForwardFrom(*sira_no2) || puantaj_m->State() == TDataSetState::Insert) return;
    const int number = TextToInt(sira_no2->TypedKey());
    if (!IsItemNumber(number)) Refuse(*sira_no2, NoItemNumberText());
    SaveChanges();
    if (!FindLine(*puantaj_m, {Exemption, number}) || ItemKey{Exemption, number}.Name().value_or(QString()).isEmpty()) {
        puantaj_m->First();
        Refuse(*sira_no2, NoSuchItemText);
    }
}

// The first click of a double click may store a line, which scrolls a long list back to its top. Another row is under
// the mouse then, so the second click selects none.
void TPuantajPagesForm::GoToSelectedLine(const TZelvarGrid& grid, int Tip) {
    const int number = TextToInt(grid.Cells(1, grid.Row()));
    if (number == 0) return;
    if (!clicksAgain_) {
        SaveChanges();
        FindLine(*Puantaj_kyk, {Tip, number});
    }
    KYKM_tur->Enabled() ? FocusLineField() : SicNo->SetFocus();
}

void TPuantajPagesForm::KazancGridDblClick(TObject*) { GoToSelectedLine(*KazancGrid, 1); }
void TPuantajPagesForm::YardimGridDblClick(TObject*) { GoToSelectedLine(*YardimGrid, 2); }
void TPuantajPagesForm::KesintiGridDblClick(TObject*) { GoToSelectedLine(*KesintiGrid, 3); }

void TPuantajPagesForm::MuafiyetGridDblClick(TObject*) {
    const int number = TextToInt(MuafiyetGrid->Cells(1, MuafiyetGrid->Row()));
    if (number == 0) return;
    SaveChanges();
    FindLine(*puantaj_m, {Exemption, number});
    if (tutar2->CanFocus()) return tutar2->SetFocus();
    if (sira_no2->CanFocus()) sira_no2->SetFocus();
}

// Saving shows the next line. If the focus stayed in the amount, the clerk would type there what he means for the line
// before.
void TPuantajPagesForm::FocusLineNumber() {
    const TWinControl* const focused = ActiveControl();
    if (Satir->ContainsControl(focused) && sira_no->CanFocus()) sira_no->SetFocus();
    if (focused == tutar2 && sira_no2->CanFocus()) sira_no2->SetFocus();
}

// --- Values and amounts ---

void TPuantajPagesForm::degerExit(TObject*) { CalculateAmount(); }

// Calculates only when the value has changed, so that a typed amount stays.
void TPuantajPagesForm::CalculateAmount() {
    const double value = Amount(*Puantaj_kyk, u"DEGER");
    if (value == eskiDeger_ || !ReadItem()) return;
    eskiDeger_ = value;
    CalculateLine(*item_);
    calculatedAmounts_ = LineAmounts::OfRow(*Puantaj_kyk);
}

// Calculates the line again in case a colleague has stored another wage since the value was typed. An amount or net
// that was typed stays.
void TPuantajPagesForm::RecalculateByNewWage() {
    if (calculatedAmounts_ == LineAmounts::OfRow(*Puantaj_kyk) && ReadItem() && FollowsFromWage(*item_))
        CalculateLine(*item_);
}

// An amount that the clerk types, for overtime for example, replaces the line's hours, so they are cleared.
void TPuantajPagesForm::DropOverwrittenHours() {
    const LineAmounts entered = LineAmounts::OfRow(*Puantaj_kyk), last = calculatedAmounts_.value_or(read_);
    const bool hasTypedNet = IsPay(Count(*Puantaj_kyk, u"TIP")) && entered.neti != 0 && entered.neti != last.neti;
    if (entered.deger == 0 || (entered.tutar == last.tutar && !hasTypedNet) || !ReadItem()) return;
    if (const double value = ValueAfterTypedAmount(*item_, entered.deger); value != entered.deger)
        Puantaj_kyk->FieldByName(u"DEGER")->SetAsFloat(value);
}

// A typed amount clears the line's old net: otherwise the next gross-up would find the old amount again from it, and
// the next pension run would take a typed contribution for its own. An insurance premium keeps its exempt part, which
// is in the same column. When the clerk clears a net, the gross that was found for it goes, too.
void TPuantajPagesForm::DropOldNet() {
    const LineAmounts entered = LineAmounts::OfRow(*Puantaj_kyk), last = calculatedAmounts_.value_or(read_);
    if (Count(*Puantaj_kyk, u"TIP") >= Deduction && !IsContributionShare(entered.neti)) return;
    if (entered.neti == 0 && read_.neti != 0 && entered.tutar == read_.tutar && entered.deger == read_.deger) {
        if (entered.deger != 0 && ReadItem()) return CalculateLine(*item_);
        return Puantaj_kyk->FieldByName(u"TUTAR")->SetAsFloat(0);
    }
    const bool isOther = entered.tutar != last.tutar || entered.tutar != read_.tutar;
    if (entered.neti == 0 || entered.neti != last.neti || !isOther || !ReadItem()) return;
    const bool isNetByRule = FollowsFromWage(*item_) ? HasNetWage(*Qu_SicilAy) && entered.deger != 0
                                                     : Count(*item_, u"IYEDEK2") == 1 && entered.tutar == last.tutar;
    if (!isNetByRule) Puantaj_kyk->FieldByName(u"NETI")->SetAsFloat(0);
}

std::array<TPuantajPagesForm::DebtField, 3> TPuantajPagesForm::DebtFields() {
    return {{{*Borctut, u"BORCU", borc_}, {*BorcTak, u"BORCTAK", taksit_}, {*borcFaiz, u"BORCFAIZ", faiz_}}};
}

void TPuantajPagesForm::BorcBilgileriGoster() {
    TXQuery month(nullptr);
    month.RecSQL(u"Select * from sicilay where "_s + OfEmployee());
    for (const DebtField& debt : DebtFields()) {
        debt.edit.SetText(TutarYaz(Amount(month, debt.column)));
        debt.lastValue = debt.edit.AsFloat();
    }
}

// Also runs when the employee-month is stored while the clerk is still typing in one of the debt fields.
void TPuantajPagesForm::BorcExit(TObject*) {
    if (SicilNo().isEmpty()) return;
    for (const DebtField& debt : DebtFields())
        if (const double typed = debt.edit.AsFloat(); std::exchange(debt.lastValue, typed) != typed)
            Qu_SicilAy->FieldByName(debt.column)->SetAsFloat(typed);
}

// --- Storing employee month, line and exemption together, or none of them ---

void TPuantajPagesForm::Puantaj_kykBeforePost(TObject*) {
    const int type = Count(*Puantaj_kyk, u"TIP");
    if (type < Earning || type > Deduction) Refuse(*KYKM_tur, EmptyFieldText);
    if (!IsItemNumber(Count(*Puantaj_kyk, u"SIRA_NO"))) Refuse(*sira_no, NoItemNumberText());
    CalculateAmount();  // the clerk may save without leaving the value's field
    DropOverwrittenHours();
    RecalculateByNewWage();
    DropOldNet();
}

void TPuantajPagesForm::Qu_SicilAyBeforePost(TObject*) {
    if (Qu_SicilAy->State() == TDataSetState::Insert) Abort();  // no employee has been chosen yet
    BeginSave(*Qu_SicilAy, [this] { CompleteMonthRow(); });
}

void TPuantajPagesForm::Qu_SicilAyAfterPost(TObject*) {
    const bool storesLine = Puantaj_kyk->State() != TDataSetState::Browse;
    const bool hasExemptions = !Text(*puantaj_m, u"SICILNO").trimmed().isEmpty();
    const std::array lines{Puantaj_kyk, puantaj_m};
    CompleteSave(*Qu_SicilAy, std::span(lines).first(hasExemptions ? 2 : 1));
    if (!storesLine) Puantaj_kyk->Next();
    ReloadGrids();
    const QScopedValueRollback stored(sicilayChanged_, false);
    Qu_SicilAy->FindKey(EmployeeKey());
    BorcBilgileriGoster();
}

// Cancelling reads the employee again, which shows his first line. The clerk still has the line in mind that he was on,
// so that is remembered.
void TPuantajPagesForm::Qu_SicilAyBeforeCancel(TObject*) {
    if (!Puantaj_kyk->Active() || !puantaj_m->Active()) return;  // no employee is shown yet
    cancelled_ = {ItemKey::OfRow(*Puantaj_kyk), ItemKey::OfRow(*puantaj_m)};
}

void TPuantajPagesForm::Qu_SicilAyAfterCancel(TObject*) {
    if (Puantaj_kyk->State() == TDataSetState::Browse && !FindLine(*Puantaj_kyk, cancelled_.line)) Puantaj_kyk->First();
    if (puantaj_m->State() == TDataSetState::Browse && !FindLine(*puantaj_m, cancelled_.exemption)) puantaj_m->First();
}
