#pragma once

#include "module/entry/ucr_scl_yan_form.form.h"
#include "module/selection/zuvu_on_sorgu_form_ek.h"

// Writes the wages of the scale into the current month. The selection chooses scale codes, not employees: it includes
// everybody who shares a code with a selected employee.
class TUcrSclYanForm : public TZuvuOnSorguFormEk, public TUcrSclYanFormComponents {
    Q_OBJECT

public:
    using TZuvuOnSorguFormEk::TZuvuOnSorguFormEk;

    void FormCreate(TObject* Sender);
    void RaporBtn1Click(TObject* Sender);

private:
    QString SelectedCodesSql() const;
};
