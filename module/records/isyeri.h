#pragma once

#include "module/records/isyeri.form.h"
#include "module/shell/table_editor_form.h"

// The card of the current company. It is stored together with its copy for the current month and with the company's SGK
// login.
class Tisyeri : public TTableEditorForm, public TisyeriComponents {
    Q_OBJECT

public:
    using TTableEditorForm::TTableEditorForm;

    void FormCreate(TObject* Sender);
    void sirket_dsDataChange(TObject* Sender, TField* Field);
    void defhesapExit(TObject* Sender);
    void hesap_rehberClick(TObject* Sender);
    void cbKarakterGosterClick(TObject* Sender);
    void DigitsKeyPress(TObject* Sender, QChar& Key);
    void golge_sayfaEnter(TObject* Sender);

    void sirketAfterInsert(TObject* Sender);
    void sirketBeforePost(TObject* Sender);
    void sirketAfterPost(TObject* Sender);
    void kodprmBeforePost(TObject* Sender);

private:
    void CheckCard();
};
