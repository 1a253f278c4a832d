#include "module/period/within_month.h"

#include <set>

#include "framework/data/sql.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/sql_dialect.h"
#include "module/common/bordro_global_queries.h"
#include "module/common/daily_hours.h"
#include "module/common/employments.h"
#include "module/common/payroll_numbers.h"
#include "module/common/payroll_settings.h"
#include "module/engine/calculation/calculate_brut2net.h"
#include "module/engine/days/leave_days.h"
#include "module/engine/days/line_days.h"
#include "module/engine/gross_up/gross_up.h"
#include "module/engine/lines/item_lines.h"
#include "module/engine/lines/line_amounts.h"
#include "module/engine/lines/missing_lines.h"
#include "module/engine/results/merged_difference.h"
#include "module/engine/results/puan_r.h"
#include "module/period/copied_rows.h"
#include "module/period/line_recalculation.h"
#include "module/period/month_carry.h"
#include "module/period/period_rights.h"
#include "module/wagecodes/script_manager.h"

namespace {

const QString WorkingText = u"ÇALIŞIYOR... "_s;

QString AyIciKopyaSQL(const QString& table, const CompanyMonth& month, int from, int to) {
    return CopyRowsSql(table, month.Part(from).Condition(), {{u"AYICI"_s, to}});
}

class PartClosing {
public:
    PartClosing(BatchRun& run, RestOfMonth rest)
        : run_(run),
          fillsRemainingDays_(rest == RestOfMonth::RemainingDays),
          month_(CompanyMonth::Current(CurrentCompany())),
          parameters_(month_),
          company_(parameters_.xqPerGenel()),
          part_(Count(company_, u"KACAYICI") + 1) {}

    void Run() {
        AyIciYedekHazirla();
        run_.ForEachEmployee(Sql(u"SELECT * FROM SICILAY WHERE %1 ORDER BY SICILNO", month_.Condition()),
                             [this](TXQuery& row) {
                                 if (fillsRemainingDays_ && PaysShareOfNet(row))
                                     paidByShareOfNet_.insert(Text(row, u"SICILNO"));
                                 AyIciDevirYap(row, StoreTotals(row));
                             });
        StorePartNumber();
        if (!paidByShareOfNet_.empty()) GrossUpRest();
    }

private:
    // With these values of HESAPLANDI and HESAPLANACAK, items that are due once a month are calculated for the rest of
    // the month.
    static constexpr int NotCalculated = 0, ToBeCalculated = 1;

    void AyIciYedekHazirla() const {
        for (const QString& table : {u"SIRKETAY"_s, u"SICILAY"_s, u"HESAP"_s})
            ExecuteSql(Sql(u"DELETE FROM %1 WHERE %2", Raw(table), month_.Part(part_).Condition()));
        for (const QString& table : {u"SIRKETAY"_s, u"HESAP"_s, u"HESAPDET"_s, u"SICILAY"_s, u"PUANTAJ"_s})
            TabloYedekle(table);
    }

    void TabloYedekle(const QString& table) const {
        run_.Show(WorkingText + table + u" YEDEK ALINIYOR."_s);
        ExecuteSql(AyIciKopyaSQL(table, month_, 0, part_));
    }

    // Stores the totals without checking another right: a clerk who may close a part may store them, and the month's
    // end adds them up.
    puantaj_record StoreTotals(const TDataSet& SicilAy) const {
        const EmployeeMonth month = EmployeeMonth::OfRow(SicilAy);
        puantaj_record Pj;
        CalculateBrut2Net(Pj, parameters_.Parameters(), {.SicilNo = month.employee});
        PuanR totals;
        PuantajBilgileriHazirla(totals, SicilAy, Pj, part_);
        ExecuteSql(PuanKaydiEkle(totals, false, false));
        ExecuteSql(
            Sql(u"UPDATE PUAN SET TK4447_GM26_ISSIZLIK_TUTAR=0, TK4447_GM26_SGK_TUTAR=0, "
                "TK4447_GM26_HESAPLANAN_GUN=0 WHERE %1",
                month.Condition()));
        return Pj;
    }

