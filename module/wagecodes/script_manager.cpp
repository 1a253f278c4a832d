/*
 * Runs the formulas that payroll items carry and writes their results into payroll lines. The base
 * class goes from employee to item to the item's line, while its two subclasses choose the items
 * and the line table, load what the formulas see and act before or after a formula. The steps
 * share the current rows of the employee, item and line queries, so the helpers that build
 * conditions work only while these rows are in place. Company and period must be set before a run
 * over many employees. Two of the facade's functions return a single result and write no line.
 */
#include "module/wagecodes/script_manager.h"

#include "framework/data/conn_transactions.h"
#include "framework/foundation/amounts.h"
#include "framework/foundation/sql_dialect.h"
#include "framework/foundation/sql_text.h"
#include "module/engine/calculation/brut2net_loader.h"
#include "module/engine/calculation/calculate_brut2net.h"
#include "module/engine/lines/difference_payroll.h"
#include "module/engine/lines/item_lines.h"
#include "module/engine/lines/line_amounts.h"
#include "module/engine/results/month_results.h"
#include "module/common/employments.h"
#include "module/common/months.h"
#include "module/common/payroll_numbers.h"
#include "module/common/payroll_settings.h"
#include "module/common/unchanged_payroll.h"
#include "module/shell/mir_gform_dm.h"
#include "platform/runtime/string_list.h"

namespace {

constexpr int EmployeesPerTransaction = 250;  // few enough that other clerks don't wait long

// The lambda runs while static variables are initialized and registers the amount function without
// a call from elsewhere. The variable only holds its result.
const bool registered = [] {
    RegisterAmountScript(TScriptFacade::DoExecuteTutarScript);
    return true;
}();

PayrollParameters Parameters() { return PayrollDataModule().GetGlobalQueries().Parameters(); }

// The employee's month as it is stored now.
FormulaMonth LoadMonth(const TBordroGlobalQueries& queries, const QString& SicilNo) {
    const YearMonth current = CompanyMonth::Current(queries.xqPerGenel());
    // Sirket points into the given queries, so they must live as long as the month is used.
    FormulaMonth month{.SicilNo = SicilNo, .Yil = current.year, .Ay = current.month, .Sirket = &queries.xqPerGenel()};
    LoadBrut2NetInputs(month.Inputs, queries.xqPerGenel(), {.SicilNo = SicilNo});
    return month;
}

// Finds the item's line by type and number. If there is none, the inputs stay as they are. Empty
// amounts take the item out of the month.
void SetAmounts(FormulaMonth& month, const TDataSet& HesapDet, const LineAmounts& amounts) {
    for (Brut2NetTraR& line : month.Inputs.lines) {
        if (ItemKey{line.tip, line.sira_no} != ItemKey::OfRow(HesapDet)) continue;
        line.tutar = amounts.tutar;
        line.PNeti = amounts.neti;
    }
}

// Calculates the month without the item's own amount: otherwise an item that pays a share of the net pay would grow
// with each run.
void CalculateWithoutItem(FormulaMonth& month, const TBordroGlobalQueries& queries, const TDataSet& HesapDet) {
    if (month.Inputs.lines.empty()) return;
    SetAmounts(month, HesapDet, {});
    // The inputs in memory are handed over because only there the item's amounts have been
    // cleared.
    CalculateBrut2Net(month.Pj, queries.Parameters(), {.SicilNo = month.SicilNo, .Inputs = &month.Inputs});
}

// While a run works in another company, the data module stays in its own, so the other company's parameters are read
// here.
template <class Formula>
double RunFormula(const TDataSet& XqHesapDet, const QString& SicilNo) {
    const TBordroGlobalQueries* queries = &PayrollDataModule().GetGlobalQueries();
    // Owns the other company's parameters during the call. It is declared before the month, which
    // keeps a pointer into it, and so is destroyed after it.
    std::optional<TBordroGlobalQueries> otherCompanyQueries;
    if (Text(queries->xqPerGenel(), u"ISYERI") != CurrentCompany())
        queries = &otherCompanyQueries.emplace(CompanyMonth::Current(CurrentCompany()));
    FormulaMonth month = LoadMonth(*queries, SicilNo);
    CalculateWithoutItem(month, *queries, XqHesapDet);
    return Formula(XqHesapDet, month).DoGetScriptValue();
}

// Waiting for the disk after each line would take ten times as long as the formulas, so several employees are written
// in one transaction. When a formula fails, the lines before it stay written.
void WriteTogether(const std::function<void()>& work) {
    ConnTransaction transaction;
    try {
        work();
    } catch (const EDatabaseError&) {
        throw;  // it isn't known which lines the database has kept
    } catch (const Exception&) {
        // Handlers are tried in order, so database errors don't get here. The commit keeps the
        // lines that were posted before the failed formula.
        transaction.Commit();
        throw;
    }
    transaction.Commit();
}

// Begins with AND, so it can only follow another condition. The prefix includes its dot:
// "SICILAY.", 2023, 1 and 0 give " AND SICILAY.YIL = 2023 AND SICILAY.AY = 1 AND SICILAY.AYICI =
// 0".
QString OfPeriod(const QString& prefix, int year, int month, int part) {
    return Sql(u" AND %1YIL = %2 AND %1AY = %3 AND %1AYICI = %4", Raw(prefix), year, month, part);
}

}  // namespace

