#pragma once

#include "module/payslips/bos_puantaj.form.h"
#include "module/selection/zuvu_on_sorgu_form.h"

// Program 143: an empty payroll sheet of one wage code, to be filled in by hand.
class TBospuantaj : public TZuvuOnSorguForm, public TBospuantajComponents {
    Q_OBJECT

public:
    using TZuvuOnSorguForm::TZuvuOnSorguForm;

    void FormCreate(TObject* Sender);
    void heskodExit(TObject* Sender);
    void heskod_rehberClick(TObject* Sender);
    void sicilno1_rehberClick(TObject* Sender);
    void sicilno2_rehberClick(TObject* Sender);
    void RaporBtn1Click(TObject* Sender);

private:
    void KolayKisitlar();
};
