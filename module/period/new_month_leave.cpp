// Attendance, working days and leave of the new month.

#include "framework/foundation/messages.h"
#include "framework/foundation/sql_dialect.h"
#include "module/common/company_parameters.h"
#include "module/common/parameter_row.h"
#include "module/common/payroll_settings.h"
#include "module/engine/days/leave_days.h"
#include "module/period/month_transfer.h"
#include "module/period/period_pointer.h"
#include "module/period/transfer_steps.h"
#include "module/records/automatic_leave.h"

namespace {

// GunDevamDevret copies only rows with this mark, and the copies keep it, so they are carried
// again when the following month is opened.
constexpr int CarriedToNextMonth = 2;  // YEDEK5 of attendance rows that are copied from month to month

// " AND …" that excludes the carried rows that the company wants to keep. The list "0" stands for all codes.
Raw NotKeptCondition() {
    // An empty result puts no limit on the rows, both when the setting is off and when the list
    // holds no codes.
    if (!GetSetting_GUNDEVAMSILINMESIN()) return {};
    QStringList codes;
    for (const QString& code : MirvalenText("GUNDEVAMSILINMESIN").split(u','))
        if (!code.trimmed().isEmpty()) codes.append(code.trimmed());
    if (codes.isEmpty()) return {};
    const QString ofOtherCodes = codes == QStringList{u"0"_s} ? QString() : Sql(u" OR DETAYKODU NOT IN (%1)", codes);
    // A row without YEDEK5 counts as 1, thus as not carried. Without that, the comparison with
    // NULL would be unknown and the row would escape the deletion. For the codes A and B, a row
    // stays out of the statement only if its YEDEK5 is 2 and its DETAYKODU is A or B. With the
    // list "0", the code doesn't matter.
    return {Sql(u" AND (%1(YEDEK5, 1) <> %2%3)", Raw(GetIsNullFunc()), CarriedToNextMonth, Raw(ofOtherCodes))};
}

// The HR leave module overrides the company's parameters: while it is on, these steps neither
// write nor delete leave rows.
bool IsLeaveParameterOn(const CompanyTransfer& t, QStringView parameter) {
    return IsYes(t.SrkPrm, parameter) && !IsHRLeaveModuleOn();
}
char LeaveBaseDateKind(const CompanyTransfer& t) { return Letter(t.SrkPrm, u"IZINHANGITARIH", 'B'); }

// The caller names the table whose SICILNO and ISYERI go into the function call, so the same
// expression works in queries on SICIL and on SICIZIN. The year is that of the new month.
Raw EarnedLeaveDateSql(const CompanyTransfer& t, const QString& table) {
    return {Sql(u"%1HAKTARBUL(%2, %3.SICILNO, %3.ISYERI, %4)", Raw(GetDboPrefix()), t.opened.year, Raw(table),
                LeaveBaseDateKind(t))};
}

// Takes unused leave off the balance of employees who leave in the closed or the new month. With the option
// `girisCikisAyri`, those who leave in the new month keep their balance, since they may still go on holiday.
void CloseLeaveOfLeavers(const CompanyTransfer& t) {
    // Closing rows dated on the exit day in the closed month are removed first, so that repeating
    // the step doesn't take the same leave off twice.
    t.Execute(
        Sql(u"DELETE FROM SICIZIN WHERE ISYERI = %1 AND BASTAR BETWEEN %2 AND %3 AND %4 AND BASTAR = (SELECT "
            "SICIL.CIKISTAR FROM SICIL WHERE SICIL.ISYERI = %1 AND SICIL.SICILNO = SICIZIN.SICILNO)",
            t.closed.company, SqlDate(t.closed.FirstDay()), SqlDate(t.closed.LastDay()), ClosedWithMonthCondition()));
    // The upper limit is the day after the new month's last day, exclusive, so an exit with a time
    // on that last day still counts. A balance of 5 days becomes a row of -5; zero and negative
    // balances get no row. The column order must match the INSERT below, which takes the values by
    // position.
    const QString leavers =
        Sql(u"SELECT ISYERI, SICILNO, CIKISTAR, -BAKIYEIZIN BKIZIN, 'K' NEDEN FROM IZINBAKIYE WHERE ISYERI = %1 AND "
            "CIKISTAR >= %2 AND CIKISTAR < %3 AND BAKIYEIZIN > 0 AND NOT %4%5",
            t.closed.company, SqlDate(t.closed.FirstDay()), SqlDate(t.opened.LastDay() + 1),
            TransferredLeaveCondition(u"IZINBAKIYE"), t.ApartFromHiresAndLeaversInNewMonth(u"IZINBAKIYE.SICILNO"));
    const Raw insert{u"INSERT INTO SICIZIN (ISYERI, SICILNO, BASTAR, ISGUNU, NEDENKODU)"_s};
    if (IsSqlServer()) return t.Execute(Sql(u"%1 %2", insert, Raw(leavers)));
    for (const TXQuery& row : Rows(leavers))
        t.Execute(Sql(u"%1 VALUES (%2, %3, %4, %5, 'K')", insert, t.closed.company, Text(row, u"SICILNO"),
                      SqlDate(row.FieldByName(u"CIKISTAR")->AsDateTime()), RoundAmount(Amount(row, u"BKIZIN"))));
}

// Selects the leave earned by employees who complete a year of service in the new month. Employees who earned leave in
// the last six months are skipped, because they already have the leave for this year of service.
QString HakedisSorgusu(const CompanyTransfer& t) {
    const Raw date = EarnedLeaveDateSql(t, u"SICIL"_s);
    const Raw days{Sql(u"%1HAKGUNBUL(SICIL.ISYERI, SICIL.SICILNO, %2, %3)", Raw(GetDboPrefix()), t.opened.year,
                       LeaveBaseDateKind(t))};
    // A company without a KODPRM row falls through to SICIL.GRUP, since both joins are outer
    // joins.
    const Raw leaveCode{
        u"CASE KODPRM.IZINKOD WHEN 'H' THEN M.HESAPKODU WHEN '1' THEN SICIL.KOD1 WHEN '2' THEN SICIL.KOD2 WHEN '3' "
        "THEN SICIL.KOD3 WHEN '4' THEN SICIL.KOD4 WHEN '5' THEN SICIL.KOD5 ELSE SICIL.GRUP END"_s};
    // The result has the column order of the INSERT in AddEarnedLeave and ends inside the WHERE
    // clause, so that a further " AND …" can be appended. An employee who leaves before the
    // earning date gets nothing. A row that already exists on that date blocks a second one. For
    // the other check, opening July looks back to 1 January, at rows without BITTAR.
    return Sql(
        u"SELECT SICIL.ISYERI, SICIL.SICILNO, %1 HAKTAR, %2 HAKGUN, 'H' NEDEN FROM SICIL LEFT OUTER JOIN KODPRM ON "
        "(KODPRM.ISYERI = SICIL.ISYERI) LEFT OUTER JOIN SICILAY M ON (%3 AND M.SICILNO = SICIL.SICILNO) WHERE "
        "SICIL.ISYERI = %4 AND %5 = %6 AND NOT %7 AND (%8 OR SICIL.CIKISTAR >= %1) AND (SICIL.GIRISTAR IS NULL OR "
        "SICIL.GIRISTAR <= %1) AND %2 > 0 AND EXISTS (SELECT T.KOD FROM IZINTANIM T WHERE T.ISYERI = SICIL.ISYERI AND "
        "T.KOD = %9) AND NOT EXISTS (SELECT Z.BASTAR FROM SICIZIN Z WHERE Z.ISYERI = SICIL.ISYERI AND Z.SICILNO = "
        "SICIL.SICILNO AND Z.NEDENKODU = 'H' AND (Z.BASTAR = %1 OR (Z.BITTAR IS NULL AND Z.BASTAR >= %10)))",
        date, days, t.opened.Condition(u"M"), t.closed.company,
        SqlMonthOf(u"SICIL."_s + GetLeaveBaseDateField(t.SrkPrm)), t.opened.month, t.LeftBy(t.closed.LastDay()),
        t.HasNoExit(), leaveCode, SqlDate(t.opened.Shifted(-6).FirstDay()));
}

// Where nobody works on Saturdays, one Saturday is taken off for each six days of earned leave. Returns these
// Saturdays.
std::vector<TDateTime> CumartesiListesi(TDateTime earned, double days) {
    std::vector<TDateTime> saturdays;
    // DayOfWeek counts from Sunday = 1 to Saturday = 7, so this is the Saturday on or before the
    // earning date. For leave earned on a Wednesday (4), it goes back four days.
    const TDateTime last = earned - DayOfWeek(earned) % 7;
    // The division drops the remainder: 14 days give 2 Saturdays, 5 days give none. The first one
    // is always after the earning date, even if that is itself a Saturday.
    for (int week = 1; week <= int(days) / 6; ++week) saturdays.push_back(last + 7 * week);
    return saturdays;
}

// `ofEmployee` is appended to the query as it is, so it must start with " AND ". When empty, all
// employees who are due get their leave.
void AddEarnedLeave(const CompanyTransfer& t, const QString& ofEmployee = {}) {
    const Raw insert{u"INSERT INTO SICIZIN (ISYERI, SICILNO, BASTAR, ISGUNU, NEDENKODU)"_s};
    const QString due = HakedisSorgusu(t) + ofEmployee;
    if (!HasFiveDayWeek(t.SrkPrm)) return t.Execute(Sql(u"%1 %2", insert, Raw(due)));
    // A single INSERT can't add the Saturdays, so each employee is handled separately. Leave of 14
    // days gives one row of 14 and two rows of -1.
    for (const TXQuery& row : Rows(due)) {
        const QString number = Text(row, u"SICILNO");
        const TDateTime earned = row.FieldByName(u"HAKTAR")->AsDateTime();
        t.Execute(Sql(u"%1 VALUES (%2, %3, %4, %5, 'H')", insert, t.closed.company, number, SqlDate(earned),
                      Amount(row, u"HAKGUN")));
        for (const TDateTime saturday : CumartesiListesi(earned, Amount(row, u"HAKGUN")))
            t.Execute(
                Sql(u"INSERT INTO SICIZIN (ISYERI, SICILNO, BASTAR, BITTAR, ISGUNU, NEDENKODU, IZINNEDKOD) VALUES "
                    "(%1, %2, %3, %4, -1, 'I', 'CMT')",
                    t.closed.company, number, SqlDate(saturday), SqlDate(saturday + 1)));
    }
}

}  // namespace

