#pragma once

#include "module/utilities/company_tool_form.h"
#include "module/utilities/hiz_kyk_sabit_form.form.h"

// Program 127: sets one fixed item, or all fixed items, of many employees.
class THizKYKSabitForm : public TCompanyToolForm, public THizKYKSabitFormComponents {
    Q_OBJECT

public:
    using TCompanyToolForm::TCompanyToolForm;

    void FormCreate(TObject* Sender);
    void KYNo_RehClick(TObject* Sender);
    void DegerTutarClick(TObject* Sender);
    void TumKykmClick(TObject* Sender);
    void RaporBtn1Click(TObject* Sender);
};
