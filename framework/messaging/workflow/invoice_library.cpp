/*
 * Loads the invoice module's library and calls its exports by name; if the library or an export is
 * missing, the calls do nothing and the PDF path stays empty.
 */
#include "framework/messaging/workflow/invoice_library.h"

#include "framework/foundation/folders.h"
#include "framework/foundation/thread_session.h"
#include "platform/components/guarded.h"

InvoiceLibrary::InvoiceLibrary() : handle_(LoadDll(GetProgramFolder() + u"Bervano.DLL"_s)) {}

InvoiceLibrary::~InvoiceLibrary() {
    // Guarded keeps an exception from leaving the destructor, which would end the program.
    if (handle_) Guarded([this] { FreeModuleDll(handle_); });
}

void InvoiceLibrary::SendMailFromWorkFlowObject(int approvalNumber) const {
    if (!handle_) return;
    if (const auto send = FindExport<void(DataGlobal, int)>(handle_, "SendMailFromWorkFlowObject"))
        CallLibrary(handle_, [&] { send(GetDataGlobal(), approvalNumber); });
}

QString InvoiceLibrary::PDFPath(int module, int program, int design, int step) const {
    QString path;
    if (!handle_) return path;
    // The types must match the exported function. It takes path before design and step, unlike
    // this method, and fills it by reference.
    if (const auto print = FindExport<void(DataGlobal, int, int, QString&, int, int)>(handle_, "PDFPath"))
        CallLibrary(handle_, [&] { print(GetDataGlobal(), module, program, path, design, step); });
    return path;
}
