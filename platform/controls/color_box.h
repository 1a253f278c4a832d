#pragma once

#include "platform/controls/combo_box.h"

// A list of named colours to choose from. The first one stands for the default colour.
class TColorBox : public TCustomComboBox {
    Q_OBJECT
    Q_PROPERTY(TColor Selected READ Selected WRITE SetSelected)
    Q_PROPERTY(TNotifyEvent OnChange MEMBER OnChange)

public:
    explicit TColorBox(TComponent* owner = nullptr);

    TColor Selected() const;
    void SetSelected(TColor color);  // adds a colour without a name to the list
};
