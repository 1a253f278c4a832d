#pragma once

#include "platform/runtime/exceptions.h"

class TObject;

// Where errors end that no program has caught: they are logged and shown with the library they come from, and a user
// who was refused a right may ask for it.
class TZelExpEngine {
public:
    // Of the module's own library.
    TZelExpEngine();

    // Handles the application's exception event.
    void CatchException(TObject* sender, const Exception& error);
    const QString& CurrentModulVersion() const { return moduleVersion_; }

private:
    QString modulePath_;
    QString moduleName_;
    QString moduleVersion_;
};

// The one of this process.
TZelExpEngine& ExceptionEngine();
