#pragma once

#include "module/utilities/provision_tool_form.h"
#include "module/utilities/prov_hes_frm.form.h"

// Program 212: accrues, as a provision, what an item would pay for each employee's days of the month.
class TProvHesFrm : public TProvisionToolForm, public TProvHesFrmComponents {
    Q_OBJECT

public:
    using TProvisionToolForm::TProvisionToolForm;

    void RaporBtn1Click(TObject* Sender);
};
