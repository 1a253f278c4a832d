/*
 * Declares the editor for file positions, whose handlers keep the radio groups and the current
 * table row in step.
 */
#pragma once

#include "module/inputs/files/pdks_param_form.form.h"
#include "module/shell/table_editor_form.h"

// Program 12: where the fields stand in the files of time-attendance systems.
class Tpdksdevirparam : public TTableEditorForm, public TpdksdevirparamComponents {
    Q_OBJECT

public:
    using TTableEditorForm::TTableEditorForm;

    void FormCreate(TObject* Sender);
    void tipClick(TObject* Sender);
    void dtClick(TObject* Sender);
    void PanUstExit(TObject* Sender);
    void RehberBtn1Click(TObject* Sender);
    void RehberBtn2Click(TObject* Sender);
    void pdksdevir_quBeforePost(TObject* Sender);
    void pdksdevir_dsDataChange(TObject* Sender, TField* Field);
    void devirgridWriteData(int Row);

private:
    // Stores a choice of the user as part of the row's key; does nothing while isShowing_ is set.
    void Choose(const QString& column, const Variant& value);
    void ShowChoices();

    // True while code, not the user, sets the radio groups.
    bool isShowing_ = false;
};
