/*
 * Declares a variant of TGelirForm that differs in its table, which DoCreate sets, and in the
 * functions that open it.
 */
#pragma once

#include "module/records/gelir_form.h"
#include "module/records/vergi_iade_form.form.h"

// Window for the brackets of the tax refund.
class TVergiIadeForm : public TGelirForm, public TVergiIadeFormComponents {
    Q_OBJECT

public:
    using TGelirForm::TGelirForm;

    static TVergiIadeForm* Open(const ProgramStart& start);
    static TVergiIadeForm* Gelir_tablolari_giris(TComponent* AOwner, const QString& table, int program);

protected:
    void DoCreate() override;
};
