#pragma once

#include "module/selection/print_offsets.form.h"
#include "platform/controls/frame.h"

// By how many millimetres the user wants an official form shifted on paper. A .form resource includes it by: inline
// Koordinat: TPrintOffsets
class TPrintOffsets : public TFrame, public TPrintOffsetsComponents {
    Q_OBJECT

public:
    using TFrame::TFrame;

    void cbKoordinatClick(TObject* Sender);

    // 0 unless the box is ticked.
    double DeltaX() const;
    double DeltaY() const;
};
