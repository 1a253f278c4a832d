/*
 * Evaluates the formulas attached to payroll lines and stores the results in those lines. A
 * manager walks through employee-months; for each it opens the lines that have formulas, loads the
 * inputs once, then computes and posts line after line. The subclasses decide which month's
 * definitions apply, where the inputs come from and what is adjusted before posting.
 * FCachedXqSicilAy must be set before these steps, since the employee number is read from its
 * current row. The facade runs the normal manager, or returns the value of a single formula to a
 * caller instead of storing it.
 */
#include "module/wage_codes/script_manager.h"

#include "framework/foundation/amounts.h"
#include "framework/foundation/sql_dialect.h"
#include "module/engine/brut2net_loader.h"
#include "module/engine/calculate_brut2net.h"
#include "module/engine/line_amounts.h"
#include "module/engine/net_to_gross.h"
#include "module/engine/payroll_settings.h"
#include "module/shell/mir_gform_dm.h"
#include "platform/runtime/string_list.h"

namespace {

// The lambda is there for its side effect: initialising this constant registers the amount formula
// with the engine, without a call from elsewhere.
const bool registered = [] {
    RegisterAmountScript(TScriptFacade::DoExecuteTutarScript);
    return true;
}();

// The caller owns both queries, and the result only points to them, so they must outlive it. A
// query that is already active is not opened again, which lets a manager reuse its two members for
// one employee after another.
PayrollParameters ParametersOf(TXQuery& kodPrm, TXQuery& ayOrtasi) {
    const TBordroGlobalQueries& month = PayrollDataModule().GetGlobalQueries();
    if (!kodPrm.Active()) kodPrm.RecSQL(u"SELECT * FROM KODPRM WHERE "_s + BuildWorkplaceFilter());
    if (!ayOrtasi.Active()) ayOrtasi.RecSQL(u"SELECT * FROM AYORTASI WHERE "_s + BuildWorkplaceFilter());
    return {.Sirket = &month.xqPerGenel(),
            .KodPrm = &kodPrm,
            .Glob = &month.Glob(),
            .Gelir = &month.Gelir(),
            .Ozgelir = &month.OzGelir(),
            .Vergiiade = &month.VergiIade(),
            .Ayortasi = &ayOrtasi};
}

// The employee's month as it is calculated now.
FormulaMonth CalculateMonth(const PayrollParameters& P, const QString& SicilNo, int year, int month) {
    FormulaMonth result{.SicilNo = SicilNo, .Yil = year, .Ay = month};
    // If the inputs cannot be loaded, the calculation is skipped and the formulas see a payroll
    // record with its initial values.
    if (LoadBrut2NetInputs(result.Inputs, *P.Sirket, {.SicilNo = SicilNo}))
        CalculateBrut2Net(
            result.Pj, P,
            {.SicilNo = SicilNo, .SimdikiAyIci = Count(*P.Sirket, u"KACAYICI"), .Inputs = &result.Inputs});
    return result;
}

// Evaluates one formula of either kind for the company's current month, read from SIMDIKIYIL and
// SIMDIKIAY. The two local queries stay alive until the value is returned, because the parameters
// point to them.
template <class Formula>
double ValueOf(const TDataSet& XqHesapDet, const QString& SicilNo) {
    TXQuery kodPrm(nullptr);
    TXQuery ayOrtasi(nullptr);
    const PayrollParameters P = ParametersOf(kodPrm, ayOrtasi);
    const FormulaMonth month =
        CalculateMonth(P, SicilNo, Count(*P.Sirket, u"SIMDIKIYIL"), Count(*P.Sirket, u"SIMDIKIAY"));
    return Formula(XqHesapDet, month).DoGetScriptValue();
}

}  // namespace

// --- One employee after the other ---

TScriptManager::TScriptManager() {
    // These are the same seven columns by which ExecuteHesapDetLine finds a line.
    FXqPuantaj.MasterFields()->Append(
        {u"ISYERI"_s, u"SICILNO"_s, u"YIL"_s, u"AY"_s, u"AYICI"_s, u"TIP"_s, u"SIRA_NO"_s});
    FXqPuantaj.AfterUpdateOpr = auNone;
}

PayrollParameters TScriptManager::Parameters() { return ParametersOf(kodPrm_, ayOrtasi_); }
QString TScriptManager::SicilNo() const { return Text(*FCachedXqSicilAy, u"SICILNO"); }

