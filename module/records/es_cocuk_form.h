#pragma once

#include "module/records/es_cocuk_form.form.h"
#include "module/shell/table_editor_form.h"

// Program 23: spouse, parents and children of the employees, one row for each relation.
class TEsCocukForm : public TTableEditorForm, public TEsCocukFormComponents {
    Q_OBJECT

public:
    using TTableEditorForm::TTableEditorForm;

    void FormCreate(TObject* Sender);
    void SicilNoExit(TObject* Sender);
    void SicilNo_RehClick(TObject* Sender);
    void TurChange(TObject* Sender);
    void AdresGetirClick(TObject* Sender);
    void EsCocuk_dsDataChange(TObject* Sender, TField* Field);
    void ListeWriteData(int Row);
    void ListeDblClick(TObject* Sender);
    void Qu_EsCocukAfterInsert(TObject* Sender);
    void Qu_EsCocukBeforePost(TObject* Sender);
    void Qu_EsCocukBeforeDelete(TObject* Sender);
    void Qu_EsCocukAfterChange(TObject* Sender);

private:
    QString EmployeeNumber() const;
    bool ReadEmployee(const QString& number);
    void ShowMember(const QString& employee, int relation);
    void SetSexByRelation();

    QString changedEmployee_;  // employee whose family row is being stored or deleted
};
