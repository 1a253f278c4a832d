#pragma once

#include "module/entry/frm_bem_ata_sorgu.h"
#include "module/entry/frm_donemsel_katki_atama.form.h"

// Asks also for the deduction that takes the contribution, and at a head office for the companies. Whoever opens it
// does the work.
class TfrmDonemselKatkiAtama : public TfrmBEMAtaSorgu, public TfrmDonemselKatkiAtamaComponents {
    Q_OBJECT

public:
    using TfrmBEMAtaSorgu::TfrmBEMAtaSorgu;

    bool MerkezSirket = false;  // set before it is shown

    int KesintiNo() const;
    QStringList Companies() const;  // none without MerkezSirket

    void FormCreate(TObject* Sender);
    void FormShow(TObject* Sender);
    void kesnoExit(TObject* Sender);
    void CheckAllClick(TObject* Sender);

protected:
    void CheckInput() override;
};
