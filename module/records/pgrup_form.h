#pragma once

#include "module/records/pgrup_form.form.h"
#include "module/shell/table_editor_form.h"

// Edits the codes and names in the table with which the program was opened.
class TPGrupForm : public TTableEditorForm, public TPGrupFormComponents {
    Q_OBJECT

public:
    using TTableEditorForm::TTableEditorForm;

protected:
    struct CodeTableOptions {
        QString table;
        QString caption;
        QString codeCaption;  // this and the next are empty for the usual captions
        QString nameCaption;
    };
    template <class Form>
    static Form* Create(TComponent* AOwner, int program, CodeTableOptions options) {
        auto form = std::make_unique<Form>(AOwner, -1, program);
        form->options_ = std::move(options);
        form->AfterConstruction();
        return form.release();
    }
    // If `codeCaption` or `nameCaption` is empty, that label keeps its caption.
    void ShowGrup_Form(const QString& caption, const QString& codeCaption, const QString& nameCaption,
                       const QString& codeField, const QString& nameField, TDataSource* source);
    // Shows rows that were written by other statements than those of the form's query.
    void ReadAgain() const;

    CodeTableOptions options_;
};
