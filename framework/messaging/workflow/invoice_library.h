#pragma once

#include "framework/foundation/library_slots.h"

// The library of the suite's invoice module, loaded as long as this object exists. If it is missing, nothing happens.
class InvoiceLibrary {
public:
    InvoiceLibrary();
    ~InvoiceLibrary();
    InvoiceLibrary(const InvoiceLibrary&) = delete;
    InvoiceLibrary& operator=(const InvoiceLibrary&) = delete;

    void SendMailFromWorkFlowObject(int approvalNumber) const;
    QString PDFPath(int module, int program, int design, int step) const;

private:
    const LibraryHandle handle_;
};
