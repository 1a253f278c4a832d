/*
 * Gives checked access to two lists of records, and counts the callers of a kernel library so that
 * it is loaded for the first of them and freed after the last. Each successful OpenKernel needs
 * one CloseKernel, and the destructor frees the library if it is still loaded.
 */
#include "framework/foundation/zdi_programs.h"

#include "framework/foundation/basis_class.h"
#include "framework/foundation/library_slots.h"
#include "framework/foundation/thread_session.h"
#include "platform/runtime/automation.h"

namespace {

template <class Record>
const Record& RecordAt(const std::vector<Record>& records, int index) {
    if (index < 0 || size_t(index) >= records.size()) throw EListError(u"List index out of bounds (%1)"_s.arg(index));
    return records[size_t(index)];
}

}  // namespace

TZDIPrgObj::~TZDIPrgObj() {
    if (library_) FreeModuleDll(library_);
}

const TZDIProgramlari& TZDIPrgObj::Items(int index) const { return RecordAt(programs_, index); }

std::shared_ptr<AutomationObject> TZDIPrgObj::OpenKernel() {
    if (!library_) {
        const QString folder = Session().OrtakProgDir();
        library_ = LoadDll(folder + u"ZDIExec.DLL"_s);
        if (!library_) throw Exception(folder + u"ZDIExec.DLL dosyası okunamadı"_s);
    }
    // Counted only after a successful load, so a caller that got the exception owes no
    // CloseKernel. A null result from a missing export does count.
    ++openKernelCount_;
    const auto currentKernel = FindExport<std::shared_ptr<AutomationObject>()>(library_, "CurrentKernel");
    return currentKernel ? currentKernel() : nullptr;
}

void TZDIPrgObj::CloseKernel(std::shared_ptr<AutomationObject>& kernel) {
    // The object goes first, because its code may be in the library that is freed below.
    kernel.reset();
    if (openKernelCount_ == 0 || --openKernelCount_ > 0) return;
    FreeModuleDll(library_);
    library_ = 0;
}

Variant TZDIPrgObj::NewCurrentCompany(AutomationObject& kernel) const {
    Variant arguments[] = {ZDISirketAdi, OrtakKulAdi, OrtakKulSifre};
    return kernel.Invoke(kernel.FindMember(u"GetCompany"), AutomationObject::Access::Call, arguments);
}

const TIslemHesKodRec& TIslemHesKodlari::Items(int index) const { return RecordAt(records_, index); }

#include "moc_zdi_programs.cpp"
