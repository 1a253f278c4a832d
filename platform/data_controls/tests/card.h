/*
 * Declares the test form, which joins TForm with its set of components.
 */
#pragma once

#include "platform/controls/form.h"
#include "platform/data_controls/tests/card.form.h"

class TCardForm : public TForm, public TCardFormComponents {
    Q_OBJECT

public:
    using TForm::TForm;
    void FormCreate(TObject* sender);
};
