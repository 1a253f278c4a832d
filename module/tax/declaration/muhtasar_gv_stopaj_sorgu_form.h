#pragma once

#include "module/tax/declaration/annex_form.h"
#include "module/tax/declaration/muhtasar_gv_stopaj_sorgu_form.form.h"

// Program 271: the income tax that is written off in the regions of priority.
class TMuhtasarGVStopajSorguForm : public TAnnexForm, public TMuhtasarGVStopajSorguFormComponents {
    Q_OBJECT

public:
    using TAnnexForm::TAnnexForm;

    void RaporBtn1Click(TObject* Sender);
};
