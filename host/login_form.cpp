/*
 * Shows the login window and returns the chosen account. users_ and companies_ run parallel to the
 * two lists, so a list index is also a vector index. Choosing a user refills the companies, and
 * the chosen company decides whether the password field is enabled.
 */
#include "host/login_form.h"

#include "platform/controls/standard.h"

#include "host/login_form.form.inc"

std::optional<Login> TLoginForm::Ask(const std::vector<Account>& accounts, const Account& proposed) {
    const std::unique_ptr<TLoginForm> form(CreateComponent<TLoginForm>());
    form->accounts_ = accounts;
    for (const Account& account : accounts) {
        // Lists each user once: accounts Ali/1, Ali/2 and Veli/1 give Ali and Veli.
        if (std::ranges::any_of(form->users_, std::bind_front(&Account::IsOfSameUser, &account))) continue;
        form->users_.push_back(account);
        const int place = form->Kullanici->Items()->Add(account.name);
        if (account.IsOfSameUser(proposed)) form->Kullanici->SetItemIndex(place);
    }
    // Needs a selected user, so the proposed account must belong to one of the accounts.
    form->ListCompanies(proposed.company);
    form->Sifre->SetFocus();
    if (form->ShowModal() != mrOk) return {};
    return Login{form->ChosenAccount(), form->Sifre->Text()};
}

void TLoginForm::ListCompanies(const QString& chosen) {
    companies_.clear();
    Isyeri->Clear();
    for (const Account& account : accounts_) {
        if (!account.IsOfSameUser(users_.at(size_t(Kullanici->ItemIndex())))) continue;
        companies_.push_back(account);
        const int place = Isyeri->Items()->Add(account.company + u"  "_s + account.companyTitle);
        // The first company is the default until a match replaces it. With 10, 20, 30 and 20
        // chosen, index 0 is selected, then index 1.
        if (place == 0 || account.company == chosen) Isyeri->SetItemIndex(place);
    }
    IsyeriChange(Isyeri);
}

const Account& TLoginForm::ChosenAccount() const { return companies_.at(size_t(Isyeri->ItemIndex())); }

void TLoginForm::KullaniciChange(TObject*) {
    Sifre->Clear();
    // Copies the company's text, because ListCompanies clears the vector that ChosenAccount()
    // refers to.
    ListCompanies(QString(ChosenAccount().company));
}

void TLoginForm::IsyeriChange(TObject*) { Sifre->SetEnabled(ChosenAccount().HasPassword()); }

void TLoginForm::TamamClick(TObject*) {
    if (ChosenAccount().Accepts(Sifre->Text())) {
        // Set only for an accepted password; otherwise the window stays open for another try.
        ModalResult = mrOk;
        return;
    }
    Application().MessageBox(u"Şifre yanlış."_s, {}, TApplication::Warning);
    Sifre->Clear();
    Sifre->SetFocus();
}

#include "moc_login_form.cpp"
