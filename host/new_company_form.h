#pragma once

#include <optional>

#include "host/host_session.h"
#include "host/new_company_form.form.h"
#include "platform/controls/form.h"

// Makes a database for a company, or adds one to a database.
class TNewCompanyForm : public TForm, public TNewCompanyFormComponents {
    Q_OBJECT

public:
    using TForm::TForm;

    // The new company's administrator; nothing when the user gives up.
    static std::optional<Login> Run();

    void KurClick(TObject* Sender);

private:
    bool CheckOrWarn(bool condition, TWinControl& field, const QString& warning);
    bool IsFilledIn();

    Login made_;
};
