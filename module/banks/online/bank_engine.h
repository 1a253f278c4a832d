#pragma once

#include <memory>

#include "platform/runtime/variant.h"

// An object of a bank's own component that communicates with the bank. The customer installs the component as a
// library, which is named after the first part of the object's name, such as "DBVB_XCHG_ONLINE.dll", and has the export
// below.
class BankEngine {
public:
    virtual ~BankEngine() = default;
    virtual void Set(const QString& property, const Variant& value) = 0;
    // XML documents are passed and returned as text.
    virtual QString Call(const QString& operation, const std::vector<Variant>& arguments) = 0;
};

constexpr const char* BankEngineExport = "CreateBankEngine";
using CreateBankEngineFunction = std::shared_ptr<BankEngine>(QString objectName);
