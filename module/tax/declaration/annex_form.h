#pragma once

#include "module/selection/zuvu_on_sorgu_form.h"
#include "module/tax/declaration/annex_form.form.h"

struct AnnexOrder;

// Lets the user choose the workplaces and months for an annex of the withholding declaration.
class TAnnexForm : public TZuvuOnSorguForm, public TAnnexFormComponents {
    Q_OBJECT

public:
    using TZuvuOnSorguForm::TZuvuOnSorguForm;

    void FormCreate(TObject* Sender);
    void sirket1Exit(TObject* Sender);

    QString IsyeriKisit() const override;

protected:
    // Reads the choice; refuses an invalid year. A quarter ends with the chosen month.
    AnnexOrder ReadOrder();
};
