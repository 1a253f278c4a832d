/*
 * Loads a module's library once, in the constructor, and looks up its exported functions by name
 * at each call. A missing library or export raises a warning, so no module function is called
 * through an empty pointer.
 */
#include "host/module_library.h"

#include "framework/forms/desktop_settings.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/thread_session.h"
#include "platform/components/form_reader.h"
#include "platform/controls/menu.h"

ModuleLibrary::ModuleLibrary(const QString& path, int number) : number_(number) {
    QString reason;
    library_ = LoadOutsideLibrary(path, &reason);
    if (!library_) RaiseWarning(reason);
}

void ModuleLibrary::RaiseMissing(const char* name) const {
    RaiseWarning(u"%1 dosyasında %2 yok."_s.arg(OutsideLibraryPath(library_), QLatin1StringView(name)));
}

void ModuleLibrary::Run(DataGlobal session, int program, bool isCompanysOwn) {
    // The program number goes into the session first, so that it is there while the module runs.
    session->GetBasisClass()->SetZelvar_Program(program);
    Call<void(DataGlobal, int, int, bool)>("ProgramCalistir")(session, number_, program, isCompanysOwn);
}

TMainMenu* ModuleLibrary::ProgramMenu(DataGlobal session, TComponent* owner) {
    Call<int(DataGlobal, int)>("GetProgramList")(session, number_);
    FormReader reader;
    const QString text = GetDesktopSettingItem(DesktopMenu, BuildDesktopMenuKey(number_))->RegData;
    // Gives null if the text describes a component other than a menu.
    return dynamic_cast<TMainMenu*>(reader.ReadText(text, owner));
}
