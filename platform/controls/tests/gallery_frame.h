/*
 * Declares a frame that can fill a blank field from another one.
 */
#pragma once

#include "platform/controls/frame.h"
#include "platform/controls/tests/gallery_frame.form.h"

class TGalleryFrame : public TFrame, public TGalleryFrameComponents {
    Q_OBJECT

public:
    using TFrame::TFrame;

    void BasExit(TObject* sender);
};
