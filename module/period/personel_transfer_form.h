#pragma once

#include "module/period/personel_transfer_form.form.h"
#include "module/shell/pchild_form.h"
#include "module/period/bordro_transfer_obj.h"

// Transfers employees, one after the other, to another company or employee number.
class TPersonelTransferForm : public TPFormChild, public TPersonelTransferFormComponents {
    Q_OBJECT

public:
    using TPFormChild::TPFormChild;

    void FormCreate(TObject* Sender);
    void FormActivate(TObject* Sender);
    void IsyeriRehClick(TObject* Sender);
    void sicilnoRehClick(TObject* Sender);
    void EskiIsyeriExit(TObject* Sender);
    void sicilnoExit(TObject* Sender);
    void yeniisyeriExit(TObject* Sender);
    void cikistarExit(TObject* Sender);
    void giristarExit(TObject* Sender);
    void tamambnClick(TObject* Sender);

private:
    void ListBusinessUnits();
    void FillTransfer();

    std::optional<TBordroTransferObj> FTransferObj;
    QList<int> IsletmelerList;  // the business unit codes of the items in both combo boxes
};
