#pragma once

#include "framework/foundation/basis_auto_intf_object.h"
#include "framework/foundation/thread_session.h"

// The object ZelvarCore, which every script can use, and its libraries with the services of the framework.

class CoreObject : public TBasisAutoIntfObject {
public:
    const std::shared_ptr<IStackGlobal>& StackGlobal() const { return FBSG; }

protected:
    CoreObject(std::shared_ptr<IStackGlobal> BSG, QStringView interfaceId);

private:
    std::shared_ptr<IStackGlobal> FBSG;
};

// Gives scripts access to the libraries below. Each access creates a new library object.
class ZelvarCore : public CoreObject {
public:
    explicit ZelvarCore(std::shared_ptr<IStackGlobal> BSG);

protected:
    const AutomationMembers& Members() const override;
};

// The library for numbers, texts, messages, files and programs.
class ZelvarCoreWin32 : public CoreObject {
public:
    explicit ZelvarCoreWin32(std::shared_ptr<IStackGlobal> BSG);

protected:
    const AutomationMembers& Members() const override;
};

// The library for values and names in SQL texts, and for queries.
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

// The data of the session, such as user and company. Scripts can't change them or read a password.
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
