#pragma once

#include "platform/controls/frame.h"

// Lies over a control that was chosen for a security rule, and lets it be seen.
class TZFDShape : public TFrame {
    Q_OBJECT

public:
    using TFrame::TFrame;
};
