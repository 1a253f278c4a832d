#include "module/termination/employment_history.h"

#include "framework/data/conn_transactions.h"
#include "framework/data/sql.h"
#include "framework/foundation/messages.h"
#include "framework/messaging/html.h"
#include "framework/messaging/mail_list.h"
#include "module/common/bordro_global_queries.h"
#include "module/common/employment_dates.h"
#include "module/common/minimum_wage_exemption.h"
#include "module/common/other_cards.h"
#include "module/common/payroll_numbers.h"
#include "module/common/stored_severance_days.h"
#include "module/engine/lines/line_maintenance.h"
#include "module/entry/day_check.h"
#include "module/entry/day_items.h"
#include "module/period/bulk_changes.h"
#include "module/period/carried_columns.h"
#include "module/period/debt_accounts.h"
#include "module/period/month_carry.h"
#include "module/period/period_rights.h"
#include "module/period/transfer_steps.h"
#include "module/shell/program_table.h"

namespace {

TDateTime DateOf(const TDataSet& row, QStringView column) {
    const TDateTime date = row.FieldByName(column)->AsDateTime();
    return IsDateSet(date) ? date : 0;
}

Raw Of(const QString& employee) { return {Sql(u"ISYERI=%1 AND SICILNO=%2", CurrentCompany(), employee)}; }
bool HasMonth(const EmployeeMonth& month) { return HasRow(Sql(u"SELECT AY FROM SICILAY WHERE %1", month.Condition())); }
bool HasNoWage(const EmployeeMonth& month) {
    return HasRow(
        Sql(u"SELECT SICILNO FROM SICILAY WHERE %1 AND COALESCE(UCRETI,0)=0 AND COALESCE(NETI,0)=0 AND "
            "COALESCE(DOVIZ_MAAS,0)=0",
            month.Condition()));
}
bool EndsBefore(TDateTime exit, const YearMonth& month) { return exit != 0 && exit < month.FirstDay(); }

void AddCode(const QString& table, const QString& code) {
    if (code.isEmpty() || HasRow(Sql(u"SELECT GRUP_KOD FROM %1 WHERE GRUP_KOD=%2", Raw(table), code))) return;
    ExecuteSql(Sql(u"INSERT INTO %1 (GRUP_KOD) VALUES (%2)", Raw(table), code));
}

void CopyHistoryRowToSicil(const EmploymentSpell& spell) {
    if (const EmploymentSpell card = EmploymentSpell::OnCard(spell.employee);
        card.entry != spell.entry || (card.exit != 0 && spell.exit == 0))
        ForgetStoredSeveranceDays(CompanyMonth::Current().Employee(spell.employee));
    ExecuteSql(Sql(u"UPDATE SICIL SET GIRISTAR=%1, CIKISTAR=%2, AYRILIS_KODU=%3, AYRILIS_NEDENI=%4 WHERE %5",
                   SqlDate(spell.entry), spell.exit != 0 ? SqlValue(SqlDate(spell.exit)) : SqlValue(Raw(u"NULL"_s)),
                   spell.reasonCode, spell.reason, Of(spell.employee)));
}

void CountDaysAgain(const EmployeeMonth& month, bool ofAllItems = false) {
    TXQuery Sicil(nullptr), SicilAy(nullptr), Hesap(nullptr);
    if (!SicilAy.RecSQL(Sql(u"SELECT * FROM SICILAY WHERE %1", month.Condition()))) return;
    for (const ChangeKind kind : {ChangeKind::Delete, ChangeKind::Insert, ChangeKind::Change}) DemandRight(kind, month);
    Sicil.RecSQL(Sql(u"SELECT * FROM SICIL WHERE %1", month.ConditionOfEmployee()));
    const QString code = Text(SicilAy, u"HESAPKODU");
    if (!Hesap.RecSQL(Sql(u"SELECT * FROM HESAP WHERE %1 AND HESAPKODU=%2", month.CompanyMonth::Condition(), code)))
        RaiseWarning(u"Personelin hesap kodu (%1) %2 ayında tanımlı değil."_s.arg(code, month.Caption()));

    // A row of our own, never posted: with the mark off, fixed items are calculated as in a month that is new.
    const TBordroGlobalQueries parameters(month);
    TXQuery& Sirket = parameters.xqPerGenel();
    Sirket.FieldByName(u"HESAPLANDI")->SetAsInteger(0);
    if (!DeleteDayEarningLines(SicilAy, Sirket, Hesap, true)) RaiseWarning(u"Puantajdaki gün satırları silinemedi."_s);
    CreateDayEarningLines(Sicil, SicilAy, Hesap, Sirket, !ofAllItems);
    for (const QString& letters : {u"E"_s, u"CIRLKO"_s})
        UpdateLinesByCarpan(letters, SicilAy, Hesap, Sirket, Letter(SicilAy, u"UCRET_NEVI", 'A'));
    // Who left before the month, or comes after it, would still be paid his fixed items, and nobody could take them
    // away: the payroll entry is closed to him.
    if (const EmploymentDates employed = EmploymentOf(month, Sicil);
        EndsBefore(employed.exit, month) || employed.entry > month.LastDay())
        ExecuteSql(Sql(u"UPDATE PUANTAJ SET DEGER=0, TUTAR=0, NETI=0 WHERE %1 AND TIP<4", month.Condition()));
    else
        FollowDays(month, TBordroGlobalQueries(month));
}

// Those columns of the month take what the card keeps under SIC and their name.
void TakeFromCard(const EmployeeMonth& month, const QString& columns) {
    QStringList assignments;
    for (const QString& column : columns.split(u','))
        assignments.append(
            Sql(u"%1=(SELECT S.SIC%1 FROM SICIL S WHERE %2)", Raw(column), month.ConditionOfEmployee(u"S")));
    ExecuteSql(Sql(u"UPDATE SICILAY SET %1 WHERE %2", Raw(assignments.join(u',')), month.Condition()));
}

// Where the next month belongs to another year.
void TakeSumsFromLedger(const EmployeeMonth& month) {
    const Raw ofYear(Sql(u"FROM KARTX K WHERE %1 AND K.YIL=%2 AND K.AY<%3", month.ConditionOfEmployee(u"K"), month.year,
                         month.month));
    ExecuteSql(
        Sql(u"UPDATE SICILAY SET GV_MAT=COALESCE((SELECT MAX(K.KUMGVMAT) %1),0), GV_KUM=COALESCE((SELECT SUM(K.GV) "
            "%1),0), ASGKUMGV_MAT=COALESCE((SELECT MAX(K.ASGKUMGVMAT) %1),0) WHERE %2",
            ofYear, month.Condition()));
}

// Nothing has been paid to him here yet, so his sums are those that he brought from another employer: of the year in
// which he was to begin, and the exemptions of that month.
void DropWhatEnded(const EmployeeMonth& month, YearMonth wasToBegin, YearMonth begins) {
    ExecuteSql(Sql(u"UPDATE SICILAY SET ASGGV_IND=0,ASGDV_IND=0%1 WHERE %2",
                   Raw(wasToBegin.year == begins.year
                           ? QString()
                           : u",GV_KUM=0,GV_MAT=0,ASGKUMGV_MAT=0,BRUT_KUM=0,ARGE_GV_MAT=0,ARGE_ISTISNA_MAT=0"_s),
                   month.Condition()));
}

}  // namespace