bool TScriptManager::OpenSicilAyQuery() {
    QString text =
        u"SELECT SICILAY.* FROM SICILAY INNER JOIN SICIL ON (SICIL.ISYERI = SICILAY.ISYERI AND "
        "SICIL.SICILNO = SICILAY.SICILNO) WHERE SICILAY.ISYERI = %1 AND YIL = %2 AND AY = %3 AND AYICI = %4"_s
            .arg(QuotedSQLStr(FIsyeri))
            .arg(FYil)
            .arg(FAy)
            .arg(FAyIci);
    // Both account limits are inclusive, and a blank one leaves its side of the range open.
    if (!FBaslangicHesapKodu.trimmed().isEmpty())
        text += u" AND SICILAY.HESAPKODU >= "_s + QuotedSQLStr(FBaslangicHesapKodu);
    if (!FBitisHesapKodu.trimmed().isEmpty()) text += u" AND SICILAY.HESAPKODU <= "_s + QuotedSQLStr(FBitisHesapKodu);
    return FXqSicilAy.RecSQL(text + u" ORDER BY SICILAY.SICILNO"_s);
}

// A query passed in decides which employees are visited, but the company, year, month and part
// still come from the manager's fields, so these must agree with its rows. Without a query, the
// same fields select the employees.
void TScriptManager::DoExecuteForAllSicils(TXQuery* XqSicilAy) {
    if (!XqSicilAy) OpenSicilAyQuery();
    FCachedXqSicilAy = XqSicilAy ? XqSicilAy : &FXqSicilAy;
    for (FCachedXqSicilAy->First(); !FCachedXqSicilAy->Eof(); FCachedXqSicilAy->Next()) ExecuteSicil();
}

// Takes the key from the row on which the query stands, so the caller need not set the fields
// first. The query is not moved.
void TScriptManager::DoExecuteForOneSicil(TXQuery& XqSicilAy) {
    FIsyeri = Text(XqSicilAy, u"ISYERI");
    FYil = Count(XqSicilAy, u"YIL");
    FAy = Count(XqSicilAy, u"AY");
    FAyIci = Count(XqSicilAy, u"AYICI");
    FCachedXqSicilAy = &XqSicilAy;
    ExecuteSicil();
}

void TScriptManager::ExecuteSicil() {
    // The lines are looked up first, so an employee without formulas costs no payroll calculation.
    if (!OpenHesapDetQuery()) return;
    // The inputs are loaded once for all lines of the employee. A result posted for one line
    // therefore does not change FMonth for the formulas after it.
    LoadSicilInputs();
    for (; !FXqHesapDet.Eof(); FXqHesapDet.Next()) ExecuteHesapDetLine();
}

void TScriptManager::ExecuteHesapDetLine() {
    // The line is read from and posted to the table that the subclass names, which need not be the
    // PUANTAJ that OpenScriptedLines searches.
    FXqPuantaj.TableName = GetPuantajTableName();
    const bool exists = FXqPuantaj.RecSQL(
        u"SELECT * FROM %1 WHERE ISYERI = %2 AND SICILNO = %3 AND YIL = %4 AND AY = %5 AND AYICI = %6 AND TIP = %7 AND "
        "SIRA_NO = %8"_s.arg(GetPuantajTableName(), QuotedSQLStr(FIsyeri), QuotedSQLStr(SicilNo()))
            .arg(FYil)
            .arg(FAy)
            .arg(FAyIci)
            .arg(Text(FXqHesapDet, u"TIP"), Text(FXqHesapDet, u"SIRA_NO")));
    // A formula only fills a line that exists; it never adds one.
    if (!exists) return;
    const auto set = [this](QStringView column, double value) { FXqPuantaj.FieldByName(column)->SetAsFloat(value); };
    // CARPAN goes before GUNHES: if both are X, only the amount formula runs.
    if (Text(FXqHesapDet, u"CARPAN") == u"X") {
        set(u"TUTAR", RoundAmount(TTutarScriptHesap(FXqHesapDet, FMonth).DoGetScriptValue()));
        // NETI takes the rounded amount before the hook runs, since the hook may replace TUTAR.
        if (Count(FXqHesapDet, u"IYEDEK2") == 1) set(u"NETI", Amount(FXqPuantaj, u"TUTAR"));
        AfterTutarScript();
    } else if (Text(FXqHesapDet, u"GUNHES") == u"X") {
        set(u"DEGER", TDegerScriptHesap(FXqHesapDet, FMonth).DoGetScriptValue());
        AfterDegerScript();
    }
    // Posting comes last, so that the changes made by the hooks are saved together with the
    // result.
    FXqPuantaj.Post();
}