    void AyIciDevirYap(const TDataSet& before, const puantaj_record& Pj) const {
        const EmployeeMonth month = EmployeeMonth::OfRow(before);
        const QString code = Text(before, u"HESAPKODU");
        const QStringList carried = RemainingDebtAssignments(before) + CarryOverAssignments(before, Pj);
        ExecuteSql(Sql(u"UPDATE SICILAY SET %1 WHERE %2", Raw(carried.join(u',')), month.Condition()));
        ExecuteSql(Sql(u"UPDATE PUANTAJ SET DEGER=0, TUTAR=0, NETI=0 WHERE %1", month.Condition()));
        if (!fillsRemainingDays_ || !WorksIn(month)) return;

        ExecuteSql(
            Sql(u"UPDATE PUANTAJ SET TUTAR=(SELECT D.GV_MUAF FROM HESAPDET D WHERE %1 AND D.HESAPKODU=%2 AND "
                "D.TIP=PUANTAJ.TIP AND D.SIRA_NO=PUANTAJ.SIRA_NO) WHERE %3 AND TIP=4",
                month_.Condition(u"D"), code, month.Condition()));
        TXQuery SicilAy(nullptr), card(nullptr), Hesap(nullptr);
        if (!card.RecSQL(Sql(u"SELECT * FROM SICIL WHERE %1", month.ConditionOfEmployee())) ||
            !Hesap.RecSQL(Sql(u"SELECT * FROM HESAP WHERE %1 AND HESAPKODU=%2", month_.Condition(), code)))
            return;
        SicilAy.RecSQL(Sql(u"SELECT * FROM SICILAY WHERE %1", month.Condition()));
        const double paidDays = Amount(SicilAy, u"DEV_NORMAL_GUN") + Amount(SicilAy, u"DEV_IZIN_GUN");
        if (paidDays == 0)
            CreateLinesAsInNewMonth(SicilAy, card, Hesap);
        else
            EnterDays(SicilAy, card, Hesap, DaysOfMonth(month) - paidDays);
    }

    QStringList RemainingDebtAssignments(const TDataSet& SicilAy) const {
        const double deducted = ReadNumber(Sql(
            u"SELECT SUM(TUTAR) FROM PUANTAJ WHERE TIP=3 AND %1",
            LinesOfItems(EmployeeMonth::OfRow(SicilAy).Part(part_), Text(SicilAy, u"HESAPKODU"), u"D.CARPAN='T'"_s)));
        const double interest = Amount(SicilAy, u"BORCFAIZ");
        const double debt = ZeroIfNegative(Amount(SicilAy, u"BORCU") - deducted / (interest / 100 + 1));
        return {Sql(u"BORCU=%1", debt), Sql(u"BORCFAIZ=%1", debt > 0 ? interest : 0),
                Sql(u"BORCTAK=%1", MinAmount(Amount(SicilAy, u"BORCTAK"), debt))};
    }

    // If the earlier part of the month paid an employee no days, this part creates his lines as in a new month. If his
    // absence was recorded, his days are counted like everybody's.
    void CreateLinesAsInNewMonth(TXQuery& SicilAy, const TDataSet& card, const TDataSet& Hesap) const {
        DemandRight(ChangeKind::Change, month_);
        const EmployeeMonth month = EmployeeMonth::OfRow(SicilAy);
        const QString code = Text(SicilAy, u"HESAPKODU");
        CreateMissingPuantajRows(month, code, GetDailyHours(Hesap, company_), Letter(SicilAy, u"UCRET_NEVI"));
        RecalculateLines(month, code, NotCalculated, ToBeCalculated);
        TScriptFacade::DoControlCarpanScriptRecordsInHesapDetForOneSicil(SicilAy);
        // Items that were paid earlier this month, here or in a former company, aren't paid again. But the former
        // company paid for other days, so items that pay days are still due here.
        const Raw isPaidHere{
            Sql(u"EXISTS (SELECT E.TIP FROM PUANTAJ E WHERE %1 AND E.AYICI>0 AND E.TIP=D.TIP AND "
                "E.SIRA_NO=D.SIRA_NO AND E.TUTAR<>0)",
                month.ConditionOfAllParts(u"E"))};
        const QString settled = Sql(u"(NOT (D.TIP=1 AND COALESCE(D.SSK_GUN,'H') IN ('N','T','G')) OR %1)", isPaidHere);
        ExecuteSql(Sql(u"UPDATE PUANTAJ SET DEGER=0, TUTAR=0, NETI=0 WHERE %1 AND TIP<4 AND %2",
                       LinesOfItems(month, code, settled), PaidEarlierInMonthCondition(month)));
        if (MissedDays(month) == 0) return;
        ExecuteSql(Sql(u"UPDATE PUANTAJ SET DEGER=0, TUTAR=0, NETI=0 WHERE TIP=1 AND %1",
                       LinesOfItems(month, code, u"D.SSK_GUN IN ('N','T','G')"_s)));
        EnterDays(SicilAy, card, Hesap, DaysOfMonth(month));
    }

