/*
 * A form of entry controls whose FormCreate fills the dataset they show.
 */
#pragma once

#include "framework/controls/tests/entry_gallery.form.h"
#include "platform/controls/form.h"

class TEntryGalleryForm : public TForm, public TEntryGalleryFormComponents {
    Q_OBJECT

public:
    using TForm::TForm;
    void FormCreate(TObject* sender);
};
