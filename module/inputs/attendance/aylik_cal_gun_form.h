#pragma once

#include "module/inputs/attendance/aylik_cal_gun_form.form.h"
#include "module/shell/table_editor_form.h"

// Program 232: the working days of the current month, for companies that do not count 30.
class TfrmAylikCalGun : public TTableEditorForm, public TfrmAylikCalGunComponents {
    Q_OBJECT

public:
    using TTableEditorForm::TTableEditorForm;

    void FormCreate(TObject* Sender);
    void xqAycalGunBeforeInsert(TObject* Sender);
    void xqAycalGunBeforePost(TObject* Sender);
};
