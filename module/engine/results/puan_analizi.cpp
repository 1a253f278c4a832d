/*
 * Recalculates payroll months and stores their totals, writes the ceiling excess that difference
 * payrolls carry onward, and spreads payroll lines over the columns of an analysis table. For the
 * totals, PuanAnaliziOlustur checks the rights, opens one transaction and lets a TotalsRun visit
 * the companies; each one's old rows are deleted, then its employees are calculated and inserted
 * one by one. Failures are collected instead of stopping the run, and the transaction is committed
 * only if there are none. StoreExcessOfDifferences reads its sums back from FPUAN, so it must
 * follow the insert. KykmAnaliziOlustur is a separate path that opens no transaction itself.
 */
#include "module/engine/results/puan_analizi.h"

#include "framework/data/conn_transactions.h"
#include "framework/data/sql.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/sql_dialect.h"
#include "framework/foundation/thread_session.h"
#include "module/common/employments.h"
#include "module/common/payroll_settings.h"
#include "module/engine/calculation/calculate_brut2net.h"
#include "module/engine/incentives/k5510m80.h"
#include "module/engine/lines/difference_payroll.h"
#include "module/engine/results/month_results.h"
#include "module/engine/results/puan_r.h"

namespace {

constexpr int CommonTexts = 300;
constexpr int BeforeSkippedCompany = 64;
constexpr int AfterSkippedCompany = 65;
constexpr qsizetype MaxListedFailures = 20;
// The analysis writes columns KYKM_1_DEGER to KYKM_80_DEGER, so an item beyond the 80th has no
// place.
constexpr size_t AnalysisColumnCount = 80;

QString WhereCompanySql(const QString& Isyeri) {
    return Isyeri.isEmpty() ? QString() : Sql(u" WHERE ISYERI = %1", Isyeri);
}

// Sets the key fields alone, which is what the delete gets. An insert needs the reference month,
// the amounts and the month of writing as well.
TK5510M80 Article80RuleOf(const EmployeeMonth& month) {
    TK5510M80 rule;
    rule.Isyeri = month.company;
    rule.SicilNo = month.employee;
    rule.Yil = month.year;
    rule.Ay = month.month;
    return rule;
}

// The other company in which the employee began to work in the two months after `reference`, or else his own.
QString SonrakiIsyeriniBul(const EmployeeMonth& month, YearMonth reference) {
    // For a reference month of March, an entry from 1 April to 31 May counts, provided that the
    // employment had not ended before 1 March. Without such a row the result is the employee's own
    // company, which the caller takes as "did not move".
    return ReadText(
               TXQuery::SQLWithNoLock(
                   Sql(u"SELECT ISYERI FROM TBLGIRCIK WHERE SICILNO = %1 AND GIRISTAR BETWEEN %2 AND %3 AND "
                       "%4 AND ISYERI <> %5",
                       month.employee, SqlDate(reference.Shifted(1).FirstDay()),
                       SqlDate(reference.Shifted(2).LastDay()), HasNotLeftBefore(reference.FirstDay()), month.company)))
        .value_or(month.company);
}

// State of one run over the companies. The two lists outlive the single company, because together
// they decide at the end whether anything is committed.
struct TotalsRun {
    bool Fark;
    YearMonth month;
    BatchRun::Progress show;
    bool SarkanYaz;
    QStringList withoutParameters = {};
    QStringList failed = {};

    void Company(const CompanyMonth& current) {
        const CompanyMonth analysed{month, current.company};
        // The company's current month is another one, so its stored totals of this month must stay.
        if (!Fark && analysed != current)
            return show(GetTextById(BeforeSkippedCompany, CommonTexts) + current.company +
                        GetTextById(AfterSkippedCompany, CommonTexts));
        // These totals are merged into the tax bases. They must stay, because the next merge subtracts them there.
        if (Fark && !SarkanYaz && IsDifferenceMerged(analysed)) return;
        const InCompany visit(current.company);
        const MonthResults results(analysed, Fark);
        const PayrollParameters P = results.Parameters();
        // Tested before the delete. The company is named in the failure text, and that alone keeps
        // the whole run from being committed.
        if (P.Glob->IsEmpty() || P.Gelir->IsEmpty() || P.Ozgelir->IsEmpty())
            return withoutParameters.append(current.company);

        // Old rows go first, so that a repeated run does not double them and employees who are no
        // longer in SICILAY disappear from the totals.
        ExecuteSql(Sql(u"DELETE FROM %1 WHERE %2", Raw(Fark ? u"FPUAN"_s : u"PUAN"_s), analysed.Condition()));
        TXQuery employees(nullptr);
        employees.RecSQL(
            Sql(u"SELECT ISYERI, SICILNO, YIL, AY FROM SICILAY WHERE %1 ORDER BY SICILNO", analysed.Condition()));
        const UnchangedPayroll unchanged(employees);  // totals do change, but each only after it was read
        for (const TXQuery& row : Rows(employees)) {
            const EmployeeMonth employee = analysed.Employee(Text(row, u"SICILNO"));
            // Declared outside the try block because the handler below still needs the text of the
            // step that failed.
            QString step;
            try {
                StoreTotalsOfEmployee(employee, row, P, step);
                show(step + u" OLUŞTURULDU."_s);
            } catch (const EAbort&) {
                // An abort must end the whole run. Handled as an ordinary exception, it would be
                // listed as one employee's failure and the loop would go on.
                throw;
            } catch (const Exception& error) {
                // The loop continues with the next employee, so the user learns of the other
                // failures in the same run, although nothing will be committed any more.
                show(step + u" OLUŞTURULAMADI !..."_s);
                failed.append(employee.company + u'/' + employee.employee + u": "_s + error.Message());
            }
        }
    }

