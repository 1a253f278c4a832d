#pragma once

#include "framework/forms/basis_zel_form.h"
#include "module/banks/online/frm_dis_login.form.h"
#include "module/banks/online/zel_bank_process.h"

// Asks the clerk for his login at a bank, which is not stored.
class TfrmDisLogin : public TBasisZelForm, public TfrmDisLoginComponents {
    Q_OBJECT

public:
    using TBasisZelForm::TBasisZelForm;

    static BankLogin Ask(TSupportedBank bank);  // aborts when the clerk cancels
};
