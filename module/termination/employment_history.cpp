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
#include "module/engine/lines/item_lines.h"
#include "module/engine/lines/line_amounts.h"
#include "module/engine/lines/line_maintenance.h"
#include "module/entry/day_check.h"
#include "module/period/bordro_transfer_obj.h"
#include "module/period/bulk_changes.h"
#include "module/period/debt_accounts.h"
#include "module/period/month_carry.h"
#include "module/period/transfer_steps.h"
#include "module/records/leave_entries.h"

namespace {

Raw Of(const QString& employee) { return {Sql(u"ISYERI=%1 AND SICILNO=%2", CurrentCompany(), employee)}; }
bool HasMonth(const EmployeeMonth& month) { return HasRow(Sql(u"SELECT AY FROM SICILAY WHERE %1", month.Condition())); }
bool HasNoWage(const EmployeeMonth& month) {
    return HasRow(
        Sql(u"SELECT SICILNO FROM SICILAY WHERE %1 AND COALESCE(UCRETI,0)=0 AND COALESCE(NETI,0)=0 AND "
            "COALESCE(DOVIZ_MAAS,0)=0",
            month.Condition()));
}
const QString OfDays = u"(TIP=1 AND SSK_GUN IN ('N','T','G'))"_s;
bool HasValues(const EmployeeMonth& month, const QString& lines) {
    return HasRow(Sql(u"SELECT TIP FROM PUANTAJHESAPDET WHERE %1 AND TIP<4 AND (DEGER<>0 OR TUTAR<>0) AND %2",
                      month.Condition(), Raw(lines)));
}
bool EndsBefore(TDateTime exit, const YearMonth& month) { return exit != 0 && exit < month.FirstDay(); }

// What program 196 has closed, and perhaps paid, goes with an exit within this month. Otherwise he has his leave again.
void MovePaidLeave(const EmployeeMonth& month, TDateTime exitBefore, TDateTime exit) {
    if (!month.Contains(exitBefore)) return;
    const Raw closing{Sql(u"%1 AND BASTAR=%2 AND NEDENKODU='K' AND IZINNEDKOD LIKE '%%/%%'",
                          month.ConditionOfEmployee(), SqlDate(exitBefore))};
    for (const TXQuery& row : Rows(Sql(u"SELECT BITTAR, IZINNEDKOD FROM SICIZIN WHERE %1", closing))) {
        if (month.Contains(exit)) {
            const TDateTime end = row.Field(0)->AsDateTime();
            ExecuteSql(Sql(u"UPDATE SICIZIN SET BASTAR=%1, BITTAR=%2 WHERE %3", SqlDate(exit),
                           IsDateSet(end) ? SqlValue(SqlDate(exit + end - exitBefore)) : SqlValue(Raw(u"NULL"_s)),
                           closing));
        } else {
            ExecuteSql(LineUpdate(month, PaidIn(row), LineAmounts()));
            ExecuteSql(Sql(u"DELETE FROM SICIZIN WHERE %1", closing));
        }
    }
}

// The leave that a month has closed, or that went along to another company. What a clerk has closed by hand has an end,
// and stays.
void MoveLeaveClosing(const EmployeeMonth& month, TDateTime exitBefore, TDateTime exit) {
    if (IsHRLeaveModuleOn()) return;
    MovePaidLeave(month, exitBefore, exit);
    const Raw closing{Sql(u"%1 AND BASTAR=%2 AND BITTAR IS NULL", month.ConditionOfEmployee(), SqlDate(exitBefore))};
    const bool isClosed = EndsBefore(exit, month) || (exit != 0 && YearMonth::Of(exit) <= YearMonth::Of(exitBefore));
    ExecuteSql(isClosed ? Sql(u"UPDATE SICIZIN SET BASTAR=%1 WHERE %2 AND NEDENKODU IN ('K','D') AND ISGUNU<0",
                              SqlDate(exit), closing)
                        : Sql(u"DELETE FROM SICIZIN WHERE %1 AND NEDENKODU='K'", closing));
}

// What the month has given him as an employee for the years that he has served.
void TakeEntitlement(const EmployeeMonth& month, const Employment& spell) {
    const Raw his = month.ConditionOfEmployee();
    const SqlDate first(std::max(spell.entry, month.FirstDay()));
    const SqlDate last(spell.exit != 0 ? std::min(spell.exit, month.LastDay()) : month.LastDay());
    if (!IsHRLeaveModuleOn() &&
        HasRow(Sql(u"SELECT BASTAR FROM SICIZIN WHERE %1 AND NEDENKODU='H' AND BASTAR BETWEEN %2 AND %3 AND EXISTS "
                   "(SELECT P.ISYERI FROM SRKPARAM P WHERE P.ISYERI=SICIZIN.ISYERI AND P.OTOHAKEDIS='E')",
                   his, first, last)))
        ExecuteSql(
            Sql(u"DELETE FROM SICIZIN WHERE %1 AND BASTAR>=%2 AND ((NEDENKODU='H' AND BASTAR<=%3) OR "
                "IZINNEDKOD='CMT')",
                his, first, last));
}

void AddCode(const QString& table, const QString& code) {
    if (code.isEmpty() || HasRow(Sql(u"SELECT GRUP_KOD FROM %1 WHERE GRUP_KOD=%2", Raw(table), code))) return;
    ExecuteSql(Sql(u"INSERT INTO %1 (GRUP_KOD) VALUES (%2)", Raw(table), code));
}

Employment OfCard(const QString& employee) {
    const Employments his = Employments::Of(CompanyMonth::Current().Employee(employee));
    if (his.empty()) RaiseWarning(u"%1 sicil numaralı personel yok."_s.arg(employee));
    return his.back();
}

void CopyHistoryRowToSicil(const QString& employee, const Employment& spell) {
    if (const Employment card = OfCard(employee); card.entry != spell.entry || (card.exit != 0 && spell.exit == 0))
        ForgetStoredSeveranceDays(CompanyMonth::Current().Employee(employee));
    ExecuteSql(Sql(u"UPDATE SICIL SET GIRISTAR=%1, CIKISTAR=%2, AYRILIS_KODU=%3, AYRILIS_NEDENI=%4 WHERE %5",
                   SqlDate(spell.entry), spell.exit != 0 ? SqlValue(SqlDate(spell.exit)) : SqlValue(Raw(u"NULL"_s)),
                   spell.reasonCode, spell.reason, Of(employee)));
}

// Lines are deleted and made anew. Who lacks a right for that leaves the days as they are; a month that has no lines
// yet needs none to delete.
bool MayCountDays(const EmployeeMonth& month) {
    const auto may = [&month](ChangeKind kind) { return RunningProgramMay(kind, month.year, month.month); };
    return may(ChangeKind::Insert) && may(ChangeKind::Change) &&
           (may(ChangeKind::Delete) || !HasRow(Sql(u"SELECT TIP FROM PUANTAJ WHERE %1", month.Condition())));
}

void CountDaysAgain(const EmployeeMonth& month, bool ofAllItems = false) {
    TXQuery Sicil(nullptr), SicilAy(nullptr), Hesap(nullptr);
    if (!MayCountDays(month) || !SicilAy.RecSQL(Sql(u"SELECT * FROM SICILAY WHERE %1", month.Condition()))) return;
    Sicil.RecSQL(Sql(u"SELECT * FROM SICIL WHERE %1", month.ConditionOfEmployee()));
    const QString code = Text(SicilAy, u"HESAPKODU");
    if (!Hesap.RecSQL(Sql(u"SELECT * FROM HESAP WHERE %1 AND HESAPKODU=%2", month.CompanyMonth::Condition(), code)))
        RaiseWarning(u"Personelin hesap kodu (%1) %2 ayında tanımlı değil."_s.arg(code, month.Caption()));

    const TBordroGlobalQueries parameters(month);
    const TXQuery& Sirket = parameters.xqPerGenel();
    if (!DeleteDayEarningLines(SicilAy, Sirket, Hesap, true)) RaiseWarning(u"Puantajdaki gün satırları silinemedi."_s);
    CreateDayEarningLines(Sicil, SicilAy, Hesap, Sirket, !ofAllItems);
    for (const QStringView letters : {QStringView(u"E"), ChildrenKinds})
        UpdateLinesByCarpan(letters, SicilAy, Hesap, Sirket, Letter(SicilAy, u"UCRET_NEVI", 'A'), true);
    // An employee who left before the month, or comes after it, must have nothing in it: program 24 doesn't open for
    // him, so nobody could take them away.
    if (!WorksIn(month))
        ExecuteSql(Sql(u"UPDATE PUANTAJ SET DEGER=0, TUTAR=0, NETI=0 WHERE %1 AND TIP<4", month.Condition()));
}

// Those columns of the month take what the card keeps under SIC and their name.
void TakeFromCard(const EmployeeMonth& month, const QString& columns) {
    QStringList assignments;
    for (const QString& column : columns.split(u','))
        assignments.append(
            Sql(u"%1=(SELECT S.SIC%1 FROM SICIL S WHERE %2)", Raw(column), month.ConditionOfEmployee(u"S")));
    ExecuteSql(Sql(u"UPDATE SICILAY SET %1 WHERE %2", Raw(assignments.join(u',')), month.Condition()));
}

// In a month that is opened again after the year's end the card has the sums of that year as those of the year before.
void TakeFromClosedYear(const EmployeeMonth& month) {
    ExecuteSql(
        Sql(u"UPDATE SICILAY SET GV_MAT=OZELINDMAT, GV_KUM=OZELINDGV, OZELINDMAT=0, OZELINDGV=0, ASGKUMGV_MAT=(SELECT "
            "MAX(K.ASGKUMGVMAT) FROM KARTX K WHERE %1 AND K.YIL=%2) WHERE %3 AND GV_MAT=0 AND GV_KUM=0 AND "
            "OZELINDMAT>0",
            month.ConditionOfEmployee(u"K"), month.year, month.Condition()));
}

// What a card that was saved since he left says otherwise than his last month was changed then. Older ones may still
// say what was entered with the hire.
void TakeChangesFromCard(const EmployeeMonth& month) {
    using namespace CarriedColumns;
    QStringList assignments;
    const auto take = [&](const QString& columns, const QString& prefix) {
        for (const QString& column : columns.split(u','))
            assignments.append(Sql(u"%1=COALESCE((SELECT S.%2%1 FROM SICIL S WHERE %3),%1)", Raw(column), Raw(prefix),
                                   month.ConditionOfEmployee(u"S")));
    };
    take(OfPerson, {});
    take(OfPersonBySic, u"SIC"_s);
    ExecuteSql(Sql(u"UPDATE SICILAY SET %1 WHERE %2", Raw(assignments.join(u',')), month.Condition()));
}

}  // namespace

