#pragma once

#include <optional>

#include "framework/foundation/lookups.h"

// Nothing for a code that isn't defined.
std::optional<QString> BankNameOf(const QString& bank);
std::optional<QString> BranchNameOf(const QString& bank, const QString& branch);

TLookup BankLookup();
