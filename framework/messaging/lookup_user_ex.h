#pragma once

#include <optional>

#include "framework/forms/zel_form.h"
#include "framework/foundation/users.h"
#include "framework/messaging/lookup_user_ex.form.h"

// The suite's users, to be ticked.
class TfrmLookupUserEx : public TZelForm, public TfrmLookupUserExComponents {
    Q_OBJECT

public:
    struct User {
        int SSOUSERID;
        QString KULLANICI_ISIM;
        QString ISIM_SOYAD;
    };
    // Those with these single-sign-on numbers are ticked at first. Nothing when it is cancelled.
    static std::optional<std::vector<User>> ShowLookupUserExt(const std::vector<int>& ticked, bool useBranch);

    explicit TfrmLookupUserEx(bool useBranch);

    void FormCreate(TObject* Sender);
    void mnSe1Click(TObject* Sender);
    void mnKaldr1Click(TObject* Sender);

private:
    void TickAll(bool ticked);

    TKullanPEngine fKullanpEngine;
    std::vector<TKullanP*> rows_;
};