EmploymentSpell EmploymentSpell::OfRow(const TDataSet& row) {
    return {Text(row, u"SICILNO"),
            DateOf(row, u"GIRISTAR"),
            DateOf(row, u"CIKISTAR"),
            Text(row, u"AYRILIS_KODU").trimmed(),
            Text(row, u"AYRILIS_NEDENI"),
            row.FindField(u"CALAYRIL_KODU") ? Text(row, u"CALAYRIL_KODU").trimmed() : QString()};
}

EmploymentSpell EmploymentSpell::OnCard(const QString& employee) {
    TXQuery card(nullptr);
    if (!card.RecSQL(
            Sql(u"SELECT SICILNO, GIRISTAR, CIKISTAR, AYRILIS_KODU, AYRILIS_NEDENI FROM SICIL WHERE %1", Of(employee))))
        RaiseWarning(u"%1 sicil numaralı personel yok."_s.arg(employee));
    return OfRow(card);
}

void SeedHistory(const QString& employee) {
    if (HasRow(Sql(u"SELECT SICILNO FROM GIRCIK WHERE %1", Of(employee)))) return;
    ExecuteSql(Sql(u"INSERT INTO GIRCIK (%1,KIDEME_TABI) SELECT %1,'E' FROM SICIL WHERE %2",
                   Raw(u"ISYERI,SICILNO,GIRISTAR,CIKISTAR,AYRILIS_KODU,AYRILIS_NEDENI,ILKISYERI,ILKSICILNO"_s),
                   Of(employee)));
}

