#pragma once

#include <optional>

#include "host/host_session.h"
#include "host/new_company_form.form.h"
#include "platform/controls/form.h"

// Sets up a company, in a new database or in an existing one.
class TNewCompanyForm : public TForm, public TNewCompanyFormComponents {
    Q_OBJECT

public:
    using TForm::TForm;

    // Returns the login of the new company's administrator, or nothing if the user cancels.
    static std::optional<Login> Run();

    void KurClick(TObject* Sender);

private:
    bool CheckOrWarn(bool condition, TWinControl& field, const QString& warning);
    bool IsFilledIn();

    Login made_;
};
