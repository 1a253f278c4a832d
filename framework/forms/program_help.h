#pragma once

#include "framework/foundation/host_library.h"

// Asks the host to show the help for the program of the active window.
void ShowProgramHelp(const HelpRequest& HelpInfo);
