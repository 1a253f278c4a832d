/*
 * Changes the month that a company works in, in two ways. Going back to a month stores the
 * settings of the month that is left, then points SIRKET at the last part of the other month and
 * leaves the payroll rows alone. Relabelling empties the target month, gives the present month's
 * rows the new year and month, and then moves the pointer without touching the stored settings.
 * Both read the present month from SIRKET first, so the pointer may change only after the steps
 * that need the old month. The small queries judge from wage codes, ledger cards and the last
 * closed month what state a month is in.
 */
#include "module/period/month_move.h"

#include "framework/data/sql.h"
#include "framework/foundation/messages.h"
#include "framework/messaging/html.h"
#include "framework/messaging/mail_list.h"
#include "module/common/parameter_row.h"
#include "module/common/payroll_settings.h"
#include "module/period/copied_rows.h"
#include "module/period/debt_accounts.h"
#include "module/period/period_pointer.h"
#include "module/period/period_rights.h"

namespace {

// Makes sure that the month has a row in SIRKETAY before the company card is restored. A row that
// is missing is made here and marked as not calculated but due for calculation. A month without
// parts has part 0, which gives KACAYICI=0 and AYICI=0; part 2 gives KACAYICI=2 and AYICI=1.
void SetCompanyMonth(const CompanyMonth& month) {
    if (!HasRow(Sql(u"SELECT ISYERI FROM SIRKETAY WHERE %1", month.Condition()))) {
        SirketAyGuncelle(month);
        ExecuteSql(Sql(u"UPDATE SIRKETAY SET HESAPLANDI=0, HESAPLANACAK=1 WHERE %1", month.Condition()));
    }
    ExecuteSql(Sql(u"UPDATE SIRKET SET SIMDIKIYIL=%1, SIMDIKIAY=%2, KACAYICI=%3, AYICI=%4 WHERE ISYERI=%5", month.year,
                   month.month, month.part, month.part > 0 ? 1 : 0, month.company));
    RestoreCompanyCard(month);
}

// KART3X names its month in KART_YIL and KART_AY, so the usual month conditions don't fit it.
Raw OfReceipts(const CompanyMonth& month) {
    return {Sql(u"ISYERI=%1 AND KART_YIL=%2 AND KART_AY=%3", month.company, month.year, month.month)};
}

void CopyMissingTaxTables(const CompanyMonth& from, int year) {
    const auto of = [&](int y) { return Raw(Sql(u"ISYERI=%1 AND YIL=%2", from.company, y)); };
    for (const QString& table : {u"GELIR"_s, u"OZGELIR"_s, u"VERGIIADE"_s}) {
        // Comes before the check, because rows that are dropped here must not count as a table
        // that the year already has. A year that still has rows keeps them.
        DropEmptyTaxTable(table, of(year));
        if (!HasRow(Sql(u"SELECT YIL FROM %1 WHERE %2", Raw(table), of(year))))
            ExecuteSql(CopyRowsSql(table, of(from.year), {{u"YIL"_s, year}}));
    }
}

// Takes off the year's sums what was paid before this month began, since it belongs to the year before.
void RestartYearSums(const CompanyMonth& from, const CompanyMonth& to) {
    // The row of part 1 holds the sums from before the month. If it has 90000 and part 2 has
    // 95000, the parts get 0 and 5000. An employee without a row for part 1, as in a month that
    // wasn't split, has his own value subtracted, which gives 0.
    QStringList assignments;
    for (const QString& column :
         u"GV_KUM GV_MAT ASGKUMGV_MAT BRUT_KUM ARGE_GV_MAT ARGE_ISTISNA_MAT KALANIND"_s.split(u' '))
        assignments.append(
            Sql(u"%1 = %1 - COALESCE((SELECT F.%1 FROM SICILAY F WHERE %2 AND F.SICILNO = SICILAY.SICILNO), %1)",
                Raw(column), from.Part(1).Condition(u"F")));
    ExecuteSql(Sql(u"UPDATE SICILAY SET %1 WHERE %2", Raw(assignments.join(u", ")), to.ConditionOfAllParts()));
}

}  // namespace

bool HasWorkedIn(const CompanyMonth& month) {
    return HasRow(Sql(u"SELECT HESAPKODU FROM HESAP WHERE %1", month.ConditionOfAllParts()));
}

// Ledger cards alone aren't enough: the month must have wage codes, too.
bool WasClosed(const CompanyMonth& month) {
    return HasWorkedIn(month) && HasRow(Sql(u"SELECT SICILNO FROM KARTX WHERE %1", month.ConditionOfAllParts()));
}

// Closing a month writes its ledger cards and deletes those of later months. So if a month that was closed has
// employees but no ledger cards, an earlier month has been closed again.
bool WasEmptied(const CompanyMonth& month) {
    // YIL*12+AY numbers the months without gaps across years: December 2023 is 24288 and January
    // 2024 is 24289. The search runs from the company's present month up to, but not including,
    // `month`, and not beyond the last closed month in IP_YEDEK1 and BP_YEDEK1. Later months have
    // no ledger cards yet, which is normal.
    return HasRow(
        Sql(u"SELECT M.SICILNO FROM SICILAY M, SIRKET S WHERE M.ISYERI=%1 AND S.ISYERI=M.ISYERI AND M.YIL*12+M.AY>=%2 "
            "AND M.YIL*12+M.AY<%3 AND M.YIL*12+M.AY<=S.IP_YEDEK1*12+S.BP_YEDEK1 AND M.YIL*12+M.AY NOT IN (SELECT "
            "K.YIL*12+K.AY FROM KARTX K WHERE K.ISYERI=%1)",
            month.company, CompanyMonth::Current(month.company).Number(), month.Number()));
}

