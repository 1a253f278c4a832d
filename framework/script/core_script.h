#pragma once

#include "framework/foundation/basis_auto_intf_object.h"
#include "framework/foundation/thread_session.h"
#include "platform/script/script_control.h"

// Where all scripts of the suite run: formulas, layouts of bank files, and scripts that these start. A script gets the
// object ZelvarCore and what its caller adds, and works in the session that the host was made for.
class ZelvarCoreScript : public TBasisAutoIntfObject {
public:
    // The objects AppGlobal, of the installation's own script library, and InternalScriptControlInterface, the engine
    // itself, are there on request.
    explicit ZelvarCoreScript(std::shared_ptr<IStackGlobal> BSG, bool AppGlobalSupport = false,
                              bool ScriptControlSupport = false);
    ~ZelvarCoreScript() override;

    void AddObject(const QString& Name, const std::shared_ptr<AutomationObject>& Object, bool AddMembers);
    void Reset() { FScript->Reset(); }
    void AddCode(const QString& Code) { FScript->AddCode(Code); }
    // What these raise tells number, place and source of the error, a line each.
    Variant Eval(const QString& Expression);
    void ExecuteStatement(const QString& Statement);

    const TScriptControl::ErrorInfo& Error() const { return FScript->Error(); }
    std::shared_ptr<AutomationObject> ErrorObject() const { return FScript->ErrorObject(); }
    Variant CodeObject() const;

    const QString& Language() const { return FScript->Language(); }
    void SetLanguage(const QString& value) { FScript->SetLanguage(value); }
    // Milliseconds that a run may take; -1 for no limit.
    int TimeOut() const { return FScript->Timeout; }
    void SetTimeOut(int value) { FScript->Timeout = value; }
    bool AllowUI() const { return FScript->Host().AllowUI; }
    void SetAllowUI(bool value) { FScript->Host().AllowUI = value; }
    ScriptHost& Host() { return FScript->Host(); }

protected:
    const AutomationMembers& Members() const override;

private:
    void AddAppGlobal();
    template <class Call>
    auto WithScriptError(Call call);

    std::shared_ptr<IStackGlobal> FBSG;
    std::unique_ptr<TScriptControl> FScript;
};

std::shared_ptr<ZelvarCoreScript> CreateCoreScript(std::shared_ptr<IStackGlobal> BSG);
