#pragma once

#include "module/shell/pchild_form.h"
#include "module/termination/fhr.form.h"

// Stands in the place of program 110 in the companies of one customer's plants: reads their people from his own
// database.
class TFHR : public TPFormChild, public TFHRComponents {
    Q_OBJECT

public:
    using TPFormChild::TPFormChild;

    void FormActivate(TObject* Sender);
    void isyeriClick(TObject* Sender);
    void Button1Click(TObject* Sender);
};