void GecmisAyaDon(BatchRun& run, const CompanyMonth& target) {
    run.DemandRightInCompany(target.company);
    run.Together([&] {
        const CompanyMonth left = CompanyMonth::Current(target.company);
        // Must run before SetCompanyMonth, which overwrites KACAYICI and restores the card of the
        // other month. After that, the part and rates of the month that is left could no longer be
        // read from SIRKET.
        SirketAyGuncelle(
            left.Part(int(ReadNumber(Sql(u"SELECT KACAYICI FROM SIRKET WHERE ISYERI=%1", target.company)))));
        AdjustCollectedDebts(left, target);
        SetCompanyMonth(
            target.Part(int(ReadNumber(Sql(u"SELECT MAX(AYICI) FROM HESAP WHERE %1", target.ConditionOfAllParts())))));
    });
}

void GecmisAyaDonusBildir(const CompanyMonth& target) {
    enum { CompanyText = 579, SubjectText = 1852, MovedText = 1854 };
    TMailList recipients;
    GetIslemTipiMailList(icitGecmisAyaDonus, recipients);
    if (recipients.ToAdr.isEmpty()) return;
    const QString message =
        FormatText(GetIdText(MovedText), {QString::number(target.year), QString::number(target.month)});
    THTML page;
    page.InitPage(GetIdText(SubjectText));
    page.Wrt(htBreak, hoStart);
    page.Wrt(htBold, hoStart);
    // The text goes into an HTML page, so characters such as & and < in the company code must be
    // escaped.
    page.Txt((target.company + u' ' + GetIdText(CompanyText) + u' ' + message).toHtmlEscaped());
    page.Wrt(htBold, hoStop);
    page.DonePage();
    page.SendIt(recipients.ToAdr, recipients.CCAdr, GetIdText(SubjectText));
}

// Wage codes and employee months are copied first and deleted last, since their items and payroll lines refer to them.
void RelabelMonth(BatchRun& run, const YearMonth& target) {
    run.Together([&] {
        const CompanyMonth from = CompanyMonth::Current(CurrentCompany());
        const CompanyMonth to{target, from.company};
        // Going on with equal months would delete the very rows that are to be moved.
        if (to == from) return;
        DemandRight(ChangeKind::Insert, from);
        const auto execute = [&](const QString& table, const QString& statement) {
            run.Show(u"ÇALIŞIYOR!... "_s + table);
            ExecuteSql(statement);
        };
        const auto remove = [&](const QString& table, const Raw& rows) {
            execute(table, Sql(u"DELETE FROM %1 WHERE %2", Raw(table), rows));
        };
        // Leaves the rows of `from` in place, so that rows which refer to them stay valid until
        // they have been moved.
        const auto copy = [&](const QString& table) {
            execute(table, CopyRowsSql(table, from.ConditionOfAllParts(), {{u"YIL"_s, to.year}, {u"AY"_s, to.month}}));
        };
        const auto move = [&](const QString& table) {
            execute(table, Sql(u"UPDATE TBL%1 SET YIL=%2, AY=%3 WHERE %4", Raw(table), to.year, to.month,
                               from.ConditionOfAllParts()));
        };
        // With this setting the target month keeps the legal parameters that it already has, as when a month is closed.
        const bool keepsLaw = GetSetting_DEVIRTEKRARINDAPRMSAKLA() &&
                              HasRow(Sql(u"SELECT AY FROM GLOB WHERE %1", to.ConditionOfAllParts()));
        for (const QString& table : {u"SICILAY"_s, u"HESAP"_s, u"KARTX"_s}) remove(table, to.ConditionOfAllParts());
        remove(u"KART3X"_s, OfReceipts(to));

        // If the target keeps its own parameters, the row of `from` stays where it is.
        if (!keepsLaw) {
            remove(u"GLOB"_s, to.ConditionOfAllParts());
            move(u"GLOB"_s);
        }
        copy(u"HESAP"_s);
        move(u"HESAPDET"_s);
        copy(u"SICILAY"_s);
        // Needs the copied rows in `to` as well as part 1 of `from`, so it belongs between the
        // copying and the final deletes. Within a year, or into an earlier one, the sums stay as
        // they are.
        if (to.year > from.year) RestartYearSums(from, to);
        for (const QString& table : {u"PUAN"_s, u"PUANTAJ"_s, u"KARTX"_s}) move(table);
        execute(u"KART3X"_s,
                Sql(u"UPDATE KART3X SET KART_YIL=%1, KART_AY=%2 WHERE %3", to.year, to.month, OfReceipts(from)));
        // The month `to` needs these tables, too. Months that are opened later copy most of the tables from `to`.
        for (const QString& table : {u"HESAPCALSURE"_s, u"UCRETSKALA"_s, u"HARCIRAH"_s, u"AYCALGUN"_s}) {
            // If `from` has no rows in a table, the target keeps what it has there.
            if (!HasRow(Sql(u"SELECT AY FROM %1 WHERE %2", Raw(table), from.ConditionOfAllParts()))) continue;
            remove(table, to.ConditionOfAllParts());
            copy(table);
        }
        if (to.year != from.year) CopyMissingTaxTables(from, to.year);
        for (const QString& table : {u"SICILAY"_s, u"HESAP"_s}) remove(table, from.ConditionOfAllParts());
        // The part columns aren't touched, because the parts move along with their numbers.
        ExecuteSql(
            Sql(u"UPDATE SIRKET SET SIMDIKIYIL=%1, SIMDIKIAY=%2 WHERE ISYERI=%3", to.year, to.month, to.company));
    });
}