std::optional<TDateTime> OpenEntry(const QString& employee) {
    for (const TXQuery& row : Rows(Sql(u"SELECT GIRISTAR FROM GIRCIK WHERE %1 AND CIKISTAR IS NULL", Of(employee))))
        return DateOf(row, u"GIRISTAR");
    return std::nullopt;
}

std::optional<EmploymentSpell> OverlappingSpell(const EmploymentSpell& spell, TDateTime stored) {
    for (const TXQuery& row : Rows(Sql(u"SELECT * FROM GIRCIK WHERE %1 ORDER BY GIRISTAR", Of(spell.employee)))) {
        const EmploymentSpell other = EmploymentSpell::OfRow(row);
        if (other.entry == stored) continue;
        const auto& [first, second] = other.entry < spell.entry ? std::tie(other, spell) : std::tie(spell, other);
        if (first.exit == 0 || first.exit >= second.entry) return other;
    }
    return std::nullopt;
}

QString OverlapText(const EmploymentSpell& other) {
    return u"Bu dönem, personelin %1 tarihinde başlayan çalışma dönemiyle çakışıyor."_s.arg(DateToText(other.entry));
}

bool HasClosedMonthsBetween(const QString& employee, TDateTime day, TDateTime other) {
    const auto [first, last] = std::minmax(day, other);
    const EmployeeMonth now = CompanyMonth::Current().Employee(employee);
    return HasRow(Sql(u"SELECT AY FROM SICILAY WHERE %1 AND YIL*12+AY BETWEEN %2 AND %3 AND YIL*12+AY<%4",
                      now.ConditionOfEmployee(), YearMonth::Of(first).Number(), YearMonth::Of(last).Number(),
                      now.Number()));
}

void CorrectEntry(const QString& employee, TDateTime stored, TDateTime entry) {
    const EmployeeMonth month = CompanyMonth::Current().Employee(employee);
    DemandRight(ChangeKind::Change, month);
    if (const auto other = OverlappingSpell({.employee = employee, .entry = entry}, stored))
        RaiseWarning(OverlapText(*other));
    // Who comes back has those of the time before, and only the day of his return moves.
    const bool hasClosedMonths =
        HasRow(Sql(u"SELECT AY FROM SICILAY WHERE %1 AND YIL*12+AY<%2", month.ConditionOfEmployee(), month.Number()));
    if (stored <= month.LastDay() && entry > month.LastDay()) {
        if (stored < month.FirstDay() && HasClosedMonthsBetween(employee, stored, month.FirstDay() - 1))
            RaiseWarning(u"Personelin kapanmış aylarda bordrosu var; girişi sonraki bir ayda olamaz."_s);
        if (HasRow(
                Sql(u"SELECT SICILNO FROM GIRCIK WHERE %1 AND CIKISTAR>=%2", Of(employee), SqlDate(month.FirstDay()))))
            RaiseWarning(PaidThisMonthText);
    }

    ConnTransaction transaction;
    const Raw wasStored(Sql(u"%1 AND GIRISTAR=%2", Of(employee), SqlDate(stored)));
    ExecuteSql(Sql(u"UPDATE GIRCIK SET GIRISTAR=%1 WHERE %2", SqlDate(entry), wasStored));
    ForgetStoredSeveranceDays(month);
    for (const QString& column : {u"BUNYE_GIRTAR"_s, u"GIRISTAR"_s})
        ExecuteSql(
            Sql(u"UPDATE SICIL SET %1=%2 WHERE %3 AND %1=%4", Raw(column), SqlDate(entry), wasStored, SqlDate(stored)));
    if (!hasClosedMonths && YearMonth::Of(stored) != YearMonth::Of(entry) && entry > month.LastDay())
        DropWhatEnded(month, YearMonth::Of(stored), YearMonth::Of(entry));
    // He was to come back in the next year, which would have begun without the sums of this one.
    if (hasClosedMonths && DecodeDate(stored).year > month.year && DecodeDate(entry).year == month.year)
        TakeFromCard(month, CarriedColumns::SumsOfYear);
    // Where that month has been open before, it would still pay him from its first day.
    if (entry > month.LastDay())
        ExecuteSql(Sql(u"DELETE FROM PUANTAJ WHERE %1 AND YIL*12+AY>%2 AND YIL*12+AY<=%3", month.ConditionOfEmployee(),
                       month.Number(), YearMonth::Of(entry).Number()));
    if (std::max(stored, entry) > month.FirstDay()) CountDaysAgain(month, stored > month.LastDay());
    transaction.Commit();
}

