/*
 * Carries a stored, corrected or deleted employment over to the employee's card (SICIL), his open
 * month (SICILAY and its lines), later months, leave and debts. GIRCIK holds the history, one row
 * for each employment, and a date of 0 means that there is no exit. An EmploymentChange remembers
 * the card and the exit from before the change. UpdateCardAndMonth compares them with the new
 * employment to decide what to rewrite, and CollectWarnings and SendNotice then report on the
 * result. Deletions go through UpdateAfterDeletedEmployment, which works from the history rows
 * that are left.
 */
#include "module/termination/employment_history.h"

#include "framework/data/sql.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/sql_dialect.h"
#include "framework/messaging/html.h"
#include "framework/messaging/mail_list.h"
#include "module/common/bordro_global_queries.h"
#include "module/common/minimum_wage_exemption.h"
#include "module/common/payroll_numbers.h"
#include "module/common/payroll_settings.h"
#include "module/common/payroll_text.h"
#include "module/common/stored_severance_days.h"
#include "module/engine/days/leave_days.h"
#include "module/engine/lines/carried_columns.h"
#include "module/engine/lines/changed_month.h"
#include "module/engine/lines/item_lines.h"
#include "module/engine/lines/line_amounts.h"
#include "module/engine/lines/line_maintenance.h"
#include "module/entry/day_check.h"
#include "module/entry/puantaj_giris.h"
#include "module/period/bordro_transfer_obj.h"
#include "module/period/debt_accounts.h"
#include "module/period/month_carry.h"
#include "module/period/transfer_steps.h"
#include "module/records/automatic_leave.h"
#include "module/records/leave_entries.h"

