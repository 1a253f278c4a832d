#pragma once

#include "platform/script/script_host.h"

class ScriptMachine;

// Runs VBScript for the program. Apart from VBScript's own objects, a script can use only those that the program
// provides.
// Variables, procedures and classes stay for the next call, until Reset.
class TScriptControl {
public:
    TScriptControl();
    ~TScriptControl();
    TScriptControl(const TScriptControl&) = delete;
    TScriptControl& operator=(const TScriptControl&) = delete;

    // With addMembers the object's members can be called without its name.
    void AddObject(const QString& name, std::shared_ptr<AutomationObject> object, bool addMembers = false);
    void AddCode(const QString& code);
    void ExecuteStatement(const QString& statement);
    Variant Eval(const QString& expression);
    Variant Run(const QString& procedure, std::vector<Variant> arguments = {});
    void Reset();  // drops code, variables and objects

    const QString& Language() const { return language_; }
    void SetLanguage(const QString& language);
    static constexpr int NoTimeout = -1;
    int Timeout = 10000;  // milliseconds that a call may take
    ScriptHost& Host();

    // The error of the last call. It is empty if the call has succeeded.
    struct ErrorInfo {
        int Number = 0;
        int Line = 0;
        int Column = 0;
        QString Source;
        QString Description;
    };
    const ErrorInfo& Error() const { return error_; }

    // Objects for use in scripts. CodeObject has the procedures and variables of the module "global" as members, and is
    // null for any other module. ErrorObject is the last error, Interface this control itself.
    std::shared_ptr<AutomationObject> CodeObject(QStringView module = u"global") const;
    std::shared_ptr<AutomationObject> ErrorObject() const;
    std::shared_ptr<AutomationObject> Interface();

private:
    template <class Call>
    auto CallAndKeepError(Call call);

    std::shared_ptr<ScriptMachine> machine_;
    std::shared_ptr<AutomationObject> interface_;
    QString language_ = u"VBScript"_s;
    ErrorInfo error_;
};
