#pragma once

#include "module/pension/frm_bem_sirket.form.h"
#include "module/shell/table_editor_form.h"

// Program 262: the pension companies, with the addresses and logins of their online services.
class TfrmBEMSirket : public TTableEditorForm, public TfrmBEMSirketComponents {
    Q_OBJECT

public:
    using TTableEditorForm::TTableEditorForm;

    void FormCreate(TObject* Sender);
    void DSBemSirketDataChange(TObject* Sender, TField* Field);
    void QBemSirketBeforePost(TObject* Sender);
    void QBemSirketBeforeDelete(TObject* Sender);
    void firmatipiChange(TObject* Sender);
    void CredentialChange(TObject* Sender);
    void UCRETODEMEGUNUExit(TObject* Sender);

private:
    void CheckPayDay();

    bool showsCredentials_ = false;
    std::vector<std::pair<QString, QString>> proposedValues_;  // by column, for the row that is shown
};