namespace {

Raw Of(const QString& employee) { return {Sql(u"ISYERI=%1 AND SICILNO=%2", CurrentCompany(), employee)}; }
bool HasEmployeeMonth(const EmployeeMonth& month) {
    return HasRow(Sql(u"SELECT AY FROM SICILAY WHERE %1", month.Condition()));
}
// False if the month has no row at all, so callers can't take it as proof that a wage exists.
bool HasNoWage(const EmployeeMonth& month) {
    return HasRow(
        Sql(u"SELECT SICILNO FROM SICILAY WHERE %1 AND COALESCE(UCRETI,0)=0 AND COALESCE(NETI,0)=0 AND "
            "COALESCE(DOVIZ_MAAS,0)=0",
            month.Condition()));
}
// WasUnpaid looks for these lines and DeletesTypedAmounts leaves them out. The latter puts NOT
// before the condition, which needs the parentheses: without them, NOT would apply to the test of
// TIP alone.
const QString DayLinesCondition = u"(TIP=1 AND SSK_GUN IN ('N','T','G'))"_s;
// A line counts as filled if its quantity or its amount isn't zero. TIP<4 covers the same lines
// that RecountDays sets to zero for an employee who doesn't work in the month.
bool HasFilledLines(const EmployeeMonth& month, const QString& lineCondition) {
    return HasRow(Sql(u"SELECT TIP FROM PUANTAJHESAPDET WHERE %1 AND TIP<4 AND (DEGER<>0 OR TUTAR<>0) AND %2",
                      month.Condition(), Raw(lineCondition)));
}
// For April, an exit on 31 March gives true and one on 1 April gives false. Without an exit the
// result is false.
bool EndsBefore(TDateTime exit, const YearMonth& month) { return exit != 0 && exit < month.FirstDay(); }

void AddCode(const QString& table, const QString& code) {
    if (code.isEmpty() || HasRow(Sql(u"SELECT GRUP_KOD FROM %1 WHERE GRUP_KOD=%2", Raw(table), code))) return;
    ExecuteSql(Sql(u"INSERT INTO %1 (GRUP_KOD) VALUES (%2)", Raw(table), code));
}

// Reads the database on each call, so the result changes once CopyHistoryRowToSicil has run. The
// check for an empty list must stay before back(), which is undefined on one.
Employment EmploymentOnCard(const QString& employee) {
    const Employments his = Employments::Of(CompanyMonth::Current().Employee(employee));
    if (his.empty()) RaiseWarning(u"%1 sicil numaralı personel yok."_s.arg(employee));
    return his.back();
}

// The old card must be read before the UPDATE. Stored severance days are dropped if the entry
// differs or an exit is withdrawn; they stay if an exit is added or moved, for example from 31
// March to 15 March.
void CopyHistoryRowToSicil(const QString& employee, const Employment& employment) {
    if (const Employment card = EmploymentOnCard(employee);
        card.entry != employment.entry || (card.exit != 0 && employment.exit == 0))
        ForgetStoredSeveranceDays(CompanyMonth::Current().Employee(employee));
    ExecuteSql(Sql(u"UPDATE SICIL SET GIRISTAR=%1, CIKISTAR=%2, AYRILIS_KODU=%3, AYRILIS_NEDENI=%4 WHERE %5",
                   SqlDate(employment.entry),
                   employment.exit != 0 ? SqlValue(SqlDate(employment.exit)) : SqlValue(Raw(u"NULL"_s)),
                   employment.reasonCode, employment.reason, Of(employee)));
}

// An exit before the month isn't enough: if day lines are still filled, the month counts as paid.
bool WasUnpaid(const EmployeeMonth& month, TDateTime exit) {
    return EndsBefore(exit, month) && !HasFilledLines(month, DayLinesCondition);
}

// Recounting the days deletes payroll lines and creates them again, so the clerk needs the rights for both. In a month
// without lines he needs no right to delete.
bool MayRecountDays(const EmployeeMonth& month) {
    const auto may = [&month](ChangeKind kind) { return RunningProgramMay(kind, month.year, month.month); };
    return may(ChangeKind::Insert) && may(ChangeKind::Change) &&
           (may(ChangeKind::Delete) || !HasRow(Sql(u"SELECT TIP FROM PUANTAJ WHERE %1", month.Condition())));
}

// Does nothing, without a message, if the clerk lacks the rights or the month has no SICILAY row.
// Otherwise the day lines are deleted and created again from the card, the month and the wage
// code, and lines that depend on certain multipliers are updated after that.
void RecountDays(const EmployeeMonth& month, bool createsAllItems = false, bool renewsSeverance = false) {
    TXQuery Sicil(nullptr), SicilAy(nullptr), Hesap(nullptr);
    if (!MayRecountDays(month) || !SicilAy.RecSQL(Sql(u"SELECT * FROM SICILAY WHERE %1", month.Condition()))) return;
    Sicil.RecSQL(Sql(u"SELECT * FROM SICIL WHERE %1", month.ConditionOfEmployee()));
    const QString code = Text(SicilAy, u"HESAPKODU");
    if (!Hesap.RecSQL(Sql(u"SELECT * FROM HESAP WHERE %1 AND HESAPKODU=%2", month.CompanyMonth::Condition(), code)))
        RaiseWarning(u"Personelin %1 hesap kodu %2 için tanımlı değil. Önce 21 numaralı programda tanımlayınız."_s.arg(
            code, month.Caption()));

    const TBordroGlobalQueries parameters(month);
    TXQuery& Sirket = parameters.xqPerGenel();
    // RecountLaterMonths also passes months after the open one. The calls below work with Sirket,
    // so it must name the month that is being recounted.
    Sirket.FieldByName(u"SIMDIKIYIL")->SetAsInteger(month.year);
    Sirket.FieldByName(u"SIMDIKIAY")->SetAsInteger(month.month);
    DeleteDayEarningLines(SicilAy, Sirket, Hesap, true);
    CreateDayEarningLines(Sicil, SicilAy, Hesap, Sirket, !createsAllItems, month.year, month.month, renewsSeverance);
    for (const QStringView letters : {QStringView(u"E"), ChildrenMultipliers})
        UpdateLinesByCarpan(letters, SicilAy, Hesap, Sirket, Letter(SicilAy, u"UCRET_NEVI", 'A'), true,
                            createsAllItems && renewsSeverance);
    // An employee who left before the month, or comes after it, must have no amounts in it: program 24 doesn't open for
    // him, so nobody could remove them.
    if (!WorksIn(month))
        ExecuteSql(Sql(u"UPDATE PUANTAJ SET DEGER=0, TUTAR=0, NETI=0 WHERE %1 AND TIP<4", month.Condition()));
}

// In the month of an exit, the whole debt is due. Call this if the exit has moved to another month.
void RecalculateInstalments(const EmployeeMonth& month) {
    if (!MayRecountDays(month)) return;
    TPuantajGiris debts;
    debts.SicilNo = month.employee;
    debts.Tip = pgtKesinti;
    debts.OnlyDeductedDebts = true;
    debts.KesintiHesapla(TBordroGlobalQueries(month));
}

// Recounts the days of later months for the new exit. Such months exist if an earlier month was opened again.
void RecountLaterMonths(const EmployeeMonth& open, TDateTime exitBefore, TDateTime exit, bool renewsSeverance) {
    // Without an exit, the employment reaches into the last month there can be, so adding or
    // withdrawing an exit affects all later months from the other date on.
    const auto lastMonth = [](TDateTime day) {
        return day != 0 ? YearMonth::Of(day).Number() : std::numeric_limits<int>::max();
    };
    // If the exit moves from March to June 2024 while March is open, the numbers are 24291 and
    // 24294. The open month itself is left out, so 24292 to 24294, April to June, are recounted.
    // The braces make std::minmax return values; without them it would return references to
    // temporaries that are already gone.
    const auto [from, to] = std::minmax({lastMonth(exitBefore), lastMonth(exit)});
    for (const TXQuery& row : Rows(Sql(u"SELECT ISYERI, SICILNO, YIL, AY, AYICI FROM SICILAY WHERE %1 AND AYICI=0 AND "
                                       "YIL*12+AY BETWEEN %2 AND %3 ORDER BY YIL, AY",
                                       open.ConditionOfEmployee(), std::max(from, open.Number() + 1), to))) {
        const EmployeeMonth later = EmployeeMonth::OfRow(row);
        const bool works = WorksIn(later);
        // Months in which the employee no longer works are recounted too, because RecountDays then
        // clears their amounts.
        RecountDays(later, works && WasUnpaid(later, exitBefore), works && renewsSeverance);
    }
}

// Copies these columns of the month from the card, where SIC stands before their names.
void CopyFromCard(const EmployeeMonth& month, const QString& columns) {
    // The column GV_KUM, for example, becomes GV_KUM=(SELECT S.SICGV_KUM FROM SICIL S WHERE ...).
    // A column can be passed only if the card has it under the name with SIC.
    QStringList assignments;
    for (const QString& column : columns.split(u','))
        assignments.append(
            Sql(u"%1=(SELECT S.SIC%1 FROM SICIL S WHERE %2)", Raw(column), month.ConditionOfEmployee(u"S")));
    ExecuteSql(Sql(u"UPDATE SICILAY SET %1 WHERE %2", Raw(assignments.join(u',')), month.Condition()));
}

// Once the year has ended, the card holds its sums in the columns for the previous year. A month of that year that is
// opened again gets them from there.
void CopySumsOfClosedYear(const EmployeeMonth& month) {
    // The right sides of an UPDATE read the old values, so one statement can move the sums and
    // clear their source. The conditions protect sums that the month already has, and make a
    // second call change nothing.
    ExecuteSql(
        Sql(u"UPDATE SICILAY SET GV_MAT=OZELINDMAT, GV_KUM=OZELINDGV, OZELINDMAT=0, OZELINDGV=0, ASGKUMGV_MAT=(SELECT "
            "MAX(K.ASGKUMGVMAT) FROM KARTX K WHERE %1 AND K.YIL=%2) WHERE %3 AND GV_MAT=0 AND GV_KUM=0 AND "
            "OZELINDMAT>0",
            month.ConditionOfEmployee(u"K"), month.year, month.Condition()));
}

}  // namespace

