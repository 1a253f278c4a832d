#pragma once

#include "module/shell/pchild_form.h"
#include "module/termination/hmir_gir_form.form.h"

// Programs 123 and 129: an employee gets another number.
class THMirGirForm : public TPFormChild, public THMirGirFormComponents {
    Q_OBJECT

public:
    using TPFormChild::TPFormChild;

    void FormCreate(TObject* Sender);
    void FormActivate(TObject* Sender);
    void ESicNo_RehClick(TObject* Sender);
    void ESicNoExit(TObject* Sender);
    void YSicNoExit(TObject* Sender);
    void tamambtnClick(TObject* Sender);

private:
    // Both return the typed number, and refuse one that cannot be used.
    QString ReadOldNumber();
    QString ReadNewNumber();
};
