#pragma once

#include "platform/components/component.h"

// What the administrator decided about one control of a form.
class TZFDRule : public TObject {
public:
    QString ControlName;
    bool Enabled = true;
    bool Visible = true;
    int Column = 0;  // of a grid
};

// What a grid asks of the form on which it stands.
class IGridForm {
public:
    virtual bool ImportDataFlag() const = 0;
    virtual bool ZelFormIsReady() const = 0;

    TNotifyEvent OnZelFormIsReady;

protected:
    ~IGridForm() = default;
};
