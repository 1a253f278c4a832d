#pragma once

#include "module/sgk_online/employment/frm_toplu_giris_ebildirge.form.h"
#include "module/sgk_online/employment/toplu_bildirge_form.h"

// Declares the entries from the first day of the current month on, including those of later months.
class TFrmTopluGirisEBildirge : public TTopluBildirgeForm, public TFrmTopluGirisEBildirgeComponents {
    Q_OBJECT

public:
    using TTopluBildirgeForm::TTopluBildirgeForm;

    void KolayKisitlar() override;

private:
    QStringList Declare(const EmploymentSelection& selection) override;
};
