#pragma once

#include "platform/runtime/exceptions.h"

class TControl;

// A value from outside that a control of the form does not take.
class EDataImportException : public Exception {
public:
    EDataImportException(const QString& text, TControl& control);
    QString ClassName() const override { return u"EDataImportException"_s; }

    TControl* fControl;
};
