#include "module/shell/pchild_form.h"

#include "framework/forms/bas_child_form.h"
#include "platform/components/type_info.h"
#include "platform/runtime/handles.h"
#include "platform/runtime/string_list.h"

#include "module/shell/pchild_form.form.inc"

void TPFormChild::FormCreate(TObject*) {
    SicilNoVar = false;
    for (int i = 0; i < ComponentCount() && !SicilNoVar; ++i) {
        auto* edit = dynamic_cast<TWinControl*>(Component(i));
        if (!edit || !edit->InheritsFrom(u"TDBNEdit")) continue;
        if (!SameName(PropertyValue(edit, u"DataField").ToText(), u"SICILNO")) continue;
        SicilNoVar = true;
        SicilComp = edit;
    }
}

void TPFormChild::FormClose(TObject*, TCloseAction& Action) { FreeOnClose(*this, Action); }

void TPFormChild::WndProc(TMessage& message) {
    TPZelForm::WndProc(message);
    const auto* number = message.Msg == EmployeeNumberMessage ? ObjectOf<TStrings>(qint32(message.WParam)) : nullptr;
    if (!number || number->Count() == 0 || !SicilNoVar || !SicilComp->CanFocus()) return;
    SicilComp->SetFocus();  // first: an edit that is entered shows its record
    SetPropertyValue(SicilComp, u"Text", (*number)[0]);
}

#include "moc_pchild_form.cpp"
