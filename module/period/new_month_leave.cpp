// Attendance, working days and leave of the new month.

#include "framework/foundation/messages.h"
#include "framework/foundation/sql_dialect.h"
#include "module/common/employee_list.h"
#include "module/common/parameter_row.h"
#include "module/common/payroll_settings.h"
#include "module/engine/days/leave_days.h"
#include "module/period/month_move.h"
#include "module/period/month_transfer.h"
#include "module/period/period_pointer.h"
#include "module/period/transfer_steps.h"

namespace {

constexpr int CarriedRow = 2;  // YEDEK5 of attendance that goes from month to month

// " AND …" that leaves alone the carried rows which the company wants to keep; the list "0" stands for all.
Raw NotKept() {
    if (!GetSetting_GUNDEVAMSILINMESIN()) return {};
    QStringList codes;
    for (const QString& code : MirvalenText("GUNDEVAMSILINMESIN").split(u','))
        if (!code.trimmed().isEmpty()) codes.append(code.trimmed());
    if (codes.isEmpty()) return {};
    const QString ofOtherCodes = codes == QStringList{u"0"_s} ? QString() : Sql(u" OR DETAYKODU NOT IN (%1)", codes);
    return {Sql(u" AND (%1(YEDEK5, 1) <> %2%3)", Raw(GetIsNullFunc()), CarriedRow, Raw(ofOtherCodes))};
}

bool IsOn(const CompanyTransfer& t, QStringView parameter) {
    return IsYes(t.SrkPrm, parameter) && !IsHRLeaveModuleOn();
}
char BaseDateOf(const CompanyTransfer& t) { return Letter(t.SrkPrm, u"IZINHANGITARIH", 'B'); }

Raw EntitlementDate(const CompanyTransfer& t, const QString& table) {
    return {Sql(u"%1HAKTARBUL(%2, %3.SICILNO, %3.ISYERI, %4)", Raw(GetDboPrefix()), t.opened.year, Raw(table),
                BaseDateOf(t))};
}

// Those who leave in the new month have their turn when that is closed; until then anybody may take his leave.
void CloseLeaveOfLeavers(const CompanyTransfer& t) {
    const QString leavers =
        Sql(u"SELECT ISYERI, SICILNO, CIKISTAR, -BAKIYEIZIN BKIZIN, 'K' NEDEN FROM IZINBAKIYE WHERE ISYERI = %1 AND "
            "CIKISTAR >= %2 AND CIKISTAR < %3 AND BAKIYEIZIN > 0%4",
            t.closed.company, SqlDate(t.closed.FirstDay()), SqlDate(t.opened.LastDay() + 1),
            t.ApartFromThoseOfNewMonth(u"IZINBAKIYE.SICILNO"));
    const Raw insert{u"INSERT INTO SICIZIN (ISYERI, SICILNO, BASTAR, ISGUNU, NEDENKODU)"_s};
    if (IsSqlServer()) return t.Execute(Sql(u"%1 %2", insert, Raw(leavers)));
    for (const TXQuery& row : Rows(leavers))
        t.Execute(Sql(u"%1 VALUES (%2, %3, %4, %5, 'K')", insert, t.closed.company, Text(row, u"SICILNO"),
                      SqlDate(row.FieldByName(u"CIKISTAR")->AsDateTime()), RoundAmount(Amount(row, u"BKIZIN"))));
}

// Whose year of service ends on that date, in the new month, while he works here. Who comes from another company of the
// group or renews his contract goes on with his service; whose season begins on the same day each year was away when
// the year was full.
Raw OfThoseDue(const CompanyTransfer& t, const Raw& date) {
    return {
        Sql(u"FROM SICIL LEFT OUTER JOIN KODPRM ON (KODPRM.ISYERI = SICIL.ISYERI) LEFT OUTER JOIN SICILAY M ON (%1 "
            "AND M.SICILNO = SICIL.SICILNO) WHERE SICIL.ISYERI = %2 AND %3 = %4 AND NOT %5 AND (%6 OR "
            "SICIL.CIKISTAR >= %7) AND (SICIL.GIRISTAR IS NULL OR SICIL.GIRISTAR < %7 OR (SICIL.GIRISTAR = %7 AND NOT "
            "EXISTS (SELECT G.SICILNO FROM TBLGIRCIK G WHERE G.ISYERI = SICIL.ISYERI AND G.SICILNO = SICIL.SICILNO AND "
            "G.GIRISTAR = SICIL.GIRISTAR AND G.ESKI_ISYERI = G.ISYERI AND G.ESKI_SICILNO = G.SICILNO AND NOT EXISTS "
            "(SELECT P.SICILNO FROM TBLGIRCIK P WHERE P.ISYERI = G.ISYERI AND P.SICILNO = G.SICILNO AND P.CIKISTAR + 1 "
            "= G.GIRISTAR))))",
            t.closed.Condition(u"M"), t.closed.company, SqlMonthOf(u"SICIL."_s + GetLeaveBaseDateField(t.SrkPrm)),
            t.opened.month, t.LeftBy(t.closed.LastDay()), t.HasNoExit(), date)};
}

const Raw HasLeaveTable{
    u"EXISTS (SELECT T.KOD FROM IZINTANIM T WHERE T.ISYERI = SICIL.ISYERI AND T.KOD = CASE KODPRM.IZINKOD WHEN 'H' "
    "THEN M.HESAPKODU WHEN '1' THEN SICIL.KOD1 WHEN '2' THEN SICIL.KOD2 WHEN '3' THEN SICIL.KOD3 WHEN '4' THEN "
    "SICIL.KOD4 WHEN '5' THEN SICIL.KOD5 ELSE SICIL.GRUP END)"_s};

// What falls on the month's first day outlives RemoveEntitlements, and must not be given twice.
QString HakedisSorgusu(const CompanyTransfer& t) {
    const Raw date = EntitlementDate(t, u"SICIL"_s);
    const Raw days{
        Sql(u"%1HAKGUNBUL(SICIL.ISYERI, SICIL.SICILNO, %2, %3)", Raw(GetDboPrefix()), t.opened.year, BaseDateOf(t))};
    return Sql(
        u"SELECT SICIL.ISYERI, SICIL.SICILNO, %1 HAKTAR, %2 HAKGUN, 'H' NEDEN %3 AND %2 > 0 AND %4 AND NOT EXISTS "
        "(SELECT Z.BASTAR FROM SICIZIN Z WHERE Z.ISYERI = SICIL.ISYERI AND Z.SICILNO = SICIL.SICILNO AND "
        "Z.NEDENKODU = 'H' AND Z.BASTAR = %1)",
        date, days, OfThoseDue(t, date), HasLeaveTable);
}

// They would learn it when they leave and nothing is paid.
void NoteThoseWithoutLeaveTable(const CompanyTransfer& t) {
    const Raw date = EntitlementDate(t, u"SICIL"_s);
    QStringList numbers;
    for (const TXQuery& row :
         Rows(Sql(u"SELECT SICIL.SICILNO %1 AND SICIL.%2 < %3 AND NOT %4 ORDER BY SICIL.SICILNO", OfThoseDue(t, date),
                  Raw(GetLeaveBaseDateField(t.SrkPrm)), SqlDate(t.opened.FirstDay() - 31), HasLeaveTable)))
        numbers.append(Text(row, u"SICILNO").trimmed());
    if (!numbers.isEmpty())
        t.run.Note(
            u"İşyeri %1: izin günleri tanımlı olmayan personelin yıllık izni işlenmedi (sicil no: %2). Günleri 193, bu "
            "yılın iznini 194 numaralı programda giriniz."_s.arg(t.closed.company, ListedEmployees(numbers)));
}

// No transfer has opened a company's first month, so nothing was given to those whose year of service ended in it. Only
// the clerk who has brought balances along knows whether they hold it.
void NoteLeaveOfFirstMonth(const CompanyTransfer& t) {
    if (!HasRow(Sql(u"SELECT SICILNO FROM SICIZIN WHERE ISYERI = %1 AND NEDENKODU = 'D'", t.closed.company)) ||
        HasRow(Sql(u"SELECT SICILNO FROM SICILAY WHERE ISYERI = %1 AND (YIL < %2 OR (YIL = %2 AND AY < %3))",
                   t.closed.company, t.closed.year, t.closed.month)))
        return;
    const QString base = GetLeaveBaseDateField(t.SrkPrm);
    QStringList numbers;
    for (const TXQuery& row :
         Rows(Sql(u"SELECT SICILNO FROM SICIL WHERE ISYERI = %1 AND %2 = %3 AND %4 < %5 AND GIRISTAR < %5 AND NOT %6 "
                  "AND NOT EXISTS (SELECT Z.BASTAR FROM SICIZIN Z WHERE Z.ISYERI = SICIL.ISYERI AND Z.SICILNO = "
                  "SICIL.SICILNO AND Z.NEDENKODU = 'H' AND Z.BASTAR BETWEEN %5 AND %7) ORDER BY SICILNO",
                  t.closed.company, SqlMonthOf(base), t.closed.month, Raw(base), SqlDate(t.closed.FirstDay()),
                  t.LeftBy(t.closed.LastDay()), SqlDate(t.closed.LastDay()))))
        numbers.append(Text(row, u"SICILNO").trimmed());
    if (!numbers.isEmpty())
        t.run.Note(
            u"İşyeri %1: %2 içinde hak edilen yıllık izin devir bakiyesinde yoksa 194 numaralı programda giriniz "
            "(sicil no: %3)."_s.arg(t.closed.company, t.closed.Caption(), ListedEmployees(numbers)));
}

// Where nobody works on Saturdays, each six days of leave cost one of them.
std::vector<TDateTime> CumartesiListesi(TDateTime earned, double days) {
    std::vector<TDateTime> saturdays;
    const TDateTime last = earned - DayOfWeek(earned) % 7;
    for (int week = 1; week <= int(days) / 6; ++week) saturdays.push_back(last + 7 * week);
    return saturdays;
}

void GiveEntitlements(const CompanyTransfer& t, const QString& only = {}) {
    const Raw insert{u"INSERT INTO SICIZIN (ISYERI, SICILNO, BASTAR, ISGUNU, NEDENKODU)"_s};
    const QString due = HakedisSorgusu(t) + only;
    if (Count(t.SrkPrm, u"KODPRMYEDEK7") != 1) return t.Execute(Sql(u"%1 %2", insert, Raw(due)));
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

// The transfer into a month gives nothing to who comes back in it, when that is recorded only afterwards. What he has
// earned since is given with the first month that he is paid. Who came before the company began here has it in the
// balance that was typed.
void GiveEntitlementsSinceReturn(const CompanyTransfer& t) {
    const Raw monthOfEntry(Sql(u"(%1 * 12 + %2)", SqlYearOf(u"SICIL.GIRISTAR"_s), SqlMonthOf(u"SICIL.GIRISTAR"_s)));
    for (const TXQuery& row :
         Rows(Sql(u"SELECT SICIL.SICILNO, SICIL.GIRISTAR FROM SICIL WHERE SICIL.ISYERI = %1 AND SICIL.%2 < "
                  "SICIL.GIRISTAR AND SICIL.GIRISTAR BETWEEN %3 AND %4 AND NOT EXISTS (SELECT E.AY FROM SICILAY E "
                  "WHERE E.ISYERI = SICIL.ISYERI AND E.SICILNO = SICIL.SICILNO AND E.YIL * 12 + E.AY >= %5 AND E.YIL * "
                  "12 + E.AY < %6)",
                  t.closed.company, Raw(GetLeaveBaseDateField(t.SrkPrm)), SqlDate(t.closed.Shifted(-11).FirstDay()),
                  SqlDate(t.closed.LastDay()), monthOfEntry, t.closed.Number()))) {
        CompanyMonth month{YearMonth::Of(row.Field(1)->AsDateTime()), t.closed.company};
        if (!HasWorkedIn(month)) continue;
        for (; month.Number() <= t.closed.Number(); static_cast<YearMonth&>(month) = month.Shifted(1))
            GiveEntitlements({t.run, t.closed, month, t.hesaplanacak, t.girisCikisAyri, t.SrkPrm},
                             Sql(u" AND SICIL.SICILNO = %1", Text(row, u"SICILNO")));
    }
}

}  // namespace

void GunDevamDevret(const CompanyTransfer& t) {
    const Raw rows{NotKept().text + t.ApartFromHiresAndLeavers().text};
    t.Execute(Sql(u"DELETE FROM GUNDEVAM WHERE %1%2", FromMonthOn(t.opened), rows));
    t.Execute(
        Sql(u"INSERT INTO TBLGUNDEVAM (%1, TARIH, YIL, AY, DEGER) SELECT %1, %2, %3, %4, SUM(DEGER) FROM GUNDEVAM "
            "WHERE %5 AND YEDEK5 = %6%7 GROUP BY %1",
            Raw(u"ISYERI, SICILNO, DETAYKODU, TIP, SIRA_NO, PROJE_KODU, YEDEK5"_s), SqlDate(t.opened.FirstDay()),
            t.opened.year, t.opened.month, t.closed.ConditionOfAllParts(), CarriedRow, rows));
}

void WriteWorkingDays(const CompanyTransfer& t) {
    t.Execute(Sql(u"DELETE FROM AYCALGUN WHERE %1", FromMonthOn(t.opened)));
    if (GetSetting_AYCALGUN())
        t.Execute(Sql(u"INSERT INTO AYCALGUN (ISYERI, YIL, AY, CALISMAGUNU) VALUES (%1, %2, %3, %4)", t.opened.company,
                      t.opened.year, t.opened.month, std::max(t.opened.Days(), 30)));
}

void RemoveEntitlements(const CompanyTransfer& t) {
    if (!IsOn(t, u"OTOHAKEDIS")) return;
    t.Execute(
        Sql(u"DELETE FROM SICIZIN WHERE ISYERI = %1 AND BASTAR >= %2 AND (NEDENKODU = 'H' OR (IZINNEDKOD = 'CMT' AND "
            "%3 >= %2)) AND SICILNO NOT IN (SELECT SICILNO FROM SICIL WHERE ISYERI = %1 AND %4)%5",
            t.closed.company, SqlDate(t.opened.FirstDay() + 1), EntitlementDate(t, u"SICIZIN"_s),
            t.InNewMonth(GetLeaveBaseDateField(t.SrkPrm)), t.ApartFromThoseOfNewMonth()));
}

void WriteLeaveRows(const CompanyTransfer& t) {
    try {
        if (IsOn(t, u"OTOKAPAT")) CloseLeaveOfLeavers(t);
    } catch (const Exception& error) {
        ShowMessageBox(u"Otomatik Kapanış kaydı Hata:\r\n"_s + error.Message(), ErrorMessage);
    }
    try {
        if (IsOn(t, u"OTOHAKEDIS")) {
            GiveEntitlements(t);
            GiveEntitlementsSinceReturn(t);
            NoteThoseWithoutLeaveTable(t);
            NoteLeaveOfFirstMonth(t);
        }
    } catch (Exception& error) {
        error.SetMessage(u"Otomatik Hakediş kaydı Hata:"_s + error.Message());
        throw;
    }
}

QStringList LeaversWithUnpaidLeave(const CompanyMonth& closed) {
    QStringList numbers;
    if (IsHRLeaveModuleOn()) return numbers;
    for (const TXQuery& row :
         Rows(Sql(u"SELECT B.SICILNO FROM IZINBAKIYE B, SRKPARAM S WHERE S.ISYERI = %1 AND S.OTOKAPAT = 'E' AND "
                  "B.ISYERI = S.ISYERI AND B.CIKISTAR BETWEEN %2 AND %3 AND B.BAKIYEIZIN > 0 ORDER BY B.SICILNO",
                  closed.company, SqlDate(closed.FirstDay()), SqlDate(closed.LastDay()))))
        numbers.append(Text(row, u"SICILNO").trimmed());
    return numbers;
}

// Only the clerk knows whether they still hold: he may have made them himself.
void NoteClosingsWithoutExit(const CompanyTransfer& t) {
    if (!IsOn(t, u"OTOKAPAT")) return;
    for (const TXQuery& row :
         Rows(Sql(u"SELECT Z.SICILNO, Z.BASTAR FROM SICIZIN Z, SICIL WHERE Z.ISYERI = %1 AND Z.NEDENKODU = 'K' AND "
                  "Z.BITTAR IS NULL AND Z.BASTAR BETWEEN %2 AND %3 AND SICIL.ISYERI = Z.ISYERI AND SICIL.SICILNO = "
                  "Z.SICILNO AND (%4 OR SICIL.CIKISTAR <> Z.BASTAR) AND NOT EXISTS (SELECT G.SICILNO FROM GIRCIK G "
                  "WHERE G.ISYERI = Z.ISYERI AND G.SICILNO = Z.SICILNO AND G.CIKISTAR = Z.BASTAR) ORDER BY Z.SICILNO",
                  t.closed.company, SqlDate(t.closed.FirstDay()), SqlDate(t.closed.LastDay()), t.HasNoExit())))
        t.run.Note(
            u"Personel %1 (işyeri %2): %3 tarihli izin kapatma kaydı duruyor, ama o gün işten çıkmıyor. Gereksizse 194 "
            "numaralı programda siliniz."_s.arg(Text(row, u"SICILNO"), t.closed.company,
                                                DateToText(row.FieldByName(u"BASTAR")->AsDateTime())));
}
