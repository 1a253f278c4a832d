/*
 * Lets a clerk edit one formula of an item. ShowFormulaOf fills the editor from the item's current
 * row and must run before the window is shown; TamamClick puts the text back into that row, so the
 * query must outlive the window and stay on the item. The subclasses differ in the field and the
 * caption.
 */
#include "module/wagecodes/script_tanimlama.h"

#include "framework/controls/zel_bit_button.h"
#include "framework/data/xquery.h"
#include "framework/script/query_objects.h"
#include "framework/script/zscexp.h"
#include "platform/controls/standard.h"

#include "module/wagecodes/script_tanimlama.form.inc"

void TPFrmChildScriptTanimlama::ShowFormulaOf(TXQuery& XqUcretHesapKodu) {
    FXqUcretHesapKodu = &XqUcretHesapKodu;
    Editor->ActivateResource();
    for (const auto& [name, object] : CreateFormulaObjects(FMonth, std::make_shared<TZelIntXQuery>(nullptr)))
        Editor->AddDispatch(name, object);
    const QString formula = FormulaFromField(XqUcretHesapKodu, GetScriptFieldName());
    Editor->SetSourceCode(formula.isEmpty() ? u"'Dönüş değeri olarak RESULT değişkenini kullanınız"_s : formula);
    // Read back from the editor, so that neither the hint for an empty formula nor a change that
    // the editor itself makes to the text counts as unsaved input.
    shownFormula_ = Editor->SourceCode();
}

bool TPFrmChildScriptTanimlama::HasUnsavedInput() {
    return ModalResult != mrOk && Editor->SourceCode() != shownFormula_;
}

void TPFrmChildScriptTanimlama::TamamClick(TObject*) {
    TField& formula = *FXqUcretHesapKodu->FieldByName(GetScriptFieldName());
    // Written only if it has changed: a clerk who just tabs through an item must not put it into the edit state.
    if (const QString text = FormulaToField(Editor->SourceCode()); text != formula.AsString())
        formula.SetAsString(text);
}

void TPFrmChildTutarScriptTanimlama::AfterConstruction() {
    TPFrmChildScriptTanimlama::AfterConstruction();
    SetCaption(u"Tutar Script"_s);
}

void TPFrmChildDegerScriptTanimlama::AfterConstruction() {
    TPFrmChildScriptTanimlama::AfterConstruction();
    SetCaption(u"Değer Script"_s);
}

#include "moc_script_tanimlama.cpp"
