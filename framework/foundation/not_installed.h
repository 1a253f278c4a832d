#pragma once

#include "framework/foundation/messages.h"

// For a command whose program belongs to a part of the suite that this site is without.
inline void ShowNotInstalled(const QString& programName) {
    ShowMessageBox(u"Bu program kurulu değil: "_s + programName, InformationMessage);
}
