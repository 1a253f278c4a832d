#pragma once

#include "platform/controls/win_control.h"

// A part of a form with a resource of its own. Put one into another resource with `inline`, or make it with
// CreateComponent<TMyFrame>(owner) and give it a parent.
class TFrame : public TWinControl {
    Q_OBJECT

public:
    explicit TFrame(TComponent* owner = nullptr);

    void AfterConstruction() override;
};
