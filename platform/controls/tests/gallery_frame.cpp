#include "platform/controls/tests/gallery_frame.h"

#include "platform/controls/standard.h"

#include "platform/controls/tests/gallery_frame.form.inc"

namespace {
const ClassRegistration<TGalleryFrame> registration;
}

// The last day is never before the first one.
void TGalleryFrame::BasExit(TObject*) {
    if (Son->IsBlank()) Son->SetText(Bas->Text());
}

#include "moc_gallery_frame.cpp"
