/*
 * Declares the window's event handlers together with the state they share: the listed day and a
 * flag that tells a display update from the clerk's input.
 */
#pragma once

#include "module/inputs/attendance/gun_devam_form.form.h"
#include "module/shell/table_editor_form.h"

// Program 210: what each employee worked on, day by day.
class TGunDevamFrm : public TTableEditorForm, public TGunDevamFrmComponents {
    Q_OBJECT

public:
    using TTableEditorForm::TTableEditorForm;

    void FormCreate(TObject* Sender);
    void PanTarihExit(TObject* Sender);
    void SicilnoExit(TObject* Sender);
    void KYGrupChange(TObject* Sender);
    void KyRehClick(TObject* Sender);
    void DetayKodExit(TObject* Sender);
    void ProjeRehClick(TObject* Sender);
    void TutarOran_RGChange(TObject* Sender);
    void GolgeEnter(TObject* Sender);
    void GunDevamQAfterInsert(TObject* Sender);
    void GunDevamQBeforePost(TObject* Sender);
    void GunDevamDSDataChange(TObject* Sender, TField* Field);
    void DevamGridWriteData(int Row);

private:
    QString RowsSql() const;
    void ShowKeyNames();
    void CheckDetailCode(const QString& code);

    TDateTime Tar = 0;  // the day whose rows are listed; 0 lists the whole month
    // True while ShowKeyNames fills the controls, so that KYGrupChange ignores the change.
    bool isShowing_ = false;
};
