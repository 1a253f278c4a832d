#pragma once

#include "framework/forms/belge_kilitleme_ayarlar_engine.h"
#include "framework/forms/belge_kilitleme_ayarlari.form.h"
#include "framework/forms/zel_form.h"

// Locks or unlocks the record that a form shows.
class TFrmBelgeKilitlemeAyarlari : public TZelForm, public TFrmBelgeKilitlemeAyarlariComponents {
    Q_OBJECT

public:
    TFrmBelgeKilitlemeAyarlari(TBasisZelForm& owner, int module, int program);

    void FormShow(TObject* Sender);
    void rgKilitDurumuClick(TObject* Sender);
    void rgKilitlenecekIslemlerClick(TObject* Sender);
    void btnTamamClick(TObject* Sender);

protected:
    void DoAfterCreate() override;

private:
    TBelgeKilitlemeAyarlarEngine engine_;
};