// --- A spell that is stored ---

EmploymentChange::EmploymentChange(const EmploymentSpell& spell)
    : spell_(spell), card_(EmploymentSpell::OnCard(spell.employee)), exitBefore_(spell.exit) {
    for (const TXQuery& stored :
         Rows(Sql(u"SELECT CIKISTAR FROM GIRCIK WHERE %1 AND GIRISTAR=%2", Of(spell.employee), SqlDate(spell.entry))))
        exitBefore_ = DateOf(stored, u"CIKISTAR");
}

bool EmploymentChange::HidesCurrentMonth() const {
    const EmployeeMonth month = CompanyMonth::Current().Employee(spell_.employee);
    return IsReentry() && spell_.entry > month.LastDay() && card_.entry <= month.LastDay() &&
           !EndsBefore(card_.exit, month) && HasMonth(month);
}

QStringList EmploymentChange::Doubts() const {
    if (!IsReentry()) return {};
    QStringList doubts{NewerCard(), ClosedMonthOfEntry(spell_.entry)};
    doubts.removeAll(QString());
    return doubts;
}

// Who comes back may have another card that is newer than this one.
QString EmploymentChange::NewerCard() const {
    QString text;
    for (const TXQuery& card : Rows(Sql(u"SELECT MERNISNO, YABANCIKIMLIKNO FROM SICIL WHERE %1", Of(spell_.employee))))
        for (const TField* identity : card.Fields())
            for (const OtherCard& other : OtherCards(spell_.employee, identity->FieldName, identity->AsString())) {
                if (other.entry <= card_.entry) continue;
                text =
                    other.HasLeftBefore(spell_.entry)
                        ? u"Personel bundan sonra %1 sicil numarasıyla çalışmış ve %2 tarihinde ayrılmış.\r\n%3: bu "
                          "kartta yılın vergi matrahı ve kıdemi o dönem olmadan sürer."_s.arg(
                              other.Number(), DateToText(other.exit),
                              other.IsHere() ? u"Girişini o karta yazınız"_s
                                             : u"Girişini merkezden 131 numaralı programla o karttan transfer ediniz"_s)
                        : u"Personel %1 sicil numarasıyla zaten çalışıyor.\r\nBurada da girişi kaydedilirse iki kez "
                          "ödenir ve bildirilir."_s.arg(other.Number());
            }
    return text;
}

// A closed month has paid him by another exit than this one: days after it, or none of those until it.
bool EmploymentChange::ContradictsClosedMonths() const {
    const TDateTime exit = spell_.exit;
    if (exit == exitBefore_) return false;
    if (exit != 0 && (exitBefore_ == 0 || exit < exitBefore_))
        return HasClosedMonthsBetween(spell_.employee, exit + 1, exit + 1);
    // Nor does a month lack days that was closed before the exit was recorded.
    constexpr double wholeMonth = 30;
    const CompanyMonth now = CompanyMonth::Current(), month{YearMonth::Of(exitBefore_ + 1), now.company};
    return month.Number() < now.Number() && HasRow(Sql(u"SELECT AY FROM HESAP WHERE %1", month.Condition())) &&
           ReadNumber(Sql(u"SELECT SUM(NORMAL_GUN + IZIN_GUN) FROM KARTX WHERE %1",
                          month.Employee(spell_.employee).ConditionOfAllParts())) < wholeMonth;
}

