#pragma once

#include "module/selection/zuvu_on_sorgu_form_ek.h"
#include "module/utilities/companies_tool_form.form.h"

struct SelectedEmployees;

// The window of a run over the lines of employees of a range of companies.
class TCompaniesToolForm : public TZuvuOnSorguFormEk, public TCompaniesToolFormComponents {
    Q_OBJECT

public:
    using TZuvuOnSorguFormEk::TZuvuOnSorguFormEk;

    void FormCreate(TObject* Sender);
    // Stays on its page: leaving the first one again would make the selection anew, and another one after a refusal.
    void RaporBtn1Click(TObject* Sender);

protected:
    SelectedEmployees Selected() const;
};
