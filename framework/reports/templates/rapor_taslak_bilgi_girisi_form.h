/*
 * Declares the dialog for editing a report template and the parameters that open it; the caller
 * saves the template itself if a pointer comes back.
 */
#pragma once

#include "framework/forms/zel_form.h"
#include "framework/reports/templates/rapor_taslak_bilgi_girisi_form.form.h"

class TRaporTaslakBilgi;

struct TRaporTaslakBilgiGirisiParams {
    TComponent* Owner = nullptr;
    QString AdditionalFormCaption;
    bool AciklamaIsEnable = true;
    // Separate from the other flags because the default is kept per user: someone who may not
    // change a template can still make it his default.
    bool VarsaliyanTaslagimIsEnable = true;
    // Has to be set by the caller, who keeps ownership.
    TRaporTaslakBilgi* TaslakBilgi = nullptr;
    bool YetkilendirmeIsEnable = true;
    bool ModulInfoIsEnable = true;
};

// Lets the user edit the template. Returns it without saving it, or null if he cancelled.
TRaporTaslakBilgi* ShowRaporTaslakBilgiGirisi(const TRaporTaslakBilgiGirisiParams& params);

class TRaporTaslakBilgiGirisiForm : public TZelForm, public TRaporTaslakBilgiGirisiFormComponents {
    Q_OBJECT

public:
    using TZelForm::TZelForm;
    // Use this, not the constructor, which leaves params_ at its defaults and the controls without
    // the template's values.
    static std::unique_ptr<TRaporTaslakBilgiGirisiForm> CreateRaporTaslakBilgiGirisiForm(
        const TRaporTaslakBilgiGirisiParams& params);

    void GrupRehberClick(TObject* Sender);
    void YetkilendirmeChange(TObject* Sender);
    void YetkiDuzenlemeClick(TObject* Sender);
    void ModulRaporuClick(TObject* Sender);
    void ModulRaporuExit(TObject* Sender);
    void ModulNoExit(TObject* Sender);
    void ModulRehberClick(TObject* Sender);
    void DinamikTarihClick(TObject* Sender);
    void KaydetClick(TObject* Sender);

private:
    void ShowTemplate();

    TRaporTaslakBilgiGirisiParams params_;
    // The choice made in the dialog; it reaches the template only in KaydetClick.
    QStringList entitled_;
    int entitledKind_ = 0;  // tells whether `entitled_` has numbers of users or of groups
};
