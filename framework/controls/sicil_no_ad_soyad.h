#pragma once

#include "framework/controls/sicil_no_ad_soyad.form.h"
#include "platform/controls/frame.h"

// Number and name of the employee whom a form is about.
class TMirvalenSicilNoAdSoyad : public TFrame, public TMirvalenSicilNoAdSoyadComponents {
    Q_OBJECT

public:
    using TFrame::TFrame;

    void SetSicilNo(const QString& SicilNo);
    void SetAdSoyad(const QString& Adi, const QString& Soyadi);
};
