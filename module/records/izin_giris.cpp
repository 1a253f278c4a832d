/*
 * Edits one employee's leave and missing days, and counts the days of each entry from its start
 * and return dates. Choosing an employee loads his balance and entries, and may propose days from
 * his payroll lines. Kind and start date form the key, so changing either one looks for a stored
 * entry before a new one is begun. Handlers of left fields do nothing while the program itself
 * moves the focus. Posting first checks the entry and sets the sign of its days, then saves it,
 * and the balance is read again afterwards.
 */
#include "module/records/izin_giris.h"

#include <QScopeGuard>
#include <QScopedValueRollback>

#include "framework/data/unsaved_input.h"
#include "framework/forms/bas_gfrm_dm.h"
#include "framework/forms/form_status_line.h"
#include "module/common/employments.h"
#include "module/common/payroll_numbers.h"
#include "module/common/payroll_session.h"
#include "module/common/questions.h"
#include "module/common/wage_conversion.h"
#include "module/engine/days/leave_days.h"
#include "module/engine/days/line_days.h"
#include "module/shell/save_transaction.h"
#include "module/shell/table_editor_parts.h"

#include "module/records/izin_giris.form.inc"

namespace {

const ProgramForm<TizinGiris> registration;

constexpr int ProgramNumber = 194;
const QString ReturnsTooEarlyText = u"Bitiş (işe dönüş) tarihi başlangıç tarihinden sonra olmalı."_s;

// When the flag is set, choosing an employee proposes no days and a new entry gets no return date.
bool ProposesDays() { return !MirvalenFlag("FAZLAGUNUYARMA"); }

// Also serves as the check of an employee number: no row means that he is outside the workplace
// filter or left before the current month.
QString BalanceSql(const QString& employee) {
    return TXQuery::SQLWithNoLock(Sql(u"Select * from IZINBAKIYE Where %1 and %2 and sicilno=%3",
                                      Raw(BuildWorkplaceFilter()), HasNotLeftBefore(CompanyMonth::Current().FirstDay()),
                                      employee));
}

// Company and employee complete the key, but they are the same for all entries shown, so
// SicIzinQAfterInsert sets them.
void SetKey(TXQuery& row, const LeaveEntry& entry) {
    row.FieldByName(u"BASTAR")->SetAsDateTime(entry.start);
    row.FieldByName(u"NEDENKODU")->SetAsString(QString(QLatin1Char(entry.kind)));
}

}  // namespace

// The fields must be set before AfterConstruction, because FormCreate reads the employee and the
// kind of entry from them. The form is deleted if that step throws. Otherwise the caller gets a
// plain pointer.
TizinGiris* TizinGiris::AlterCreate(TComponent* Owner, int ModulId, int ProgId, const QString& SicNo, bool EksGun,
                                    const QString& HesKod, const QString& Ucr_Nev, double GunSt, double CalisGn,
                                    bool FromUyari) {
    auto form = std::make_unique<TizinGiris>(Owner, ModulId, ProgId);
    form->FSicilNo = SicNo;
    form->FEksGun = EksGun;
    form->FHesapKod = HesKod;
    form->FUcr_Nev = Ucr_Nev;
    form->F_GS = GunSt;
    form->FCalisGn = CalisGn;
    form->FFromUyari = FromUyari;
    form->AfterConstruction();
    return form.release();
}

bool TizinGiris::IsNewRow() const { return SicIzinQ->State() == TDataSetState::Insert; }
// Only these two kinds get their days from the dates. For the others the clerk's own number
// stands.
bool TizinGiris::HasCountedDays() const { return Entry().kind == LeaveTaken || Entry().kind == DaysMissed; }
TDateTime TizinGiris::ReturnDate() const { return SicIzinQ->FieldByName(u"BITTAR")->AsDateTime(); }

LeaveEntry TizinGiris::Entry() const {
    return {CurrentCompany(), Sicil, SicIzinQ->FieldByName(u"BASTAR")->AsDateTime(),
            Letter(*SicIzinQ, u"NEDENKODU", LeaveTaken)};
}

