#pragma once

#include "platform/components/component.h"

// A rule of the administrator for one control of a form: whether it is enabled and visible.
class TZFDRule : public TObject {
public:
    QString ControlName;
    bool Enabled = true;
    bool Visible = true;
    int Column = 0;  // the column, when the control is a grid
};

// What a grid needs to know about the form that contains it.
class IGridForm {
public:
    virtual bool ImportDataFlag() const = 0;
    virtual bool ZelFormIsReady() const = 0;

    TNotifyEvent OnZelFormIsReady;

protected:
    ~IGridForm() = default;
};
