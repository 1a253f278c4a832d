#pragma once

#include "framework/foundation/basis_auto_intf_object.h"
#include "framework/foundation/thread_session.h"
#include "platform/script/script_control.h"

// Runs all scripts of the suite: formulas, layouts of bank files, and scripts that these start. A script can use the
// object ZelvarCore and the objects that its caller adds. It works in the session for which this host was created.
class ZelvarCoreScript : public TBasisAutoIntfObject {
public:
    // On request, scripts also get the object AppGlobal from the installation's own script library, or
    // InternalScriptControlInterface, which is the script engine itself.
    explicit ZelvarCoreScript(std::shared_ptr<IStackGlobal> BSG, bool AppGlobalSupport = false,
                              bool ScriptControlSupport = false);
    ~ZelvarCoreScript() override;

    void AddObject(const QString& Name, const std::shared_ptr<AutomationObject>& Object, bool AddMembers);
    void Reset() { FScript->Reset(); }
    void AddCode(const QString& Code) { FScript->AddCode(Code); }
    // Errors that these functions raise contain the number, position and source of the script error, each on its own
    // line.
    Variant Eval(const QString& Expression);
    void ExecuteStatement(const QString& Statement);

    const TScriptControl::ErrorInfo& Error() const { return FScript->Error(); }
    std::shared_ptr<AutomationObject> ErrorObject() const { return FScript->ErrorObject(); }
    Variant CodeObject() const;

    const QString& Language() const { return FScript->Language(); }
    void SetLanguage(const QString& value) { FScript->SetLanguage(value); }
    // The time limit of a run in milliseconds; -1 means none.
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