// Keeps a history that already has a row. The same column list serves the INSERT and the SELECT,
// so each column needs the same name in both tables.
void CreateHistoryFromCard(const QString& employee) {
    if (HasRow(Sql(u"SELECT SICILNO FROM GIRCIK WHERE %1", Of(employee)))) return;
    ExecuteSql(Sql(u"INSERT INTO GIRCIK (%1,KIDEME_TABI) SELECT %1,'E' FROM SICIL WHERE %2",
                   Raw(u"ISYERI,SICILNO,GIRISTAR,CIKISTAR,AYRILIS_KODU,AYRILIS_NEDENI,ILKISYERI,ILKSICILNO"_s),
                   Of(employee)));
}

std::optional<TDateTime> FindEntryWithoutExit(const QString& employee) {
    for (const TXQuery& row : Rows(Sql(u"SELECT GIRISTAR FROM GIRCIK WHERE %1 AND CIKISTAR IS NULL", Of(employee))))
        return row.Field(0)->AsDateTime();
    return std::nullopt;
}

// Compares the employment with each stored one and returns the first that shares a day with it, or
// nothing.
std::optional<Employment> FindOverlappingEmployment(const QString& employee, const Employment& employment) {
    for (const TXQuery& row : Rows(Sql(u"SELECT * FROM GIRCIK WHERE %1 ORDER BY GIRISTAR", Of(employee)))) {
        const Employment other = Employment::OfRow(row);
        // A row with the same entry is the stored state of this very employment, not another one.
        if (other.entry == employment.entry) continue;
        // Sorts the two by entry, so one comparison is enough. Both must be const, or the two
        // std::tie results would differ in type.
        const auto& [first, second] =
            other.entry < employment.entry ? std::tie(other, employment) : std::tie(employment, other);
        // An exit on 10 May overlaps an entry on 10 May, but not one on 11 May. An employment
        // without an exit overlaps whatever begins after it.
        if (first.exit == 0 || first.exit >= second.entry) return other;
    }
    return std::nullopt;
}

