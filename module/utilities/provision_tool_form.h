#pragma once

#include "module/utilities/company_tool_form.h"
#include "module/utilities/provision_tool_form.form.h"

struct ProvisionItems;

// Base of the windows that accrue a provision without a stored definition.
class TProvisionToolForm : public TCompanyToolForm, public TProvisionToolFormComponents {
    Q_OBJECT

public:
    using TCompanyToolForm::TCompanyToolForm;

    void FormCreate(TObject* Sender);
    void hesKyRehClick(TObject* Sender);
    void ProvRehClick(TObject* Sender);

protected:
    ProvisionItems Items() const;
};
