#pragma once

#include "framework/foundation/library_slots.h"

// The library of the suite's invoice module, loaded for as long as this lives. Without it nothing happens.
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
