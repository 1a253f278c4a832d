#pragma once

#include "framework/foundation/messages.h"

// Tells the user that a command's program belongs to a part of the suite that is not installed here.
inline void ShowNotInstalled(const QString& programName) {
    ShowMessageBox(u"Bu program kurulu değil: "_s + programName, InformationMessage);
}
