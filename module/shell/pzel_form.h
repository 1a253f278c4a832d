#pragma once

#include "framework/forms/basis_zel_form.h"
#include "framework/foundation/number_formats.h"

class TXQuery;

// Base of all payroll windows. Numbers are shown with the decimals of the payroll session.
class TPZelForm : public TBasisZelForm, public INumberFormats {
    Q_OBJECT

public:
    using TBasisZelForm::TBasisZelForm;

    const TZDSVal& NumberFormats() const override;
    // Called before the desktop's navigator leaves the current row of that query, which may belong to another window.
    virtual void BeforeNavigatorMove(const TXQuery*) {}

    // Shows the employee with this number. False in windows that don't show one employee at a time.
    virtual bool ShowEmployeeNumbered(const QString& /*number*/) { return false; }

protected:
    void KeyDown(quint16& key, TShiftState shift) override;
};

// Opens the look-up of employees on F2 in any field. The number that was picked is written into that field only where
// it fits.
void PickEmployeeByKey(TBasisZelForm& form, quint16& key, TShiftState shift);

// Registry key under which the employee chooser leaves the employee and the program when it changes the company, so
// that the program opens again there.
QString CompanyChangeKey();
QString ReadOtoSirDegEmployee();
int ReadOtoSirDegProgram();  // -1 for none