// While no employee is chosen, every request ends in the number field, since an entry can't be
// stored without him. The flag keeps the exit handlers from taking this move for the user's.
void TizinGiris::FocusField(TWinControl& field) {
    if (isMoving_ || !Showing() || !field.CanFocus()) return;
    const QScopedValueRollback moving(isMoving_, true);
    (Sicil.isEmpty() ? *SicilNo : field).SetFocus();
}

// --- The form ---

void TizinGiris::FormCreate(TObject* Sender) {
    constexpr int missingDayEntry = 1683, leaveEntry = 1428;
    TPFormChild::FormCreate(Sender);
    SetCaption(GetIdText(FEksGun ? missingDayEntry : leaveEntry));
    SicilNo_Reh->LURestriction =
        Sql(u"%1 AND %2", Raw(BuildWorkplaceFilter()), HasNotLeftBefore(CompanyMonth::Current().FirstDay()));
    izingrid->OnBeforeShowRecord = [this](bool& leads) { leads = MayLeaveRecord(*SicIzinQ); };
    // A condition that no row meets opens the query empty, so its fields exist before an employee
    // is chosen.
    OpenEntries(u"1=2"_s);
    // An employee without a balance row isn't chosen, and the form then opens with an empty
    // number.
    if (!FSicilNo.trimmed().isEmpty() && HasRow(BalanceSql(FSicilNo))) ChooseEmployee(FSicilNo);
}

void TizinGiris::FormShow(TObject*) {
    const QScopedValueRollback moving(isMoving_, true);
    (Sicil.isEmpty() ? SicilNo : BasTar)->SetFocus();
}

void TizinGiris::FormActivate(TObject*) {
    PayrollSession().SetZelvar_Program(ProgramNumber);
    GetMainForm()->SetDS(IzinSource);
}

void TizinGiris::IzinSourceStateChange(TObject*) {
    if (TBasGFrmDM* module = GetMainForm(); module && module->GlobInQ() == SicIzinQ) module->ZelButonSet();
}

void TizinGiris::IzinSourceDataChange(TObject*, TField* Field) {
    if (!SicIzinQ->Active()) return;
    neden->SetItemIndex(neden->Values()->IndexOf(Text(*SicIzinQ, u"NEDENKODU")));
    // A stored entry counts as already counted for its return date. Passing through that field
    // therefore doesn't overwrite days that were corrected by hand.
    if (!Field && SicIzinQ->State() == TDataSetState::Browse) countedReturnDate_ = ReturnDate();
    if (!Field) NedenKodChange(NedenKod);
}

void TizinGiris::NedenKodChange(TObject*) {
    const QString code = NedenKod->Text().trimmed();
    // An unknown code clears the name, so the name of the previous code doesn't stay.
    NedenAcik->SetText(ReadText(Sql(u"Select Grup_isim from EKSIKKOD where Grup_kod=%1", code)).value_or(QString()));
}

void TizinGiris::izingridDblClick(TObject*) { FocusField(*Bittar); }

// --- The employee ---

void TizinGiris::SicilNoExit(TObject*) {
    const QString number = SicilNo->TypedKey();
    // Leaving the field with the same number keeps the entry being edited. With no employee yet,
    // an empty number goes on to the refusal below.
    if (isMoving_ || (number == Sicil && !Sicil.isEmpty())) return;
    if (number.isEmpty()) RefuseQuietly(*SicilNo, u"Önce bir sicil numarası giriniz."_s);
    if (!HasRow(BalanceSql(number)))
        RefuseQuietly(*SicilNo, u"Bu ay çalışanlar arasında %1 sicil numaralı personel yok."_s.arg(number));
    // Choosing another employee closes the query, so unsaved input must be dealt with first.
    if (!MayLeaveRecord(*SicIzinQ)) Abort();
    // The values from the payroll window belong to another employee, so no days are proposed from them.
    if (number != FSicilNo) {
        FHesapKod.clear();
        FCalisGn = FIsGun = 0;
    }
    ChooseEmployee(number);
}

// The order matters: the number must be set before the balance and entries are read, and the
// entries must be open before SuggestDays can insert a row.
void TizinGiris::ChooseEmployee(const QString& number) {
    FindQ->RecSQL(BalanceSql(number));
    Sicil = FSicilNo = Text(*FindQ, u"SICILNO");
    AdSoyad->SetText(NameOf(*FindQ));
    ShowBalance();
    OpenEntries(Sql(u"%1 and sicilno=%2", Raw(BuildWorkplaceFilter()), Sicil));
    if (ProposesDays()) SuggestDays();
}