// --- Running the formulas, one employee after the other ---

QString TScriptManager::SicilNo() const { return Text(*FCachedXqSicilAy, u"SICILNO"); }

// Takes the employee from the current row of the employee query, but company and period from the
// fields. The two must belong together.
QString TScriptManager::OfEmployeeMonth(const QString& prefix) const {
    return Sql(u"%1ISYERI = %2 AND %1SICILNO = %3%4", Raw(prefix), FIsyeri, SicilNo(),
               Raw(OfPeriod(prefix, FYil, FAy, FAyIci)));
}

QString TScriptManager::OfLine() const {
    return Sql(u"%1 AND %2", Raw(OfEmployeeMonth()), ItemKey::OfRow(FXqHesapDet).Condition());
}

// Changes only the open row. ExecuteHesapDetLines posts it once the steps around the formula are
// done.
void TScriptManager::SetInLine(QStringView column, double value) { FXqPuantaj.FieldByName(column)->SetAsFloat(value); }
bool TScriptManager::IsNetItem() const { return Count(FXqHesapDet, u"IYEDEK2") == 1; }

void TScriptManager::PreparePuantajQuery() {
    FXqPuantaj.TableName = GetPuantajTableName();
    // Cleared first, so that a second run of the same manager doesn't append the key columns
    // again.
    FXqPuantaj.MasterFields()->Clear();
    FXqPuantaj.MasterFields()->Append(
        {u"ISYERI"_s, u"SICILNO"_s, u"YIL"_s, u"AY"_s, u"AYICI"_s, u"TIP"_s, u"SIRA_NO"_s});
    FXqPuantaj.AfterUpdateOpr = auNone;  // the line isn't needed after it is stored
}

bool TScriptManager::OpenSicilAyQuery() {
    QString text =
        Sql(u"SELECT SICILAY.* FROM SICILAY INNER JOIN SICIL ON (SICIL.ISYERI = SICILAY.ISYERI AND SICIL.SICILNO = "
            "SICILAY.SICILNO) WHERE SICILAY.ISYERI = %1%2 AND %3",
            FIsyeri, Raw(OfPeriod({}, FYil, FAy, FAyIci)), WorksIn(u"SICILAY"_s, {FYil, FAy}));
    // A blank bound adds no condition. Both bounds are inclusive, so the same code in both selects
    // just that code.
    if (!FBaslangicHesapKodu.trimmed().isEmpty()) text += Sql(u" AND SICILAY.HESAPKODU >= %1", FBaslangicHesapKodu);
    if (!FBitisHesapKodu.trimmed().isEmpty()) text += Sql(u" AND SICILAY.HESAPKODU <= %1", FBitisHesapKodu);
    return FXqSicilAy.RecSQL(text + u" ORDER BY SICILAY.SICILNO"_s);
}

