#include "module/period/month_transfer.h"

#include "framework/foundation/messages.h"
#include "framework/foundation/scramblers.h"
#include "framework/messaging/eposta.h"
#include "framework/messaging/html.h"
#include "framework/messaging/mail_list.h"
#include "module/common/parameter_row.h"
#include "module/common/payroll_session.h"
#include "module/common/payroll_settings.h"
#include "module/common/payroll_text.h"
#include "module/common/questions.h"
#include "module/common/running_rights.h"
#include "module/engine/days/leave_days.h"
#include "module/engine/results/merged_difference.h"
#include "module/period/debt_accounts.h"
#include "module/period/period_pointer.h"
#include "module/period/transfer_steps.h"
#include "platform/controls/control.h"

namespace {

constexpr int LeavePeriodAheadText = 14267;
// HESAPLANDI of the new month: its lines have been created but not calculated yet.
constexpr int Hesaplandi = 0;

bool MayPassLeavePeriod(const QString& company) {
    const LeavePeriod period = IsLeavePeriodReached(company);
    if (period.reached) return true;
    const QString question = FormatText(PayrollText(LeavePeriodAheadText),
                                        {QString::number(period.IzinYil), QString::number(period.IzinAy)});
    return Agrees(WithCompanyCode(company, question));
}

// Marks the session's row, by which the database's own routines see that a transfer is writing.
void OturumKaydiGuncelle(bool transferring) {
    const TPG_VClass& session = PayrollSession();
    TXQuery query(nullptr);
    query.SetLog(false);
    UpdateDbSessionRow(ScrambledUserName(session.Zelvar_User_Name()), session, query, session.MerkezMi, transferring);
}

bool WasClosedBefore(const CompanyTransfer& t) {
    const YearMonth latest{Count(t.SrkPrm, u"IP_YEDEK1"), Count(t.SrkPrm, u"BP_YEDEK1")};
    return latest.year != 0 && latest.month != 0 && latest >= YearMonth(t.closed);
}

void SetCurrentMonth(const CompanyTransfer& t, bool isRepeated) {
    t.Execute(
        Sql(u"UPDATE SIRKET SET AYICI = 0, KACAYICI = 0, SIMDIKIAY = %1, SIMDIKIYIL = %2, IZINAY = %1, IZINYIL = %2 "
            "WHERE ISYERI = %3",
            t.opened.month, t.opened.year, t.closed.company));
    if (isRepeated) return;
    t.Execute(Sql(u"UPDATE SIRKET SET BP_YEDEK1 = %1, IP_YEDEK1 = %2 WHERE ISYERI = %3", t.closed.month, t.closed.year,
                  t.closed.company));
}

void OpenNewMonth(CompanyTransfer& t) {
    KeepHiresAndLeavers(t);
    HesapTanimlariniDevret(t);
    RenewKeptEmployees(t);
    GunDevamDevret(t);
    t.Show(u" Hesap..."_s);
    CreateEmployeeMonths(t);
    t.Show(u" insert into puantaj"_s);
    CreateLines(t);
    WriteWorkingDays(t);
    t.Show(u" Update puantaj"_s);
    GirisCikisGunSatirlari(t);
    if (t.hesaplanacak != 1) return;
    FillDayValues(t);
    CocukSayilariniGuncelle(t);
    FillChildrenValues(t);
}

void RunSteps(CompanyTransfer t) {
    const bool isRepeated = WasClosedBefore(t);
    // Rows of SIRKETAY for months that the company has never reached are leftovers, not settings of its own.
    if (!isRepeated) t.Execute(Sql(u"DELETE FROM SIRKETAY WHERE %1", FromMonthOn(t.opened)));
    t.Execute(Sql(u"DELETE FROM PUAN WHERE %1", t.closed.Condition()));
    SicilGecmisSil(t);
    OpenNewMonth(t);
    CloseEmployeeMonths(t);
    SicilGecmisYaz(t);
    CalculateLineAmounts(t);
    WriteLeaveRows(t);
    AdjustCollectedDebts(t.closed, t.opened);
    SirketAyDevret(t.closed, Hesaplandi, t.hesaplanacak);
    SetCurrentMonth(t, isRepeated);

    // From here on the engine calculates the new month.
    CarryMonthParameters(t, isRepeated);
    if (t.opened.month == 1) OpenNewYear(t, isRepeated);
    RestoreMergedDifferences(t.closed);
    GrossUpAgreedNets(t);
    RunItemFormulas(t);
    RenewSeveranceLines(t);
}

}  // namespace

// Hires and leavers are handled separately also after a month that was paid in parts. Otherwise they would be paid a
// whole month, and a hire without a row in the closed month would lose his row in the new one.
bool GirisCikisAyri() { return IsVersionAtLeast5012(); }

BatchJob MonthTransferJob() { return {.name = u"Yeni Aya Devir"_s, .logKind = u"DEVIR"_s, .right = InsertOrEdit}; }

bool SirketDevret(BatchRun& run, const CompanyMonth& closed, NewLines lines, bool girisCikisAyri) {
    const QString parameters = Sql(u"SELECT * FROM SRKPARAM WHERE ISYERI = %1", closed.company);
    TXQuery SrkPrm(nullptr);
    if (!SrkPrm.RecSQL(parameters) || !MayPassLeavePeriod(closed.company)) return false;

    const InCompany visit(closed.company);
    run.ForEachCompany({closed.company}, [&](const QString&) {
        OturumKaydiGuncelle(true);
        // Read again inside the transaction: if a colleague has just closed this month, closing it again would delete
        // the work in the new one.
        if (!SrkPrm.RecSQL(parameters) || YearMonth(CompanyMonth::Current(SrkPrm)) != YearMonth(closed))
            RaiseWarning(
                u"Devir yapılmadı: başka bir kullanıcı işyerinin ayını değiştirmiş, açık ayı artık %1 değil. "
                "Pencereyi kapatıp yeniden açınız."_s.arg(closed.Caption()));
        RefuseChangedDifferences(closed);
        RunSteps({run, closed, closed.Shifted(1), lines == NewLines::ThirtyDays ? 1 : 0, girisCikisAyri, SrkPrm});
        OturumKaydiGuncelle(false);
    });
    return true;
}

void DevirBildirimiGonder(int closedMonth, int newMonth) {
    TMailList list;
    GetIslemTipiMailList(icitYeniAyaDevir, list);
    if (list.ToAdr.isEmpty()) return;
    const QString title = u"Yeni Aya Devir İşlemi"_s;
    THTML page;
    page.InitPage(title);
    page.Wrt(htBreak, hoStart);
    page.Wrt(htBold, hoStart);
    page.Txt(u"%1. Aydan %2. Aya Devir İşlemi tamamlandı. "_s.arg(closedMonth).arg(newMonth));
    page.Wrt(htBold, hoStop);
    page.DonePage();
    page.SendIt(list.ToAdr, list.CCAdr, title);
    if (const QString failure = MailFailure(); !failure.isEmpty()) throw Exception(failure);
}
