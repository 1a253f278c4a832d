#pragma once

#include "module/shell/pchild_form.h"
#include "module/utilities/fpuan_hazirlik.form.h"

struct CompanyMonth;

// Program 116: builds the totals of a difference payroll for its reports.
class TFpuanHazirlik : public TPFormChild, public TFpuanHazirlikComponents {
    Q_OBJECT

public:
    using TPFormChild::TPFormChild;

    void FormCreate(TObject* Sender);
    void FormActivate(TObject* Sender);
    void TamamClick(TObject* Sender);
    void IptalClick(TObject* Sender);

private:
    CompanyMonth Yil_ay_kontrol() const;
};
