/*
 * Declares the certificate form, whose report button collects the employees and adds a page for
 * each through a private helper.
 */
#pragma once

#include "module/selection/graphic_form.h"
#include "module/sgk_forms/company_payroll.h"
#include "module/selection/zuvu_on_sorgu_form_ek.h"
#include "module/sgk_forms/calisma_belgesi_form.form.h"

// Program 245: the certificate that an employee gets when he leaves.
class TCalismaBelgesiForm : public TZuvuOnSorguFormEk, public TCalismaBelgesiFormComponents {
    Q_OBJECT

public:
    using TZuvuOnSorguFormEk::TZuvuOnSorguFormEk;

    void FormCreate(TObject* Sender);
    void RaporBtn1Click(TObject* Sender);

private:
    // Writes one employee's page; `work` supplies the entry, the exit and its reason.
    void AddCertificate(FormPage page, CompanyPayroll& payroll, const TDataSet& card, const Employment& work) const;
};
