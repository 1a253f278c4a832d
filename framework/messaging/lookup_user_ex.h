#pragma once

#include <optional>

#include "framework/forms/zel_form.h"
#include "framework/foundation/users.h"
#include "framework/messaging/lookup_user_ex.form.h"

// A window in which the user ticks other users of the suite.
class TfrmLookupUserEx : public TZelForm, public TfrmLookupUserExComponents {
    Q_OBJECT

public:
    struct User {
        int SSOUSERID;
        QString KULLANICI_ISIM;
        QString ISIM_SOYAD;
    };
    // Users with the single-sign-on numbers in `ticked` are ticked at first. Returns nothing when the user cancels.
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
