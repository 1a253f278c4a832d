#pragma once

#include "framework/controls/zel_bit_button.h"
#include "framework/forms/basis_zel_form.h"
#include "module/entry/net_ucr_frm.form.h"

// Finds the gross wage that pays an agreed net in the employee's current month. It stores nothing: the caller reads the
// three controls afterwards.
class TNetUcrFrm : public TBasisZelForm, public TNetUcrFrmComponents {
    Q_OBJECT

public:
    using TBasisZelForm::TBasisZelForm;

    // The amounts are those of a month, a day or an hour, as `UcretNevi` says. That wage kind need not be stored yet.
    static std::unique_ptr<TNetUcrFrm> NettenAnlasma(TComponent* AOwner, bool NetAnlas, double BrutUcr, double Neti,
                                                     const QString& Sicilno, const QString& UcretNevi);

    void netExit(TObject* Sender);
    void tamambtnClick(TObject* Sender);
    void FormCloseQuery(TObject* Sender, bool& CanClose);

private:
    bool hasMonth_ = false;
    double convertedNet_ = 0;  // the net for which the gross was calculated
};
