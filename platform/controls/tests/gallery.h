/*
 * Declares the sample form, with a public log that shows which of its handlers have run.
 */
#pragma once

#include "platform/controls/form.h"
#include "platform/controls/tests/gallery.form.h"

class TGalleryForm : public TForm, public TGalleryFormComponents {
    Q_OBJECT

public:
    using TForm::TForm;

    void FormCreate(TObject* sender);
    void KaydetClick(TObject* sender);
    void SicilNoExit(TObject* sender);

    QStringList log;
};
