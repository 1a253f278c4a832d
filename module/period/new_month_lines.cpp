// The payroll lines of the new month: one for each item of the employee's wage code, with days and amounts.

#include "framework/data/zsp_call.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/sql_dialect.h"
#include "module/common/bordro_global_queries.h"
#include "module/common/daily_hours.h"
#include "module/common/employments.h"
#include "module/common/holidays.h"
#include "module/common/payroll_settings.h"
#include "module/common/unchanged_payroll.h"
#include "module/engine/days/employed_days.h"
#include "module/engine/days/line_days.h"
#include "module/engine/gross_up/gross_up.h"
#include "module/engine/gross_up/net_to_gross.h"
#include "module/engine/lines/item_lines.h"
#include "module/engine/lines/line_amounts.h"
#include "module/engine/lines/line_maintenance.h"
#include "module/engine/lines/missing_lines.h"
#include "module/engine/lines/wage_rounding.h"
#include "module/period/month_transfer.h"
#include "module/period/transfer_steps.h"
#include "module/wagecodes/script_manager.h"

namespace {

constexpr double UsualDays = 30;
constexpr qsizetype WagesInBlock = 101;
constexpr qsizetype EmployeesInStatement = 200;

bool HasFiveSundays(YearMonth month) {
    const int firstSunday = 1 + (8 - DayOfWeek(month.FirstDay())) % 7;
    return month.month != 2 && firstSunday + 28 <= month.Days();
}

void SetDays(const CompanyTransfer& t, const QString& code, DayItem item, double days, double hours) {
    if (item.number == 0) return;
    for (const auto& [wageKind, ofWageKind] :
         {std::pair{'A', u"(M.UCRET_NEVI IS NULL OR M.UCRET_NEVI <> 'S')"_s}, {'S', u"M.UCRET_NEVI = 'S'"_s}})
        t.Execute(
            Sql(u"UPDATE PUANTAJ SET DEGER = %1 WHERE %2 AND TIP = 1 AND SIRA_NO = %3 AND SICILNO IN (SELECT "
                "M.SICILNO FROM SICILAY M WHERE %4 AND M.HESAPKODU = %5 AND %6)%7",
                days * ValueOfDay(item.multiplier, wageKind, hours), t.opened.Condition(), item.number,
                t.opened.Condition(u"M"), code, Raw(ofWageKind), t.ApartFromHiresAndLeavers(u"PUANTAJ.SICILNO")));
}

// The condition for the new month's lines whose employee month (M) and item (D) meet `condition`.
Raw LinesWhere(const CompanyTransfer& t, const QString& condition) {
    return {
        Sql(u"%1 AND EXISTS (SELECT D.TIP FROM SICILAY M, HESAPDET D WHERE %2 AND M.SICILNO = PUANTAJ.SICILNO AND %3 "
            "AND D.HESAPKODU = M.HESAPKODU AND D.TIP = PUANTAJ.TIP AND D.SIRA_NO = PUANTAJ.SIRA_NO AND %4)",
            t.opened.Condition(), t.opened.Condition(u"M"), t.opened.Condition(u"D"), Raw(condition))};
}

const QString AllItems = u"1 = 1"_s;
// Lines whose amount follows from the wage and wasn't typed, and lines without an amount, such as those that
// ClearCalculatedAmounts has emptied.
const QString NotEnteredCondition = Sql(u"(PUANTAJ.TUTAR IS NULL OR D.CARPAN IN (%1) AND NOT (D.CARPAN <> 'E' AND %2))",
                                        QuotedLettersSql(WageMultipliers), Raw(IsTypedCondition));

void SetAmounts(const CompanyTransfer& t, const QString& employees, const QString& items = AllItems) {
    // Most lines pay by their value, which is still 0. This condition skips them without looking up the item of each
    // line.
    const Raw mayHaveAmount{
        Sql(u"(DEGER IS NULL OR DEGER <> 0 OR TUTAR IS NULL OR TUTAR <> 0 OR TIP * 1000 + SIRA_NO IN (SELECT F.TIP * "
            "1000 + F.SIRA_NO FROM HESAPDET F WHERE %1 AND (F.TIP = 4 OR F.CARPAN IS NULL OR F.CARPAN NOT IN (%2))))",
            t.opened.Condition(u"F"), QuotedLettersSql(ValueMultipliers))};
    const UnchangedPayroll unchanged;
    // With the employees named, the database goes through the lines employee by employee, and reads each one's month
    // only once.
    const auto calculate = [&](const QStringList& numbers) {
        t.Execute(
            Sql(u"UPDATE PUANTAJ SET TUTAR = %1tutarhesapla(ISYERI,SICILNO,YIL,AY,AYICI,TIP,SIRA_NO,0,%2,DEGER,'H',%3,"
                "'H') WHERE SICILNO IN (%4) AND %5 AND %6",
                Raw(GetDboPrefix()), t.hesaplanacak, AmountDecimals(), numbers, mayHaveAmount, LinesWhere(t, items)));
    };
    t.ForEachEmployeeGroup(Sql(u"SELECT SICILNO FROM SICILAY M WHERE %1 AND %2 ORDER BY SICILNO",
                               t.opened.Condition(u"M"), Raw(employees)),
                           EmployeesInStatement, calculate);
}

Raw KeepsLinesCondition(const CompanyTransfer& t) { return IsAmong(u"M.SICILNO", t.kept.withLines); }

// What was entered for hires and leavers stays, but amounts that follow from their wage or from prices are calculated
// again.
void RecalculateAmounts(const CompanyTransfer& t, const QString& employees, const QString& items = AllItems) {
    SetAmounts(t, Sql(u"%1 AND NOT %2", Raw(employees), KeepsLinesCondition(t)), items);
    SetAmounts(t, Sql(u"%1 AND %2", Raw(employees), KeepsLinesCondition(t)),
               Sql(u"%1 AND %2 AND NOT (%3)", Raw(items), Raw(NotEnteredCondition), t.kept.settledLines));
}

void EmptySettledLines(const CompanyTransfer& t) {
    t.Execute(Sql(u"UPDATE PUANTAJ SET DEGER = 0, TUTAR = 0, NETI = 0 WHERE %1 AND (%2)", t.opened.Condition(),
                  t.kept.settledLines));
}

// Stores the amount as the net where an item is defined as a net amount. Lines that still have no net get 0.
void SetNets(const CompanyTransfer& t, const QString& employees, const QString& items = AllItems) {
    const QString ofNetItems = IsNetWithoutFormulaCondition().text;
    const QString ofOthers = Sql(u"(PUANTAJ.NETI IS NULL OR NOT %1)", KeepsLinesCondition(t));
    if (HasRow(Sql(u"SELECT D.TIP FROM HESAPDET D WHERE %1 AND %2", t.opened.Condition(u"D"), Raw(ofNetItems))))
        t.Execute(Sql(u"UPDATE PUANTAJ SET NETI = TUTAR WHERE TIP <> 4 AND %1",
                      LinesWhere(t, QStringList{employees, ofOthers, items, ofNetItems}.join(u" AND "))));
    t.Execute(Sql(u"UPDATE PUANTAJ SET NETI = 0 WHERE NETI IS NULL AND %1", LinesWhere(t, employees)));
}

void WithErrorPrefix(const QString& head, const std::function<void()>& work) {
    try {
        work();
    } catch (Exception& error) {
        error.SetMessage(head + u"\r\n"_s + error.Message());
        throw;
    }
}

const QString AgreedNetCondition = u"M.NETTENGIT = 'E' AND M.NETI <> 0"_s;
// Includes employees who are marked as having an agreed net wage when nobody has entered that wage.
const QString AgreedGrossCondition = u"(M.NETTENGIT IS NULL OR M.NETTENGIT <> 'E' OR M.NETI IS NULL OR M.NETI = 0)"_s;

// Calculates the gross of agreed net wages. Returns false when no employee has one.
bool BrutleriBul(const CompanyTransfer& t, bool ofWageOnly) {
    const TBordroGlobalQueries queries(t.opened);
    const Raw from{Sql(u"FROM SICILAY M WHERE %1", t.opened.Condition(u"M"))};
    bool hasAny = false;
    t.ForEachEmployeeGroup(
        Sql(u"SELECT SICILNO %1 AND %2 ORDER BY SICILNO", from, Raw(AgreedNetCondition)), WagesInBlock,
        [&](const QStringList& numbers) {
            hasAny = true;
            const UnchangedPayroll unchanged;
            StatementBlock wages;
            const auto grossUp = [&](TXQuery& Sicilay) {
                if (!ofWageOnly)
                    return GrossUpAllKYKLines(Sicilay, queries.Parameters(),
                                              {.StoreWage = true, .WriteWageNets = true, .SpreadOverAllLines = true});
                const double BrutUcret = CalculateNet2Brut(Sicilay, queries.Parameters(),
                                                           {.Net = Amount(Sicilay, u"NETI"), .PerWageUnit = true})
                                             .Brut;
                // An employee who starts in a later month has no lines yet, so he keeps his wage.
                if (BrutUcret > 0)
                    wages.Add(Sql(u"UPDATE SICILAY SET UCRETI = %1 WHERE %2", BrutUcret,
                                  EmployeeMonth::OfRow(Sicilay).Condition()));
            };
            t.run.ForEachEmployee(Sql(u"SELECT * %1 AND SICILNO IN (%2) ORDER BY SICILNO", from, numbers), grossUp,
                                  t.closed.company + u" BRÜTLEŞTİRME ... "_s);
            wages.Execute();
        });
    return hasAny;
}

}  // namespace

