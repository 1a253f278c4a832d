/*
 * Declares the window whose events check a bank code, show the bank's name and pick a city.
 */
#pragma once

#include "module/records/bank_sube_form.form.h"
#include "module/shell/table_editor_form.h"

// Window for the branches of the banks.
class TBankSubeForm : public TTableEditorForm, public TBankSubeFormComponents {
    Q_OBJECT

public:
    using TTableEditorForm::TTableEditorForm;

    void FormCreate(TObject* Sender);
    void BankaKoduExit(TObject* Sender);
    void IlKodu_RehClick(TObject* Sender);
    void Sube_dsDataChange(TObject* Sender, TField* Field);
    // Runs a look-up for the given grid row.
    void ListeWriteData(int Row);
};
