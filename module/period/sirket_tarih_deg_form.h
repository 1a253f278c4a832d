#pragma once

#include "module/period/sirket_tarih_deg_form.form.h"
#include "module/shell/pchild_form.h"

// Moves the work of the company's current month to another month.
class TSirketTarihDegForm : public TPFormChild, public TSirketTarihDegFormComponents {
    Q_OBJECT

public:
    using TPFormChild::TPFormChild;

    void FormCreate(TObject* Sender);
    void FormActivate(TObject* Sender);
    void TamambnClick(TObject* Sender);
};