void SeedHistory(const QString& employee) {
    if (HasRow(Sql(u"SELECT SICILNO FROM GIRCIK WHERE %1", Of(employee)))) return;
    ExecuteSql(Sql(u"INSERT INTO GIRCIK (%1,KIDEME_TABI) SELECT %1,'E' FROM SICIL WHERE %2",
                   Raw(u"ISYERI,SICILNO,GIRISTAR,CIKISTAR,AYRILIS_KODU,AYRILIS_NEDENI,ILKISYERI,ILKSICILNO"_s),
                   Of(employee)));
}

std::optional<TDateTime> OpenEntry(const QString& employee) {
    for (const TXQuery& row : Rows(Sql(u"SELECT GIRISTAR FROM GIRCIK WHERE %1 AND CIKISTAR IS NULL", Of(employee))))
        return row.Field(0)->AsDateTime();
    return std::nullopt;
}

std::optional<Employment> OverlappingSpell(const QString& employee, const Employment& spell) {
    for (const TXQuery& row : Rows(Sql(u"SELECT * FROM GIRCIK WHERE %1 ORDER BY GIRISTAR", Of(employee)))) {
        const Employment other = Employment::OfRow(row);
        if (other.entry == spell.entry) continue;
        const auto& [first, second] = other.entry < spell.entry ? std::tie(other, spell) : std::tie(spell, other);
        if (first.exit == 0 || first.exit >= second.entry) return other;
    }
    return std::nullopt;
}

