#pragma once

#include "framework/forms/basis_zel_form.h"
#include "framework/foundation/number_formats.h"

class TXQuery;

// Every window of the payroll. Its numbers have the decimals of the payroll session.
class TPZelForm : public TBasisZelForm, public INumberFormats {
    Q_OBJECT

public:
    using TBasisZelForm::TBasisZelForm;

    const TZDSVal& NumberFormats() const override;
    // The desktop's navigator is about to leave the current row of that query, which may be another window's.
    virtual void BeforeNavigatorMove(const TXQuery*) {}

    // Of a window that shows one employee at a time; false for the others.
    virtual bool ShowEmployeeNumbered(const QString& /*number*/) { return false; }

protected:
    void KeyDown(quint16& key, TShiftState shift) override;
};

// F2 in any field picks an employee. His number goes into that field only where it can take one.
void PickEmployeeByKey(TBasisZelForm& form, quint16& key, TShiftState shift);

// What the employee chooser leaves behind when it changes the company, so that the program opens again in the new one.
QString CompanyChangeKey();
QString ReadOtoSirDegEmployee();
int ReadOtoSirDegProgram();  // -1 for none