bool EmploymentChange::LacksMonth() const {
    const EmployeeMonth month = CompanyMonth::Current().Employee(spell_.employee);
    return spell_.entry <= month.LastDay() && !EndsBefore(spell_.exit, month) && !HasMonth(month) &&
           HasRow(Sql(u"SELECT AY FROM SICILAY WHERE %1 AND AYICI=0 AND YIL*12+AY>%2", month.ConditionOfEmployee(),
                      month.Number()));
}

void EmploymentChange::Follow(bool withDays) const {
    AddCode(u"CIKNEDEN"_s, spell_.reasonCode);
    AddCode(u"CALCIKNEDEN"_s, spell_.ministryCode);
    const bool isLatest = spell_.entry >= card_.entry;
    if (isLatest) CopyHistoryRowToSicil(spell_);

    const EmployeeMonth month = CompanyMonth::Current().Employee(spell_.employee);
    const bool isOver = EndsBefore(spell_.exit, month);
    // The days that were entered for this month have nothing to do with a spell of long ago.
    if (!withDays || (!isLatest && isOver && EndsBefore(exitBefore_, month))) return;
    const bool hadMonth = HasMonth(month);
    if (isLatest && isOver && hadMonth) KeepSumsOnCard(month);
    if (!isOver && !hadMonth) CreateMonth(month);
    const bool wasOver = EndsBefore(IsReentry() ? card_.exit : exitBefore_, month);
    // Whoever begins to be paid in this month gets its fixed items as well, like a hire whom the month transfer finds.
    CountDaysAgain(month, !isOver && (!hadMonth || wasOver));
    if (!isOver && !hadMonth) FindGrossOfNet(month);
}

void EmploymentChange::CreateMonth(const EmployeeMonth& month) const {
    using namespace CarriedColumns;
    DemandRight(ChangeKind::Insert, month);
    const Raw keyColumns(
        u"ISYERI,SICILNO,YIL,AY,AYICI,DOGRUDANGIDER,K4447_GM19_TERKIN_HARIC,ARGE_CALISMA_SURE,"
        "ISCI_MEMUR"_s);
    const Raw key(Sql(u"ISYERI,SICILNO,%1,%2,0,0,'H',ARGE_CALISMA_SURE", month.year, month.month));
    // For an entry that was recorded late, a closed month is opened again. He had then what the next one began with.
    if (TXQuery next(nullptr);
        IsOfCard() && next.RecSQL(Sql(u"SELECT ISYERI, SICILNO, YIL, AY, AYICI FROM SICILAY WHERE %1 AND AYICI=0 AND "
                                      "YIL*12+AY>%2 ORDER BY YIL, AY",
                                      month.ConditionOfEmployee(), month.Number()))) {
        ExecuteSql(Sql(u"INSERT INTO SICILAY (%1,%2) SELECT %3,ISCI_MEMUR,%2 FROM SICILAY WHERE %4", keyColumns,
                       Raw(QStringList{Copied, SumsOfYear, KindOfResearch, u"BORCU,BORCTAK,BORCFAIZ"_s}.join(u',')),
                       key, EmployeeMonth::OfRow(next).Condition()));
        if (Count(next, u"YIL") != month.year) TakeSumsFromLedger(month);
        return;
    }

    TXQuery latest(nullptr);
    const bool hasPast = latest.RecSQL(
        Sql(u"SELECT ISYERI, SICILNO, YIL, AY, AYICI, HESAPKODU, BORCU, BORCTAK, BORCFAIZ FROM SICILAY WHERE %1 AND "
            "AYICI=0 ORDER BY YIL DESC, AY DESC",
            month.ConditionOfEmployee()));
    if (hasPast) {
        ExecuteSql(Sql(u"INSERT INTO SICILAY (%1,%2) SELECT %3,ISCI_MEMUR,%2 FROM SICILAY WHERE %4", keyColumns,
                       Raw(Copied), key, EmployeeMonth::OfRow(latest).Condition()));
        if (!IsOfCard()) TakeFromCard(month, WageOnCard + u",BORDRO_SIFRE"_s);
        // Whoever was paid by the day or the hour still is, or the wage that is typed for him would be a month's.
        if (HasNoWage(month))
            ExecuteSql(Sql(u"UPDATE SICILAY SET UCRET_NEVI=(SELECT L.UCRET_NEVI FROM SICILAY L WHERE %1) WHERE %2",
                           EmployeeMonth::OfRow(latest).Condition(u"L"), month.Condition()));
        const WageDebt debt = DebtLeftBy(EmployeeMonth::OfRow(latest), latest);
        ExecuteSql(Sql(u"UPDATE SICILAY SET BORCU=%1, BORCTAK=%2, BORCFAIZ=%3 WHERE %4", debt.owed, debt.instalment,
                       debt.owed > 0 ? Amount(latest, u"BORCFAIZ") : 0, month.Condition()));
    } else {
        const QString code =
            ReadText(Sql(u"SELECT DEFHESAP FROM SIRKET WHERE ISYERI=%1", month.company)).value_or(QString());
        ExecuteSql(
            Sql(u"INSERT INTO SICILAY (%1,HESAPKODU,TASGERI,C_YEDEK2,B_YEDEK1,S_YEDEK2,%2,%3) SELECT "
                "%4,'I',%5,'H','H',0,'E',%2,%6 FROM SICIL WHERE %7",
                keyColumns, Raw(OnCard), Raw(TermsOnCard), key, code, Prefixed(u"SIC"_s, TermsOnCard),
                month.ConditionOfEmployee()));
    }
    // Who was hired with a month of his own has no wage on his card.
    ExecuteSql(Sql(u"UPDATE SICILAY SET UCRET_NEVI='A' WHERE %1 AND UCRET_NEVI IS NULL", month.Condition()));
    // Who left while no minimum wage was exempt has no mark for it.
    if (month.year >= FirstYearOfExemptMinimumWage)
        ExecuteSql(
            Sql(u"UPDATE SICILAY SET S_YEDEK2='E' WHERE %1 AND (S_YEDEK2 IS NULL OR S_YEDEK2='')", month.Condition()));

    const bool isNewYear = IsOfCard() ? hasPast && Count(latest, u"YIL") != month.year
                                      : card_.exit != 0 && DecodeDate(card_.exit).year != DecodeDate(spell_.entry).year;
    TakeFromCard(month, KindOfResearch);
    if (!isNewYear) return TakeFromCard(month, SumsOfYear);
    ExecuteSql(
        Sql(u"UPDATE SICILAY SET %1=0 WHERE %2", Raw(QString(SumsOfYear).replace(u',', u"=0,"_s)), month.Condition()));
}

