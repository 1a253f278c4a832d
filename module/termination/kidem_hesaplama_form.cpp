/*
 * Shows one employee's severance and notice pay and lets the clerk try out an exit date, correct
 * the days and edit the items behind the wage. Calculate is the centre: the handlers change the
 * record, the exit date or the items and then call it, and it refills the boxes from rules_.
 * Filling a box raises the same events as typing, so isShowing_ tells the handlers to ignore those
 * changes. The item page has its own query, which is open only while that page is shown, and its
 * changes reach the employee list when the clerk goes back.
 */
#include "module/termination/kidem_hesaplama_form.h"

#include <QScopeGuard>
#include <QScopedValueRollback>

#include "framework/controls/zel_mask_edit.h"
#include "framework/data/unsaved_input.h"
#include "framework/forms/bas_gfrm_dm.h"
#include "framework/forms/form_status_line.h"
#include "framework/foundation/sql_dialect.h"
#include "module/common/employee_locks.h"
#include "module/common/questions.h"
#include "module/common/row_dates.h"
#include "module/shell/batch_window.h"
#include "module/shell/payroll_lookups.h"
#include "module/shell/save_transaction.h"
#include "module/shell/table_editor_parts.h"
#include "platform/controls/menu.h"
#include "platform/runtime/clock.h"

#include "module/termination/kidem_hesaplama_form.form.inc"

namespace {

const ProgramForm<TKidemHesaplamaForm> registration;

// DEGISENDEGER says whether the items' stored amounts count. These are its letters, in the order of the list.
const QString ChoiceLetters = u"BEH"_s;
// The values double as positions in ChoiceLetters and in the list box, so the three must keep the
// same order. StoredAmounts, for example, is 1, the letter 'E' and the second entry of the list.
enum Choice { NothingChosen, StoredAmounts, AmountsAtExit };

// A letter other than 'B' and 'E' counts as AmountsAtExit. KidemBeforePost therefore writes 'H'
// for it.
Choice ChoiceOf(const TDataSet& Kidem) {
    const char letter = Letter(Kidem, u"DEGISENDEGER");
    return letter == 'B' ? NothingChosen : letter == 'E' ? StoredAmounts : AmountsAtExit;
}

// If nothing is chosen, the stored amounts count, unless the clerk has just typed an exit date. Then the amounts are
// calculated for that date.
CompanySeverance::Amounts AmountsOf(const TDataSet& Kidem, bool dateWasGiven) {
    // An explicit choice wins over the date: with 'E' the stored amounts count even for a date
    // that was typed in.
    const Choice choice = ChoiceOf(Kidem);
    return choice == AmountsAtExit || (choice == NothingChosen && dateWasGiven) ? CompanySeverance::CalculatedAtExit
                                                                                : CompanySeverance::Stored;
}

QString Money(double amount) { return FloatToFixedText(RoundAmount(amount), AmountDecimals(), true); }

}  // namespace

QString TKidemHesaplamaForm::Employee() const { return Text(*Kidem, u"SICILNO"); }

// --- The form ---

void TKidemHesaplamaForm::FormCreate(TObject*) {
    SicilNoVar = true;
    SicilComp = SicilNo;
    // Calculate and the grid handlers dereference rules_ and items_ without a test, so both are
    // filled before EditTable connects the data.
    rules_.emplace(CurrentCompany());
    SetItemCaptions(*cbbDEGISENDEGER->Items(), {14588, 175, 176});
    CompleteColumns(*KidemPuaGrid, *KidemPua_ds);
    items_.emplace(SeveranceItemPage::Controls{*KidemPua, *SiraNo, *SiraNoReh, *DetayGolge, *KidemPuaGrid, 3}, 1);
    KidemHesPage->SetActivePage(Bilgiler);
    EditTable({.source = Kidem_ds,
               .select = u"Select * From KIDEM where "_s + BuildWorkplaceFilter(),
               .list = KidemGrid,
               .addsRows = false,
               .firstField = SicilNo});
}

// The rules may have been changed in another window meanwhile, so they are read again.
void TKidemHesaplamaForm::Activate() {
    TTableEditorForm::Activate();
    // While rules_ is empty, FormCreate has not prepared the form yet and there is nothing to
    // renew.
    if (!rules_) return;
    rules_.emplace(CurrentCompany());
    Navigate();
}

