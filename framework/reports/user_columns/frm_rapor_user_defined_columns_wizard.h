/*
 * Declares the form in which the user defines the keys, the query and the result fields of user
 * columns; its handlers share one draft, and AlterCreate is what makes a form ready for use.
 */
#pragma once

#include "framework/forms/zel_form.h"
#include "framework/reports/user_columns/frm_rapor_user_defined_columns_wizard.form.h"
#include "framework/reports/user_columns/user_defined_report_fields_manager.h"

// Edits a copy of the definition. The manager gets the copy once it has passed the check.
class TfrmRaporUserDefinedColumnsWizard : public TZelForm, public TfrmRaporUserDefinedColumnsWizardComponents {
    Q_OBJECT

public:
    using TZelForm::TZelForm;
    static std::unique_ptr<TfrmRaporUserDefinedColumnsWizard> AlterCreate(TUserDefinedReportFieldsManager& manager);

    void SayfalarChange(TObject* Sender);
    void GeriClick(TObject* Sender);
    void IleriClick(TObject* Sender);
    void EnableEditors(TObject* Sender);
    void DeleteChosen(TObject* Sender);

    void NewKeyField(TObject* Sender);
    void ShowKeyFieldControls(TObject* Sender);
    void CommitKey(TObject* Sender);
    void NewResultField(TObject* Sender);
    void ShowResultFieldControls(TObject* Sender);
    void CommitResult(TObject* Sender);

    bool CloseQuery() override;
    void WndProc(TMessage& message) override;

private:
    void FillWizardChoices();
    void ShowLists();
    void ClearAllDefinitions();
    void InsertKeyFieldName();
    void FinishWizard();
    bool CheckDefinition();

    // Not owned; set by AlterCreate.
    TUserDefinedReportFieldsManager* manager_ = nullptr;
    // A full manager and not just a definition, so that the check can run the query under a
    // separate SessionId.
    TUserDefinedReportFieldsManager draft_;
    // The draft as JSON, taken when it was loaded or last cleared.
    QString unchanged_;
};
