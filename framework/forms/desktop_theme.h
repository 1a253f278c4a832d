#pragma once

#include "platform/runtime/text.h"

class QApplication;

// The style of every theme that a user can choose on the suite's desktop. It is part of the program, so no file is
// loaded for it.
inline QString GetThemeStyleName() { return u"Zelvar_Red"_s; }

// Gives all windows the style of the suite's themes, unless the program was started with the switch NOTHEME.
void ApplyDesktopTheme(QApplication& application);

// The font of forms while a style is active. If it is not installed, forms keep the style's own font instead of a
// substitute.
inline const QString DesktopFace = u"Verdana"_s;
inline bool FormsUseDesktopFace = true;