// The main form's buttons work on one data source at a time. Each change of page or window must
// therefore hand over the source of the page that is now visible.
void TKidemHesaplamaForm::Navigate() {
    TBasGFrmDM& module = *GetMainForm();
    if (KidemHesPage->ActivePage() == Detaylar) return module.SetDS(KidemPua_ds);
    module.SetDS(Kidem_ds);
    module.ZelButonSetNotInsert();
}

// This runs before the switch, so ActivePage is still the page that is being left. The item page
// can be opened only if an employee is shown.
void TKidemHesaplamaForm::KidemHesPageChanging(TObject*, bool& AllowChange) {
    if (KidemHesPage->ActivePage() == Detaylar) {
        AllowChange = MayLeaveRecord(*KidemPua);
        // Once the query is closed, the item handlers return at their test of Active().
        if (AllowChange) KidemPua->Close();
    } else {
        AllowChange = !Employee().isEmpty();
    }
}

// This runs after the switch, so ActivePage is the new page. The exchange clears the flag, so many
// item changes cost one reload of the list.
void TKidemHesaplamaForm::KidemHesPageChange(TObject*) {
    if (KidemHesPage->ActivePage() == Detaylar) {
        items_->Open(Employee(), true);
    } else if (std::exchange(itemsChanged_, false)) {
        ReloadList();
    }
    Navigate();
}

void TKidemHesaplamaForm::ReloadList() {
    KidemGrid->SetActive(false);
    KidemGrid->SetActive(true);
}

// --- Severance and notice pay ---

void TKidemHesaplamaForm::SicilRehClick(TObject*) { PickInto(*SicilNo, EmployeeLookup()); }

// An exit date that the clerk has tried out stays as long as the same employee is shown.
void TKidemHesaplamaForm::Kidem_dsDataChange(TObject*, TField* Field) {
    // A null Field means that the row as a whole has changed, not a single value. While the row is
    // in Edit state, DaysExit and the other input handlers decide when to calculate.
    if (Field || isShowing_ || !Kidem->Active() || Kidem->State() == TDataSetState::Edit) return;
    // The exchange stands first so that shown_ is updated in every case. A new employee drops the
    // date that was tried out and starts with the exit date of his record, or today if he has
    // none.
    if (std::exchange(shown_, Employee()) != Employee() || !dateWasGiven_) {
        dateWasGiven_ = false;
        exit_ = ExitDateOr(*Kidem, Today());
    }
    Calculate();
}

void TKidemHesaplamaForm::CikisTarExit(TObject*) {
    const std::optional<TDateTime> exit = ParseDate(CikisTar->Text());
    // The next lines dereference exit, so they rely on the refusal to leave the function.
    if (!exit) RefuseQuietly(*CikisTar, u"Geçerli bir çıkış tarihi giriniz."_s);
    // A date equal to exit_ is not compared with the entry date. The clerk can thus leave the box
    // unchanged even if the record's own exit date is before the entry.
    if (*exit != exit_ && *exit < pay_.GirisTar)
        RefuseQuietly(*CikisTar, u"Çıkış tarihi giriş tarihinden önce olamaz."_s);
    exit_ = *exit;
    dateWasGiven_ = true;
    Calculate();
}

void TKidemHesaplamaForm::Calculate() {
    // The rollback restores the former value instead of setting false, so a call from a handler
    // that is already showing does not end that handler's protection.
    const QScopedValueRollback showing(isShowing_, true);
    // Without an employee the result is an empty Severance, which overwrites the figures of the
    // one shown before.
    pay_ = Employee().isEmpty() ? Severance() : rules_->Of(*Kidem, exit_, AmountsOf(*Kidem, dateWasGiven_));
    AdSoyad->SetText(NameOf(*Kidem));
    DetayPersonel->SetText(Employee() + u" - "_s + NameOf(*Kidem));
    GirisTar->SetText(DateText(pay_.GirisTar));
    CikisTar->SetText(DateToText(exit_));
    CalG->SetText(QString::number(pay_.KCalg));
    IhbG->SetText(QString::number(pay_.IGun));
    Ihbar->SetChecked(IsYes(*Kidem, u"IHBAR_VAR"));
    cbbDEGISENDEGER->SetItemIndex(ChoiceOf(*Kidem));
    KEsasGun->SetText(FormatFloat(u"#,##0.00"_s, pay_.KEsasGun));
    const std::pair<TZelEdit*, double> amounts[] = {
        {Ucret, pay_.Ucreti},
        {KEsasKaz, pay_.KEsasKaz},
        {Kbrut, pay_.Kbrut},
        {KDamga, pay_.KDamga},
        {KNet, pay_.KNet},
        {IBrut, pay_.IBrut},
        {IGv, pay_.IGv},
        {IDamga, pay_.IDamga},
        {INet, pay_.INet},
        {IAsgUcrGV_IND, pay_.IAsgUcrGV_IND},
        {IAsgUcrDV_IND, pay_.IAsgUcrDV_IND},
        {ToplamTazminat, pay_.Total()},
        {YillikToplam, pay_.atot * 12},
        {AylikToplam, pay_.atot},
        {GunlukToplam, pay_.gtot},
    };
    for (const auto& [box, amount] : amounts) box->SetText(Money(amount));
    // Days of service with a monthly wage of 0 point to missing items in the wage code. Without
    // days, a result of 0 needs no explanation.
    if (pay_.KCalg > 0 && pay_.atot == 0)
        TFormStatusLine::ShowNote(
            *this, u"Kıdem tazminatı 0 çıktı: hesap kodunun kıdem kalemlerini 67 numaralı programda tanımlayınız."_s);
}

