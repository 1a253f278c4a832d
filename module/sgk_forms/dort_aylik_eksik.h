#pragma once

#include "module/selection/zuvu_on_sorgu_form_ek.h"
#include "module/sgk_forms/dort_aylik_eksik.form.h"

// Program 204: lists employees who were declared with fewer days than the month has, and the reasons.
class TDortAylikEksik : public TZuvuOnSorguFormEk, public TDortAylikEksikComponents {
    Q_OBJECT

public:
    using TZuvuOnSorguFormEk::TZuvuOnSorguFormEk;

    void FormCreate(TObject* Sender);
    void Ay__1Exit(TObject* Sender);
    void genel_kisitExit(TObject* Sender);
    void RaporBtn1Click(TObject* Sender);
};
