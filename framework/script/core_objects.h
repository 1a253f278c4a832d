#pragma once

#include "framework/foundation/basis_auto_intf_object.h"
#include "framework/foundation/thread_session.h"

// What every script finds under the name ZelvarCore: the services of the framework, in small libraries.

class CoreObject : public TBasisAutoIntfObject {
public:
    const std::shared_ptr<IStackGlobal>& StackGlobal() const { return FBSG; }

protected:
    CoreObject(std::shared_ptr<IStackGlobal> BSG, QStringView interfaceId);

private:
    std::shared_ptr<IStackGlobal> FBSG;
};

// The way to the others; each call makes a new one.
class ZelvarCore : public CoreObject {
public:
    explicit ZelvarCore(std::shared_ptr<IStackGlobal> BSG);

protected:
    const AutomationMembers& Members() const override;
};

// Numbers, texts, messages, files and programs.
class ZelvarCoreWin32 : public CoreObject {
public:
    explicit ZelvarCoreWin32(std::shared_ptr<IStackGlobal> BSG);

protected:
    const AutomationMembers& Members() const override;
};

// Values and names for SQL texts, and queries.
class ZelvarCoreDB : public CoreObject {
public:
    explicit ZelvarCoreDB(std::shared_ptr<IStackGlobal> BSG);

protected:
    const AutomationMembers& Members() const override;
};

class ZelvarCoreDate : public CoreObject {
public:
    explicit ZelvarCoreDate(std::shared_ptr<IStackGlobal> BSG);

protected:
    const AutomationMembers& Members() const override;
};

// Who works where; nothing can be written, and no password read.
class ZelvarCoreSession : public CoreObject {
public:
    explicit ZelvarCoreSession(std::shared_ptr<IStackGlobal> BSG);
    TBasisClass& BasisClass() const { return *FBasisClass; }

protected:
    const AutomationMembers& Members() const override;

private:
    TBasisClass* FBasisClass;
};

class ZelvarCoreLocalizationConvert : public CoreObject {
public:
    explicit ZelvarCoreLocalizationConvert(std::shared_ptr<IStackGlobal> BSG);

protected:
    const AutomationMembers& Members() const override;
};
