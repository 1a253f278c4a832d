#pragma once

#include "framework/forms/basis_zel_form.h"
#include "module/selection/disp_data_form.form.h"

// Shows the different values of one column of a table, which cannot be changed here.
class TDispDataForm : public TBasisZelForm, public TDispDataFormComponents {
    Q_OBJECT

public:
    using TBasisZelForm::TBasisZelForm;

    static void ShowValues(TComponent* owner, const QString& table, const QString& column, const QString& caption,
                           const QString& condition);
};
