#pragma once

#include "platform/runtime/text.h"

class QApplication;

// Every theme that a user can choose on the suite's desktop has this style. It is part of the program: no file is
// loaded for it.
inline QString GetThemeStyleName() { return u"Zelvar_Red"_s; }

// Gives all windows that style, unless the program was started with the switch NOTHEME.
void ApplyDesktopTheme(QApplication& application);

// The font of forms under a style. Where it is not installed they keep the style's own, not some substitute.
inline const QString DesktopFace = u"Verdana"_s;
inline bool FormsUseDesktopFace = true;
