#pragma once

#include "platform/script/script_control.h"

// An object whose members are the procedures and variables of a script.
class ScriptCodeObject final : public AutomationObject {
public:
    explicit ScriptCodeObject(ScriptMachine& machine);

    QString TypeName() const override { return u"Object"_s; }
    int FindMember(QStringView name) const override;
    Variant Invoke(int member, Access access, std::span<Variant> arguments) override;
    std::vector<QString> MemberNames() const override;

private:
    std::weak_ptr<ScriptMachine> machine_;
    mutable std::vector<QString> names_;  // folded; the number of a member is its position here, from 1 on
};

// A copy of the last call's error for scripts. It doesn't change with later calls.
class ScriptErrorView final : public AutomationObject {
public:
    explicit ScriptErrorView(TScriptControl::ErrorInfo error) : error_(std::move(error)) {}

    QString TypeName() const override { return u"Error"_s; }
    int FindMember(QStringView name) const override;
    Variant Invoke(int member, Access access, std::span<Variant> arguments) override;

private:
    TScriptControl::ErrorInfo error_;
};

// Lets a script use the control itself as an object.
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
