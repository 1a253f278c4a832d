#pragma once

#include "module/engine/calculation/brut2net_inputs.h"
#include "module/engine/calculation/puantaj_record.h"

class AutomationObject;
class TMirGFormDM;
class TXQuery;
class TZelIntXQuery;

// The data module of the thread, whose queries stand on the company's month. Raises an error in a thread without one.
TMirGFormDM& PayrollDataModule();

// The employee-month that formulas look at.
struct FormulaMonth {
    QString SicilNo;
    puantaj_record Pj;
    Brut2NetInputs Inputs;
    int Yil = 0;
    int Ay = 0;
    TXQuery* Sirket = nullptr;  // the company's row that goes with it; none for that of the data module
};

// What a formula sees besides the language: the objects by their names. They look at the month as long as they live,
// and read nothing outside the company.
using FormulaObjects = std::vector<std::pair<QString, std::shared_ptr<AutomationObject>>>;
FormulaObjects CreateFormulaObjects(const FormulaMonth& month, std::shared_ptr<TZelIntXQuery> sirketBilgileri,
                                    const QString& company = {});

// A formula that an item of a wage code carries: VBScript that leaves a number in RESULT.
class TScriptHesapBase {
public:
    TScriptHesapBase(const TDataSet& HesapDet, const FormulaMonth& Month) : FXqHesapDet(HesapDet), FMonth(Month) {}
    virtual ~TScriptHesapBase() = default;

    virtual bool IsDegerScript() const = 0;
    double DoGetScriptValue() const;  // 0 without a formula

protected:
    virtual QString GetScriptText() const = 0;

    const TDataSet& FXqHesapDet;  // stands on the item

private:
    const FormulaMonth& FMonth;
};

// For the amount of a line whose item has the multiplier X.
class TTutarScriptHesap : public TScriptHesapBase {
public:
    using TScriptHesapBase::TScriptHesapBase;
    bool IsDegerScript() const override { return false; }

protected:
    QString GetScriptText() const override;
};

// For its value, where that depends on days in a way of its own.
class TDegerScriptHesap : public TScriptHesapBase {
public:
    using TScriptHesapBase::TScriptHesapBase;
    bool IsDegerScript() const override { return true; }

protected:
    QString GetScriptText() const override;
};

// Formulas are stored in one line.
QString FormulaFromField(const TDataSet& HesapDet, QStringView column);
QString FormulaToField(QString text);
