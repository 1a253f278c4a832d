#pragma once

#include "module/sgk_online/employment/frm_toplu_cikis_ebildirge.form.h"
#include "module/sgk_online/employment/toplu_bildirge_form.h"

// Declares the exits of the current month.
class TFrmTopluCikisEBildirge : public TTopluBildirgeForm, public TFrmTopluCikisEBildirgeComponents {
    Q_OBJECT

public:
    using TTopluBildirgeForm::TTopluBildirgeForm;

    void KolayKisitlar() override;

private:
    QStringList Declare(const EmploymentSelection& selection) override;
};
