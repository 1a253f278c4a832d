/*
 * Shows the employees whose entry or leaving date falls in a month in two lists, and lets the user
 * tick some of each. FormOlustur builds the rows from one query, then ticks those found in the
 * caller's selections. The form keeps pointers to these selections, and FormClose overwrites both
 * with the ticked rows. So the caller's vectors must outlive the form, and hold the user's choice
 * only after it closes.
 */
#include "module/period/devir_ise_giris_cikis_form.h"

#include "framework/data/sql.h"
#include "framework/foundation/messages.h"
#include "module/common/parameter_row.h"
#include "module/common/payroll_numbers.h"
#include "module/common/payroll_settings.h"
#include "platform/controls/list_view.h"
#include "platform/controls/standard.h"

#include "module/period/devir_ise_giris_cikis_form.form.inc"

namespace {

using Selection = TDevirIseGirisCikisForm::Selection;

// Message numbers of the captions, in the order in which FillLists sets the sub-items. The check
// box column comes before them, so the first caption belongs to sub-item 0.
constexpr int ColumnTexts[] = {579, 154, 164, 582, 1617, 593, 266};
constexpr int CheckBoxWidth = 21;

void AddColumns(TListView& list) {
    list.Columns()->Add()->SetWidth(CheckBoxWidth);
    for (const int text : ColumnTexts) list.Columns()->Add()->SetCaption(GetIdText(text));
}

// Relies on FillLists putting ISYERI and SICILNO into the first two sub-items. Both are needed,
// since the list can hold several companies.
TSicil EmployeeOf(const TListItem& row) { return {row.SubItem(0), row.SubItem(1)}; }

void SetAllChecked(TListView& list, bool checked) {
    for (int i = 0; i < list.Count(); ++i) list.Item(i)->SetChecked(checked);
}

// Also clears the rows that aren't in the selection. Selected employees without a row are skipped
// here, so they are gone from the selection once the form closes.
void RestoreChecks(TListView& list, const Selection& selection) {
    for (int i = 0; i < list.Count(); ++i)
        list.Item(i)->SetChecked(std::ranges::find(selection, EmployeeOf(*list.Item(i))) != selection.end());
}

Selection CollectChecked(const TListView& list) {
    Selection selection;
    for (int i = 0; i < list.Count(); ++i)
        if (list.Item(i)->Checked()) selection.push_back(EmployeeOf(*list.Item(i)));
    return selection;
}

// Both ends of the month count. An empty company list is replaced by the current company, because
// IN () without values is not valid SQL.
QString OpenEmployees(const QStringList& companies, YearMonth month) {
    return Sql(
        u"SELECT SICIL.ISYERI, SICILNO, ADI, SOYADI, MERNISNO, GIRISTAR, CIKISTAR FROM SICIL, SIRKET WHERE "
        "(GIRISTAR BETWEEN %1 AND %2 OR CIKISTAR BETWEEN %1 AND %2) AND SICIL.ISYERI = SIRKET.ISYERI AND "
        "SIRKET.ISYERI IN (%3) ORDER BY SICIL.ISYERI, SICILNO",
        SqlDate(month.FirstDay()), SqlDate(month.LastDay()),
        companies.isEmpty() ? QStringList{CurrentCompany()} : companies);
}

}  // namespace

// Both selections have the same type, so the compiler doesn't notice swapped arguments: those who
// leave come first, those who enter second.
std::unique_ptr<TDevirIseGirisCikisForm> TDevirIseGirisCikisForm::FormOlustur(TComponent* owner,
                                                                              Selection& IstenCikanlar,
                                                                              Selection& IseGirenler,
                                                                              const QStringList& SirketList,
                                                                              YearMonth newMonth) {
    std::unique_ptr<TDevirIseGirisCikisForm> form(CreateComponent<TDevirIseGirisCikisForm>(owner, -1, -1));
    form->FIseGirenler = &IseGirenler;
    form->FIstenCikanlar = &IstenCikanlar;
    form->SetCaptions(newMonth);
    AddColumns(*form->lvIseGirenler);
    AddColumns(*form->lvIstenCikanlar);
    form->FillLists(SirketList, newMonth);
    // Ticks are set on existing rows, so the lists must be filled before this.
    RestoreChecks(*form->lvIseGirenler, IseGirenler);
    RestoreChecks(*form->lvIstenCikanlar, IstenCikanlar);
    return form;
}

void TDevirIseGirisCikisForm::SetCaptions(YearMonth month) {
    const QString name = UpperTurkish(GetMonthName(month.month));
    lblIseGirenler->SetCaption(u"  %1 ayında İşe Girenler"_s.arg(name));
    lblIstenCikanlar->SetCaption(u"  %1 ayında İşten Çıkanlar"_s.arg(name));
}

void TDevirIseGirisCikisForm::FillLists(const QStringList& companies, YearMonth month) {
    for (const TXQuery& employee : Rows(OpenEmployees(companies, month))) {
        const auto dateOf = [&](QStringView column) { return employee.FieldByName(column)->AsDateTime(); };
        // Each employee gets one row, and the leaving date decides. Someone who enters on the 5th
        // and leaves on the 20th of the month is listed only among those who leave. The others
        // have their entry date in the month, or the query wouldn't have returned them.
        TListItem* row = (month.Contains(dateOf(u"CIKISTAR")) ? lvIstenCikanlar : lvIseGirenler)->Add();
        int column = 0;
        // The order must match ColumnTexts, and EmployeeOf reads the first two.
        for (const QStringView text : {u"ISYERI", u"SICILNO", u"ADI", u"SOYADI", u"MERNISNO"})
            row->SetSubItem(column++, Text(employee, text));
        // The leaving date is often not set, and then its cell stays empty.
        for (const TDateTime date : {dateOf(u"GIRISTAR"), dateOf(u"CIKISTAR")})
            row->SetSubItem(column++, IsDateSet(date) ? DateToText(date) : QString());
    }
}

void TDevirIseGirisCikisForm::tbCheckAll1Click(TObject*) { SetAllChecked(*lvIseGirenler, true); }
void TDevirIseGirisCikisForm::tbCheckAll2Click(TObject*) { SetAllChecked(*lvIstenCikanlar, true); }
void TDevirIseGirisCikisForm::tbClearAll1Click(TObject*) { SetAllChecked(*lvIseGirenler, false); }
void TDevirIseGirisCikisForm::tbClearAll2Click(TObject*) { SetAllChecked(*lvIstenCikanlar, false); }

// Replaces the selections instead of adding to them, so a row that was unticked is removed from
// the caller's vector too.
void TDevirIseGirisCikisForm::FormClose(TObject*, TCloseAction&) {
    *FIseGirenler = CollectChecked(*lvIseGirenler);
    *FIstenCikanlar = CollectChecked(*lvIstenCikanlar);
}

#include "moc_devir_ise_giris_cikis_form.cpp"
