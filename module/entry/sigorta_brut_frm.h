#pragma once

#include "module/engine/calculation/puantaj_record.h"
#include "module/entry/sigorta_brut_frm.form.h"
#include "module/shell/pzel_form.h"

class TDataSet;
class TMirGFormDM;
class TXQuery;

// Private insurance that the employer pays for an employee is deducted from his pay and given back as allowances: the
// part that is free of tax, the taxed rest, and the gross of the free part.
class TSigortaBrutFrm : public TPZelForm, public TSigortaBrutFrmComponents {
    Q_OBJECT

public:
    using TPZelForm::TPZelForm;

    QString SicilNo;  // whose month it is

    void FormCreate(TObject* Sender);
    void RehberClick(TObject* Sender);
    void tamamClick(TObject* Sender);
    void iptalClick(TObject* Sender);

private:
    struct Premium {
        double rate = 0;
        double total = 0;
        double insured = 0;  // of which social security is due
        int item = 0;
    };
    // What of the premiums is paid free of tax, and of that with social security.
    struct Split {
        double exempt = 0;
        double insured = 0;
    };

    TMirGFormDM& Module() const;
    QString OfMonth() const;
    std::vector<Premium> ReadPremiums() const;
    Split SplitPremiums(const std::vector<Premium>& premiums, const puantaj_record& month,
                        const std::vector<struct InsuranceExemption>& used) const;
    double Entitlement(const TDataSet& employeeMonth, const puantaj_record& month) const;
    void GrossUp(const std::vector<Premium>& premiums);
    void WriteAllowance(const TDataSet& employeeMonth, int item, double net, bool keepPetition);
    void Update(const QString& values, int type, int item) const;
};
