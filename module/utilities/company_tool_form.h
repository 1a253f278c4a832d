#pragma once

#include "module/selection/zuvu_on_sorgu_form_ek2.h"
#include "module/utilities/company_tool_form.form.h"

struct SelectedEmployees;

// Base of the windows that change payroll lines or fixed items of many employees of the current company.
class TCompanyToolForm : public TZuvuOnSorguFormEk2, public TCompanyToolFormComponents {
    Q_OBJECT

public:
    using TZuvuOnSorguFormEk2::TZuvuOnSorguFormEk2;

    void FormCreate(TObject* Sender);
    // Stays on the current page, unlike the base class. Leaving the first page again would rebuild the selection, which
    // could then differ after a refusal.
    void RaporBtn1Click(TObject* Sender);

protected:
    SelectedEmployees Selected() const;
};
