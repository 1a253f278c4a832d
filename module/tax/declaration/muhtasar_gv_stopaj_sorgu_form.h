#pragma once

#include "module/tax/declaration/annex_form.h"
#include "module/tax/declaration/muhtasar_gv_stopaj_sorgu_form.form.h"

// Program 271: lists the income tax that the state waives in priority regions.
class TMuhtasarGVStopajSorguForm : public TAnnexForm, public TMuhtasarGVStopajSorguFormComponents {
    Q_OBJECT

public:
    using TAnnexForm::TAnnexForm;

    void RaporBtn1Click(TObject* Sender);
};