void TizinGiris::OpenEntries(const QString& condition) {
    const QString select =
        u"Select ISYERI, SICILNO, BASTAR, BITTAR, ISGUNU, HAFTATATILI, NEDENKODU, IZINNEDKOD, DEVAMSIZID from sicizin "
        "where "_s +
        condition;
    // The form and its grid get the same query, so both show the same entries.
    SicIzinQ->Close();
    SicIzinQ->SQL()->SetText(select);
    izingrid->SQL()->SetText(select);
    SicIzinQ->Open();
}

void TizinGiris::ShowBalance() {
    FindQ->RecSQL(BalanceSql(Sicil));
    izingun->SetText(FloatToText(Amount(*FindQ, u"BAKIYEIZIN")));
}

// Missing days are FCalisGn less the paid days and the leave days: 30 - 20 - 4 proposes 6, with
// the 7th of the month as return date. For leave, the days found in the payroll lines are proposed
// themselves, as a negative number: 5 days give -5 and the 6th. A result of 0 or less proposes no
// work days.
void TizinGiris::SuggestDays() {
    const EmployeeMonth month = CompanyMonth::Current().Employee(FSicilNo);
    const LineDayRule rule{
        .wageKind = FUcr_Nev == u"S" ? 'S' : 'A', .dailyHours = F_GS, .leaveOnly = !FEksGun, .ofAllParts = FEksGun};
    double topgun = FHesapKod.isEmpty() ? 0 : SumLineDays(month, rule);
    RoundUpWhole(topgun);
    if (FEksGun) topgun += CountLeaveDays(month.company, month.employee, month.year, month.month, false);
    const double days = FEksGun ? FCalisGn - topgun : topgun;
    FIsGun = std::round(std::max(days, 0.0));
    BeginEntry({Entry(), month.FirstDay() + FIsGun, days <= 0 ? 0 : FEksGun ? days : -days});
}

// --- Finding an entry ---

void TizinGiris::SicIzinQAfterInsert(TObject*) {
    SicIzinQ->FieldByName(u"ISYERI")->SetAsString(CurrentCompany());
    SicIzinQ->FieldByName(u"SICILNO")->SetAsString(Sicil);
    const NewEntryValues usual{
        {.start = CompanyMonth::Current().FirstDay(), .kind = FEksGun ? DaysMissed : LeaveTaken}};
    // BeginEntry supplies the values when the program starts an entry. A row that is inserted in
    // another way gets the usual ones.
    const NewEntryValues& first = newEntryValues_ ? *newEntryValues_ : usual;
    SetKey(*SicIzinQ, first.entry);
    if (first.returnDate > 0) SicIzinQ->FieldByName(u"BITTAR")->SetAsDateTime(first.returnDate);
    SicIzinQ->FieldByName(u"ISGUNU")->SetAsFloat(first.workDays);
    // No date has been counted yet, so leaving the return date counts the days even if the
    // proposed date is kept.
    countedReturnDate_ = 0;
    FocusField(*BasTar);
}

void TizinGiris::nedenChange(TObject*) {
    // ShowEntry can abort or show another entry. The guard then sets the list back to the kind
    // that the row really has. Passing a field keeps the remembered return date as it is.
    const auto showsKind =
        qScopeGuard([this] { IzinSourceDataChange(IzinSource, SicIzinQ->FieldByName(u"NEDENKODU")); });
    LeaveEntry chosen = Entry();
    chosen.kind = (*neden->Values())[neden->ItemIndex()].front().toLatin1();
    ShowEntry(chosen);
}

void TizinGiris::BasTarExit(TObject*) {
    if (isMoving_) return;
    const std::optional<TDateTime> start = ParseDate(BasTar->TypedKey());
    if (!start || !IsDateSet(*start)) Refuse(*BasTar, u"Geçerli bir başlangıç tarihi giriniz."_s);
    LeaveEntry typed = Entry();
    const bool goesOn = ActiveControl() && Gunler->ContainsControl(ActiveControl());
    // An unchanged date needs no work, except when the user goes on to the day fields of a new
    // row: a stored entry with the same key must still be found then.
    if (*start == typed.start && (!goesOn || !IsNewRow())) return;
    typed.start = *start;
    if (!IsDateFree(typed.start, typed)) ConfirmOverlap(*BasTar);
    ShowEntry(typed);
}

