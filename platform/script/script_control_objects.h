#pragma once

#include "platform/script/script_control.h"

// The procedures and variables of a script as members.
class ScriptCodeObject final : public AutomationObject {
public:
    explicit ScriptCodeObject(ScriptMachine& machine);

    QString TypeName() const override { return u"Object"_s; }
    int FindMember(QStringView name) const override;
    Variant Invoke(int member, Access access, std::span<Variant> arguments) override;
    std::vector<QString> MemberNames() const override;

private:
    std::weak_ptr<ScriptMachine> machine_;
    mutable std::vector<QString> names_;  // folded, by number
};

// The error of a call as it was when it was asked for.
class ScriptErrorView final : public AutomationObject {
public:
    explicit ScriptErrorView(TScriptControl::ErrorInfo error) : error_(std::move(error)) {}

    QString TypeName() const override { return u"Error"_s; }
    int FindMember(QStringView name) const override;
    Variant Invoke(int member, Access access, std::span<Variant> arguments) override;

private:
    TScriptControl::ErrorInfo error_;
};

// The control as an object that a script can be given.
class ScriptControlInterface final : public AutomationObject {
public:
    explicit ScriptControlInterface(TScriptControl& control) : control_(&control) {}
    void DetachControl() { control_ = nullptr; }

    QString TypeName() const override { return u"ScriptControl"_s; }
    int FindMember(QStringView name) const override;
    Variant Invoke(int member, Access access, std::span<Variant> arguments) override;

private:
    Variant Read(int member, std::span<Variant> arguments);
    void Write(int member, const Variant& value);

    TScriptControl* control_;
};
