/*
 * Forwards calls to functions that the host's library exports by name, so that this code needs no
 * link to the host. Each call gets the library from the host slot, looks the function up by name
 * and signature, and runs it through CallLibrary with the thread's session. A missing function is
 * an expected case: depending on the call, it leads to a default value, no action or a warning.
 */
#include "framework/foundation/host_library.h"

#include <QDir>

#include "framework/foundation/basis_class.h"
#include "framework/foundation/library_slots.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/thread_session.h"

namespace {

// Calls an exported function of the host's library, with the thread's session as first argument. Returns nothing when
// there is no such function.
template <class Result, class... Arguments>
std::optional<Result> CallHost(const char* name, Arguments... arguments) {
    const LibraryHandle library = LibraryInSlot(HostLibrarySlot, GetPlumoDllPath());
    // The signature is built from the types of the arguments passed, so these must match the
    // export exactly. An int given where the host expects another type needs a cast at the call.
    const auto function = FindExport<Result(DataGlobal, Arguments...)>(library, name);
    if (!function) return std::nullopt;
    return CallLibrary(library, [&] { return function(GetDataGlobal(), arguments...); });
}

// The same for functions without a result. Returns whether the function exists.
template <class... Arguments>
bool CallHostProcedure(const char* name, Arguments... arguments) {
    // Arguments are deduced by value: a const QString& becomes QString, as KayitDetayGoster is
    // exported.
    const LibraryHandle library = LibraryInSlot(HostLibrarySlot, GetPlumoDllPath());
    const auto function = FindExport<void(DataGlobal, Arguments...)>(library, name);
    if (function) CallLibrary(library, [&] { function(GetDataGlobal(), arguments...); });
    return bool(function);
}

}  // namespace

QString GetPlumoDllPath() { return CommonLibraryPath(u"PlumoDLL.DLL"_s); }
QString GetZorpDllPath() { return CommonLibraryPath(u"ZorpDB.dll"_s); }
QString GetHostCommonDllPath() { return Session().RootProgDir() + u"\\ORTAKSET\\Sorvik.DLL"_s; }

int CallShowZelMesaj(const QString& helpFile, const QString& text, int messageType) {
    // Written out instead of using CallHost, because this function takes the session as its last
    // argument.
    const LibraryHandle library = LibraryInSlot(HostLibrarySlot, GetPlumoDllPath());
    const auto show = FindExport<int(QString, QString, int, DataGlobal)>(library, "ShowZelMesaj");
    // -1 is no button value, so callers can tell a missing function from an answer and show the
    // message in another way.
    if (!show) return -1;
    return CallLibrary(library, [&] { return show(helpFile, text, messageType, GetDataGlobal()); });
}

QString CallZelMainAppVersion() { return CallHost<QString>("ZelMainAppVersion").value_or(QString()); }
void CallEntegreTarihi() { CallHostProcedure("EntegreTarihi"); }
void CallSelectGridComponent(TObject* form) { CallHostProcedure("SelectGridComponent", form); }
void CallSetZelvarThemeSettings(TObject* form) { CallHostProcedure("SetZelvarThemeSettings", form); }
void CallTriggerSpeedButton(TObject* form) { CallHostProcedure("TriggerSpeedButton", form); }
void CallKayitDetayGoster(const QString& text) { CallHostProcedure("KayitDetayGoster", text); }

void CallShowZelvarException(TObject* form, TObject* source, const Exception& error) {
    // Passed as a pointer, since deduction by value would copy the error and cut it down to its
    // base class. The pointer is valid only during the call.
    CallHostProcedure("ShowZelvarException", form, source, &error);
}

bool CallShowRequestRight(int moduleNo, int programNo) {
    // A host without this function counts as a refusal.
    return CallHost<bool>("ShowRequestRight", moduleNo, programNo).value_or(false);
}

void CallShowZelvarHelp(const HelpRequest& request, TObject* form, int moduleNo, int programNo) {
    // The result tells only whether the function exists, not whether help was found for the
    // request.
    if (!CallHostProcedure("ShowZelvarHelp", request, form, moduleNo, programNo))
        RaiseWarning(u"PlumoDLL.DLL dosyasından yardım sistemi fonksiyonu alınamadı"_s);
}

TDateTime CallStrFarsiToDate(const QString& text) {
    const auto date = CallHost<TDateTime>("StrFarsiToDate", text);
    // RaiseWarning leaves the function by an exception, so the line below is reached only with a
    // date.
    if (!date) RaiseWarning(u"Geçersiz "_s + GetPlumoDllPath() + u" uygulaması"_s);
    return *date;
}

QString CallStrDateToStrFarsi(const QString& text) {
    // Callers can't tell an unconverted text from a converted one by the result alone.
    return CallHost<QString>("StrDateToStrFarsi", text).value_or(text);
}

std::optional<ForeignDescription> CallForeignDescription(TObject* connection, const QString& errorText) {
    // Two optionals are nested here: the outer one is empty when the function is missing, the
    // inner one when the host has no explanation. value_or merges both cases into an empty result.
    return CallHost<std::optional<ForeignDescription>>("ForeignDescription", connection, errorText)
        .value_or(std::nullopt);
}
