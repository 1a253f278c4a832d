#pragma once

#include "framework/forms/basis_zel_form.h"
#include "framework/reports/templates/rapor_taslak_engine.h"
#include "framework/reports/templates/taslak_secim_form.form.h"

class TTaslakSecimForm : public TBasisZelForm, public TTaslakSecimFormComponents {
    Q_OBJECT

public:
    using TBasisZelForm::TBasisZelForm;
    // Lets the user choose a template from the engine's list; he can also delete some there. Null if he chooses none.
    static RaporTaslak Choose(TRaporTaslakEngine& engine);

    void SecClick(TObject* Sender);
    void SilClick(TObject* Sender);

private:
    void ShowList();
    RaporTaslak ChosenTemplate() const;

    TRaporTaslakEngine* engine_ = nullptr;
};