// The first company and number link the cards of one person across companies. The other employment
// must begin after the exit here and still be open. Without an exit here, the comparison with NULL
// fails and nothing is found.
std::optional<EmployeeMonth> FindCardAfterTransfer(const QString& employee, TDateTime entry) {
    for (const TXQuery& row :
         Rows(Sql(u"SELECT N.ISYERI, N.SICILNO FROM TBLGIRCIK N, TBLGIRCIK O WHERE %1 AND O.GIRISTAR=%2 AND "
                  "N.ILKISYERI=O.ILKISYERI AND N.ILKSICILNO=O.ILKSICILNO AND N.ISYERI<>O.ISYERI AND "
                  "N.GIRISTAR>O.CIKISTAR AND N.CIKISTAR IS NULL",
                  CompanyMonth::Current().Employee(employee).ConditionOfEmployee(u"O"), SqlDate(entry))))
        return CompanyMonth{{}, Text(row, u"ISYERI")}.Employee(Text(row, u"SICILNO"));
    return std::nullopt;
}

// --- Storing an employment ---

EmploymentChange::EmploymentChange(const QString& employee, const Employment& employment)
    : employee_(employee), employment_(employment), card_(EmploymentOnCard(employee)), exitBefore_(employment.exit) {
    // Create the object before the new exit is written to GIRCIK, or the old one is lost. If no
    // row has this entry, exitBefore_ stays equal to the new exit, so a new employment doesn't
    // look like a moved exit.
    for (const TXQuery& stored :
         Rows(Sql(u"SELECT * FROM GIRCIK WHERE %1 AND GIRISTAR=%2", Of(employee), SqlDate(employment.entry))))
        exitBefore_ = Employment::OfRow(stored).exit;
}

