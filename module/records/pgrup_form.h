#pragma once

#include "module/records/pgrup_form.form.h"
#include "module/shell/table_editor_form.h"

// Codes and their names, of the table that a program is opened with.
class TPGrupForm : public TTableEditorForm, public TPGrupFormComponents {
    Q_OBJECT

public:
    using TTableEditorForm::TTableEditorForm;

protected:
    struct CodeTableOptions {
        QString table;
        QString caption;
        QString codeCaption;  // both empty for the usual ones
        QString nameCaption;
    };
    template <class Form>
    static Form* Create(TComponent* AOwner, int program, CodeTableOptions options) {
        auto form = std::make_unique<Form>(AOwner, -1, program);
        form->options_ = std::move(options);
        form->AfterConstruction();
        return form.release();
    }
    // Labels that are given none keep theirs.
    void ShowGrup_Form(const QString& caption, const QString& codeCaption, const QString& nameCaption,
                       const QString& codeField, const QString& nameField, TDataSource* source);
    // After rows were written past the query.
    void ReadAgain() const;

    CodeTableOptions options_;
};