    static double MissedDays(const EmployeeMonth& month) {
        return CountLeaveDays(month.company, month.employee, month.year, month.month, false);
    }

    // A whole month has thirty days, whatever the calendar says. Days before the entry, after the exit and missing days
    // are taken off the calendar's days.
    static double DaysOfMonth(const EmployeeMonth& month) {
        const double missed = MissedDays(month);
        const int employed = Employments::Of(month).DaysIn(month);
        if (employed < month.Days()) return employed - missed;
        return missed > 0 ? std::min(month.Days() - missed, 30.0) : 30;
    }

    // Stores the days in the employee's first line for normal days.
    void EnterDays(const TDataSet& SicilAy, const TDataSet& card, const TDataSet& Hesap, double days) const {
        if (days <= 0) return;
        const EmployeeMonth month = EmployeeMonth::OfRow(SicilAy);
        const QString code = Text(SicilAy, u"HESAPKODU");
        TXQuery line(nullptr), item(nullptr);
        if (!line.RecSQL(Sql(u"SELECT * FROM PUANTAJ WHERE %1 ORDER BY TIP, SIRA_NO",
                             LinesOfItems(month, code, u"D.SSK_GUN='N'"_s))))
            return;
        item.RecSQL(Sql(u"SELECT * FROM HESAPDET WHERE %1 AND HESAPKODU=%2 AND %3", month_.Condition(), code,
                        ItemKey::OfRow(line).Condition()));
        line.FieldByName(u"DEGER")->SetAsFloat(
            days * ValueOfDay(Letter(item, u"CARPAN"), Letter(SicilAy, u"UCRET_NEVI"), GetDailyHours(Hesap, company_)));
        CalculateLineAmount({line, item, card, SicilAy, Hesap, company_}, NotCalculated, ToBeCalculated);
        ExecuteSql(LineUpdate(month, ItemKey::OfRow(line), LineAmounts::OfRow(line).Assignments()));
    }

    // True when the earlier part paid the employee's days as a share of his agreed net wage, and not as a share of the
    // month's gross wage.
    static bool PaysShareOfNet(const TDataSet& SicilAy) {
        return HasNetWage(SicilAy) &&
               HasRow(
                   Sql(u"SELECT TIP FROM PUANTAJ WHERE TIP<3 AND DEGER<>0 AND ABS(TUTAR - "
                       "%1tutarhesapla(isyeri,sicilno,yil,ay,ayici,tip,sira_no,%2,%3,Deger,'H',%4,'H'))>0.05 AND %5",
                       Raw(GetDboPrefix()), NotCalculated, ToBeCalculated, AmountDecimals(),
                       LinesOfItems(EmployeeMonth::OfRow(SicilAy), Text(SicilAy, u"HESAPKODU"),
                                    Sql(u"D.SSK_GUN<>'H' AND D.CARPAN IN (%1)", QuotedLettersSql(WageMultipliers)))));
    }

    // The first part has already used the tax exemptions, so the month's gross wage would leave too little net for the
    // rest.
    void GrossUpRest() const {
        const TBordroGlobalQueries parameters(month_);
        run_.ForEachEmployee(
            Sql(u"SELECT * FROM SICILAY WHERE %1 AND NETTENGIT='E' ORDER BY SICILNO", month_.Condition()),
            [&](const TXQuery& row) {
                if (paidByShareOfNet_.contains(Text(row, u"SICILNO")))
                    GrossUpAllKYKLines(row, parameters.Parameters(),
                                       {.WriteWageNets = true, .SpreadOverAllLines = true});
            });
    }