void TScriptManager::DoExecuteForAllSicils(TXQuery* XqSicilAy) {
    // Kept for the whole run, so that UnchangedPayroll::Once in OpenItemsWithFormulas needn't
    // repeat its check for each employee.
    const UnchangedPayroll unchanged;
    PreparePuantajQuery();
    if (!XqSicilAy) OpenSicilAyQuery();
    FCachedXqSicilAy = XqSicilAy ? XqSicilAy : &FXqSicilAy;
    TXQuery& employees = *FCachedXqSicilAy;
    // Each pass is one transaction: 600 employees are written in three, of 250, 250 and 100. The
    // inner loop moves the query on, and both loops test for its end.
    for (employees.First(); !employees.Eof();)
        WriteTogether([&] {
            for (int done = 0; done < EmployeesPerTransaction && !employees.Eof(); ++done, employees.Next())
                ExecuteSicil();
        });
}

// Company and period come from the row and replace what the fields held. The wage code bounds play
// no part, and the query isn't moved.
void TScriptManager::DoExecuteForOneSicil(TXQuery& XqSicilAy) {
    FIsyeri = Text(XqSicilAy, u"ISYERI");
    FYil = Count(XqSicilAy, u"YIL");
    FAy = Count(XqSicilAy, u"AY");
    FAyIci = Count(XqSicilAy, u"AYICI");
    FCachedXqSicilAy = &XqSicilAy;
    PreparePuantajQuery();
    WriteTogether([this] { ExecuteSicil(); });
}

void TScriptManager::ExecuteSicil() {
    // Leaves before the inputs are loaded, which spares employees without formulas that work.
    if (!OpenHesapDetQuery()) return;
    LoadSicilInputs();
    // A round that changes no amount ends the loop. Otherwise there are as many rounds as items,
    // enough for the longest chain: if item 1 uses 2 and 2 uses 3, the first round settles 3, the
    // second 2 and the third 1. Formulas that use each other in a circle stop there too.
    for (int rounds = FormulasUseEachOther() ? FXqHesapDet.RecordCount() : 1; rounds > 0 && ExecuteHesapDetLines();
         --rounds) {
    }
}

// Returns whether a line has changed.
bool TScriptManager::ExecuteHesapDetLines() {
    bool hasChanged = false;
    for (FXqHesapDet.First(); !FXqHesapDet.Eof(); FXqHesapDet.Next()) {
        if (!FXqPuantaj.RecSQL(
                Sql(u"SELECT * FROM %1 WHERE %2 AND %3", Raw(GetPuantajTableName()), Raw(OfLine()), OwedCondition())))
            continue;
        // Read before the formula runs, because its result overwrites the same open row.
        const LineAmounts before = LineAmounts::OfRow(FXqPuantaj);
        // The amount formula takes precedence: an item with X in both columns doesn't run its
        // value formula.
        if (Text(FXqHesapDet, u"CARPAN") == u"X")
            RunTutarScript();
        else if (Text(FXqHesapDet, u"GUNHES") == u"X")
            RunDegerScript();
        hasChanged |= before != LineAmounts::OfRow(FXqPuantaj);
        FXqPuantaj.Post();
    }
    return hasChanged;
}

// The order matters: the hook before may recalculate the month that the formula reads, and the
// hook after reads the amount from the line.
void TScriptManager::RunTutarScript() {
    BeforeTutarScript();
    const int onlyMonth = Count(FXqHesapDet, u"YARDIMAYI");
    // 0 means due in every month. With 2, the item is due in February, and in January its formula
    // isn't run and the line gets 0.
    const bool isDue = onlyMonth == 0 || onlyMonth == FAy;
    const double amount = isDue ? RoundAmount(TTutarScriptHesap(FXqHesapDet, FMonth).DoGetScriptValue()) : 0;
    SetInLine(u"TUTAR", amount);
    if (IsNetItem()) SetInLine(u"NETI", amount);
    AfterTutarScript();
}

