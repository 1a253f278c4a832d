#pragma once

#include "module/tax/declaration/annex_form.h"
#include "module/tax/declaration/muhtasar_isci.form.h"

// Program 269: how many were employed at the minimum wage and above it, and their taxes.
class TMuhtasarIsci : public TAnnexForm, public TMuhtasarIsciComponents {
    Q_OBJECT

public:
    using TAnnexForm::TAnnexForm;

    void RaporBtn1Click(TObject* Sender);
};