// Going back to a closed month comes first: closing it again makes the current one anew.
QStringList EmploymentChange::LeftToDo(bool withDays) const {
    QStringList steps;
    if (ContradictsClosedMonths()) steps.append(ClosedMonthsStayText);
    if (!withDays && KeepsOtherDays()) steps.append(DaysStayText);
    if (LacksWage()) steps.append(u"Personelin bu ayda ücreti yok. 206 numaralı programda ücretini giriniz."_s);
    if (HasOtherTermsOnCard())
        steps.append(
            u"Personelin bu ayı son bordrosundaki bilgilerle açıldı. Kartındaki SGK, sakatlık, çocuk veya terkin "
            "bilgileri farklı; 22 numaralı programda bu ayınkileri kontrol ediniz."_s);
    if (EndsLeave())
        steps.append(
            u"Personelin izni veya raporu çıkışından sonra da sürüyor. 194 numaralı programda bitiş tarihini "
            "çıkışına göre düzeltiniz."_s);
    if (HasClosedLeave())
        steps.append(
            u"Personelin kalan izni, geri alınan çıkışıyla kapatılmıştı. Ödenmediyse 194 numaralı programda kapatma "
            "kaydını, bu ayın puantajına yazıldıysa 24 numaralı programda ücretini de siliniz."_s);
    if (const QString card = CardElsewhere(); !card.isEmpty())
        steps.append(
            u"Personel geri alınan çıkışıyla geçtiği %1 sicil numarasıyla da çalışıyor. O kartı 22 numaralı programda "
            "siliniz; yoksa iki kez ödenir ve bildirilir."_s.arg(card));
    if (HasMovedDebt())
        steps.append(
            u"Personelin kalan borcu, geri alınan çıkışıyla başka karta devredilmişti. O kart silindiyse 224 numaralı "
            "programda borcun tutarını yeniden yazıp kaydediniz."_s);
    if (OwesShareOfPay())
        steps.append(
            u"Personelin oranla kesilen borcunun (icra) bütün kalanı son ücretinden kesilir. Yasal sınırı aşıyorsa 224 "
            "numaralı programda toplam tutarı bu ayın sonuna kadar kesilecek olana indiriniz; işe dönerse yeniden "
            "yükseltiniz."_s);
    return steps;
}

