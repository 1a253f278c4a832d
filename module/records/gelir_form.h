#pragma once

#include "module/records/gelir_form.form.h"
#include "module/shell/table_editor_form.h"

struct ProgramStart;

// The eight brackets of one of the company's tax tables in the current year.
class TGelirForm : public TTableEditorForm, public TGelirFormComponents {
    Q_OBJECT

public:
    using TTableEditorForm::TTableEditorForm;

    void FormCreate(TObject* Sender);
    void Gelir_dsDataChange(TObject* Sender, TField* Field);
    void Qu_GelirAfterPost(TObject* Sender);

    static TGelirForm* Open(const ProgramStart& start);
    static TGelirForm* Gelir_tablolari_giris(TComponent* AOwner, const QString& table, int program);

protected:
    QString tableName_ = u"GELIR"_s;
};