// Days, and monthly items with their usual amount, come back by themselves when the exit is corrected, so deleting them
// needs no warning.
bool EmploymentChange::DeletesTypedAmounts() const {
    // Only an exit before the open month can delete amounts. A filled line counts if it isn't a
    // day line and its multiplier isn't a monthly one, or if its amount (the net, if above zero)
    // differs from what tutarhesapla returns. A monthly item calculated as 500 is ignored at 500
    // and reported at 600, provided TIP is below 3.
    const EmployeeMonth month = Month();
    return EndsBefore(employment_.exit, month) &&
           HasFilledLines(month,
                          Sql(u"NOT %1 AND (CARPAN NOT IN (%2) OR (TIP < 3 AND CASE WHEN NETI > 0 THEN NETI ELSE "
                              "TUTAR END <> %3tutarhesapla(isyeri,sicilno,yil,ay,ayici,tip,sira_no,0,1,Deger,'H',%4,"
                              "'H')))",
                              Raw(DayLinesCondition), QuotedLettersSql(MonthlyMultipliers), Raw(GetDboPrefix()),
                              AmountDecimals()));
}

// The order matters: the card is rewritten first, since the month's days are then counted from it.
// The decisions below use card_ and exitBefore_, which still hold the state before the change.
void EmploymentChange::UpdateCardAndMonth(bool recountsDays) const {
    AddCode(u"CIKNEDEN"_s, employment_.reasonCode);
    AddCode(u"CALCIKNEDEN"_s, employment_.ministryCode);
    const EmployeeMonth month = Month();
    if (exitBefore_ != 0 && IsOnCard()) RestoreLeaveAndDebts(month);
    // Correcting an older employment must not overwrite the card, which shows the latest one.
    const bool isLatest = employment_.entry >= card_.entry;
    if (isLatest) CopyHistoryRowToSicil(employee_, employment_);

    const bool writesLeave = !IsHRLeaveModuleOn();
    if (writesLeave) MoveClosings(month, exitBefore_, employment_.exit);
    if (writesLeave && IsReentry()) {
        // Deletes leave that the closing of a month gave the employee for a day on which he wasn't employed.
        DeleteEarnedLeave(month, card_.exit + 1, employment_.entry - 1);
        // Leave that was entered for days after the exit counts again if the employee returns on the next day.
        if (employment_.entry == card_.exit + 1) CountLeaveAfterExit(month, card_.exit);
    }
    const bool isOver = EndsBefore(employment_.exit, month);
    // For a re-entry, the exit that counts is that of the employment before, which only the old
    // card has.
    const TDateTime leftOn = IsReentry() ? card_.exit : exitBefore_;
    // Correcting an earlier employment that ended before this month leaves this month's days as they are.
    if (recountsDays && (isLatest || !isOver || !EndsBefore(exitBefore_, month))) {
        // Must be read before CreateMonth adds the row. Without the right to insert no month is
        // created, and RecountDays then leaves at once.
        const bool hadMonth = HasEmployeeMonth(month);
        if (isLatest && isOver && hadMonth) CopyLastMonthToCard(month);
        const bool beginsMonth = !isOver && !hadMonth && RunningProgramMay(ChangeKind::Insert, month.year, month.month);
        if (beginsMonth) CreateMonth(month);
        // An employee who begins to be paid in this month also gets its fixed items, like a new employee when the month
        // is opened.
        const bool createsAllItems = !isOver && (!hadMonth || WasUnpaid(month, leftOn));
        // When an exit is corrected, severance amounts stay, because a clerk may have typed them.
        const bool renewsSeverance = (exitBefore_ == 0 || IsReentry()) && (createsAllItems || employment_.exit != 0);
        // Must follow the call of WasUnpaid above, since the recount can fill the day lines that
        // it looks for.
        RecountDays(month, createsAllItems, renewsSeverance);
        if (isLatest && month.Contains(exitBefore_) && !month.Contains(employment_.exit)) RecalculateInstalments(month);
        if (beginsMonth) StoreGrossOfAgreedNet(month);
        if (leftOn != employment_.exit) RecountLaterMonths(month, leftOn, employment_.exit, renewsSeverance);
    }
    if (isLatest && leftOn != 0) AddEarnedLeaveOf(month, leftOn);
    // A new employment has equal dates here, so only an exit that was moved or withdrawn gets this
    // far.
    if (writesLeave && exitBefore_ != 0 && exitBefore_ != employment_.exit)
        SettleClosingAtExit(month, employment_.exit);
}