// Shows a stored entry, or begins a new one. A new entry that already has input keeps it, and its days are counted
// again.
void TizinGiris::ShowEntry(const LeaveEntry& entry) {
    const bool isStored = IsStored(entry);
    // A new row that only gets another key keeps its input, so the question is needed just when a
    // stored row is left or a stored entry replaces the new one.
    if ((isStored || !IsNewRow()) && !MayLeaveRecord(*SicIzinQ)) Abort();
    if (isStored) {
        SicIzinQ->FindKey(
            {entry.company, entry.employee, Variant::Date(entry.start), QString(QLatin1Char(entry.kind))});
        return;
    }
    if (IsNewRow() && ::HasUnsavedInput(*SicIzinQ)) {
        if (entry == Entry()) return;
        SetKey(*SicIzinQ, entry);
        return CountDays();
    }
    const bool keepsProposal = IsNewRow() && entry.kind == Entry().kind;
    BeginEntry({entry, ProposesDays() ? entry.start + FIsGun : 0, keepsProposal ? Amount(*SicIzinQ, u"ISGUNU") : 0});
}

void TizinGiris::BeginEntry(const NewEntryValues& values) {
    const QScopedValueRollback moving(isMoving_, true);
    // SicIzinQAfterInsert reads the values through this pointer while the row is inserted. They
    // live only as long as this call, so the pointer must be reset at its end. The flag above
    // stops that handler from moving the focus to the start date.
    const QScopedValueRollback begins(newEntryValues_, &values);
    IsNewRow() ? SicIzinQ->Cancel() : SicIzinQ->Insert();
}

// Returns only if the user agrees. Otherwise the focus goes back to the field and the abort ends
// the caller too.
void TizinGiris::ConfirmOverlap(TWinControl& field) const {
    constexpr int overlaps = 1566, goOn = -603;
    if (Agrees(GetIdText(overlaps) + GetIdText(goOn))) return;
    field.SetFocus();
    Abort();
}

// --- Days of the leave ---

// Days that were corrected by hand stay until the return date changes.
void TizinGiris::BittarExit(TObject*) {
    if (isMoving_ || ReturnDate() == countedReturnDate_) return;
    const bool isFree = IsDateFree(ReturnDate(), Entry());
    if (!isFree || EnclosesAnotherEntry(Entry(), ReturnDate())) ConfirmOverlap(*Bittar);
    if (isFree) return CountDays();
    // The user accepted a return date that isn't free. The days stay as they are, and remembering
    // the date keeps the question from coming again each time the field is left.
    countedReturnDate_ = ReturnDate();
}

void TizinGiris::CountDays() {
    if (!HasCountedDays() || !IsDateSet(ReturnDate())) return;
    // Only a note, so that the user can still move on and correct either date. SicIzinQBeforePost
    // refuses to store such an entry.
    if (ReturnDate() <= Entry().start) return TFormStatusLine::ShowNote(*this, ReturnsTooEarlyText);
    const LeaveDays days = CountLeave(Entry(), ReturnDate());
    SicIzinQ->FieldByName(u"ISGUNU")->SetAsFloat(days.workDays);
    SicIzinQ->FieldByName(u"HAFTATATILI")->SetAsFloat(days.weeklyHolidays);
    countedReturnDate_ = ReturnDate();
}

// --- Storing ---

void TizinGiris::GolgeEnter(TObject*) {
    // Posting can be refused without moving the focus. It must not stay on this control, or
    // entering it again would not start another save.
    const auto leaves = qScopeGuard([this] {
        if (ActiveControl() == Golge) FocusField(*neden);
    });
    SicIzinQ->Post();
    FocusField(*neden);
}

void TizinGiris::CheckThatLeaveIsKeptHere() const {
    // Entries begun from the payroll window with FromUyari are exempt, even if the other module
    // keeps the leave.
    if (FFromUyari || !IsHRLeaveModuleOn()) return;
    ShowMessageBox(u"İzin girişi Web IK tarafından yapılmalıdır!"_s, InformationMessage);
    Abort();
}

