#pragma once

#include "module/period/toplu_silme_form.form.h"
#include "module/shell/pchild_form.h"

// Deletes the employees who left until a month.
class TTopluSilmeForm : public TPFormChild, public TTopluSilmeFormComponents {
    Q_OBJECT

public:
    using TPFormChild::TPFormChild;

    void FormCreate(TObject* Sender);
    void FormActivate(TObject* Sender);
    void TamambnClick(TObject* Sender);
};