// Fills the calculated cells of a list row from the grid's own query, not from the current record.
// It passes false because a date that was tried out belongs only to the employee shown in the
// boxes.
void TKidemHesaplamaForm::KidemGridWriteData(int Row) {
    const TXQuery& employee = *KidemGrid->GridQuery();
    if (Text(employee, u"SICILNO").isEmpty()) return;
    const TDateTime exit = ExitDateOr(employee, Today());
    const Severance pay = rules_->Of(employee, exit, AmountsOf(employee, false));
    int column = 1;
    // The column is raised before each use, so the cells go to columns 2 to 8: the name to 2 and
    // the net notice pay to 8.
    for (const QString& cell :
         {NameOf(employee), DateToText(pay.GirisTar), DateToText(exit), QString::number(pay.KCalg),
          QString::number(pay.IGun), Money(pay.KNet), Money(pay.INet)})
        KidemGrid->SetCells(++column, Row, cell);
}

// --- The clerk's input ---

void TKidemHesaplamaForm::DaysChange(TObject* Sender) {
    const bool isService = Sender == CalG;
    if (isShowing_ || Employee().isEmpty()) return;
    const int days = (isService ? CalG : IhbG)->AsInteger();
    TField& stored = *Kidem->FieldByName(isService ? u"CALG" : u"IHBG");
    // Outside Edit state, a number equal to the calculated one is no input and must not change the
    // row. In Edit state it is stored all the same: if 1,000 was calculated and the clerk types
    // 1,001 and then 1,000 again, 1,001 must not stay behind.
    if (days != (isService ? pay_.KCalg : pay_.IGun) || Kidem->State() == TDataSetState::Edit)
        stored.SetAsInteger(days);
}

void TKidemHesaplamaForm::DaysExit(TObject* Sender) {
    // If the box still agrees with the last result, nothing was typed that calls for a new
    // calculation.
    if (dynamic_cast<TZelEdit&>(*Sender).AsInteger() == (Sender == CalG ? pay_.KCalg : pay_.IGun)) return;
    Calculate();
    // The fallback 0 shows that the record has no exit date. Only then does the clerk need the
    // note.
    if (ExitDateOr(*Kidem, 0) == 0)
        ShowStatus(*this,
                   u"Girdiğiniz gün sayısı, personelin çıkış tarihi kaydedilince tazminat hesabında kullanılır."_s);
}

// Both values belong to the card. The row of KIDEM only holds them until KidemBeforePost writes them there.
void TKidemHesaplamaForm::ChoiceChange(TObject*) {
    if (isShowing_ || Employee().isEmpty()) return;
    const QString notice = Ihbar->Checked() ? u"E"_s : u"H"_s;
    // The list index picks the letter at the same position: index 2 gives 'H'.
    const QString choice = ChoiceLetters.mid(cbbDEGISENDEGER->ItemIndex(), 1);
    {
        const QScopedValueRollback showing(isShowing_, true);
        MarkRowAsEdited();
        Kidem->EnabledInternalEdit();
        // Guards end in reverse order, so the internal edit is closed while isShowing_ is still
        // set, even if setting a field throws.
        const auto edits = qScopeGuard([this] { Kidem->DisableInternalEdit(); });
        Kidem->FieldByName(u"IHBAR_VAR")->SetAsString(notice);
        Kidem->FieldByName(u"DEGISENDEGER")->SetAsString(choice);
    }
    Calculate();
}

