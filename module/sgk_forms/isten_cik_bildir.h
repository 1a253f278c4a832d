#pragma once

#include "module/selection/zuvu_on_sorgu_form_ek2.h"
#include "module/sgk_forms/isten_cik_bildir.form.h"

// Program 199: prints the SGK declaration for employees who leave in the current month, with the earnings of their last
// two months.
class TIstenCikBildir : public TZuvuOnSorguFormEk2, public TIstenCikBildirComponents {
    Q_OBJECT

public:
    using TZuvuOnSorguFormEk2::TZuvuOnSorguFormEk2;

    void FormCreate(TObject* Sender);
    void RaporBtn1Click(TObject* Sender);
};
