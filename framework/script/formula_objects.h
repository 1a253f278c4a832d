#pragma once

#include "platform/runtime/automation.h"

// An object as a stored formula may use it (see company_select.h): with the members that only read or convert, and the
// same holds for every object that these give. With `members` it has those instead; a query must not open by them.
std::shared_ptr<AutomationObject> WrapForFormula(std::shared_ptr<AutomationObject> object, const QString& company,
                                                 QStringView members = {});
