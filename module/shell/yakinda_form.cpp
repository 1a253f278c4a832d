#include "module/shell/yakinda_form.h"

#include "platform/controls/standard.h"

#include "module/shell/yakinda_form.form.inc"

TForm* TYakindaForm::Open(const ProgramStart& start) {
    auto* form = CreateComponent<TYakindaForm>(start.owner, start.module, start.program);
    form->CanDoSaveFormLayout = false;
    form->SetCaption(start.caption);
    form->Program->SetCaption(start.caption);
    return form;
}

void TYakindaForm::FormClose(TObject*, TCloseAction& Action) { Action = caFree; }
void TYakindaForm::KapatClick(TObject*) { Close(); }

#include "moc_yakinda_form.cpp"
