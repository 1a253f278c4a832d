#pragma once

#include "platform/controls/combo_box.h"

// A choice among the colours that have names; the first is the one that things have by themselves.
class TColorBox : public TCustomComboBox {
    Q_OBJECT
    Q_PROPERTY(TColor Selected READ Selected WRITE SetSelected)
    Q_PROPERTY(TNotifyEvent OnChange MEMBER OnChange)

public:
    explicit TColorBox(TComponent* owner = nullptr);

    TColor Selected() const;
    void SetSelected(TColor color);  // one without a name is added to the list
};
