#pragma once

#include "framework/forms/basis_zel_form.h"

// The base class of the framework's dialogs.
class TZelForm : public TBasisZelForm {
    Q_OBJECT

public:
    using TBasisZelForm::TBasisZelForm;

protected:
    void KeyDown(quint16& key, TShiftState shift) override;
};
