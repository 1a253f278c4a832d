#pragma once

#include "framework/forms/zel_form.h"
#include "framework/reports/templates/dinamik_tarih.h"
#include "framework/reports/templates/frm_zelvar_rapor_dinamik_tarih.form.h"

class TOnSorguForm;
class TRaporTaslakBilgi;

// The selection form whose template is being edited. It lists the dates that the template can have.
extern TOnSorguForm* OnSorguFormAktifMi;

// The window that edits the template's own list of dates. If the user cancels, the caller must restore the list.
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
    std::vector<TDayPolicy> dayPolicies_;  // the policies that GunPolitikasi lists
};