std::optional<EmployeeMonth> TransferredTo(const QString& employee, TDateTime entry) {
    for (const TXQuery& row :
         Rows(Sql(u"SELECT N.ISYERI, N.SICILNO FROM TBLGIRCIK N, TBLGIRCIK O WHERE %1 AND O.GIRISTAR=%2 AND "
                  "N.ESKI_ISYERI=O.ISYERI AND N.ESKI_SICILNO=O.SICILNO AND N.ISYERI<>O.ISYERI AND "
                  "N.GIRISTAR>O.CIKISTAR AND N.CIKISTAR IS NULL",
                  CompanyMonth::Current().Employee(employee).ConditionOfEmployee(u"O"), SqlDate(entry))))
        return CompanyMonth{{}, Text(row, u"ISYERI")}.Employee(Text(row, u"SICILNO"));
    return std::nullopt;
}

// --- A spell that is stored ---

EmploymentChange::EmploymentChange(const QString& employee, const Employment& spell)
    : employee_(employee), spell_(spell), card_(OfCard(employee)), exitBefore_(spell.exit) {
    for (const TXQuery& stored :
         Rows(Sql(u"SELECT * FROM GIRCIK WHERE %1 AND GIRISTAR=%2", Of(employee), SqlDate(spell.entry))))
        exitBefore_ = Employment::OfRow(stored).exit;
}

