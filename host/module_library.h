#pragma once

#include "framework/foundation/library_slots.h"

class TComponent;
class TMainMenu;

// A module of the suite, driven through its exports. Raises a warning when the library is not there.
class ModuleLibrary {
public:
    ModuleLibrary(const QString& path, int number);

    int Number() const { return number_; }
    void Start(DataGlobal session) { Call<void(DataGlobal, int)>("InitDll")(session, number_); }
    // One of its programs, or one that the company has made for itself.
    void Run(DataGlobal session, int program, bool isCompanysOwn);
    void Close() { Call<void()>("ModulKapat")(); }
    // The menu that it publishes for the session's user, made for this owner.
    TMainMenu* ProgramMenu(DataGlobal session, TComponent* owner);

private:
    template <class Signature>
    std::function<Signature> Call(const char* name) {
        auto function = FindExport<Signature>(library_, name);
        if (!function) RaiseMissing(name);
        return function;
    }
    [[noreturn]] void RaiseMissing(const char* name) const;

    LibraryHandle library_;
    int number_;
};
