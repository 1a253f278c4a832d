#pragma once

#include "module/shell/pchild_form.h"
#include "module/wagecodes/item_formula.h"
#include "module/wagecodes/script_tanimlama.form.h"

class TXQuery;

// Edits a formula of the item that the wage code window shows. That window stores it with the item.
class TPFrmChildScriptTanimlama : public TPFormChild, public TPFrmChildScriptTanimlamaComponents {
    Q_OBJECT

public:
    using TPFormChild::TPFormChild;

    // Creates the editor, which the caller shows modally.
    template <class Form>
    static std::unique_ptr<Form> AlterCreate(TComponent* AOwner, int ModulNo, int ProgNo, TXQuery& XqUcretHesapKodu) {
        std::unique_ptr<Form> form(CreateComponent<Form>(AOwner, ModulNo, ProgNo));
        form->ShowFormulaOf(XqUcretHesapKodu);
        return form;
    }

    void TamamClick(TObject* Sender);

protected:
    enum ScriptKind { AmountScriptKind = 0, ValueScriptKind = 1 };
    virtual ScriptKind GetScriptKind() const = 0;
    bool HasUnsavedInput() override;

private:
    QStringView GetScriptFieldName() const {
        return GetScriptKind() == AmountScriptKind ? u"TUTARSCRIPT" : u"GUNSCRIPT";
    }
    void ShowFormulaOf(TXQuery& XqUcretHesapKodu);

    TXQuery* FXqUcretHesapKodu = nullptr;
    QString shownFormula_;
    const FormulaMonth FMonth;  // empty; gives the editor the names that it completes
};

class TPFrmChildTutarScriptTanimlama : public TPFrmChildScriptTanimlama {
    Q_OBJECT

public:
    using TPFrmChildScriptTanimlama::TPFrmChildScriptTanimlama;
    void AfterConstruction() override;

protected:
    ScriptKind GetScriptKind() const override { return AmountScriptKind; }
};

class TPFrmChildDegerScriptTanimlama : public TPFrmChildScriptTanimlama {
    Q_OBJECT

public:
    using TPFrmChildScriptTanimlama::TPFrmChildScriptTanimlama;
    void AfterConstruction() override;

protected:
    ScriptKind GetScriptKind() const override { return ValueScriptKind; }
};
