#pragma once

#include "module/period/doviz_olustur_form.form.h"
#include "module/selection/zuvu_on_sorgu_form_ek2.h"

// Converts wages that were agreed in a foreign currency to this month's wages in liras.
class TDovizOlusturForm : public TZuvuOnSorguFormEk2, public TDovizOlusturFormComponents {
    Q_OBJECT

public:
    using TZuvuOnSorguFormEk2::TZuvuOnSorguFormEk2;

    void FormCreate(TObject* Sender);
    void FormActivate(TObject* Sender);
    void Doviz_CinsiChange(TObject* Sender);
    void RaporBtn1Click(TObject* Sender);
};
