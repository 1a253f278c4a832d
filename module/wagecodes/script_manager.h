#pragma once

#include "framework/data/xquery.h"
#include "module/common/bordro_global_queries.h"
#include "module/engine/lines/difference_payroll.h"
#include "module/wagecodes/item_formula.h"

// Runs the formulas of items for employee-months and writes what they give into the payroll lines. A formula that fails
// ends the run; its error names the employee, the item and the line, and the lines before it stay written.
class TScriptManager {
public:
    virtual ~TScriptManager() = default;

    QString FIsyeri;
    int FYil = 0;
    int FAy = 0;
    int FAyIci = 0;
    QString FBaslangicHesapKodu;  // employees of these wage codes only; empty for no bound
    QString FBitisHesapKodu;

    // Those of the query, or all of the period when there is none.
    virtual void DoExecuteForAllSicils(TXQuery* XqSicilAy = nullptr);
    // The query's current row says which employee-month.
    virtual void DoExecuteForOneSicil(TXQuery& XqSicilAy);

protected:
    virtual bool OpenSicilAyQuery();
    virtual QString GetPuantajTableName() const = 0;
    virtual bool OpenHesapDetQuery() = 0;
    virtual void LoadSicilInputs() = 0;
    // Whether a formula counts what the others write, also a later one.
    virtual bool FormulasUseEachOther() const { return false; }
    virtual void BeforeTutarScript() {}
    virtual void AfterTutarScript() {}
    virtual void AfterDegerScript() {}

    QString SicilNo() const;
    QString OfEmployeeMonth(const QString& prefix = {}) const;
    QString OfLine() const;
    void SetInLine(QStringView column, double value);
    bool IsNetItem() const;
    // Items with formulas that have a line in the employee-month. The definitions may be those of another month.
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

// The company's own payroll: items of the multiplier X.
class TNormalScriptManager : public TScriptManager {
protected:
    QString GetPuantajTableName() const override { return u"PUANTAJ"_s; }
    bool OpenHesapDetQuery() override;
    void LoadSicilInputs() override;
    bool FormulasUseEachOther() const override { return true; }
    void BeforeTutarScript() override;
    void AfterTutarScript() override;

private:
    std::optional<TBordroGlobalQueries> FGlobalQueries;  // of the run's month
};

// The difference payroll of a past month, by the formulas of today.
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
};

// What other programs ask for.
class TScriptFacade {
public:
    // Of one item, for an employee in the company's current month.
    static double DoExecuteTutarScript(const TDataSet& XqHesapDet, const QString& SicilNo);
    static double DoExecuteDegerScript(const TDataSet& XqHesapDet, const QString& SicilNo);
    // Write the lines of one employee-month, or of those of a query, or of the whole period.
    static void DoControlCarpanScriptRecordsInHesapDetForOneSicil(TXQuery& XqSicilAy);
    static void DoControlCarpanScriptRecordsInHesapDetForAllSicils(TXQuery* XqSicilAy, const QString& Isyeri, int Yil,
                                                                   int Ay, int AyIci);
};
