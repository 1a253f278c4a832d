#pragma once

#include "platform/controls/frame.h"

// A frame that lies over the control which was chosen for a security rule. The control stays visible.
class TZFDShape : public TFrame {
    Q_OBJECT

public:
    using TFrame::TFrame;
};