void GunDevamDevret(const CompanyTransfer& t) {
    // The same condition limits the deletion and the copy. Rows that survive the deletion
    // therefore aren't copied over again.
    const Raw rows{NotKeptCondition().text + t.ApartFromHiresAndLeavers().text};
    t.Execute(Sql(u"DELETE FROM GUNDEVAM WHERE %1%2", FromMonthOn(t.opened), rows));
    // Rows of the closed month that agree in all grouped columns become one row on the first day
    // of the new month: values of 2, 3 and 1 give 6.
    t.Execute(
        Sql(u"INSERT INTO TBLGUNDEVAM (%1, TARIH, YIL, AY, DEGER) SELECT %1, %2, %3, %4, SUM(DEGER) FROM GUNDEVAM "
            "WHERE %5 AND YEDEK5 = %6%7 GROUP BY %1",
            Raw(u"ISYERI, SICILNO, DETAYKODU, TIP, SIRA_NO, PROJE_KODU, YEDEK5"_s), SqlDate(t.opened.FirstDay()),
            t.opened.year, t.opened.month, t.closed.ConditionOfAllParts(), CarriedToNextMonth, rows));
}

void WriteWorkingDays(const CompanyTransfer& t) {
    // The rows go even when the setting is off, so that WorkingDaysOf finds no outdated number of
    // days.
    t.Execute(Sql(u"DELETE FROM AYCALGUN WHERE %1", FromMonthOn(t.opened)));
    // February counts as 30 days. DayValuesOf splits off Sundays and holidays only from 30 or 31
    // days, so 28 would leave no weekly rest.
    if (GetSetting_AYCALGUN())
        t.Execute(Sql(u"INSERT INTO AYCALGUN (ISYERI, YIL, AY, CALISMAGUNU) VALUES (%1, %2, %3, %4)", t.opened.company,
                      t.opened.year, t.opened.month, std::max(t.opened.Days(), 30)));
}

