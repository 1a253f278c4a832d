#pragma once

#include "framework/data/xquery.h"
#include "module/common/bordro_global_queries.h"
#include "module/engine/lines/difference_payroll.h"
#include "module/wagecodes/item_formula.h"

// Runs the formulas of items for employee-months and writes their results into the payroll lines. A formula that fails
// ends the run. The error names the employee, the item and the line of the formula; payroll lines that were written
// before stay.
class TScriptManager {
public:
    virtual ~TScriptManager() = default;

    QString FIsyeri;
    int FYil = 0;
    int FAy = 0;
    int FAyIci = 0;
    QString FBaslangicHesapKodu;  // the first and the last wage code to run for; empty for no bound
    QString FBitisHesapKodu;

    // Runs for the employee-months of the query or, without one, for all of the period.
    virtual void DoExecuteForAllSicils(TXQuery* XqSicilAy = nullptr);
    // Runs for the employee-month in the query's current row.
    virtual void DoExecuteForOneSicil(TXQuery& XqSicilAy);

protected:
    virtual bool OpenSicilAyQuery();
    virtual QString GetPuantajTableName() const = 0;
    virtual bool OpenHesapDetQuery() = 0;
    virtual void LoadSicilInputs() = 0;
    // Whether formulas may count what other formulas write, even later ones. Then they are run in several rounds.
    virtual bool FormulasUseEachOther() const { return false; }
    // Condition for the lines whose formulas are run.
    virtual Raw OwedCondition() const { return {u"1 = 1"_s}; }
    virtual void BeforeTutarScript() {}
    virtual void AfterTutarScript() {}
    virtual void AfterDegerScript() {}

    QString SicilNo() const;
    QString OfEmployeeMonth(const QString& prefix = {}) const;
    QString OfLine() const;
    void SetInLine(QStringView column, double value);
    bool IsNetItem() const;
    // Opens the items with formulas that have a line in the employee-month. Their definitions may be those of another
    // month.
    bool OpenItemsWithFormulas(int definitionYear, int definitionMonth, int definitionPart, const QString& condition,
                               const QString& code = u"SICILAY.HESAPKODU"_s);

    FormulaMonth FMonth;
    TXQuery FXqHesapDet{nullptr};  // the employee's items with formulas
    TXQuery FXqPuantaj{nullptr};   // the line that is written
    TXQuery FXqTemp{nullptr};
    TXQuery* FCachedXqSicilAy = nullptr;

private:
    void ExecuteSicil();
    bool ExecuteHesapDetLines();
    void PreparePuantajQuery();
    void RunTutarScript();
    void RunDegerScript();

    TXQuery FXqSicilAy{nullptr};
};

// Runs the formulas of the monthly payroll, which are those of items with the multiplier X.
class TNormalScriptManager : public TScriptManager {
protected:
    QString GetPuantajTableName() const override { return u"PUANTAJ"_s; }
    bool OpenHesapDetQuery() override;
    void LoadSicilInputs() override;
    bool FormulasUseEachOther() const override { return true; }
    Raw OwedCondition() const override;
    void BeforeTutarScript() override;
    void AfterTutarScript() override;

private:
    std::optional<TBordroGlobalQueries> FGlobalQueries;  // parameters of the run's month
};

// Runs today's formulas for the difference payroll of a past month.
class TFarkScriptManager : public TScriptManager {
public:
    TFarkScriptManager() = default;
    explicit TFarkScriptManager(const DifferenceRun& run);

    int FSimdikiYil = 0;
    int FSimdikiAy = 0;

protected:
    QString GetPuantajTableName() const override { return u"FPUANTAJ"_s; }
    bool OpenHesapDetQuery() override;
    void LoadSicilInputs() override;
    void AfterTutarScript() override;
    void AfterDegerScript() override;

private:
    EmployeeMonth PastMonth() const;
};

// The functions that other programs call to run formulas.
class TScriptFacade {
public:
    // These two return the result for one item, for an employee in the company's current month.
    static double DoExecuteTutarScript(const TDataSet& XqHesapDet, const QString& SicilNo);
    static double DoExecuteDegerScript(const TDataSet& XqHesapDet, const QString& SicilNo);
    // These two write the payroll lines of one employee-month, or of those in a query or the whole period.
    static void DoControlCarpanScriptRecordsInHesapDetForOneSicil(TXQuery& XqSicilAy);
    static void DoControlCarpanScriptRecordsInHesapDetForAllSicils(TXQuery* XqSicilAy, const QString& Isyeri, int Yil,
                                                                   int Ay, int AyIci);
};
