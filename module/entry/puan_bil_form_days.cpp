// What happens when the clerk is done with an employee: day items and debts are calculated, and the days are checked.

#include "framework/controls/key_edit.h"
#include "framework/controls/zel_edit.h"
#include "framework/data/xquery.h"
#include "framework/foundation/messages.h"
#include "module/common/payroll_settings.h"
#include "module/common/questions.h"
#include "module/entry/day_check.h"
#include "module/entry/day_items.h"
#include "module/entry/puan_bil_form.h"
#include "module/entry/puantaj_giris.h"
#include "module/records/izin_giris.h"
#include "module/shell/mir_gform_dm.h"
#include "module/shell/moved_period.h"
#include "platform/controls/standard.h"

// Saves first, because the day items and the check work on the stored month.
void TPuanBilForm::FinishEmployee() {
    SaveChanges();
    CalculateDayItemsAndCheckDays();
}

// Does not save by itself, since FormClose calls it after unsaved input was dropped.
void TPuanBilForm::CalculateDayItemsAndCheckDays() {
    if (SicilNo().isEmpty()) return;
    // The flag governs the debts as well as the day items. In a moved period both are skipped
    // silently and only the days are checked.
    if (MirvalenFlag("GUNEBAGLIHES") && !HasPeriodMoved()) {
        StoreInUnmovedPeriod([this] {
            if (GuneBagliHesVar()) GuneBagliHesapla();
            KesintiHesapla();
        });
        ReloadGrids();
        ReadLineAgain();
    }
    // Comes after the storing: if the clerk goes to enter missing days, the abort leaves the
    // calculated items in place.
    UyariEksikFazlaGun();
}

// No warning about the days while the clerk moves through leave entries: he is already correcting the days there.
void TPuanBilForm::BeforeNavigatorMove(const TXQuery* query) {
    // golge_textEnter has already finished the employee before it presses the next button; without
    // this the clerk would be asked twice.
    if (isFinished_) return;
    if (query == Qu_SicilAy) return FinishEmployee();
    if (!query || !dynamic_cast<const TizinGiris*>(query->Owner())) UyariEksikFazlaGun();
}

// --- Items that depend on days, and debts ---

bool TPuanBilForm::GuneBagliHesVar() const {
    return HasDayItems(CompanyMonth::Current(Sirket()), Text(*Qu_SicilAy, u"HESAPKODU"));
}

// The month is recalculated first, because the day items are derived from pj_.
void TPuanBilForm::GuneBagliHesapla() {
    Brut2Net_Cagirma();
    CalculateDayItems(*Qu_SicilAy, pj_, Sirket());
}

// Works with pj_ as it stands, so callers run GuneBagliHesapla first where day items exist.
void TPuanBilForm::KesintiHesapla() {
    TPuantajGiris debts;
    debts.SicilNo = SicilNo();
    debts.Tip = pgtKesinti;
    debts.KesintiHesapla(
        Module().GetGlobalQueries(), pj_, [this] { CalculateLater(); }, false);
}

// The clerk's explicit command ignores the GUNEBAGLIHES flag and does not ask whether there are
// day items.
void TPuanBilForm::mn_HesaplaClick(TObject*) {
    if (SicilNo().isEmpty()) return;
    DemandUnmovedPeriod();
    SaveChanges();
    // Finding the same key would change nothing on the screen, so the flag is set to force the
    // employee to be shown again.
    const auto showAgain = [this] {
        sicilayChanged_ = true;
        Qu_SicilAy->FindKey(EmployeeKey());
    };
    try {
        StoreInUnmovedPeriod([this] {
            GuneBagliHesapla();
            KesintiHesapla();
        });
    } catch (const Exception&) {
        // The form is refreshed after a failure too, then the error goes on to the caller.
        showAgain();
        throw;
    }
    showAgain();
}

// --- Checking the number of days ---

void TPuanBilForm::CalismaGunuGoster() {
    const DayCheck days(*Qu_SicilAy, Sirket());
    const double paid = days.ShownPaidDays();
    const double over = paid - days.ShownExpectedDays();
    constexpr double roundingError = 1e-6;  // of hours that were divided into days
    Cgun->SetText(FloatToText(paid, ProcessFormat(), 4));
    // With 30 days expected, 28 give -2 and blue, 31 give 1 and red. A difference of 0.0000003
    // still counts as equal and is green.
    Cgun->Font()->SetColor(over > roundingError ? clRed : over < -roundingError ? clBlue : clGreen);
}

bool TPuanBilForm::HesapSskTabiMi() const { return DayCheck(*Qu_SicilAy, Sirket()).IsInsured(); }

int TPuanBilForm::GunKontrol() {
    constexpr int tooManyDays = 1379, entryDate = 593, exitDate = 594;
    // Without an employee the days count as right, which clears both flags. GlbGunMsj then keeps
    // its last text, so it is valid only while a flag is set.
    const DayCheck::Result result = SicilNo().isEmpty() ? DayCheck::Right : DayCheck(*Qu_SicilAy, Sirket()).Check();
    UyariEksGun = result == DayCheck::Missing;
    UyariFazlaGun = result == DayCheck::Excess;
    if (UyariEksGun) GlbGunMsj = u"Eksik gün tespit edildi.Kayıt yapmak ister misiniz?"_s;
    if (UyariFazlaGun)
        GlbGunMsj = GetIdText(tooManyDays) + u'\r' + GetIdText(entryDate) + u" : "_s + girtrh->Text() + u'\r' +
                    GetIdText(exitDate) + u" : "_s + ciktrh->Text();
    return result;
}

// FAZLAGUNUYARMA silences both warnings, not just the one about excess days. Excess days are only
// reported; missing days lead to a question, and a no lets the caller continue.
void TPuanBilForm::UyariEksikFazlaGun() {
    if (SicilNo().isEmpty() || MirvalenFlag("FAZLAGUNUYARMA") || !HesapSskTabiMi()) return;
    GunKontrol();
    if (UyariFazlaGun) ShowMessageBox(GlbGunMsj, InformationMessage);
    if (!UyariEksGun || !Agrees(GlbGunMsj)) return;
    OpenLeaveEntry(true);
    // Raises EAbort, which stops the move to another employee; FormClose catches it and keeps the
    // window open.
    Abort();
}

// --- Leave and missing days ---

// Saves first, since the number of missing days is proposed from the stored lines.
void TPuanBilForm::mn_EksGunClick(TObject*) {
    SaveChanges();
    OpenLeaveEntry(true);
}

void TPuanBilForm::EksikGnGirii1Click(TObject*) {
    SaveChanges();
    OpenLeaveEntry(false);
}

// The leave form is not modal, so this returns while the clerk is still typing there. A number of
// days is proposed only for missing days; other leave starts with 0.
void TPuanBilForm::OpenLeaveEntry(bool ofMissingDays) {
    if (SicilNo().isEmpty()) return;
    const DayCheck days(*Qu_SicilAy, Sirket());
    TizinGiris::AlterCreate(Owner(), -1, -1, SicilNo(), ofMissingDays, Text(*Qu_SicilAy, u"HESAPKODU"),
                            Text(*Qu_SicilAy, u"UCRET_NEVI"), days.DailyHours(),
                            ofMissingDays ? days.DaysToAccountFor() : 0, ofMissingDays)
        ->Show();
}