    void StoreTotalsOfEmployee(const EmployeeMonth& employee, const TDataSet& row, const PayrollParameters& P,
                               QString& step) const {
        const Brut2NetRequest request{
            .SicilNo = employee.employee, .Fark = Fark, .FarkYil = month.year, .FarkAy = month.month};
        puantaj_record Pj;
        CalculateBrut2Net(Pj, P, request);
        // Each employee needs a fresh record, since PuantajBilgileriHazirla adds to fields of the
        // record it is given.
        PuanR Puan;
        PuantajBilgileriHazirla(Puan, row, Pj, 0, [&](const QString& text) { step = text; });
        // With Execute false the call only returns the statement and checks no right.
        // PuanAnaliziOlustur has checked the rights once for the run.
        ExecuteSql(PuanKaydiEkle(Puan, false, Fark));
        // Runs after the insert, because it sums the rows of FPUAN. The carried rows are stamped
        // with the company's current month, not with the month being analysed.
        if (Fark && SarkanYaz)
            StoreExcessOfDifferences(employee, CompanyMonth::Current(*P.Sirket), employee.ConditionOfAllParts());
    }

    // Empty when all went well.
    QString Failures() const {
        QStringList lines;
        if (!withoutParameters.isEmpty())
            lines << u"PerGenel,Glob,Ayortasi,Gelir,Ozgelir,Vergiiade tablolarında aşağıdaki şirketler için kayıt "
                     "olduğundan emin olunuz."_s
                  << withoutParameters;
        lines << failed.mid(0, MaxListedFailures);
        // With 23 failed employees, 20 are listed and the last line reports 3 more. Companies
        // without parameters are not limited.
        if (failed.size() > MaxListedFailures)
            lines << u"... ve %1 personel daha."_s.arg(failed.size() - MaxListedFailures);
        return lines.join(u"\r\n");
    }
};

struct Item {
    ItemKey key;
    QString column;

