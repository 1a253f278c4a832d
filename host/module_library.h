#pragma once

#include "framework/foundation/library_slots.h"

class TComponent;
class TMainMenu;

// A module of the suite, used through its exported functions. Raises a warning if the library is missing.
class ModuleLibrary {
public:
    ModuleLibrary(const QString& path, int number);

    int Number() const { return number_; }
    void Start(DataGlobal session) { Call<void(DataGlobal, int)>("InitDll")(session, number_); }
    // Runs one of the module's programs, or one that the company has made for itself.
    void Run(DataGlobal session, int program, bool isCompanysOwn);
    void Close() { Call<void()>("ModulKapat")(); }
    // Returns the module's menu for the session's user. `owner` becomes its owner.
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