// Builds the month's row from the employee's newest month, or from the card if he has none. Wage,
// debts and the year's sums are then corrected one after the other, so each later UPDATE overrides
// what was copied before it.
void EmploymentChange::CreateMonth(const EmployeeMonth& month) const {
    using namespace CarriedColumns;
    const Raw keyColumns(u"ISYERI,SICILNO,YIL,AY,AYICI,DOGRUDANGIDER,"_s + RemissionExclusionColumns +
                         u",ARGE_CALISMA_SURE,ISCI_MEMUR"_s);
    // These values must match keyColumns one by one. ISCI_MEMUR is missing at the end because the
    // INSERT below adds it itself.
    const Raw key(
        Sql(u"ISYERI,SICILNO,%1,%2,0,0,%3,ARGE_CALISMA_SURE", month.year, month.month, Raw(NotExcludedValues)));
    TXQuery latest(nullptr);
    // The query sets no limit on the period, so the newest row can also belong to a month after
    // the one being created.
    const bool hasPast = latest.RecSQL(
        Sql(u"SELECT ISYERI, SICILNO, YIL, AY, AYICI, HESAPKODU, BORCU, BORCTAK, BORCFAIZ FROM SICILAY WHERE %1 AND "
            "AYICI=0 ORDER BY YIL DESC, AY DESC",
            month.ConditionOfEmployee()));
    if (hasPast) {
        ExecuteSql(Sql(u"INSERT INTO SICILAY (%1,%2) SELECT %3,ISCI_MEMUR,%2 FROM SICILAY WHERE %4", keyColumns,
                       Raw(CopiedColumns), key, EmployeeMonth::OfRow(latest).Condition()));
        if (!IsOnCard()) {
            CopyFromCard(month, WageColumnsWithSic);
            CopyChangesFromCard(month, EmployeeMonth::OfRow(latest));
        }
        // Without a wage, the employee keeps his last kind of wage (daily, hourly or agreed net). Otherwise the wage
        // that is typed for him would count as a monthly gross.
        if (HasNoWage(month))
            ExecuteSql(
                Sql(u"UPDATE SICILAY SET UCRET_NEVI=(SELECT L.UCRET_NEVI FROM SICILAY L WHERE %1), "
                    "NETTENGIT=(SELECT L.NETTENGIT FROM SICILAY L WHERE %1) WHERE %2",
                    EmployeeMonth::OfRow(latest).Condition(u"L"), month.Condition()));
        const WageDebt debt = RemainingWageDebt(EmployeeMonth::OfRow(latest), latest);
        const double lastPay = ReadNumber(
            Sql(u"SELECT SUM(TNET_UCRET) FROM PUAN WHERE %1", EmployeeMonth::OfRow(latest).ConditionOfAllParts()));
        // If the last month ended with a net pay of -150, TERSBAKIYE becomes 150; with a positive
        // pay it becomes 0. The interest is dropped along with a debt that is paid off.
        ExecuteSql(Sql(u"UPDATE SICILAY SET BORCU=%1, BORCTAK=%2, BORCFAIZ=%3, TERSBAKIYE=%4 WHERE %5", debt.owed,
                       debt.instalment, debt.owed > 0 ? Amount(latest, u"BORCFAIZ") : 0, std::max(0.0, -lastPay),
                       month.Condition()));
    } else {
        CreateMonthFromCard(month, month);
    }
    // A card may have no kind of wage. The employee is then paid by the month (A).
    ExecuteSql(Sql(u"UPDATE SICILAY SET UCRET_NEVI='A' WHERE %1 AND UCRET_NEVI IS NULL", month.Condition()));
    ExemptMinimumWage(month, month.Condition());

    // Decides whether the year's sums go on or start from zero. An exit in November 2023 and a
    // return in January 2024 start a new year; an exit in March 2024 and a return in May 2024
    // don't. SICIL may already hold the new dates, so the old exit comes from card_.
    const bool isNewYear = IsOnCard()
                               ? hasPast && Count(latest, u"YIL") != month.year
                               : card_.exit != 0 && DecodeDate(card_.exit).year != DecodeDate(employment_.entry).year;
    CopyFromCard(month, ResearchKindColumn);
    if (!isNewYear) {
        CopyFromCard(month, YearSumColumns);
        if (hasPast) {
            const ResearchSums research = ResearchSumsUntil(EmployeeMonth::OfRow(latest));
            ExecuteSql(Sql(u"UPDATE SICILAY SET ARGE_GV_MAT=%1, ARGE_ISTISNA_MAT=%2 WHERE %3", research.taxBase,
                           research.exemption, month.Condition()));
        }
        return CopySumsOfClosedYear(month);
    }
    // The replacement turns a list A,B into A=0,B and the statement adds the last =0. This must
    // come before the copy below, which fills three of the sums again.
    ExecuteSql(Sql(u"UPDATE SICILAY SET %1=0 WHERE %2", Raw(QString(YearSumColumns).replace(u',', u"=0,"_s)),
                   month.Condition()));
    // An employee who left in an earlier year may have got a retroactive raise this year. Its tax is on his card.
    if (hasPast && Count(latest, u"YIL") < month.year) CopyFromCard(month, u"GV_KUM,GV_MAT,KALANIND"_s);
}

