/*
 * Calls functions that the host's library exports, finding each by its name at the moment of use.
 * The tools pass on the session's global data and go through CallHostLibrary, which copes with a
 * missing function.
 */
#include "framework/grids/host_tools.h"

#include "framework/controls/control_text.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/host_library.h"
#include "framework/foundation/library_slots.h"
#include "framework/foundation/thread_session.h"

namespace {

constexpr qsizetype MaxSubCodeLength = 16;

template <class Signature, class... Arguments>
auto CallHostLibrary(const char* exportName, Arguments... arguments) {
    using Result = typename std::function<Signature>::result_type;
    const LibraryHandle library = LibraryInSlot(CardLibrarySlot, GetHostCommonDllPath());
    const auto function = FindExport<Signature>(library, exportName);
    // Without the function the caller gets the default of the result type, so OpenMasterCard then
    // returns false.
    return function ? CallLibrary(library, [&] { return function(arguments...); }) : Result();
}

}  // namespace

void ShowSubCodeLookup(const QString& code) {
    if (code.size() > MaxSubCodeLength) return;
    // The array is zeroed and one longer than the longest code, so a code of 16 characters still
    // ends in a zero. Longer codes have been turned away above.
    std::array<char16_t, MaxSubCodeLength + 1> text{};
    std::copy_n(code.utf16(), code.size(), text.begin());
    CallHostLibrary<void(DataGlobal, qint16, const char16_t*)>("ShowCAltkodRehber", GetDataGlobal(),
                                                               qint16(Session().Zelvar_Modul()), text.data());
}

void ShowF2LookupToBuffer(TLookupBuffer& buffer) {
    CallHostLibrary<void(char16_t*, DataGlobal)>("ShowF2_Rehber", buffer.data(), GetDataGlobal());
    // A zero in the last place ends the text within the buffer, whatever the library has written.
    buffer.back() = 0;
}

QString ShowF2Lookup() {
    // Zeroed first, so the result is empty when nothing is written.
    TLookupBuffer buffer{};
    ShowF2LookupToBuffer(buffer);
    return QString::fromUtf16(buffer.data());
}

bool OpenMasterCard(const QString& text) {
    return CallHostLibrary<bool(DataGlobal, QString)>("SabitKartAc", GetDataGlobal(), text);
}

bool OpenMasterCardByText(const QString& text) {
    QString code = text.trimmed();
    if (code.isEmpty()) code = GetActiveControlText().trimmed();
    return !code.isEmpty() && OpenMasterCard(code);
}

void ShowSmartGrid(TObject* grid) {
    CallHostLibrary<void(DataGlobal, TObject*)>("ShowSmartGrid", GetDataGlobal(), grid);
}
void ShowQRCodeBarcode(TObject* form) {
    CallHostLibrary<void(DataGlobal, TObject*)>("ShowKarekodBarkod", GetDataGlobal(), form);
}