bool EmploymentChange::HasClosedLeave() const {
    return TakesExitBack() && HasRow(Sql(u"SELECT SICILNO FROM SICIZIN WHERE %1 AND BASTAR=%2 AND (NEDENKODU='K' OR "
                                         "(NEDENKODU='D' AND ISGUNU<0))",
                                         Of(spell_.employee), SqlDate(exitBefore_)));
}

// Its days after the exit would still be taken off.
bool EmploymentChange::EndsLeave() const {
    return spell_.exit != 0 && spell_.exit != exitBefore_ &&
           HasRow(
               Sql(u"SELECT SICILNO FROM SICIZIN WHERE %1 AND NEDENKODU IN ('I','E') AND BASTAR BETWEEN %2 AND %3 AND "
                   "BITTAR>%4",
                   Of(spell_.employee), SqlDate(spell_.entry), SqlDate(spell_.exit), SqlDate(spell_.exit + 1)));
}

// The one with which he went on in the group after the exit that is taken back.
QString EmploymentChange::CardElsewhere() const {
    if (!TakesExitBack()) return {};
    for (const TXQuery& card :
         Rows(Sql(u"SELECT S.ISYERI, S.SICILNO FROM TBLSICIL S, TBLGIRCIK G WHERE G.ISYERI=S.ISYERI AND "
                  "G.SICILNO=S.SICILNO AND G.GIRISTAR=S.GIRISTAR AND G.ESKI_ISYERI=%1 AND G.ESKI_SICILNO=%2 AND "
                  "G.GIRISTAR>%3 AND G.CIKISTAR IS NULL",
                  CurrentCompany(), spell_.employee, SqlDate(exitBefore_))))
        return OtherCard{.company = Text(card, u"ISYERI"), .employee = Text(card, u"SICILNO")}.Number();
    return {};
}

bool EmploymentChange::HasMovedDebt() const {
    return TakesExitBack() &&
           HasRow(Sql(u"SELECT H.SIRA_NO FROM BORCTAKIPPH H WHERE %1 AND H.BORCTUT<(SELECT SUM(B.TOPBORCTUTAR) FROM "
                      "BORCTAKIP B WHERE B.ISYERI=H.ISYERI AND B.SICILNO=H.SICILNO AND B.SIRA_NO=H.SIRA_NO AND "
                      "COALESCE(B.SIRA_AMACLI,'H')<>'E')",
                      Of(spell_.employee)));
}

// A garnishment may take a part of the last pay alone; of a loan all is due.
bool EmploymentChange::OwesShareOfPay() const {
    return spell_.exit != exitBefore_ && spell_.exit >= CompanyMonth::Current().FirstDay() &&
           HasRow(Sql(u"SELECT H.SIRA_NO FROM BORCTAKIPPH H WHERE %1 AND H.BORCTUT>H.ALACAKTUT AND EXISTS (SELECT "
                      "B.SIRA_NO FROM BORCTAKIP B WHERE B.ISYERI=H.ISYERI AND B.SICILNO=H.SICILNO AND "
                      "B.SIRA_NO=H.SIRA_NO AND B.ODEMEORTUT='O' AND COALESCE(B.SIRA_AMACLI,'H')<>'E')",
                      Of(spell_.employee)));
}

bool EmploymentChange::KeepsOtherDays() const {
    const EmployeeMonth month = CompanyMonth::Current().Employee(spell_.employee);
    TXQuery SicilAy(nullptr);
    return SicilAy.RecSQL(Sql(u"SELECT * FROM SICILAY WHERE %1", month.Condition())) &&
           DayCheck(SicilAy, TBordroGlobalQueries(month).xqPerGenel()).Check() != DayCheck::Right;
}

bool EmploymentChange::LacksWage() const {
    return IsReentry() && HasNoWage(CompanyMonth::Current().Employee(spell_.employee));
}