// The checks come before BeginSave, so a refused record starts no save. The function given to
// BeginSave writes the two card values, and KidemAfterPost completes the save.
void TKidemHesaplamaForm::KidemBeforePost(TObject*) {
    if (Count(*Kidem, u"CALG") < 0) Refuse(*CalG, u"Toplam çalışma günü ve ihbar günü eksi olamaz."_s);
    if (Count(*Kidem, u"IHBG") < 0) Refuse(*IhbG, u"Toplam çalışma günü ve ihbar günü eksi olamaz."_s);
    DemandUnlockedCard(CurrentCompany(), Employee());
    BeginSave(*Kidem, [this] {
        ExecuteSql(Sql(u"UPDATE SICIL SET IHBAR_VAR=%1, DEGISENDEGER=%2 WHERE ISYERI=%3 AND SICILNO=%4",
                       Letter(*Kidem, u"IHBAR_VAR"), ChoiceLetters[ChoiceOf(*Kidem)], CurrentCompany(), Employee()));
    });
}

void TKidemHesaplamaForm::KidemAfterPost(TObject*) {
    CompleteSave(*Kidem);
    Calculate();
}

// --- The items of the severance wage ---

void TKidemHesaplamaForm::KidemPua_dsStateChange(TObject*) {
    // The buttons are refreshed only if they currently work on the items. Otherwise a state change
    // here would disturb the employee's page.
    if (TBasGFrmDM* module = GetMainForm(); module && module->GlobInQ() == KidemPua) module->ZelButonSet();
}

// Derives the monthly and daily amounts from the yearly one. For a change of the row or its key it
// also reads the item's name and days per year again; while an amount is typed, it reuses
// YilKacGun and spares a query.
void TKidemHesaplamaForm::KidemPua_dsDataChange(TObject*, TField* Field) {
    if (isShowing_ || !KidemPua->Active()) return;
    const QScopedValueRollback showing(isShowing_, true);
    const bool isTyped = Field && SameName(Field->FieldName, u"TUTAR");
    if (!isTyped) {
        const ItemKey item = ItemKey::OfRow(*KidemPua);
        // Kinds count from 1, list entries from 0.
        Tip->SetItemIndex(item.kind - 1);
        KalemAdi->SetText(item.Name().value_or(QString()));
        YilKacGun =
            ReadNumber(Sql(u"SELECT %1KIDEMPUAHES(ISYERI,%2,TIP,SIRA_NO,'Y','H') FROM KIDEMDET WHERE ISYERI=%3 "
                           "AND %4",
                           Raw(GetDboPrefix()), Employee(), CurrentCompany(), item.Condition()));
    }
    // While the clerk types an amount, a month counts as 30 days.
    const double yearly = YilKacGun == 0 ? 0 : Amount(*KidemPua, u"TUTAR");
    // With 36,500 a year and 365 days, the day is worth 100. The month then shows 3,000 while the
    // amount is typed, but about 3,041.67 when the row is loaded. An item with 0 days shows 0
    // instead of dividing by it.
    const double daily = YilKacGun == 0 ? 0 : yearly / YilKacGun;
    AylikT->SetText(Money(isTyped ? daily * 30 : yearly / 12));
    GunlukT->SetText(Money(daily));
    // The amounts are read back from the boxes, so they are the rounded ones that ShareChange will
    // compare with.
    shares_ = {AylikT->AsFloat(), GunlukT->AsFloat()};
}

void TKidemHesaplamaForm::ShareChange(TObject* Sender) {
    const bool isMonthly = Sender == AylikT;
    const double typed = (isMonthly ? AylikT : GunlukT)->AsFloat();
    // An amount that equals the shown one is no input. Taken as input, a loaded month of 3,041.67
    // would turn a yearly 36,500 into about 37,007, since 3,041.67 / 30 * 365 counts the month as
    // 30 days.
    if (isShowing_ || !KidemPua->Active() || YilKacGun == 0 || typed == (isMonthly ? shares_.first : shares_.second))
        return;
    const QScopedValueRollback showing(isShowing_, true);
    const double daily = isMonthly ? typed / 30 : typed;
    KidemPua->FieldByName(u"TUTAR")->SetAsFloat(RoundAmount(daily * YilKacGun));
    // Only the other box is rewritten, so the one the clerk is typing in keeps its text.
    isMonthly ? GunlukT->SetText(Money(daily)) : AylikT->SetText(Money(daily * 30));
    shares_ = {AylikT->AsFloat(), GunlukT->AsFloat()};
}