// A clerk who corrects the days types how many there were. Leave taken or paid out is stored as a negative number, or
// it would add to the balance.
void TizinGiris::CheckDaysAndSetSign() {
    const char kind = Entry().kind;
    // The typed sign doesn't matter: both 5 and -5 are stored as -5 for leave taken and as 5 for
    // missing days. Kinds other than the three below keep their sign.
    const double days = std::fabs(Amount(*SicIzinQ, u"ISGUNU"));
    if (HasCountedDays() && days > ReturnDate() - Entry().start + 1)
        Refuse(*ISGUNU, u"İş günü, başlangıç ile bitiş arasındaki günlerden fazla olamaz."_s);
    if (kind == LeaveTaken || kind == LeavePaidOut) SicIzinQ->FieldByName(u"ISGUNU")->SetAsFloat(-days);
    if (kind == DaysMissed) SicIzinQ->FieldByName(u"ISGUNU")->SetAsFloat(days);
}

void TizinGiris::SicIzinQBeforePost(TObject*) {
    // Saving doesn't leave the field, so a number just typed may not have been taken over yet. The
    // entry would go to the employee shown before.
    if (ActiveControl() == SicilNo || Sicil.isEmpty())
        RefuseQuietly(*SicilNo, u"Sicil numarasını yazıp Tab'a basınız, sonra kaydediniz."_s);
    // Likewise, a start date just typed isn't in the row until the field is left, and the entry
    // would be stored under the old date.
    if (ActiveControl() == BasTar && BasTar->Modified() && ParseDate(BasTar->Text()) != Entry().start)
        RefuseQuietly(*BasTar, u"Henüz kaydedilmedi: Tab'a basınız, sonra yeniden kaydediniz."_s);
    if (!IsDateSet(ReturnDate())) RefuseQuietly(*Bittar, u"Bitiş tarihi boş geçilemez."_s);
    // Leave that starts on 1 March needs a return date of 2 March or later. Kinds whose days
    // aren't counted may end on the day they start.
    if (ReturnDate() < Entry().start + (HasCountedDays() ? 1 : 0)) Refuse(*Bittar, ReturnsTooEarlyText);
    CheckThatLeaveIsKeptHere();
    // Covers a save straight from the return date, before its days were counted. A 0 typed after
    // the count stays, because the date is then the counted one. This must come before the sign is
    // set.
    if (IsNewRow() && Amount(*SicIzinQ, u"ISGUNU") == 0 && ReturnDate() != countedReturnDate_) CountDays();
    CheckDaysAndSetSign();
    // An entry with CMT only subtracts a Saturday from earned leave, so it must stay one day long.
    if (!IsNewRow() && Text(*SicIzinQ, u"IZINNEDKOD") == u"CMT" && ReturnDate() != Entry().start + 1)
        Refuse(*BasTar, u"Bu cumartesi, hak edilen izinden düşülmüş. İzin kaydını sonraki iş gününden başlatınız."_s);
    // Checked for new rows only, since a stored entry would find itself.
    if (IsNewRow() && IsStored(Entry()))
        Refuse(*BasTar,
               u"Personelin aynı başlangıç tarihi ve aynı neden koduyla bir izin kaydı zaten var. Yeni kayıt "
               "yapılmadı."_s);
    // The checks stand before this call, so a refused entry never begins a save. The reason for
    // missing days is added as part of the same save.
    BeginSave(*SicIzinQ, [this] { AddMissingDayReason(Text(*SicIzinQ, u"IZINNEDKOD").trimmed()); });
}

void TizinGiris::SicIzinQAfterPost(TObject*) {
    CompleteSave(*SicIzinQ);
    FIsGun = 0;  // stored now, so the next entry must not propose them again
    ShowBalance();
    FocusField(*BasTar);
}

// Deleting changes the leave as much as storing does, so the same restriction applies.
void TizinGiris::SicIzinQBeforeDelete(TObject*) { CheckThatLeaveIsKeptHere(); }

void TizinGiris::SicIzinQAfterDelete(TObject*) {
    ShowBalance();
    FocusField(*BasTar);
}

#include "moc_izin_giris.cpp"
