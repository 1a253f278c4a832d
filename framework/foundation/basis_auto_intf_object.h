#pragma once

#include "framework/foundation/automation_members.h"
#include "framework/foundation/folders.h"

// The base of the framework's automation objects. A subclass passes its type library and interface to the constructor
// and lists its members in one table.
class TBasisAutoIntfObject : public AutomationObject {
public:
    // Returns the path of one of the installation's type libraries.
    static QString GetTypeLibPath(const QString& name) { return GetTypeLibraryPath(name); }

    QString TypeName() const override { return Members().InterfaceName(); }
    int FindMember(QStringView name) const override { return Members().Find(name); }
    const void* MemberTableKey() const override { return &Members(); }
    Variant Invoke(int member, Access access, std::span<Variant> arguments) override {
        return Members().Invoke(*this, member, access, arguments);
    }
    std::vector<QString> MemberNames() const override { return Members().Names(); }

protected:
    // Raises an error when the type library is not found or doesn't declare the interface.
    TBasisAutoIntfObject(QStringView typLibName, QStringView dispIntfGuid, QStringView libGuid);

    virtual const AutomationMembers& Members() const = 0;
};
