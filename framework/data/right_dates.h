#pragma once

#include "framework/data/user_rights.h"

// A user has the dates of his own right to a program and those of his group's together: from the earlier of their first
// days to the later of their last.
UserDateRange JoinDates(const UserDateRange& one, const UserDateRange& other);

// As they are stored now, in the branch of that condition.
UserDateRange DatesOfRight(int module, int program, const QString& branch);