    void StorePartNumber() const {
        const Raw flags(Sql(u"HESAPLANDI=%1, HESAPLANACAK=%2", fillsRemainingDays_ ? 1 : Count(company_, u"HESAPLANDI"),
                            fillsRemainingDays_ ? 1 : 0));
        ExecuteSql(Sql(u"UPDATE SIRKET SET %1, AYICI=1, KACAYICI=%2, CP_YEDEK1=%3 WHERE ISYERI=%4", flags, part_,
                       Count(company_, u"HESAPLANACAK") == 0 ? 'H' : 'E', month_.company));
        ExecuteSql(Sql(u"UPDATE SIRKETAY SET %1 WHERE %2", flags, month_.Part(part_).Condition()));
    }

    BatchRun& run_;
    const bool fillsRemainingDays_;
    const CompanyMonth month_;
    const TBordroGlobalQueries parameters_;
    const TXQuery& company_;
    const int part_;  // the number of the part that is being closed
    std::set<QString> paidByShareOfNet_;
};

// Reopening a part deletes the employee months of those who were hired after it was closed. Their cards stay, so the
// clerk is told whose month must be entered again.
void NoteLaterHires(BatchRun& run, const CompanyMonth& month, int last) {
    for (const TXQuery& row :
         Rows(Sql(u"SELECT SICILNO FROM SICILAY WHERE %1 AND SICILNO NOT IN (SELECT K.SICILNO FROM "
                  "SICILAY K WHERE %2) ORDER BY SICILNO",
                  month.Condition(), month.Part(last).Condition(u"K"))))
        run.Note(
            u"%1 sicil numaralı personel ay içi devirden sonra eklendiği için bu ayki ücreti ve puantajı "
            "silindi. Yeniden giriniz."_s.arg(Text(row, u"SICILNO")));
}

// A difference payroll may have been merged after the part was closed. It stays merged when the part is reopened, so
// the year's sums and the rounding keep its amounts. Only what closing the part had added is taken off them.
void KeepMergedDifferences(const CompanyMonth& month, int last) {
    const Raw taxDifference{IsVersionAtLeast502() ? u"P.TTAS_ISVR"_s : u"0"_s};  // before 5.0.2: savings fund's share
    for (const TXQuery& row : Rows(Sql(
             u"SELECT M.SICILNO, M.GV_MAT - P.TGV_MAT_HES GV_MAT, M.GV_KUM - P.TGV_TUT + %5 GV_KUM, M.BRUT_KUM - "
             "P.TBRUT BRUT_KUM, M.KALANIND - P.TVI_MAT KALANIND, M.YUVARLAMAFARKI - P.TYUV_BORCU + "
             "COALESCE(L.YUVARLAMAFARKI, 0) YUVARLAMAFARKI FROM SICILAY M, SICILAY L, PUAN P WHERE %1 AND %2 AND %3 "
             "AND P.SICILNO = M.SICILNO AND "
             "L.SICILNO = M.SICILNO AND M.SICILNO IN (SELECT SICILNO FROM FPUAN WHERE YEDEK16 = %4)",
             month.Condition(u"M"), month.Part(last).Condition(u"L"), month.Part(last).Condition(u"P"), month.Number(),
             taxDifference))) {
        QStringList sums;
        for (const QStringView column : {u"GV_MAT", u"GV_KUM", u"BRUT_KUM", u"KALANIND", u"YUVARLAMAFARKI"})
            sums.append(Sql(u"%1=ROUND(%2, 8)", Raw(column.toString()), Amount(row, column)));
        ExecuteSql(Sql(u"UPDATE SICILAY SET %1 WHERE %2", Raw(sums.join(u',')),
                       month.Part(last).Employee(Text(row, u"SICILNO")).Condition()));
    }
}

// The rows are moved by way of a spare part number, so that no item is ever without its wage code and no line without
// its employee month. A server may enforce both.
void RestorePart(const BatchRun& run, const CompanyMonth& month, int last) {
    const int spare = last + 1;
    const auto remove = [&](QStringView table, int period) {
        return Sql(u"DELETE FROM %1 WHERE %2", Raw(table.toString()), month.Part(period).Condition());
    };
    const auto move = [&](QStringView table, int from, int to) {
        return Sql(u"UPDATE %1 SET AYICI = %2 WHERE %3", Raw(table.toString()), to, month.Part(from).Condition());
    };
    const std::pair<QStringView, QString> steps[] = {
        {u"PUAN SİLME.", remove(u"PUAN", 0)},
        {u"HESAPDET VE PUANTAJ SİLME.", remove(u"HESAPDET", 0)},
        {u"SICILGECMIS SİLME.",
         Sql(u"DELETE FROM TBLSICILGECMIS WHERE %1 AND AYICI <> 0", month.ConditionOfAllParts())},
        {u"HESAP TEMP INSERT.", AyIciKopyaSQL(u"HESAP"_s, month, last, spare)},
        {u"SICILAY KAYIT.", AyIciKopyaSQL(u"SICILAY"_s, month, last, spare)},
        {u"SICILGECMIS TEMP GÜNCELLEME.", move(u"TBLSICILGECMIS", 0, spare)},
        {u"HESAPDET TEMP GÜNCELLEME.", move(u"TBLHESAPDET", last, spare)},
        {u"PUANTAJ TEMP GÜNCELLEME.", move(u"TBLPUANTAJ", last, spare)},
        {u"PUAN TEMP GÜNCELLEME.", move(u"TBLPUAN", last, spare)},
        {u"SICILAY SİLME.", remove(u"SICILAY", 0)},
        {u"SICILAY SİLME.", remove(u"SICILAY", last)},
        {u"HESAP SİLME.", remove(u"HESAP", 0)},
        {u"HESAP GÜNCELLEME.", move(u"TBLHESAP", last, 0)},
        {u"SICILAY KAYIT.", AyIciKopyaSQL(u"SICILAY"_s, month, spare, 0)},
        {u"PUANTAJ GÜNCELLEME.", move(u"TBLPUANTAJ", spare, 0)},
        {u"PUAN GÜNCELLEME.", move(u"TBLPUAN", spare, 0)},
        {u"SICILAY SİLME.", remove(u"SICILAY", spare)},
        {u"HESAPDET GÜNCELLEME.", move(u"TBLHESAPDET", spare, 0)},
        {u"SICILGECMIS GÜNCELLEME.", move(u"TBLSICILGECMIS", spare, 0)},
        {u"HESAP TEMP SİLME.", remove(u"HESAP", spare)},
        {u"SIRKETAY SİLME.", remove(u"SIRKETAY", last)}};
    for (const auto& [step, statement] : steps) {
        run.Show(WorkingText + step.toString());
        ExecuteSql(statement);
    }
}

}  // namespace

void ClosePartOfMonth(BatchRun& run, RestOfMonth rest) {
    run.Together([&] { PartClosing(run, rest).Run(); });
}

void ReopenLastPart(BatchRun& run) {
    run.Together([&] {
        const CompanyMonth month = CompanyMonth::Current(CurrentCompany());
        TXQuery company(nullptr);
        company.RecSQL(Sql(u"SELECT KACAYICI, CP_YEDEK1 FROM SIRKET WHERE ISYERI=%1", month.company));
        const int last = Count(company, u"KACAYICI");
        // Another clerk may already have reopened the last part. Without a closed part, the next steps would delete the
        // month.
        if (last <= 0) RaiseWarning(NoClosedPartText.toString());
        NoteLaterHires(run, month, last);
        KeepMergedDifferences(month, last);
        RestorePart(run, month, last);
        ExecuteSql(Sql(u"UPDATE SIRKET SET KACAYICI=%1%2, HESAPLANACAK=%3 WHERE ISYERI=%4", last - 1,
                       Raw(last == 1 ? u", AYICI=0"_s : QString()), Text(company, u"CP_YEDEK1") == u"H" ? 0 : 1,
                       month.company));
        MarkDifferencesWithOtherTax(month);
    });
}