double WorkingDaysOf(const CompanyMonth& month) {
    if (!MirvalenFlag("GVDENSSKDUSME") && !GetSetting_AYCALGUN()) return UsualDays;
    return ReadNumber(Sql(u"SELECT CALISMAGUNU FROM AYCALGUN WHERE %1", month.ConditionOfAllParts()), UsualDays);
}

DayValues DayValuesOf(YearMonth month, double workingDays, double holidays) {
    if (workingDays != 30 && workingDays != 31) return {workingDays, 0, 0};
    const double sundays = HasFiveSundays(month) ? 5 : 4;
    return {workingDays - sundays - holidays, sundays, holidays};
}

// Clears calculated amounts, so that they are calculated again. A net amount that a clerk typed is cleared only if it
// equals the calculated one, or if its line also has a number of months, days or hours to calculate from. Deductions
// (TIP 3) keep their NETI, which isn't a net amount there.
void ClearCalculatedAmounts(const CompanyTransfer& t) {
    if (t.hesaplanacak != 1) return;
    const auto clear = [&](const QString& ofItem, const QString& isCalculated) {
        t.Execute(Sql(u"UPDATE PUANTAJ SET TUTAR = NULL, NETI = CASE TIP WHEN 3 THEN NETI END WHERE %1 AND %2",
                      LinesWhere(t, ofItem), Raw(isCalculated)));
    };
    clear(Sql(u"D.CARPAN IN (%1)", QuotedLettersSql(TimeMultipliers)), u"DEGER <> 0"_s);
    clear(Sql(u"D.CARPAN IN (%1) AND (D.TIP = 3 OR COALESCE(PUANTAJ.NETI, 0) = 0 OR M.NETTENGIT = 'E' OR %2)",
              QuotedLettersSql(NetMultipliers), IsNetWithoutFormulaCondition()),
          Sql(u"COALESCE(CASE WHEN TIP < 3 THEN NULLIF(NETI, 0) END, TUTAR) = "
              "%1tutarhesapla(ISYERI,SICILNO,YIL,AY,AYICI,TIP,SIRA_NO,0,1,DEGER,'H',%2,'H')",
              Raw(GetDboPrefix()), AmountDecimals()));
}

