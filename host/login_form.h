#pragma once

#include <optional>

#include "host/host_session.h"
#include "host/login_form.form.h"
#include "platform/controls/form.h"

// Who works, and for which of his companies.
class TLoginForm : public TForm, public TLoginFormComponents {
    Q_OBJECT

public:
    using TForm::TForm;

    // Nothing when he gives up; otherwise one of the accounts, with a password that it accepts.
    static std::optional<Login> Ask(const std::vector<Account>& accounts, const Account& proposed);

    void KullaniciChange(TObject* Sender);
    void IsyeriChange(TObject* Sender);
    void TamamClick(TObject* Sender);

private:
    void ListCompanies(const QString& chosen);
    const Account& ChosenAccount() const;

    std::vector<Account> accounts_;
    std::vector<Account> users_, companies_;  // as the two lists have them
};
