#pragma once

#include "platform/runtime/text.h"

// The account under which the process runs, as the system knows it: not from the environment, which anybody can set.
// Empty when it can't be told.
QString ProcessUserName();
QString ProcessDomainName();  // the machine's name for an account of its own
