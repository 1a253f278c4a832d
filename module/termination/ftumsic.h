#pragma once

#include "module/shell/pchild_form.h"
#include "module/termination/ftumsic.form.h"

// Removes the second character from the employees' numbers. The program is in no menu.
class Tftumsic : public TPFormChild, public TftumsicComponents {
    Q_OBJECT

public:
    using TPFormChild::TPFormChild;

    void FormActivate(TObject* Sender);
    void tamambtnClick(TObject* Sender);
};
