#include "framework/forms/form_tools.h"

#include "framework/controls/zfd_shape.h"
#include "framework/forms/basis_zel_form.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/host_library.h"
#include "framework/foundation/library_slots.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/not_installed.h"
#include "framework/foundation/thread_session.h"

namespace {

using OpenDesignerExport = void(DataGlobal, TForm*, bool, QString, int, int, int, TZFDShape*);

struct Library {
    LibrarySlot slot;
    QString path;

    template <class Result, class... Arguments>
    Result Call(const char* name, std::type_identity_t<Arguments>... arguments) const {
        const LibraryHandle library = Load();
        const auto tool = library ? FindExport<Result(DataGlobal, Arguments...)>(library, name) : nullptr;
        return tool ? CallLibrary(library, [&] { return tool(GetDataGlobal(), arguments...); }) : Result();
    }

    template <class Signature>
    bool Offers(const char* name) const {
        const LibraryHandle library = Load();
        return library && FindExport<Signature>(library, name);
    }

    LibraryHandle Load() const {
        try {
            return LibraryInSlot(slot, path);
        } catch (const EZelvarWarning&) {
            return 0;
        }
    }
};

Library Scripts() { return {ScriptLibrarySlot, CommonLibraryPath(u"ZelScript.DLL"_s)}; }
Library CodeRuntime() { return {CodeLibrarySlot, CommonLibraryPath(u"Palvine.dll"_s)}; }
Library Designer() { return {LookupLibrarySlot, GetZorpDllPath()}; }

void CustomizeLookups(TBasisZelForm& form, const char* tool) {
    QString answer;
    Designer().Call<void, IZelvarDataBridge*, QString&>(tool, &form, answer);
}

}  // namespace

int AttachScriptEngine(TBasisZelForm& form) {
    return Scripts().Call<int, IZelvarDataBridge*>("SetRunTimeScriptEngine", &form);
}

void DetachScriptEngine(int engine) { Scripts().Call<void, int>("RemoveRunTimeScriptEngine", engine); }

void OpenScriptDesigner(TBasisZelForm& form) {
    if (!Session().ScriptDesignSystem()) return;
    if (!Scripts().Load()) return ShowNotInstalled(u"Script Tasarımı"_s);
    Scripts().Call<bool, IZelvarDataBridge*>("OpenScriptDesigner", &form);
}

void OpenPalvine(TBasisZelForm& form) {
    CodeRuntime().Call<void, IZelvarDataBridge*, TComponent*>("OpenRuntime", &form, form.Owner());
}

void ShowZFDForm(TBasisZelForm& form, bool DesignMode, const QString& pDesignFormName) {
    const TBasisClass& session = Session();
    if (DesignMode && !Designer().Offers<OpenDesignerExport>("OpenDesigner"))
        return ShowNotInstalled(u"Form Bazında Güvenlik"_s);
    const bool hasNumbers = form.IsLocalMdlPrgNo();
    const std::unique_ptr<TZFDShape> shape(CreateComponent<TZFDShape>(&form));
    Designer().Call<void, TForm*, bool, QString, int, int, int, TZFDShape*>(
        "OpenDesigner", &form, DesignMode, pDesignFormName, session.Zelvar_User(),
        hasNumbers ? form.ZelPrgNo() : session.Zelvar_Program(), hasNumbers ? form.ZelMdlNo() : session.Zelvar_Modul(),
        shape.get());
}

void OpenRehberKosul(TBasisZelForm& form) { CustomizeLookups(form, "RehberKosulAC"); }
void OpenRehberCustomizationWizard(TBasisZelForm& form) { CustomizeLookups(form, "OpenRehberCustomizationWizard"); }
