#pragma once

#include "module/utilities/provision_tool_form.h"
#include "module/utilities/prov_fark_frm.form.h"

// Program 213: accrues the difference between a payment and the provisions made for it.
class TProvFarkFrm : public TProvisionToolForm, public TProvFarkFrmComponents {
    Q_OBJECT

public:
    using TProvisionToolForm::TProvisionToolForm;

    void FormCreate(TObject* Sender);
    void FarkRehClick(TObject* Sender);
    void RaporBtn1Click(TObject* Sender);
};
