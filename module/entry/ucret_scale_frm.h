#pragma once

#include "module/entry/ucret_scale_frm.form.h"
#include "module/shell/table_editor_form.h"

// The wage scale of the current month. Each row is the wage for one code from a number of years of service on.
class TUcretScaleFrm : public TTableEditorForm, public TUcretScaleFrmComponents {
    Q_OBJECT

public:
    using TTableEditorForm::TTableEditorForm;

    void FormCreate(TObject* Sender);
    void KODChange(TObject* Sender);
    void YilSayExit(TObject* Sender);
    void PanUstExit(TObject* Sender);
    void DovTipChange(TObject* Sender);
    void ScaleQBeforePost(TObject* Sender);
    void YansitClick(TObject* Sender);
};