    // D and N select their own columns; any other letter falls back to TUTAR.
    Raw SummedColumn() const { return {column == u"D" ? u"DEGER"_s : column == u"N" ? u"NETI"_s : u"TUTAR"_s}; }
    QString Caption() const { return u"....%1....%2...."_s.arg(key.kind).arg(key.number) + column; }
};

// Rebuilds one company's rows: deletes them, inserts an empty row for each employee month, then
// fills the columns with correlated subqueries.
void FillAnalysis(const std::vector<Item>& items, const KykmAnalysis& kind, const CompanyMonth& month,
                  const BatchRun::Progress& show) {
    // The order decides when several flags are set: Kumule wins over Fark, and Fark over TumAyIci.
    // The source of the lines depends on Fark alone.
    const Raw table{kind.Kumule     ? u"KUMULE_KYKM_ANALIZ"_s
                    : kind.Fark     ? u"FKYKM_ANALIZ"_s
                    : kind.TumAyIci ? u"TKYKM_ANALIZ"_s
                                    : u"KYKM_ANALIZ"_s};
    const Raw differences{u"FPUANTAJ"_s};
    const Raw source = kind.Fark ? differences : Raw{u"PUANTAJ"_s};
    const Raw ofPeriod =
        kind.Kumule ? Raw(Sql(u"ISYERI = %1 AND YIL = %2", month.company, month.year)) : month.ConditionOfAllParts();
    // Used inside subqueries: the bare names belong to the inner table, the qualified ones to the
    // analysis row being updated.
    const Raw ofRow{Sql(u"ISYERI = %1.ISYERI AND SICILNO = %1.SICILNO AND YIL = %1.YIL AND AY = %1.AY", table)};
    // Unless parts are to be added up, only the lines with AYICI 0 count.
    const Raw ofPart{kind.Kumule || kind.TumAyIci ? QString() : u" AND AYICI = 0"_s};
    const auto sumIn = [&](const Raw& lines, const Item& item) {
        // SUM over no lines yields NULL. It is replaced by 0, so that the column gets a number and
        // a later addition to it does not turn NULL.
        return Raw(Sql(u"(SELECT %1(SUM(%2), 0) FROM %3 WHERE %4%5 AND %6)", Raw(GetIsNullFunc()), item.SummedColumn(),
                       lines, ofRow, ofPart, item.key.Condition()));
    };

    TXQuery query(nullptr);
    query.SetLog(false);
    const auto update = [&](const QString& values, const Raw& lines) {
        // The condition already ties the employee number, so IN works as an existence test: rows
        // of employees without such lines are left untouched.
        query.Execute(Sql(u"UPDATE %1 SET %2 WHERE %3 AND SICILNO IN (SELECT SICILNO FROM %4 WHERE %5)", table,
                          Raw(values), ofPeriod, lines, ofRow));
    };
    query.Execute(Sql(u"DELETE FROM %1 WHERE %2", table, ofPeriod));
    show(u"KYKM_ANALIZ KAYIT"_s);
    // DISTINCT leaves one row when SICILAY has several for the same employee month.
    query.Execute(
        Sql(u"INSERT INTO %1 (ISYERI, SICILNO, YIL, AY) SELECT DISTINCT ISYERI, SICILNO, YIL, AY FROM "
            "SICILAY WHERE %2",
            table, ofPeriod));
    // Without items the SET list would be empty and the statement invalid. The inserted rows stay.
    if (items.empty()) return;

    QStringList values;
    for (const Item& item : items) {
        show(u"KYKM_ANALIZ UPDATE"_s + item.Caption());
        // The position in the list gives the column: the first item fills KYKM_1_DEGER. All
        // columns are set by a single UPDATE.
        values.append(Sql(u"KYKM_%1_DEGER = %2", values.size() + 1, sumIn(source, item)));
    }
    update(values.join(u','), source);
    if (!kind.Kumule) return;

    // Second pass for the cumulative table, after the first has set the base values. An amount of
    // 100 in PUANTAJ with 20 in FPUANTAJ becomes 120. Only T items are added to, but the index
    // still counts all items, so the column numbers match the first pass.
    for (size_t i = 0; i < items.size(); ++i) {
        show(u"KYKM_ANALIZ FARK UPDATE"_s + items[i].Caption());
        if (items[i].column == u"T")
            update(Sql(u"KYKM_%1_DEGER = KYKM_%1_DEGER + %2", i + 1, sumIn(differences, items[i])), differences);
    }
}

// Lets the callers report progress without testing for an empty callback each time.
BatchRun::Progress OrSilent(const BatchRun::Progress& status) {
    return status ? status : [](const QString&) {};
}

}  // namespace

bool PuanAnaliziOlustur(const QString& Isyeri, bool Fark, YearMonth month, const BatchRun::Progress& status,
                        bool SarkanYaz) {
    // Old rows are deleted and new ones inserted, so both rights are required, before anything is
    // changed. For all companies, the check is made once, in the current one.
    for (const ChangeKind kind : {ChangeKind::Delete, ChangeKind::Insert}) {
        const InCompany visit(Isyeri.isEmpty() ? CurrentCompany() : Isyeri);
        if (!CheckProgramRight(Session().Zelvar_Modul(), Session().Zelvar_Program(), kind, true, month.year,
                               month.month))
            Abort();
    }

    TotalsRun run{Fark, month, OrSilent(status), SarkanYaz};
    {
        Rows companies(
            TXQuery::SQLWithNoLock(u"SELECT ISYERI, SIMDIKIYIL, SIMDIKIAY FROM PERGENEL"_s + WhereCompanySql(Isyeri)));
        // The enclosing block ends before the message box opens, so the transaction does not stay
        // open while the user reads.
        ConnTransaction transaction;
        for (const TXQuery& company : companies) run.Company(CompanyMonth::Current(company));
        // Part of the same transaction, so a failed run leaves the previous FARKYIL and FARKAY in
        // place.
        if (Fark)
            ExecuteSql(Sql(u"UPDATE KODPRM SET FARKYIL = %1, FARKAY = %2 WHERE %3", month.year, month.month,
                           Raw(BuildWorkplaceFilter())));
        // Companies that were skipped are not failures and do not prevent the commit.
        if (run.Failures().isEmpty()) {
            transaction.Commit();
            return true;
        }
    }
    ShowMessageBox(u"Analiz tamamlanamadı!\r\n"_s + run.Failures(), InformationMessage);
    return false;
}

