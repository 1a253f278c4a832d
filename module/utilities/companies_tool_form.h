#pragma once

#include "module/selection/zuvu_on_sorgu_form_ek.h"
#include "module/utilities/companies_tool_form.form.h"

struct SelectedEmployees;

// Base of the windows that change payroll lines of many employees in a range of companies.
class TCompaniesToolForm : public TZuvuOnSorguFormEk, public TCompaniesToolFormComponents {
    Q_OBJECT

public:
    using TZuvuOnSorguFormEk::TZuvuOnSorguFormEk;

    void FormCreate(TObject* Sender);
    // Stays on the current page, unlike the base class. Leaving the first page again would rebuild the selection, which
    // could then differ after a refusal.
    void RaporBtn1Click(TObject* Sender);

protected:
    SelectedEmployees Selected() const;
};
