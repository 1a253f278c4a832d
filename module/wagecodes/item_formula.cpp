#include "module/wagecodes/item_formula.h"

#include "framework/foundation/sql_text.h"
#include "framework/data/xquery.h"
#include "framework/script/core_objects.h"
#include "framework/script/core_script.h"
#include "framework/script/formula_objects.h"
#include "framework/script/query_objects.h"
#include "module/common/parameter_row.h"
#include "module/engine/calculation/script_objects.h"
#include "module/shell/mir_gform_dm.h"

namespace {

constexpr int FormulaTimeout = 10000;  // milliseconds for one item of one employee

// While it exists, FARKYIL and FARKAY in the company's row hold the month that a formula calculates.
class FormulaPeriod {
public:
    FormulaPeriod(TXQuery& sirket, int year, int month)
        : sirket_(sirket), year_(Count(sirket, u"FARKYIL")), month_(Count(sirket, u"FARKAY")) {
        Set(year, month);
    }
    ~FormulaPeriod() { Set(year_, month_); }
    FormulaPeriod(const FormulaPeriod&) = delete;
    FormulaPeriod& operator=(const FormulaPeriod&) = delete;

private:
    void Set(int year, int month) {
        sirket_.EnabledInternalEdit();
        sirket_.FieldByName(u"FARKYIL")->SetAsInteger(year);
        sirket_.FieldByName(u"FARKAY")->SetAsInteger(month);
        sirket_.DisableInternalEdit();
    }

    TXQuery& sirket_;
    const int year_;
    const int month_;
};

// For example "YOL (2/5)"
QString ItemName(const TDataSet& item) {
    const ItemKey key = ItemKey::OfRow(item);
    return key.Name().value_or(QString()) + u" (%1/%2)"_s.arg(key.kind).arg(key.number);
}

}  // namespace

TMirGFormDM& PayrollDataModule() {
    auto* module = dynamic_cast<TMirGFormDM*>(TZelvarMainFormDispatcher::GetBasGFrm(nullptr));
    if (!module) throw Exception(u"Hesaplama yapılamadı. Programı kapatıp yeniden açınız."_s);
    return *module;
}

FormulaObjects CreateFormulaObjects(const FormulaMonth& month, std::shared_ptr<TZelIntXQuery> sirketBilgileri,
                                    const QString& company) {
    // Formulas may use only these members of the company's query: the program still needs its current row.
    constexpr QStringView ofRow = u"Found EOF BOF IsEmpty Fields FieldCount FieldByName First Last";
    return {{u"ZelDB"_s, WrapForFormula(std::make_shared<TZelIntXQuery>(nullptr), company)},
            {u"SirketBilgileriQuery"_s, WrapForFormula(std::move(sirketBilgileri), company, ofRow)},
            {u"PuantajBilgileri"_s, std::make_shared<TPuantajBilgileriCOM>(&month.Pj, month.SicilNo)},
            {u"KYKMGenelBilgi"_s, std::make_shared<TKYKMGenelBilgiCOM>(&month.Inputs.mas)},
            {u"KYKMDetayBilgileri"_s, std::make_shared<TKYKMDetayBilgileriCOM>(&month.Inputs.lines)}};
}

QString FormulaFromField(const TDataSet& HesapDet, QStringView column) {
    return Text(HesapDet, column).replace(u"<br>"_s, u"\r\n"_s);
}
QString FormulaToField(QString text) { return text.replace(u"\r\n"_s, u"<br>"_s); }

QString TTutarScriptHesap::GetScriptText() const { return FormulaFromField(FXqHesapDet, u"TUTARSCRIPT"); }
QString TDegerScriptHesap::GetScriptText() const { return FormulaFromField(FXqHesapDet, u"GUNSCRIPT"); }

double TScriptHesapBase::DoGetScriptValue() const {
    const QString text = GetScriptText();  // not trimmed, so that errors count lines as the editor does
    if (QStringView(text).trimmed().isEmpty()) return 0;
    TXQuery& sirket = FMonth.Sirket ? *FMonth.Sirket : *PayrollDataModule().xqPerGenel;
    const FormulaPeriod period(sirket, FMonth.Yil, FMonth.Ay);

    const auto script = CreateCoreScript(GetThreadStackGlobal());
    script->SetTimeOut(FormulaTimeout);
    // A question would appear to whoever calculates the payroll, and his answer would decide what is paid, so formulas
    // may not ask.
    script->Host().OnQuestion = [](const QString&, const QString&, const QString&) -> QString {
        throw Exception(
            u"Formül, hesaplama sırasında kullanıcıya soru soramaz. Soruyu 21 numaralı programda formülden siliniz."_s);
    };
    const QString company = Text(sirket, u"ISYERI");
    script->AddObject(u"ZelvarCore"_s, WrapForFormula(std::make_shared<ZelvarCore>(GetThreadStackGlobal()), company),
                      false);
    for (const auto& [name, object] :
         CreateFormulaObjects(FMonth, std::make_shared<TZelIntXQuery>(&sirket, false), company))
        script->AddObject(name, object, true);
    bool hasEnded = false;
    try {
        script->ExecuteStatement(u"RESULT = 0"_s);  // run separately, so that the formula's lines keep their numbers
        script->ExecuteStatement(text);
        hasEnded = true;
        return script->Eval(u"CDbl(RESULT)"_s).ToDouble();
    } catch (const EAbort&) {
        throw;
    } catch (const Exception& error) {
        const QString place =
            hasEnded ? u"formülün sonucu (RESULT) sayı değil"_s : u"satır %1"_s.arg(std::max(1, script->Error().Line));
        throw Exception(u"Sicil %1, %2, %3: "_s.arg(FMonth.SicilNo, ItemName(FXqHesapDet), place) + error.Message());
    }
}