void CreateLines(const CompanyTransfer& t) {
    // When no days are filled in, no later step creates the lines of hires and leavers. The clerk needs them, so they
    // are created here.
    const Raw apart = t.girisCikisAyri && t.hesaplanacak == 1 ? t.ApartFromHiresAndLeavers(u"M.SICILNO")
                                                              : Raw(Sql(u" AND %1", WorksIn(u"M"_s, t.opened)));
    const auto create = [&](const Raw& amount, const QString& condition) {
        t.Execute(Sql(
            u"INSERT INTO PUANTAJ (ISYERI, SICILNO, YIL, AY, AYICI, TIP, SIRA_NO, ILKISYERI, ILKSICILNO, TUTAR) SELECT "
            "M.ISYERI, M.SICILNO, M.YIL, M.AY, M.AYICI, D.TIP, D.SIRA_NO, M.ILKISYERI, M.ILKSICILNO, %1 FROM "
            "SICILAY M, HESAPDET D WHERE %2 AND %3 AND D.HESAPKODU = M.HESAPKODU AND %4",
            amount, t.opened.Condition(u"M"), t.opened.Condition(u"D"), Raw(condition)));
    };
    create({u"0"_s}, Sql(u"M.SICILNO NOT IN (SELECT SICILNO FROM PUANTAJ WHERE %1)%2", t.opened.Condition(), apart));
    // Employees who keep their lines also get lines for new items. Their amount is NULL, which means not entered.
    if (!t.kept.withLines.isEmpty())
        create({u"NULL"_s},
               Sql(u"%1 AND NOT EXISTS (SELECT P.TIP FROM PUANTAJ P WHERE %2 AND P.SICILNO = M.SICILNO AND "
                   "P.TIP = D.TIP AND P.SIRA_NO = D.SIRA_NO)",
                   KeepsLinesCondition(t), t.opened.Condition(u"P")));
}

