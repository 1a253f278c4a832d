#pragma once

#include "framework/forms/basis_zel_form.h"
#include "module/banks/online/frm_dis_login.form.h"
#include "module/banks/online/zel_bank_process.h"

// Asks for the login at a bank. Nothing of it stays behind.
class TfrmDisLogin : public TBasisZelForm, public TfrmDisLoginComponents {
    Q_OBJECT

public:
    using TBasisZelForm::TBasisZelForm;

    static BankLogin Ask(TSupportedBank bank);  // aborts when the clerk cancels
};