// Days and fixed items come by themselves, also when the exit is corrected, but not with another amount.
bool EmploymentChange::DeletesEntries() const {
    const EmployeeMonth month = Month();
    return EndsBefore(spell_.exit, month) &&
           HasValues(month, Sql(u"NOT %1 AND (CARPAN NOT IN (%2) OR (TIP < 3 AND CASE WHEN NETI > 0 THEN NETI ELSE "
                                "TUTAR END <> %3tutarhesapla(isyeri,sicilno,yil,ay,ayici,tip,sira_no,0,1,Deger,'H',%4,"
                                "'H')))",
                                Raw(OfDays), KindsSql(MonthlyKinds), Raw(GetDboPrefix()), AmountDecimals()));
}

void EmploymentChange::Follow(bool withDays) const {
    AddCode(u"CIKNEDEN"_s, spell_.reasonCode);
    AddCode(u"CALCIKNEDEN"_s, spell_.ministryCode);
    const EmployeeMonth month = Month();
    if (exitBefore_ != 0 && spell_.exit == 0) TakeBackFromDeletedCard(month);
    const bool isLatest = spell_.entry >= card_.entry;
    if (isLatest) CopyHistoryRowToSicil(employee_, spell_);

    MoveLeaveClosing(month, exitBefore_, spell_.exit);
    const bool isOver = EndsBefore(spell_.exit, month);
    const TDateTime leftOn = IsReentry() ? card_.exit : exitBefore_;
    // Correcting a spell of earlier years leaves this month's days as they are.
    if (withDays && (isLatest || !isOver || !EndsBefore(exitBefore_, month))) {
        const bool hadMonth = HasMonth(month);
        if (isLatest && isOver && hadMonth) KeepSumsOnCard(month);
        const bool beginsMonth = !isOver && !hadMonth && RunningProgramMay(ChangeKind::Insert, month.year, month.month);
        if (beginsMonth) CreateMonth(month);
        const bool wasUnpaid = EndsBefore(leftOn, month) && !HasValues(month, OfDays);
        // Whoever begins to be paid in this month gets its fixed items as well, like a hire whom the month transfer
        // finds.
        CountDaysAgain(month, !isOver && (!hadMonth || wasUnpaid));
        if (beginsMonth) FindGrossOfNet(month);
    }
    if (isLatest && leftOn != 0) GiveEntitlementOf(month, leftOn);
}