void FillDayValues(const CompanyTransfer& t) {
    const double workingDays = WorkingDaysOf(t.opened);
    const double holidays = CountPublicHolidaysOfMonth(t.opened.company, t.opened.month, t.opened.year);
    for (const TXQuery& Hesap :
         Rows(TXQuery::SQLWithNoLock(Sql(u"SELECT * FROM HESAP WHERE %1 ORDER BY HESAPKODU", t.opened.Condition())))) {
        const QString code = Text(Hesap, u"HESAPKODU");
        const DayItem holidayItem = FindDayItem(t.opened, code, 'G');
        // Where a wage code has no item for holidays, they are paid as normal days.
        const DayValues days = DayValuesOf(t.opened, workingDays, holidayItem.number != 0 ? holidays : 0);
        const double hours = GetDailyHours(Hesap, t.SrkPrm);
        SetDays(t, code, FindDayItem(t.opened, code, 'N'), days.normal, hours);
        SetDays(t, code, FindDayItem(t.opened, code, 'T'), days.weeklyRest, hours);
        SetDays(t, code, holidayItem, days.holidays, hours);
        t.Show(u" ÇALIŞIYOR... "_s + code);
    }
}

void GirisCikisGunSatirlari(const CompanyTransfer& t) {
    if (t.hesaplanacak != 1) return;
    for (const bool leaves : {false, true}) {
        const auto create = [&](TXQuery& Sicil) {
            const EmployeeMonth month = t.opened.Employee(Text(Sicil, u"SICILNO"));
            if (t.kept.withLines.contains(month.employee)) return;
            TXQuery Sicilay(nullptr), Hesap(nullptr);
            if (!Sicilay.RecSQL(Sql(u"SELECT * FROM SICILAY WHERE %1", month.Condition())) ||
                !Hesap.RecSQL(Sql(u"SELECT * FROM HESAP WHERE %1 AND HESAPKODU = %2", t.opened.Condition(),
                                  Text(Sicilay, u"HESAPKODU"))))
                return;
            // The engine silently skips what the user may not write, so his rights are checked first.
            for (const ChangeKind kind : {ChangeKind::Insert, ChangeKind::Change})
                if (!RunningProgramMay(kind, t.opened.year, t.opened.month))
                    RaiseWarning(
                        u"İşe girenlerin ve işten çıkanların puantajı hazırlanamadı: %1 ayında kayıt ve "
                        "düzeltme yetkiniz yok. Sistem yöneticinize başvurunuz."_s.arg(t.opened.Caption()));
            CreateDayEarningLines(Sicil, Sicilay, Hesap, t.SrkPrm, false, t.opened.year, t.opened.month);
        };
        t.run.ForEachEmployee(Sql(u"SELECT * FROM SICIL WHERE ISYERI = %1 AND %2", t.opened.company,
                                  t.InNewMonth(leaves ? u"CIKISTAR" : u"GIRISTAR")),
                              create, t.closed.company + u" ÇALIŞIYOR... "_s);
    }
}

void FillChildrenValues(const CompanyTransfer& t) {
    for (const QChar kind : ChildrenMultipliers) {
        // Skips kinds that no item has, since each call goes through all employees of the month.
        if (!HasRow(Sql(u"SELECT TIP FROM HESAPDET WHERE %1 AND CARPAN = %2", t.opened.Condition(), kind))) continue;
        TZSPCall call(nullptr);
        call.StoredProcName = u"COCUKDEGERKAYDET"_s;
        const QStringList arguments = {u'$' + t.opened.company, u"$"_s, u'#' + QString::number(t.opened.year),
                                       u'#' + QString::number(t.opened.month), u'$' + QString(kind)};
        for (int i = 0; i < arguments.size(); ++i) call.SetParams(i, arguments[i]);
        call.Run();
    }
    EmptySettledLines(t);
}