// Call this after UpdateCardAndMonth: the checks of wage and days read the month's row, and find
// nothing to report while it doesn't exist.
QStringList EmploymentChange::CollectWarnings(bool recountsDays) const {
    const EmployeeMonth month = Month();
    QStringList hints;
    if (IsReentry() && HasNoWage(month))
        hints.append(u"Personelin bu ay için ücreti girilmemiş: 206 numaralı programda giriniz."_s);
    // An example is an exit on 10 May and a return on 3 June while May is open: May still belongs
    // to the old employment.
    if (IsReentry() && employment_.entry > month.LastDay() && WorksIn(month))
        hints.append(
            u"Yeniden işe giren personele bu ay eski ücreti ödenir. Yeni ücretini, %1 dönemi açıldıktan sonra "
            "giriniz."_s.arg(YearMonth::Of(employment_.entry).Caption()));
    TXQuery SicilAy(nullptr);
    // Days that were just recounted need no check. RecSQL must stay before DayCheck, because it
    // loads the row that is checked.
    if ((!recountsDays || !MayRecountDays(month)) &&
        SicilAy.RecSQL(Sql(u"SELECT * FROM SICILAY WHERE %1", month.Condition())) &&
        DayCheck(SicilAy, TBordroGlobalQueries(month).xqPerGenel()).Check() != DayCheck::Right)
        hints.append(
            u"Personelin bu ayki günleri giriş ve çıkış tarihlerine uymuyor: 24 numaralı programda "
            "denetleyiniz."_s);
    return hints;
}

