/*
 * Declares the window that edits MALIMUSAVIR; the shared table editor does everything beyond its
 * setup.
 */
#pragma once

#include "module/records/mali_mus_form.form.h"
#include "module/shell/table_editor_form.h"

// Window for the company's financial adviser.
class TMaliMus_Form : public TTableEditorForm, public TMaliMus_FormComponents {
    Q_OBJECT

public:
    using TTableEditorForm::TTableEditorForm;

    // Binds the data source and its query to the table editor.
    void FormCreate(TObject* Sender);
};
