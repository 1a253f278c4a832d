#pragma once

#include "module/selection/zuvu_on_sorgu_form.h"
#include "module/tax/declaration/annex_form.form.h"

struct AnnexOrder;

// Asks for which workplaces and months an annex of the withholding declaration is made.
class TAnnexForm : public TZuvuOnSorguForm, public TAnnexFormComponents {
    Q_OBJECT

public:
    using TZuvuOnSorguForm::TZuvuOnSorguForm;

    void FormCreate(TObject* Sender);
    void sirket1Exit(TObject* Sender);

    QString IsyeriKisit() const override;

protected:
    AnnexOrder ReadOrder();  // refuses a year that is none
};
