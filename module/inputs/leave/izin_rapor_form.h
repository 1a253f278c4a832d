#pragma once

#include <list>

#include "module/inputs/leave/izin_rapor_form.form.h"
#include "module/selection/zuvu_on_sorgu_form_ek.h"
#include "platform/controls/key_filter.h"

// Program 197: each employee's leave, earned, taken and left, and what the rest is worth.
class TIzinRapForm : public TZuvuOnSorguFormEk, public TIzinRapFormComponents {
    Q_OBJECT

public:
    using TZuvuOnSorguFormEk::TZuvuOnSorguFormEk;

    void FormCreate(TObject* Sender);
    void FormActivate(TObject* Sender);
    void RaporBtn1Click(TObject* Sender);
    void OnSorguPContChanging(TObject* Sender, bool& AllowChange);

private:
    std::list<KeyFilter> lastFields_;
};
