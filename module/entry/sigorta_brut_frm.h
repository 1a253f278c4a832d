#pragma once

#include "framework/controls/zel_bit_button.h"
#include "module/entry/insurance_gross_up.h"
#include "module/entry/sigorta_brut_frm.form.h"
#include "module/shell/pzel_form.h"

class TMirGFormDM;

// Asks which allowances give an employee back the private insurance that his employer pays, and writes them.
class TSigortaBrutFrm : public TPZelForm, public TSigortaBrutFrmComponents {
    Q_OBJECT

public:
    using TPZelForm::TPZelForm;

    QString SicilNo;  // the employee, set by the caller

    void FormCreate(TObject* Sender);
    void RehberClick(TObject* Sender);
    void tamamClick(TObject* Sender);
    void iptalClick(TObject* Sender);

private:
    TMirGFormDM& Module() const;
    QString OfMonth() const;
};

// Refuses a number that is entered twice, since an amount would be lost, and a missing one. Only `sgkLiable` may be
// missing.
InsuranceItems ReadInsuranceItems(TZelEdit& exempt, TZelEdit& taxed, TZelEdit& gross, TZelEdit& sgkLiable,
                                  const TZelEdit& taxedDeduction);
