/*
 * Declares a data module on top of its form's components; the .inc follows the class and so can
 * name its methods.
 */
#include "platform/components/data_module.h"
#include "platform/components/timer.h"
#include "tests/wrong_form/wrong_form.form.h"

class TWrongForm : public TDataModule, public TWrongFormComponents {
public:
    void FormCreate(TObject* sender);
    void FormDestroy(TObject* sender);
    void WithoutSender();
};

#include "tests/wrong_form/wrong_form.form.inc"
