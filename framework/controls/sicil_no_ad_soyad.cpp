#include "framework/controls/sicil_no_ad_soyad.h"

#include "framework/controls/dbn_edit.h"
#include "platform/controls/label.h"
#include "framework/controls/sicil_no_ad_soyad.form.inc"

namespace {
const ClassRegistration<TMirvalenSicilNoAdSoyad> registration;
}

void TMirvalenSicilNoAdSoyad::SetSicilNo(const QString& SicilNo) { sicil_no_edt->SetText(SicilNo); }

void TMirvalenSicilNoAdSoyad::SetAdSoyad(const QString& Adi, const QString& Soyadi) {
    ad_soyad_edt->SetText(Adi + u' ' + Soyadi);
}

#include "moc_sicil_no_ad_soyad.cpp"
