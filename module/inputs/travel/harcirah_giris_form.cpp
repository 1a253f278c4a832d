/*
 * Lists and edits the business trips of one employee at a time. Leaving the number field checks
 * the employee and loads the trips, and new rows take their number from there. The end date and
 * the number of days describe the same thing, so one is derived from the other: a changed end date
 * sets the days, and on saving the days set the end date. The flag hasNewEnd_ remembers which of
 * the two was entered last.
 */
#include "module/inputs/travel/harcirah_giris_form.h"

#include "module/shell/table_editor_parts.h"
#include "module/inputs/input_windows.h"
#include "framework/controls/db_dist_combo.h"
#include "framework/data/unsaved_input.h"
#include "module/common/employments.h"
#include "module/common/payroll_numbers.h"
#include "module/shell/payroll_lookups.h"
#include "platform/runtime/clock.h"

#include "module/inputs/travel/harcirah_giris_form.form.inc"

namespace {

const ProgramForm<THarcTraFrm> registration;

TTableEditorForm::ColumnValues NewTrip(const QString& employee) {
    return {{u"ISYERI"_s, CurrentCompany()}, {u"SICILNO"_s, employee}, {u"ULKE"_s, u"TR"_s}, {u"DOVIZLI"_s, u"H"_s}};
}

}  // namespace

// No employee is chosen yet, so the query is opened with an empty number. SicilNoExit replaces
// both the query and the defaults for new rows.
void THarcTraFrm::FormCreate(TObject*) {
    EditTable({.source = HarcTraSource,
               .select = TripsSql(),
               .list = HarcGrid,
               .newRow = NewTrip(employee_),
               .firstField = BasTar});
}

QString THarcTraFrm::TripsSql() const {
    return Sql(u"Select * from HARCTRA where isyeri=%1 and sicilno=%2", CurrentCompany(), employee_);
}

void THarcTraFrm::SicilRehClick(TObject*) { PickInto(*SicilNo, EmployeeLookup()); }

void THarcTraFrm::SicilNoExit(TObject*) {
    const QString number = SicilNo->TypedKey();
    // Passing through the field without a change must not reload the list.
    if (number.isEmpty() || number == employee_) return;
    TXQuery FindQ(nullptr);
    if (!FindQ.RecSQL(Sql(u"SELECT SICILNO, ADI, SOYADI FROM SICIL WHERE ISYERI = %1 AND SICILNO = %2 AND %3",
                          CurrentCompany(), number, HasNotLeftBefore(CompanyMonth::Current().FirstDay()))))
        RefuseQuietly(*SicilNo, u"Bu ay çalışanlar arasında %1 sicil numaralı personel yok."_s.arg(number));
    // Asked before employee_ changes. If the clerk stays on the unsaved trip, the list and the
    // number still belong together.
    if (!MayLeaveRecord(*HarcTraQ)) Abort();
    employee_ = Text(FindQ, u"SICILNO");
    AdSoyad->SetText(NameOf(FindQ));
    ShowRows(TripsSql(), NewTrip(employee_));
}

void THarcTraFrm::HarcTraQAfterInsert(TObject*) {
    TField& start = *HarcTraQ->FieldByName(u"BASTARIH");
    if (!IsDateSet(start.AsDateTime())) start.SetAsDateTime(Today());
}

void THarcTraFrm::HarcTraSourceDataChange(TObject* Sender, TField* Field) {
    if (!HarcTraQ->Active()) return;
    // A change without a field means that another record is shown, so a mark left from the
    // previous one is dropped. A change to a field other than the end date leaves the mark alone.
    if (!Field || SameName(Field->FieldName, u"BITTARIH")) hasNewEnd_ = Field != nullptr;
    DovizliClick(Sender);
}

void THarcTraFrm::DovizliClick(TObject*) { SetCurrencyDecimals(*GunlukTut, Dovizli->Checked()); }

// Counts the days after the end date was changed. Days that were typed after that date stay.
void THarcTraFrm::BitTarExit(TObject*) {
    const TDateTime end = HarcTraQ->FieldByName(u"BITTARIH")->AsDateTime();
    // The mark is cleared even if the date is empty, so one change is counted at most once.
    if (!std::exchange(hasNewEnd_, false) || !IsDateSet(end)) return;
    // Both the first and the last day count: from the 10th to the 14th is 4 + 1 = 5 days.
    HarcTraQ->FieldByName(u"GUNSAYISI")
        ->SetAsInteger(qRound(end - HarcTraQ->FieldByName(u"BASTARIH")->AsDateTime()) + 1);
}

void THarcTraFrm::HarcTraQBeforePost(TObject* Sender) {
    // A trip can be saved while the cursor is still in the end date, so its days are counted here
    // if that has not happened yet. This must come before the check of the days.
    BitTarExit(Sender);
    const int days = Count(*HarcTraQ, u"GUNSAYISI");
    if (days < 1) Refuse(*GunSay, u"Gün sayısı en az 1 olmalı."_s);
    // If 3 days are typed after an end on the 14th, a trip from the 10th is stored with its end on
    // the 12th.
    HarcTraQ->FieldByName(u"BITTARIH")->SetAsDateTime(HarcTraQ->FieldByName(u"BASTARIH")->AsDateTime() + days - 1);
    // Setting the end date marks it as changed again, through HarcTraSourceDataChange. Without
    // this reset, the days would be counted again from a date that was itself derived from them.
    hasNewEnd_ = false;
    Sehir->ClearItems();
}

#include "moc_harcirah_giris_form.cpp"
