#pragma once

#include "platform/runtime/automation.h"

// Wraps an object for use in a stored formula (see company_select.h). The formula can only use members that read or
// convert, and objects that these return are wrapped, too. If `members` is given, the formula can use these instead;
// none of them may open a query.
std::shared_ptr<AutomationObject> WrapForFormula(std::shared_ptr<AutomationObject> object, const QString& company,
                                                 QStringView members = {});