// Joins the employee's lines to their definitions. The lines come from the manager's own year,
// month and part, the definitions from the period in the arguments, so old lines can be matched
// with newer formulas. Lines without a row in KYKM_AD drop out of the join.
bool TScriptManager::OpenScriptedLines(int definitionYear, int definitionMonth, int definitionPart,
                                       const QString& condition) {
    // The brackets around the condition matter: the difference payroll passes an OR, which would
    // otherwise bypass the joins and the employee filter before it.
    return FXqHesapDet.RecSQL(
        u"SELECT HESAPDET.TIP, HESAPDET.SIRA_NO, HESAPDET.TUTARSCRIPT, HESAPDET.GUNSCRIPT, HESAPDET.CARPAN, "
        u"HESAPDET.GUNHES, "
        "HESAPDET.IYEDEK2 FROM PUANTAJ, HESAPDET, SICILAY, KYKM_AD WHERE PUANTAJ.ISYERI = %1 AND "
        "PUANTAJ.SICILNO = %2 AND PUANTAJ.YIL = %3 AND PUANTAJ.AY = %4 AND PUANTAJ.AYICI = %5 AND "
        "SICILAY.ISYERI = PUANTAJ.ISYERI AND SICILAY.SICILNO = PUANTAJ.SICILNO AND SICILAY.YIL = PUANTAJ.YIL AND "
        "SICILAY.AY = PUANTAJ.AY AND SICILAY.AYICI = PUANTAJ.AYICI AND "_s
            .arg(QuotedSQLStr(FIsyeri), QuotedSQLStr(SicilNo()))
            .arg(FYil)
            .arg(FAy)
            .arg(FAyIci) +
        u"HESAPDET.ISYERI = SICILAY.ISYERI AND HESAPDET.HESAPKODU = SICILAY.HESAPKODU AND HESAPDET.YIL = %1 AND "
        "HESAPDET.AY = %2 AND HESAPDET.AYICI = %3 AND HESAPDET.TIP = PUANTAJ.TIP AND HESAPDET.SIRA_NO = "
        "PUANTAJ.SIRA_NO AND "
        "KYKM_AD.TIP = PUANTAJ.TIP AND KYKM_AD.SIRA_NO = PUANTAJ.SIRA_NO AND HESAPDET.TIP IN (1, 2, 3) AND (%4) "
        "ORDER BY HESAPDET.TIP, HESAPDET.SIRA_NO"_s.arg(definitionYear)
            .arg(definitionMonth)
            .arg(definitionPart)
            .arg(condition));
}

// --- The company's own payroll ---

bool TNormalScriptManager::OpenHesapDetQuery() {
    // Lines and definitions share one period here. Only amount formulas are asked for, so lines
    // with just a value formula are left alone.
    return OpenScriptedLines(FYil, FAy, FAyIci, u"HESAPDET.CARPAN = 'X'"_s);
}

void TNormalScriptManager::LoadSicilInputs() { FMonth = CalculateMonth(Parameters(), SicilNo(), FYil, FAy); }

// --- The difference payroll ---

TFarkScriptManager::TFarkScriptManager(const DifferenceRun& run)
    : FSimdikiYil(run.SimdikiYil), FSimdikiAy(run.SimdikiAy) {
    // FYil and FAy are set to the month that is being recalculated, while the current month is
    // kept apart for finding the definitions.
    FIsyeri = CurrentCompany();
    FYil = run.FarkYil;
    FAy = run.FarkAy;
    FBaslangicHesapKodu = run.BaslangicHesapKodu;
    FBitisHesapKodu = run.BitisHesapKodu;
}

bool TFarkScriptManager::OpenHesapDetQuery() {
    // The earlier month's lines are valued by the current month's formulas, taken from part 0.
    // Value formulas are included here as well.
    return OpenScriptedLines(FSimdikiYil, FSimdikiAy, 0, u"HESAPDET.CARPAN = 'X' OR HESAPDET.GUNHES = 'X'"_s);
}

void TFarkScriptManager::LoadSicilInputs() {
    // Unlike the normal manager, this one does not run CalculateBrut2Net: LoadPuanTotals fills the
    // payroll record for the earlier month.
    FMonth = {.SicilNo = SicilNo(), .Yil = FYil, .Ay = FAy};
    LoadFarkBrut2NetInputs(FMonth.Inputs, *Parameters().Sirket, SicilNo(), FYil, FAy);
    LoadPuanTotals(FMonth.Pj, SicilNo(), FIsyeri, FAyIci, FAy, FYil);
}

