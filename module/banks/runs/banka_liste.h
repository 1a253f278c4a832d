#pragma once

#include "module/banks/runs/banka_liste.form.h"
#include "module/selection/zuvu_on_sorgu_form_ek.h"

// Program 77: lists how much employees are paid at one bank, for one of their four accounts.
class TBanka_Liste : public TZuvuOnSorguFormEk, public TBanka_ListeComponents {
    Q_OBJECT

public:
    using TZuvuOnSorguFormEk::TZuvuOnSorguFormEk;

    void FormCreate(TObject* Sender);
    void Banka_kodu_rehClick(TObject* Sender);
    void RaporBtn1Click(TObject* Sender);
};