void EmploymentChange::CreateMonth(const EmployeeMonth& month) const {
    using namespace CarriedColumns;
    const Raw keyColumns(u"ISYERI,SICILNO,YIL,AY,AYICI,DOGRUDANGIDER,"_s + LeftOut +
                         u",ARGE_CALISMA_SURE,ISCI_MEMUR"_s);
    const Raw key(Sql(u"ISYERI,SICILNO,%1,%2,0,0,%3,ARGE_CALISMA_SURE", month.year, month.month, Raw(NotLeftOut)));
    TXQuery latest(nullptr);
    const bool hasPast = latest.RecSQL(
        Sql(u"SELECT ISYERI, SICILNO, YIL, AY, AYICI, HESAPKODU, BORCU, BORCTAK, BORCFAIZ FROM SICILAY WHERE %1 AND "
            "AYICI=0 ORDER BY YIL DESC, AY DESC",
            month.ConditionOfEmployee()));
    if (hasPast) {
        ExecuteSql(Sql(u"INSERT INTO SICILAY (%1,%2) SELECT %3,ISCI_MEMUR,%2 FROM SICILAY WHERE %4", keyColumns,
                       Raw(Copied), key, EmployeeMonth::OfRow(latest).Condition()));
        if (!IsOfCard()) {
            TakeFromCard(month, WageOnCard);
            if (HasRow(Sql(u"SELECT SICILNO FROM SICIL WHERE %1 AND UPDATETAR > %2", month.ConditionOfEmployee(),
                           SqlDate(card_.exit))))
                TakeChangesFromCard(month);
        }
        // Whoever was paid by the day, by the hour or an agreed net still is, or the wage that is typed for him would
        // be a month's gross.
        if (HasNoWage(month))
            ExecuteSql(
                Sql(u"UPDATE SICILAY SET UCRET_NEVI=(SELECT L.UCRET_NEVI FROM SICILAY L WHERE %1), "
                    "NETTENGIT=(SELECT L.NETTENGIT FROM SICILAY L WHERE %1) WHERE %2",
                    EmployeeMonth::OfRow(latest).Condition(u"L"), month.Condition()));
        const WageDebt debt = DebtLeftBy(EmployeeMonth::OfRow(latest), latest);
        const double lastPay = ReadNumber(
            Sql(u"SELECT SUM(TNET_UCRET) FROM PUAN WHERE %1", EmployeeMonth::OfRow(latest).ConditionOfAllParts()));
        ExecuteSql(Sql(u"UPDATE SICILAY SET BORCU=%1, BORCTAK=%2, BORCFAIZ=%3, TERSBAKIYE=%4 WHERE %5", debt.owed,
                       debt.instalment, debt.owed > 0 ? Amount(latest, u"BORCFAIZ") : 0, std::max(0.0, -lastPay),
                       month.Condition()));
    } else {
        const QString code =
            ReadText(Sql(u"SELECT DEFHESAP FROM SIRKET WHERE ISYERI=%1", month.company)).value_or(QString());
        ExecuteSql(
            Sql(u"INSERT INTO SICILAY (%1,HESAPKODU,TASGERI,C_YEDEK2,B_YEDEK1,%2,%3) SELECT "
                "%4,'I',%5,'H','H',0,%2,%6 FROM SICIL WHERE %7",
                keyColumns, Raw(OnCard), Raw(TermsOnCard), key, code, Prefixed(u"SIC"_s, TermsOnCard),
                month.ConditionOfEmployee()));
    }
    // An employee who was hired within the open month has his wage there, not on his card.
    ExecuteSql(Sql(u"UPDATE SICILAY SET UCRET_NEVI='A' WHERE %1 AND UCRET_NEVI IS NULL", month.Condition()));
    ExemptMinimumWage(month, month.Condition());

    const bool isNewYear = IsOfCard() ? hasPast && Count(latest, u"YIL") != month.year
                                      : card_.exit != 0 && DecodeDate(card_.exit).year != DecodeDate(spell_.entry).year;
    TakeFromCard(month, KindOfResearch);
    if (!isNewYear) {
        TakeFromCard(month, SumsOfYear);
        return TakeFromClosedYear(month);
    }
    ExecuteSql(
        Sql(u"UPDATE SICILAY SET %1=0 WHERE %2", Raw(QString(SumsOfYear).replace(u',', u"=0,"_s)), month.Condition()));
}

