/*
 * Runs the editor of TGelirForm on the table VERGIIADE. Both functions that open the window end in
 * DoCreate, which names the table before the base class goes on.
 */
#include "module/records/vergi_iade_form.h"

#include "module/shell/table_editor_parts.h"

#include "module/records/vergi_iade_form.form.inc"

namespace {
const ProgramForm<TVergiIadeForm> registration;
}

TVergiIadeForm* TVergiIadeForm::Open(const ProgramStart& start) {
    return DilCreate<TVergiIadeForm>(start.owner, start.textModulePosition, start.program, start.module);
}

// The table name passed in is ignored, because DoCreate sets it.
TVergiIadeForm* TVergiIadeForm::Gelir_tablolari_giris(TComponent* AOwner, const QString&, int program) {
    return CreateComponent<TVergiIadeForm>(AOwner, -1, program);
}

void TVergiIadeForm::DoCreate() {
    tableName_ = u"VERGIIADE"_s;
    TGelirForm::DoCreate();
}

#include "moc_vergi_iade_form.cpp"