// His month goes on from his last one; what was entered on his card since isn't in it. The card says nothing by the
// values that every new one has: his months can have others.
bool EmploymentChange::HasOtherTermsOnCard() const {
    if (!IsReentry()) return false;
    QStringList differences;
    const auto compare = [&](const QString& onCard, const QString& ofMonth, const SqlValue& usual) {
        differences.append(
            Sql(u"(COALESCE(S.%1,%3)<>%3 AND S.%1<>COALESCE(M.%2,%3))", Raw(onCard), Raw(ofMonth), usual));
    };
    compare(u"SSK_DURUM"_s, u"SSK_DURUM"_s, u"N"_s);
    compare(u"SICSSKBELGE"_s, u"SSKBELGE"_s, u"01"_s);
    compare(u"SICSSKKANUN"_s, u"SSKKANUN"_s, u"00000"_s);
    for (const QString& number : {u"SAKATLIK_DRC"_s, u"COCUK_ADEDI"_s}) compare(number, number, 0);
    for (const QString& column : CarriedColumns::OnCard.split(u','))
        if (column.startsWith(u'K') && column.endsWith(u"_TERKIN")) compare(column, column, u"H"_s);
    const EmployeeMonth month = CompanyMonth::Current().Employee(spell_.employee);
    return HasRow(Sql(u"SELECT S.SICILNO FROM SICIL S, SICILAY M WHERE %1 AND %2 AND (%3)",
                      month.ConditionOfEmployee(u"S"), month.Condition(u"M"), Raw(differences.join(u" OR "_s))));
}

void EmploymentChange::SendNotice() const {
    constexpr int entryTitle = 2026, exitTitle = 2027, labelWidth = 20;
    if (!IsReentry() && !IsNewExit()) return;
    TMailList recipients;
    GetIslemTipiMailList(IsReentry() ? icitPersonelIseGiris : icitPersonelIstenCikis, recipients);
    if (recipients.ToAdr.isEmpty()) return;

    TXQuery card(nullptr);
    card.RecSQL(Sql(u"SELECT * FROM SICIL WHERE %1", Of(spell_.employee)));
    const auto text = [](int number) { return GetTextById(number, PayrollModule); };
    const auto date = [&](QStringView column) { return card.FieldByName(column)->DisplayText(); };
    const QString title = text(IsReentry() ? entryTitle : exitTitle);
    THTML page;
    const auto add = [&](const QString& label, const QString& value) {
        page.Wrt(htBreak, hoStart);
        page.Wrt(htBold, hoStart);
        page.Txt(QString(label + u" : "_s).rightJustified(labelWidth));
        page.Wrt(htBold, hoStop);
        page.Txt(value.toHtmlEscaped());
    };
    page.InitPage(title);
    add(text(579), Text(card, u"ISYERI"));
    add(text(154), Text(card, u"SICILNO"));
    add(text(284), Text(card, u"ADI") + u' ' + Text(card, u"SOYADI"));
    add(text(593), date(u"GIRISTAR"));
    if (IsNewExit()) add(text(266), date(u"CIKISTAR"));
    add(u"Ünvan"_s, Text(card, u"UNVAN"));
    add(u"TC Kimlik No"_s, Text(card, u"MERNISNO"));
    add(u"Doğum Tarihi"_s, date(u"DOG_TARIH"));
    page.DonePage();
    page.SendIt(recipients.ToAdr, recipients.CCAdr, title);
}

// --- A spell that is deleted ---

void FollowDeletedSpell(const EmploymentSpell& spell) {
    const EmployeeMonth month = CompanyMonth::Current().Employee(spell.employee);
    TXQuery last(nullptr);
    if (spell.entry == EmploymentSpell::OnCard(spell.employee).entry &&
        last.RecSQL(Sql(u"SELECT * FROM GIRCIK WHERE %1 ORDER BY GIRISTAR DESC", Of(spell.employee))))
        CopyHistoryRowToSicil(EmploymentSpell::OfRow(last));

    if (EndsBefore(EmploymentSpell::OnCard(spell.employee).exit, month)) {
        for (const QString& table : {u"PUANTAJ"_s, u"PUAN"_s, u"SICILAY"_s})
            ExecuteSql(Sql(u"DELETE FROM %1 WHERE %2", Raw(table), month.ConditionOfAllParts()));
    } else if (!EndsBefore(spell.exit, month) && spell.entry <= month.LastDay()) {
        CountDaysAgain(month);
    }
}