void EmploymentChange::SendNotice() const {
    constexpr int entryTitle = 2026, exitTitle = 2027, labelWidth = 20;
    if (!IsReentry() && !IsNewExit()) return;
    TMailList recipients;
    GetIslemTipiMailList(IsReentry() ? icitPersonelIseGiris : icitPersonelIstenCikis, recipients);
    // Without a main recipient nothing is sent, even if there are addresses for copies.
    if (recipients.ToAdr.isEmpty()) return;

    TXQuery card(nullptr);
    // Read from the database and not from card_, so the mail shows the card as it is after the
    // change.
    card.RecSQL(Sql(u"SELECT * FROM SICIL WHERE %1", Of(employee_)));
    const auto date = [&](QStringView column) { return card.FieldByName(column)->DisplayText(); };
    const QString title = PayrollText(IsReentry() ? entryTitle : exitTitle);
    THTML page;
    const auto add = [&](const QString& label, const QString& value) {
        page.Wrt(htBreak, hoStart);
        page.Wrt(htBold, hoStart);
        // Pads short labels on the left to 20 characters; longer ones aren't cut.
        page.Txt(QString(label + u" : "_s).rightJustified(labelWidth));
        page.Wrt(htBold, hoStop);
        page.Txt(value.toHtmlEscaped());
    };
    page.InitPage(title);
    add(PayrollText(579), Text(card, u"ISYERI"));
    add(PayrollText(154), Text(card, u"SICILNO"));
    add(PayrollText(284), NameOf(card));
    add(PayrollText(593), date(u"GIRISTAR"));
    if (IsNewExit()) add(PayrollText(266), date(u"CIKISTAR"));
    add(u"Ünvan"_s, Text(card, u"UNVAN"));
    add(u"TC Kimlik No"_s, Text(card, u"MERNISNO"));
    add(u"Doğum Tarihi"_s, date(u"DOG_TARIH"));
    page.DonePage();
    page.SendIt(recipients.ToAdr, recipients.CCAdr, title);
}

// --- Deleting an employment ---

void UpdateAfterDeletedEmployment(const QString& employee, const Employment& employment) {
    // Call this after the row is deleted from GIRCIK, or the query below could bring the deleted
    // employment back to the card. If no employment is left, the card stays as it is.
    const EmployeeMonth month = CompanyMonth::Current().Employee(employee);
    TXQuery last(nullptr);
    // The card still shows the deleted employment, so it gets the latest one that is left.
    if (employment.entry == EmploymentOnCard(employee).entry &&
        last.RecSQL(Sql(u"SELECT * FROM GIRCIK WHERE %1 ORDER BY GIRISTAR DESC", Of(employee))))
        CopyHistoryRowToSicil(employee, Employment::OfRow(last));
    if (!IsHRLeaveModuleOn()) {
        MoveClosings(month, employment.exit, 0);
        // Only days within the open month are cleared. For an employment from 10 March to 20 May
        // with May open, these are 1 to 20 May; without an exit, they run to 31 May.
        DeleteEarnedLeave(month, std::max(employment.entry, month.FirstDay()),
                          employment.exit != 0 ? std::min(employment.exit, month.LastDay()) : month.LastDay());
        // Deletes leave brought from another company. The employee gets it back when his exit there is deleted.
        ExecuteSql(Sql(u"DELETE FROM SICIZIN WHERE %1 AND BASTAR=%2 AND NEDENKODU='D' AND ISGUNU>0 AND BITTAR IS NULL",
                       month.ConditionOfEmployee(), SqlDate(employment.entry)));
    }

    // The card is read again because it may now show an earlier employment. If that one ended
    // before the month, the employee has no place in it, and its lines, results and month row are
    // deleted.
    if (EndsBefore(EmploymentOnCard(employee).exit, month)) {
        for (const QString& table : {u"PUANTAJ"_s, u"PUAN"_s, u"SICILAY"_s})
            ExecuteSql(Sql(u"DELETE FROM %1 WHERE %2", Raw(table), month.ConditionOfAllParts()));
    } else if (!EndsBefore(employment.exit, month) && employment.entry <= month.LastDay()) {
        // Reached only if the deleted employment had days in this month, as otherwise its days
        // don't change.
        RecountDays(month);
    }
}
