/*
 * Declares the form for the company list, with one handler to prepare it and one to start the
 * report.
 */
#pragma once

#include "module/payslips/sir_rapor_sorgu_form.form.h"
#include "module/selection/zuvu_on_sorgu_form.h"

// Program 183: the list of the companies.
class TSirRaporSorguForm : public TZuvuOnSorguForm, public TSirRaporSorguFormComponents {
    Q_OBJECT

public:
    using TZuvuOnSorguForm::TZuvuOnSorguForm;

    void FormCreate(TObject* Sender);
    void RaporBtn1Click(TObject* Sender);
};