// The value is stored without rounding. Only the difference payroll gets here, since the normal
// one selects just items with the multiplier X.
void TScriptManager::RunDegerScript() {
    SetInLine(u"DEGER", TDegerScriptHesap(FXqHesapDet, FMonth).DoGetScriptValue());
    AfterDegerScript();
}

// The lines are those of the run's period, the definitions those of the given one. The condition
// is used in two queries, the first of which reads only HESAPDET, so it may name no column of
// another joined table.
bool TScriptManager::OpenItemsWithFormulas(int definitionYear, int definitionMonth, int definitionPart,
                                           const QString& condition, const QString& code) {
    const Raw definitions{OfPeriod(u"HESAPDET."_s, definitionYear, definitionMonth, definitionPart)};
    // Most companies have no formulas, so a run over their employees checks this only once.
    const QString formulas =
        Sql(u"SELECT TIP FROM HESAPDET WHERE HESAPDET.ISYERI = %1%2 AND (%3)", FIsyeri, definitions, Raw(condition));
    // The check names no employee, so its text is the same for the whole run. It can find formulas
    // of wage codes that this employee doesn't have; the query below decides that.
    if (!UnchangedPayroll::Once(formulas, [&] { return HasRow(formulas); })) return false;
    // The order by type and number is the order in which the formulas run, so a formula sees fresh
    // results of the items before it already in the first round.
    return FXqHesapDet.RecSQL(
        Sql(u"SELECT HESAPDET.TIP, HESAPDET.SIRA_NO, HESAPDET.TUTARSCRIPT, HESAPDET.GUNSCRIPT, HESAPDET.CARPAN, "
            "HESAPDET.GUNHES, HESAPDET.IYEDEK2, HESAPDET.YARDIMAYI FROM PUANTAJ, HESAPDET, SICILAY, KYKM_AD WHERE %1 "
            "AND SICILAY.ISYERI = "
            "PUANTAJ.ISYERI AND SICILAY.SICILNO = PUANTAJ.SICILNO AND SICILAY.YIL = PUANTAJ.YIL AND SICILAY.AY = "
            "PUANTAJ.AY AND SICILAY.AYICI = PUANTAJ.AYICI AND HESAPDET.ISYERI = SICILAY.ISYERI AND HESAPDET.HESAPKODU "
            "= %4%2 AND HESAPDET.TIP = PUANTAJ.TIP AND HESAPDET.SIRA_NO = PUANTAJ.SIRA_NO AND "
            "KYKM_AD.TIP = PUANTAJ.TIP AND KYKM_AD.SIRA_NO = PUANTAJ.SIRA_NO AND HESAPDET.TIP IN (1, 2, 3) AND (%3) "
            "ORDER BY HESAPDET.TIP, HESAPDET.SIRA_NO",
            Raw(OfEmployeeMonth(u"PUANTAJ."_s)), definitions, Raw(condition), Raw(code)));
}

// --- The normal payroll ---

bool TNormalScriptManager::OpenHesapDetQuery() {
    return OpenItemsWithFormulas(FYil, FAy, FAyIci, u"HESAPDET.CARPAN = 'X'"_s);
}

// Uses parameters of the run's own month: a month transfer runs the formulas for the new month while the data module is
// still in the old one.
void TNormalScriptManager::LoadSicilInputs() {
    // Read for the first employee and then kept, so one manager can serve only one company and
    // month.
    if (!FGlobalQueries) FGlobalQueries.emplace(CompanyMonth{{FYil, FAy}, FIsyeri});
    FMonth = LoadMonth(*FGlobalQueries, SicilNo());
}

// Lines that were paid earlier in the month are passed over and keep their amounts.
Raw TNormalScriptManager::OwedCondition() const { return {Sql(u"NOT %1", PaidEarlierInMonthCondition({FYil, FAy}))}; }

