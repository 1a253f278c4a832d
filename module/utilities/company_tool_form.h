#pragma once

#include "module/selection/zuvu_on_sorgu_form_ek2.h"
#include "module/utilities/company_tool_form.form.h"

struct SelectedEmployees;

// The window of a run over the lines of the current company's employees.
class TCompanyToolForm : public TZuvuOnSorguFormEk2, public TCompanyToolFormComponents {
    Q_OBJECT

public:
    using TZuvuOnSorguFormEk2::TZuvuOnSorguFormEk2;

    void FormCreate(TObject* Sender);
    // Stays on its page: leaving the first one again would make the selection anew, and another one after a refusal.
    void RaporBtn1Click(TObject* Sender);

protected:
    SelectedEmployees Selected() const;
};
