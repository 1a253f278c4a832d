#pragma once

#include "module/period/ayici_devir_form.form.h"
#include "module/shell/pchild_form.h"

// Closes the part of the month that has been worked so far.
class TAyiciDevirForm : public TPFormChild, public TAyiciDevirFormComponents {
    Q_OBJECT

public:
    using TPFormChild::TPFormChild;

    void FormCreate(TObject* Sender);
    void FormActivate(TObject* Sender);
    void TamambnClick(TObject* Sender);
};
