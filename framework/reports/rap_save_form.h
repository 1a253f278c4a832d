#pragma once

#include "framework/forms/basis_zel_form.h"
#include "framework/reports/rap_save_form.form.h"

class TField;

// The window that sets the folder for each user's report files, for each company.
class TRapSaveForm : public TBasisZelForm, public TRapSaveFormComponents {
    Q_OBJECT

public:
    using TBasisZelForm::TBasisZelForm;
    static constexpr int Program = 75;

    void FormCreate(TObject* Sender);
    void FormActivate(TObject* Sender);
    void FormClose(TObject*, TCloseAction& Action) { Action = caFree; }
    void OkBtnClick(TObject* Sender);
    void IptBtnClick(TObject* Sender);
    void EkleBtnClick(TObject* Sender);
    void SilBtnClick(TObject* Sender);
    void KullRehClick(TObject* Sender);
    void SirketRehBtnClick(TObject* Sender);
    void DizinRehClick(TObject* Sender);
    void RapSvDir_DSDataChange(TObject* Sender, TField* Field);
    void RapSvDir_QBeforePost(TObject* Sender);

private:
    bool FindUser();
    void SetFieldText(QStringView field, const QString& value);
};

// The name under which the table of folders stores the session's company.
QString SaveFolderCompany();
