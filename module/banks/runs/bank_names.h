#pragma once

#include <optional>

#include "framework/foundation/lookups.h"

// Both return nothing for an unknown code.
std::optional<QString> BankNameOf(const QString& bank);
std::optional<QString> BranchNameOf(const QString& bank, const QString& branch);

TLookup BankLookup();
