#pragma once

#include "platform/runtime/text.h"

// The names of the account under which the process runs. They come from the operating system, not from environment
// variables, which anybody can set. Empty when the system doesn't know them.
QString ProcessUserName();
QString ProcessDomainName();  // for a local account, the name of the machine