void TNormalScriptManager::BeforeTutarScript() { CalculateWithoutItem(FMonth, *FGlobalQueries, FXqHesapDet); }
// Puts the new amount back into the month, from which CalculateWithoutItem took it. Otherwise the
// next formulas would count this item as nothing.
void TNormalScriptManager::AfterTutarScript() { SetAmounts(FMonth, FXqHesapDet, LineAmounts::OfRow(FXqPuantaj)); }

// --- The difference payroll ---

TFarkScriptManager::TFarkScriptManager(const DifferenceRun& run)
    : FSimdikiYil(run.SimdikiYil), FSimdikiAy(run.SimdikiAy) {
    // FAyIci stays 0, so the run writes the lines of part 0 of the past month.
    FIsyeri = CurrentCompany();
    FYil = run.FarkYil;
    FAy = run.FarkAy;
    FBaslangicHesapKodu = run.BaslangicHesapKodu;
    FBitisHesapKodu = run.BitisHesapKodu;
}

// Applies the current month's definitions to the past month's lines. Example for the wage code: if
// January's row says A, but only B exists now, the employee's present row supplies B.
bool TFarkScriptManager::OpenHesapDetQuery() {
    const auto today = [this](const QString& table) { return Raw(OfPeriod(table, FSimdikiYil, FSimdikiAy, 0)); };
    // If the employee's wage code of that month no longer exists, it has been renamed, so the code that he has now is
    // used.
    const QString code =
        Sql(u"CASE WHEN EXISTS (SELECT H.HESAPKODU FROM HESAP H WHERE H.ISYERI = SICILAY.ISYERI AND H.HESAPKODU = "
            "SICILAY.HESAPKODU%1) THEN SICILAY.HESAPKODU ELSE (SELECT N.HESAPKODU FROM SICILAY N WHERE N.ISYERI = "
            "SICILAY.ISYERI AND N.SICILNO = SICILAY.SICILNO%2) END",
            today(u"H."_s), today(u"N."_s));
    // Amount formulas are taken without a further condition, value formulas only if the item is
    // owed for a past month.
    return OpenItemsWithFormulas(
        FSimdikiYil, FSimdikiAy, 0,
        u"HESAPDET.CARPAN = 'X' OR (HESAPDET.GUNHES = 'X' AND "_s + OwedForPastMonthCondition() + u')', code);
}

EmployeeMonth TFarkScriptManager::PastMonth() const { return CompanyMonth{{FYil, FAy}, FIsyeri}.Employee(SicilNo()); }

void TFarkScriptManager::LoadSicilInputs() {
    // Replaces the whole month, so nothing of the previous employee remains.
    FMonth = {.SicilNo = SicilNo(), .Yil = FYil, .Ay = FAy};
    LoadFarkBrut2NetInputs(FMonth.Inputs, *Parameters().Sirket, SicilNo(), FYil, FAy);
    LoadPuanTotals(FMonth.Pj, SicilNo(), FIsyeri, FAyIci, FAy, FYil);
    // The line above loads the totals of part 0 only. The other parts are added so that a formula
    // sees the whole month.
    AddInWholeCents(FMonth.Pj, SumOfTotals(RowsOf(SicilNo(), Sql(u"SELECT * FROM PUAN WHERE %1 AND AYICI > 0",
                                                                 PastMonth().ConditionOfAllParts()))));
}

