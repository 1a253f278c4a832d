#pragma once

#include "module/period/toplu_silme_form.form.h"
#include "module/shell/pchild_form.h"

// Deletes employees who left in a chosen month or earlier.
class TTopluSilmeForm : public TPFormChild, public TTopluSilmeFormComponents {
    Q_OBJECT

public:
    using TPFormChild::TPFormChild;

    void FormCreate(TObject* Sender);
    void FormActivate(TObject* Sender);
    void TamambnClick(TObject* Sender);
};