QStringList EmploymentChange::Hints(bool withDays) const {
    const EmployeeMonth month = Month();
    QStringList hints;
    if (IsReentry() && HasNoWage(month))
        hints.append(u"Personelin bu ay için ücreti girilmemiş: 206 numaralı programda giriniz."_s);
    if (IsReentry() && spell_.entry > month.LastDay() && WorksIn(month))
        hints.append(u"Bu ay önceki çalışmasına göre ödenir. Yeni ücretini, %1 dönemi açıldıktan sonra giriniz."_s.arg(
            YearMonth::Of(spell_.entry).Caption()));
    TXQuery SicilAy(nullptr);
    if ((!withDays || !MayCountDays(month)) &&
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
    if (recipients.ToAdr.isEmpty()) return;

    TXQuery card(nullptr);
    card.RecSQL(Sql(u"SELECT * FROM SICIL WHERE %1", Of(employee_)));
    const auto date = [&](QStringView column) { return card.FieldByName(column)->DisplayText(); };
    const QString title = PayrollText(IsReentry() ? entryTitle : exitTitle);
    THTML page;
    const auto add = [&](const QString& label, const QString& value) {
        page.Wrt(htBreak, hoStart);
        page.Wrt(htBold, hoStart);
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

// --- A spell that is deleted ---

void FollowDeletedSpell(const QString& employee, const Employment& spell) {
    const EmployeeMonth month = CompanyMonth::Current().Employee(employee);
    TXQuery last(nullptr);
    // The card still shows the deleted one.
    if (spell.entry == OfCard(employee).entry &&
        last.RecSQL(Sql(u"SELECT * FROM GIRCIK WHERE %1 ORDER BY GIRISTAR DESC", Of(employee))))
        CopyHistoryRowToSicil(employee, Employment::OfRow(last));
    MoveLeaveClosing(month, spell.exit, 0);
    TakeEntitlement(month, spell);
    // What came with him from another company is there again once his exit from it is undone.
    if (!IsHRLeaveModuleOn())
        ExecuteSql(Sql(u"DELETE FROM SICIZIN WHERE %1 AND BASTAR=%2 AND NEDENKODU='D' AND ISGUNU>0 AND BITTAR IS NULL",
                       month.ConditionOfEmployee(), SqlDate(spell.entry)));

    if (EndsBefore(OfCard(employee).exit, month)) {
        for (const QString& table : {u"PUANTAJ"_s, u"PUAN"_s, u"SICILAY"_s})
            ExecuteSql(Sql(u"DELETE FROM %1 WHERE %2", Raw(table), month.ConditionOfAllParts()));
    } else if (!EndsBefore(spell.exit, month) && spell.entry <= month.LastDay()) {
        CountDaysAgain(month);
    }
}