// Stores only what the formula gives beyond what was paid for that month.
void TFarkScriptManager::AfterTutarScript() {
    // Sums what was paid by all parts of the month and by its earlier difference payrolls (FPUANTAJ, AYICI > 0).
    const Raw ofItem{Sql(u"%1 AND %2", PastMonth().ConditionOfAllParts(), ItemKey::OfRow(FXqHesapDet).Condition())};
    // UNION ALL is needed because UNION drops equal rows: two parts that paid 100 each would count
    // as 100.
    FXqTemp.RecSQL(
        Sql(u"SELECT SUM(TUTAR) TUTAR, SUM(NETI) NETI FROM (SELECT TUTAR, NETI FROM PUANTAJ WHERE %1 UNION "
            "ALL SELECT TUTAR, NETI FROM FPUANTAJ WHERE %1 AND AYICI > 0) P",
            ofItem));
    // If the formula gives 250.11 and 100.10 was paid, 150.01 is stored. If more was paid than is
    // owed, the line gets 0 and nothing is taken back.
    const auto setBeyondPaid = [this](QStringView column, double owed) {
        SetInLine(column, ZeroIfNegative(RoundAmount(owed - Amount(FXqTemp, column))));
    };
    // Read now, because setBeyondPaid overwrites TUTAR.
    const double amount = Amount(FXqPuantaj, u"TUTAR");
    const bool isNetAllowance = Count(FXqHesapDet, u"TIP") == Allowance && IsNetItem();
    if (!isNetAllowance || !MirvalenFlag("FARK_NET_YARDIM_BRUTLESTIR")) return setBeyondPaid(u"TUTAR", amount);
    setBeyondPaid(u"NETI", amount);
    // With a formula result of 1,000 net, whose gross is 1,398.78, and 500 net and 700 gross paid,
    // NETI becomes 500 and TUTAR 698.78.
    setBeyondPaid(u"TUTAR", GrossOfDifference(*FCachedXqSicilAy, Parameters(), amount));
}

void TFarkScriptManager::AfterDegerScript() {
    // The database function turns the value that the formula has just put into DEGER into an
    // amount.
    FXqTemp.RecSQL(
        Sql(u"SELECT %1TUTARHESAPLA( %2,%3,%4,%5,%6,%7,%8,0,1,%9,'E',%10,'E')  FROM SICIL  WHERE ISYERI = %2 AND "
            u"SICILNO = %3",
            Raw(GetDboPrefix()), FIsyeri, SicilNo(), FYil, FAy, FAyIci, Count(FXqHesapDet, u"TIP"),
            Count(FXqHesapDet, u"SIRA_NO"), Amount(FXqPuantaj, u"DEGER"), AmountDecimals()));
    const double settled =
        ReadNumber(Sql(u"SELECT %1 FROM FPUANTAJ WHERE %2", PaidBySettledDifferencesSql, Raw(OfLine())));
    const double amount = ZeroIfNegative(RoundAmount(FXqTemp.Field(0)->AsFloat() - settled));
    SetInLine(u"TUTAR", amount);
    if (IsNetItem()) SetInLine(u"NETI", amount);
    // Cleared last, since the amount above is worked out from it. The difference line then carries
    // only an amount.
    SetInLine(u"DEGER", 0);
}

// --- Functions for other programs ---

double TScriptFacade::DoExecuteTutarScript(const TDataSet& XqHesapDet, const QString& SicilNo) {
    // Gives the formula's plain result: unlike in a run, it isn't rounded, and the item's month in
    // YARDIMAYI isn't looked at.
    return RunFormula<TTutarScriptHesap>(XqHesapDet, SicilNo);
}

double TScriptFacade::DoExecuteDegerScript(const TDataSet& XqHesapDet, const QString& SicilNo) {
    return RunFormula<TDegerScriptHesap>(XqHesapDet, SicilNo);
}

void TScriptFacade::DoControlCarpanScriptRecordsInHesapDetForOneSicil(TXQuery& XqSicilAy) {
    TNormalScriptManager().DoExecuteForOneSicil(XqSicilAy);
}

// Of a given query, only the employee numbers are used for finding lines, so its rows must belong
// to the company and period passed here.
void TScriptFacade::DoControlCarpanScriptRecordsInHesapDetForAllSicils(TXQuery* XqSicilAy, const QString& Isyeri,
                                                                       int Yil, int Ay, int AyIci) {
    TNormalScriptManager manager;
    manager.FIsyeri = Isyeri;
    manager.FYil = Yil;
    manager.FAy = Ay;
    manager.FAyIci = AyIci;
    manager.DoExecuteForAllSicils(XqSicilAy);
}
