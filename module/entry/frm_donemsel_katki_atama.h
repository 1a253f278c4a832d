#pragma once

#include "module/entry/frm_bem_ata_sorgu.h"
#include "module/entry/frm_donemsel_katki_atama.form.h"

// Also asks into which deduction the contribution is written and, at a head office, for which companies. The caller
// writes it.
class TfrmDonemselKatkiAtama : public TfrmBEMAtaSorgu, public TfrmDonemselKatkiAtamaComponents {
    Q_OBJECT

public:
    using TfrmBEMAtaSorgu::TfrmBEMAtaSorgu;

    bool MerkezSirket = false;  // whether to ask for companies; set before the dialog is shown

    int KesintiNo() const;
    QStringList Companies() const;  // empty without MerkezSirket

    void FormCreate(TObject* Sender);
    void FormShow(TObject* Sender);
    void kesnoExit(TObject* Sender);
    void CheckAllClick(TObject* Sender);

protected:
    void CheckInput() override;
};
