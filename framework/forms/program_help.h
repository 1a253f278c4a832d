#pragma once

#include "framework/foundation/host_library.h"

// Asks the host for the help of the program whose window is the active one.
void ShowProgramHelp(const HelpRequest& HelpInfo);