void CalculateLineAmounts(const CompanyTransfer& t) {
    const QString ofGrossWages = Sql(u"%1 AND (%2 OR (1 = 1%3))", Raw(AgreedGrossCondition), KeepsLinesCondition(t),
                                     t.ApartFrom(t.LeftBy(t.opened.LastDay()), u"M.SICILNO"));
    t.Show(u" ÇALIŞIYOR... Tutarları Hesapla"_s);
    RecalculateAmounts(t, ofGrossWages);
    SettleWageRounding(t.opened, ofGrossWages);
    t.Show(u" ÇALIŞIYOR... Net tutara atılması gerekenler düzeltiliyor."_s);
    SetNets(t, ofGrossWages);
}

void GrossUpAgreedNets(const CompanyTransfer& t) {
    t.Show(u" BRÜTLEŞTİRME ... "_s);
    const bool ofWageOnly = MirvalenFlag("TAVBRUTMAT");
    bool hasAny = false;
    WithErrorPrefix(u"Hata: BrutleriBul"_s, [&] { hasAny = BrutleriBul(t, ofWageOnly); });
    if (!hasAny) return;

    // Lines that already have their gross keep it. Calculated again from the rounded wage, they would miss the net by a
    // cent, and the line that pays back a carried premium would be lost.
    const QString items = ofWageOnly
                              ? AllItems
                              : Sql(u"NOT (%1(PUANTAJ.TUTAR, 0) <> 0 AND D.TIP <= 2 AND (%1(D.IYEDEK1, 0) = 1 OR "
                                    "(%1(D.CARPAN, 'B') IN (%2) AND %1(D.GV_MUAF, 0) <= 0)))",
                                    Raw(GetIsNullFunc()), QuotedLettersSql(TimeMultipliers));
    WithErrorPrefix(u"Hata: Puantaj Update"_s, [&] {
        t.Show(u" BRÜTLEŞTİRME ... Tutarlar Hesaplanıyor"_s);
        RecalculateAmounts(t, AgreedNetCondition, items);
        if (ofWageOnly) SettleWageRounding(t.opened, AgreedNetCondition);
        t.Show(u" BRÜTLEŞTİRME...Net tutara atılması gerekenler düzeltiliyor."_s);
        SetNets(t, AgreedNetCondition, items);
    });
}

void RunItemFormulas(const CompanyTransfer& t) {
    if (HasRow(Sql(u"SELECT TIP FROM HESAPDET WHERE %1 AND (CARPAN = 'X' OR GUNHES = 'X')", t.opened.Condition())))
        TScriptFacade::DoControlCarpanScriptRecordsInHesapDetForAllSicils(nullptr, t.opened.company, t.opened.year,
                                                                          t.opened.month, 0);
    EmptySettledLines(t);
}

// An employee who leaves by the end of the new month keeps the lines with which his severance pay was calculated.
void RenewSeveranceLines(const CompanyTransfer& t) {
    const Raw items{
        Sql(u"FROM SICIL, KIDEM K, KIDEMDET D WHERE SICIL.ISYERI = %1 AND NOT %2 AND K.ISYERI = SICIL.ISYERI "
            "AND K.SICILNO = SICIL.SICILNO AND D.ISYERI = K.ISYERI AND D.HESAPKODU = K.KIDHESAPKODU AND "
            "D.CARPAN IN (%3)",
            t.opened.company, t.LeftBy(t.opened.LastDay()), QuotedLettersSql(WageMultipliers))};
    t.Execute(
        Sql(u"DELETE FROM KIDEMPUA WHERE ISYERI = %1 AND EXISTS (SELECT D.TIP %2 AND SICIL.SICILNO = "
            "KIDEMPUA.SICILNO AND D.TIP = KIDEMPUA.TIP AND D.SIRA_NO = KIDEMPUA.SIRA_NO)",
            t.opened.company, items));
    const UnchangedPayroll unchanged;
    t.Execute(
        Sql(u"INSERT INTO KIDEMPUA (ISYERI, SICILNO, TIP, SIRA_NO, TUTAR) SELECT D.ISYERI, SICIL.SICILNO, D.TIP, "
            "D.SIRA_NO, %1KIDTUTARHESAPLA(D.ISYERI, SICIL.SICILNO, %2, %3, 0, D.TIP, D.SIRA_NO, %4) %5",
            Raw(GetDboPrefix()), t.opened.year, t.opened.month, AmountDecimals(), items));
}