QString FarkSarkanSatirlariSil(const EmployeeMonth& month) {
    return Article80RuleOf(month).DoGetSQLDeleteFarkSarkanFromTable() + u"\r\n"_s;
}

QString FarkSarkanSatiriEkle(const EmployeeMonth& month, const CarriedAmount& carried, YearMonth written) {
    TK5510M80 rule = Article80RuleOf(month);
    rule.ReferansYil = carried.reference.year;
    rule.ReferansAy = carried.reference.month;
    rule.Tutar = carried.amount;
    rule.NetTutar = carried.net;
    rule.ArgeTutar = carried.research;
    rule.SimdikiYil = written.year;
    rule.SimdikiAy = written.month;
    // A plain insert relies on the caller having deleted the month's rows, as
    // StoreExcessOfDifferences does under the same setting.
    if (!GetSetting_FARKISLEMISICILNOKONTROL()) return rule.DoGetSQLInsertFarkSarkanIntoTable() + u"\r\n"_s;

    // The month's rows were not deleted before, since other companies write into it, too. So each row replaces that of
    // an earlier run.
    const auto replacing = [&rule] {
        // The reference month is appended to the delete statement, which therefore has to end in
        // its condition, without a semicolon.
        return Sql(u"%1 AND REFYIL = %2 AND REFAY = %3;\r\n%4\r\n", Raw(rule.DoGetSQLDeleteFarkSarkanFromTable()),
                   rule.ReferansYil, rule.ReferansAy, Raw(rule.DoGetSQLInsertFarkSarkanIntoTable()));
    };
    // Must be built before Isyeri changes, because the lambda reads `rule` by reference.
    const QString own = replacing();
    rule.Isyeri = SonrakiIsyeriniBul(month, carried.reference);
    return rule.Isyeri == month.company ? own : own + replacing();
}

void StoreExcessOfDifferences(const EmployeeMonth& month, YearMonth written, const Raw& ofTotals) {
    if (!GetSetting_FARKISLEMISICILNOKONTROL()) ExecuteSql(FarkSarkanSatirlariSil(month));
    TXQuery sums(nullptr);
    // Nine columns in three groups: this month, one month back, two months back, each with amount,
    // net and research share. The minus signs mark what was used from earlier months.
    sums.RecSQL(
        Sql(u"SELECT SUM(TK5510M80_SARKAN), SUM(TK5510M80_NET_SARKAN), SUM(TK5510M80_ARGE_SARKAN), "
            "-SUM(TSSK_BIRAYONCEDEN_SARF), -SUM(TSSK_BIRAYONCEDEN_NET_SARF), -SUM(TSSK_ARGE_BIRAYONCEDEN_SARF), "
            "-SUM(TSSK_IKIAYONCEDEN_SARF), -SUM(TSSK_IKIAYONCEDEN_NET_SARF), -SUM(TSSK_ARGE_IKIAYONCEDEN_SARF) FROM "
            "FPUAN WHERE %1",
            ofTotals));
    // For May, the step with monthsBack 2 reads columns 6 to 8 and refers to March. The amount
    // alone decides whether a row is written.
    for (int monthsBack = 0; monthsBack < 3; ++monthsBack) {
        const auto sum = [&](int column) { return sums.Field(3 * monthsBack + column)->AsFloat(); };
        if (const CarriedAmount carried{month.Shifted(-monthsBack), sum(0), sum(1), sum(2)}; carried.amount != 0)
            ExecuteSql(FarkSarkanSatiriEkle(month, carried, written));
    }
}

void KykmAnaliziOlustur(TXQuery& Kykm, const KykmAnalysis& kind, YearMonth month, const QString& Isyeri,
                        const BatchRun::Progress& status) {
    std::vector<Item> items;
    Kykm.First();
    for (const TXQuery& item : Rows(Kykm)) {
        if (items.size() == AnalysisColumnCount) break;
        items.push_back({ItemKey::OfRow(item), Text(item, u"D_T")});
    }
    for (const TXQuery& company :
         Rows(u"SELECT ISYERI, SIMDIKIYIL, SIMDIKIAY FROM SIRKET"_s + WhereCompanySql(Isyeri))) {
        const CompanyMonth current = CompanyMonth::Current(company);
        // A difference analysis ignores the company's current month. Otherwise a company now in
        // May 2024 takes part for March 2024 only if cumulative, and not at all for 2023.
        if (kind.Fark || (current.year == month.year && (kind.Kumule || current.month == month.month)))
            FillAnalysis(items, kind, {month, current.company}, OrSilent(status));
    }
}
