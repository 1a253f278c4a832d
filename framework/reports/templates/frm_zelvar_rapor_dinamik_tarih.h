#pragma once

#include "framework/forms/zel_form.h"
#include "framework/reports/templates/dinamik_tarih.h"
#include "framework/reports/templates/frm_zelvar_rapor_dinamik_tarih.form.h"

class TOnSorguForm;
class TRaporTaslakBilgi;

// The pre-query form whose template is being edited: it knows which dates there are.
extern TOnSorguForm* OnSorguFormAktifMi;

// Edits the template's own list; whoever opens it takes back what is not confirmed.
class TfrmZelvarRaporDinamikTarih : public TZelForm, public TfrmZelvarRaporDinamikTarihComponents {
    Q_OBJECT

public:
    using TZelForm::TZelForm;
    static std::unique_ptr<TfrmZelvarRaporDinamikTarih> AlterCreate(TRaporTaslakBilgi& taslak);

    void TarihlerChange(TObject* Sender);
    void TarihPolitikasiChange(TObject* Sender);
    void GunPolitikasiChange(TObject* Sender);
    void SabitDegerChange(TObject* Sender);

private:
    TRaporTaslakDinamikTarih* ChosenDate() const;
    void ShowLine(int line);

    TRaporTaslakDinamikTarihList* dates_ = nullptr;
    std::vector<TDayPolicy> dayPolicies_;  // that are offered
};
