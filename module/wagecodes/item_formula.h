#pragma once

#include "module/engine/calculation/brut2net_inputs.h"
#include "module/engine/calculation/puantaj_record.h"

class AutomationObject;
class TMirGFormDM;
class TXQuery;
class TZelIntXQuery;

// Returns the thread's data module, whose queries are open for the company's month. Raises an error in a thread without
// one.
TMirGFormDM& PayrollDataModule();

// The employee-month that a formula can read.
struct FormulaMonth {
    QString SicilNo;
    puantaj_record Pj;
    Brut2NetInputs Inputs;
    int Yil = 0;
    int Ay = 0;
    TXQuery* Sirket = nullptr;  // the company's row for this month; null for that of the data module
};

// The objects that a formula can use, by their names. They point to `month`, which must outlive them, and read nothing
// outside the company.
using FormulaObjects = std::vector<std::pair<QString, std::shared_ptr<AutomationObject>>>;
FormulaObjects CreateFormulaObjects(const FormulaMonth& month, std::shared_ptr<TZelIntXQuery> sirketBilgileri,
                                    const QString& company = {});

// A formula in the definition of a wage code's item: VBScript that assigns a number to RESULT.
class TScriptHesapBase {
public:
    TScriptHesapBase(const TDataSet& HesapDet, const FormulaMonth& Month) : FXqHesapDet(HesapDet), FMonth(Month) {}
    virtual ~TScriptHesapBase() = default;

    virtual bool IsDegerScript() const = 0;
    double DoGetScriptValue() const;  // 0 without a formula

protected:
    virtual QString GetScriptText() const = 0;

    const TDataSet& FXqHesapDet;  // on the item's row

private:
    const FormulaMonth& FMonth;
};

// Calculates the amount of a line whose item has the multiplier X.
class TTutarScriptHesap : public TScriptHesapBase {
public:
    using TScriptHesapBase::TScriptHesapBase;
    bool IsDegerScript() const override { return false; }

protected:
    QString GetScriptText() const override;
};

// Calculates the value of a line whose item depends on days by a formula of its own.
class TDegerScriptHesap : public TScriptHesapBase {
public:
    using TScriptHesapBase::TScriptHesapBase;
    bool IsDegerScript() const override { return true; }

protected:
    QString GetScriptText() const override;
};

// Formulas are stored as one line, with <br> for each line break. These two convert them.
QString FormulaFromField(const TDataSet& HesapDet, QStringView column);
QString FormulaToField(QString text);
