#pragma once

#include "module/tax/declaration/annex_form.h"
#include "module/tax/declaration/muhtasar_arge_gv_stopaj_sorgu_form.form.h"

// Program 270: lists the income tax that the state waives for each worker in research and development.
class TMuhtasarArgeGVStopajSorguForm : public TAnnexForm, public TMuhtasarArgeGVStopajSorguFormComponents {
    Q_OBJECT

public:
    using TAnnexForm::TAnnexForm;

    void FormCreate(TObject* Sender);
    void RaporBtn1Click(TObject* Sender);
};
