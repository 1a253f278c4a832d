#pragma once

#include "module/tax/declaration/annex_form.h"
#include "module/tax/declaration/muhtasar_isci.form.h"

// Program 269: counts the workers at the minimum wage and those above it, and adds up their taxes.
class TMuhtasarIsci : public TAnnexForm, public TMuhtasarIsciComponents {
    Q_OBJECT

public:
    using TAnnexForm::TAnnexForm;

    void RaporBtn1Click(TObject* Sender);
};
