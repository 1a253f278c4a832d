#pragma once

#include "module/selection/graphic_form.h"
#include "module/selection/zuvu_on_sorgu_form_ek2.h"
#include "module/sgk_forms/calis_kim_bild.form.h"

// Program 233: prints the form that reports an employee's identity to the police.
class TfrmCalisKimBild : public TZuvuOnSorguFormEk2, public TfrmCalisKimBildComponents {
    Q_OBJECT

public:
    using TZuvuOnSorguFormEk2::TZuvuOnSorguFormEk2;

    void FormCreate(TObject* Sender);
    void RaporBtn1Click(TObject* Sender);

private:
    void AddWorkplace(FormPage page, const TDataSet& company) const;
    void AddEarlierWork(FormPage page) const;
    void AddPreparer(FormPage page) const;
};
