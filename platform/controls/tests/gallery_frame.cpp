#include "platform/controls/tests/gallery_frame.h"

#include "platform/controls/standard.h"

#include "platform/controls/tests/gallery_frame.form.inc"

namespace {
const ClassRegistration<TGalleryFrame> registration;
}

// An empty last day becomes the same as the first day.
void TGalleryFrame::BasExit(TObject*) {
    if (Son->IsBlank()) Son->SetText(Bas->Text());
}

#include "moc_gallery_frame.cpp"
