#pragma once

#include <memory>

#include "platform/runtime/variant.h"

// An object of a bank's own component, which does the talking to the bank. We have none: the site installs it as a
// library named after the first word of the object's name ("DBVB_XCHG_ONLINE.dll"), with this export.
class BankEngine {
public:
    virtual ~BankEngine() = default;
    virtual void Set(const QString& property, const Variant& value) = 0;
    // Documents go in and come back as their texts.
    virtual QString Call(const QString& operation, const std::vector<Variant>& arguments) = 0;
};

constexpr const char* BankEngineExport = "CreateBankEngine";
using CreateBankEngineFunction = std::shared_ptr<BankEngine>(QString objectName);