void DeleteEarnedLeave(const CompanyTransfer& t) {
    // When the parameter is off, AddEarnedLeave won't run on opening, so deleted rows wouldn't
    // come back.
    if (!IsLeaveParameterOn(t, u"OTOHAKEDIS")) return;
    // Opening a month adds its earned leave again, so it is deleted here. Employees who might not get it again keep it.
    t.Execute(
        Sql(u"DELETE FROM SICIZIN WHERE ISYERI = %1 AND %2 AND SICILNO IN (SELECT SICILNO FROM SICILAY WHERE %3) AND "
            "SICILNO NOT IN (SELECT SICILNO FROM SICIL WHERE ISYERI = %1 AND (%4 OR %5))",
            t.closed.company,
            EarnedLeaveCondition(t.opened.FirstDay(), EncodeDate(2078, 12, 31), EarnedLeaveDateSql(t, u"SICIZIN"_s)),
            t.closed.Condition(), t.EntersInOrAfterNewMonth(), t.InNewMonth(GetLeaveBaseDateField(t.SrkPrm))));
}

void WriteLeaveRows(const CompanyTransfer& t) {
    try {
        // A failure here is only shown, and the earned leave is still added. A failure there is
        // passed on to the caller.
        if (IsLeaveParameterOn(t, u"OTOKAPAT")) CloseLeaveOfLeavers(t);
    } catch (const Exception& error) {
        ShowMessageBox(u"Otomatik Kapanış kaydı Hata:\r\n"_s + error.Message(), ErrorMessage);
    }
    try {
        if (IsLeaveParameterOn(t, u"OTOHAKEDIS")) AddEarnedLeave(t);
    } catch (Exception& error) {
        error.SetMessage(u"Otomatik Hakediş kaydı Hata:"_s + error.Message());
        throw;
    }
}

// Adds the earned leave of one employee for `month`, if it is earned after `leftOn`. It sets up a
// transfer from the month before, so that AddEarnedLeave applies the same rules as when a month is
// opened. Without parameters for the company, nothing happens.
void AddEarnedLeaveOf(const EmployeeMonth& month, TDateTime leftOn) {
    TXQuery SrkPrm(nullptr);
    if (!SrkPrm.RecSQL(Sql(u"SELECT * FROM SRKPARAM WHERE ISYERI = %1", month.company))) return;
    BatchRun run({.right = InsertOrEdit});
    const CompanyTransfer t{run, month.Shifted(-1), month, 1, GirisCikisAyri(), SrkPrm};
    if (IsLeaveParameterOn(t, u"OTOHAKEDIS"))
        AddEarnedLeave(t, Sql(u" AND SICIL.SICILNO = %1 AND %2 > %3", month.employee, EarnedLeaveDateSql(t, u"SICIL"_s),
                              SqlDate(leftOn)));
}