// Only what the formula gives beyond what was paid then.
void TFarkScriptManager::AfterTutarScript() {
    FXqTemp.RecSQL(
        u"SELECT TUTAR, NETI FROM PUANTAJ WHERE ISYERI = %1 AND SICILNO = %2 AND YIL = %3 AND AY = %4 AND AYICI = %5 "
        "AND TIP = %6 AND SIRA_NO = %7"_s.arg(QuotedSQLStr(FIsyeri), QuotedSQLStr(SicilNo()))
            .arg(FYil)
            .arg(FAy)
            .arg(FAyIci)
            .arg(Text(FXqHesapDet, u"TIP"), Text(FXqHesapDet, u"SIRA_NO")));
    const auto set = [this](QStringView column, double value) {
        // If the formula gives 1,200 and 1,000 was paid, 200 is stored; if it gives only 900, the
        // result is 0 and not a negative difference.
        FXqPuantaj.FieldByName(column)->SetAsFloat(std::max(0.0, value));
    };
    // TUTAR still holds the full formula result and has to be read before the difference
    // overwrites it.
    const double net = Amount(FXqPuantaj, u"TUTAR");
    double gross = net;
    const bool isNetAllowance = Count(FXqHesapDet, u"TIP") == 2 && Count(FXqHesapDet, u"IYEDEK2") == 1;
    // For a net allowance with this setting on, the formula result counts as net. It is grossed up
    // for the earlier month, and then net is compared with the net paid and gross with the gross
    // paid.
    if (isNetAllowance && MirvalenFlag("FARK_NET_YARDIM_BRUTLESTIR")) {
        gross = CalculateNet2Brut(*FCachedXqSicilAy, Parameters(),
                                  {.Net = net, .Fark = true, .FarkYil = FYil, .FarkAy = FAy})
                    .Brut;
        set(u"NETI", net - Amount(FXqTemp, u"NETI"));
    }
    set(u"TUTAR", gross - Amount(FXqTemp, u"TUTAR"));
}

void TFarkScriptManager::AfterDegerScript() {
    // The database function turns the formula's value into an amount. Selecting from SICIL by
    // company and employee number ties the call to that employee's row.
    FXqTemp.RecSQL(u"SELECT %1TUTARHESAPLA(%2,%3,%4,%5,%6,%7,%8,0,1,%9,'E',"_s
                       .arg(GetDboPrefix(), QuotedSQLStr(FIsyeri), QuotedSQLStr(SicilNo()))
                       .arg(FYil)
                       .arg(FAy)
                       .arg(FAyIci)
                       .arg(Text(FXqHesapDet, u"TIP"), Text(FXqHesapDet, u"SIRA_NO"),
                            FloatToDisplayStr(Amount(FXqPuantaj, u"DEGER"))) +
                   u"%1,'E') FROM SICIL WHERE ISYERI = %2 AND SICILNO = %3"_s.arg(AmountDecimals())
                       .arg(QuotedSQLStr(FIsyeri), QuotedSQLStr(SicilNo())));
    const double amount = FXqTemp.Field(0)->AsFloat();
    FXqPuantaj.FieldByName(u"TUTAR")->SetAsFloat(amount);
    if (Count(FXqHesapDet, u"IYEDEK2") == 1) FXqPuantaj.FieldByName(u"NETI")->SetAsFloat(amount);
    // DEGER may be cleared only now, because the statement above needed it; the line keeps just
    // the amount.
    FXqPuantaj.FieldByName(u"DEGER")->SetAsFloat(0);
}

// --- Other programs ---

double TScriptFacade::DoExecuteTutarScript(const TDataSet& XqHesapDet, const QString& SicilNo) {
    return ValueOf<TTutarScriptHesap>(XqHesapDet, SicilNo);
}

double TScriptFacade::DoExecuteDegerScript(const TDataSet& XqHesapDet, const QString& SicilNo) {
    return ValueOf<TDegerScriptHesap>(XqHesapDet, SicilNo);
}

void TScriptFacade::DoControlCarpanScriptRecordsInHesapDetForOneSicil(TXQuery& XqSicilAy) {
    TNormalScriptManager().DoExecuteForOneSicil(XqSicilAy);
}

void TScriptFacade::DoControlCarpanScriptRecordsInHesapDetForAllSicils(TXQuery* XqSicilAy, const QString& Isyeri,
                                                                       int Yil, int Ay, int AyIci) {
    // The fields must be filled before the run starts, because the employee query and the line
    // queries are built from them.
    TNormalScriptManager manager;
    manager.FIsyeri = Isyeri;
    manager.FYil = Yil;
    manager.FAy = Ay;
    manager.FAyIci = AyIci;
    manager.DoExecuteForAllSicils(XqSicilAy);
}
