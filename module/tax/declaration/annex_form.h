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
    // Reads what the user has chosen, and refuses an invalid year. For a quarter, the chosen month is its last one.
    AnnexOrder ReadOrder();
};
