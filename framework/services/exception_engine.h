#pragma once

#include "platform/runtime/exceptions.h"

class TObject;

// Handles errors that no program has caught: it logs them and shows them with the library that they come from. A user
// who was refused a right can request it.
class TZelExpEngine {
public:
    // Reads the name and version of the module's own library.
    TZelExpEngine();

    // Handles the application's exception event.
    void CatchException(TObject* sender, const Exception& error);
    const QString& CurrentModulVersion() const { return moduleVersion_; }

private:
    QString modulePath_;
    QString moduleName_;
    QString moduleVersion_;
};

// Returns the exception engine of this process.
TZelExpEngine& ExceptionEngine();
