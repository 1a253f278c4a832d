#pragma once

#include "module/shell/pchild_form.h"
#include "module/termination/fhr.form.h"

// Replaces program 110 in companies that are plants of one particular customer. It imports their employees from the
// customer's own database.
class TFHR : public TPFormChild, public TFHRComponents {
    Q_OBJECT

public:
    using TPFormChild::TPFormChild;

    void FormActivate(TObject* Sender);
    void isyeriClick(TObject* Sender);
    void Button1Click(TObject* Sender);
};
