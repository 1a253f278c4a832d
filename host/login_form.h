#pragma once

#include <optional>

#include "host/host_session.h"
#include "host/login_form.form.h"
#include "platform/controls/form.h"

// Asks for the user, his password and the company in which he wants to work.
class TLoginForm : public TForm, public TLoginFormComponents {
    Q_OBJECT

public:
    using TForm::TForm;

    // Returns one of the accounts with its correct password, or nothing if the user cancels.
    static std::optional<Login> Ask(const std::vector<Account>& accounts, const Account& proposed);

    void KullaniciChange(TObject* Sender);
    void IsyeriChange(TObject* Sender);
    void TamamClick(TObject* Sender);

private:
    void ListCompanies(const QString& chosen);
    const Account& ChosenAccount() const;

    std::vector<Account> accounts_;
    std::vector<Account> users_, companies_;  // in the order of the window's two lists
};
