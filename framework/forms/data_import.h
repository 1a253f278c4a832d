#pragma once

#include "platform/runtime/exceptions.h"

class TControl;

// Raised when a control of the form refuses a value from outside.
class EDataImportException : public Exception {
public:
    EDataImportException(const QString& text, TControl& control);
    QString ClassName() const override { return u"EDataImportException"_s; }

    TControl* fControl;
};