// The kind is a part of the item's key, so choosing another kind begins another item and never changes this one.
void TKidemHesaplamaForm::TipClick(TObject*) {
    if (isShowing_ || !KidemPua->Active()) return;
    // Runs however ChooseKind ends, so the control shows the kind of the current row again even if
    // the change was refused.
    const auto showsRow = qScopeGuard([this] { Tip->SetItemIndex(Count(*KidemPua, u"TIP") - 1); });
    items_->ChooseKind(Tip->ItemIndex() + 1);
}

void TKidemHesaplamaForm::KidemPuaGridWriteData(int Row) {
    enum { KindColumn = 1, MonthlyColumn = 5, DailyColumn = 6 };
    const ItemKey item = ItemKey::OfRow(*KidemPuaGrid->GridQuery());
    // A kind outside the list gives an empty cell, because value() returns a default instead of
    // failing.
    KidemPuaGrid->SetCells(KindColumn, Row, Tip->Items()->ToList().value(item.kind - 1));
    // The raw text is the beginning of the function call, which both columns share. Each column
    // adds its own last arguments: 'A' for the monthly amount, 'G' for the daily one.
    for (const TXQuery& shares :
         Rows(Sql(u"SELECT %1'A','H') AYLIK, %1'G','H') GUNLUK FROM KIDEMPUA WHERE ISYERI=%2 AND SICILNO=%3 AND %4",
                  Raw(GetDboPrefix() + u"KIDEMPUAHES(ISYERI,SICILNO,TIP,SIRA_NO,"_s), CurrentCompany(), Employee(),
                  item.Condition()))) {
        KidemPuaGrid->SetCells(MonthlyColumn, Row, Money(Amount(shares, u"AYLIK")));
        KidemPuaGrid->SetCells(DailyColumn, Row, Money(Amount(shares, u"GUNLUK")));
    }
}

void TKidemHesaplamaForm::KidemPuaBeforePost(TObject*) {
    items_->CheckNumber();
    // KIDEMDET holds the items by wage code, KIDEMPUA by employee. An amount is accepted only if
    // the employee's code includes the same kind and number.
    if (!HasRow(Sql(u"SELECT TIP FROM KIDEMDET WHERE ISYERI=%1 AND HESAPKODU=%2 AND %3", CurrentCompany(),
                    Text(*Kidem, u"KIDHESAPKODU"), ItemKey::OfRow(*KidemPua).Condition())))
        RefuseQuietly(
            *SiraNo, u"Bu kalem, personelin hesap kodunda kıdeme girmiyor. Önce 67 numaralı programda tanımlayınız."_s);
}

void TKidemHesaplamaForm::KidemPuaAfterChange(TObject*) {
    itemsChanged_ = true;
    Calculate();
}

void TKidemHesaplamaForm::KalemMenuPopup(TObject*) {
    // The tests for an open, stored and present row come first, so that no key is read from a row
    // that does not have one yet.
    YllkTutarHesapla1->SetVisible(KidemPua->Active() && KidemPua->State() != TDataSetState::Insert &&
                                  !KidemPua->IsEmpty() && IsFixedAmount(Employee(), ItemKey::OfRow(*KidemPua)));
}

void TKidemHesaplamaForm::YllkTutarHesapla1Click(TObject*) {
    TField& yearly = *KidemPua->FieldByName(u"TUTAR");
    yearly.SetAsFloat(PaidInTwelveMonths(Employee(), ItemKey::OfRow(*KidemPua)));
    // The null field makes the handler treat the row as newly loaded, so the month is a twelfth of
    // the year and not 30 days. The amount is only set here, not posted.
    KidemPua_dsDataChange(KidemPua_ds, nullptr);
    Tutar->SetFocus();
}

void TKidemHesaplamaForm::MenuItem1Click(TObject*) {
    if (!Agrees(u"Bütün personellerin tüm kıdem detaylarına ait yıllık tutar hesaplaması yapılacaktır.\r\nDevam "
                "etmek istiyor musunuz?"_s))
        return;
    const auto show = [this](const QString& step) { ShowStatus(*this, step); };
    // The closing message is left to this method, which shows it after the figures and the list
    // have been renewed. A batch that ends in another way changes nothing on the screen.
    if (RunBatch({.name = Caption(), .doneText = BatchJob::NoClosingMessage}, show, CopyAmountsFromPayroll) !=
        BatchEnd::Done)
        return;
    Calculate();
    ReloadList();
    ShowMessageBox(u"İşlem Tamamlandı!"_s, InformationMessage);
}

#include "moc_kidem_hesaplama_form.cpp"
