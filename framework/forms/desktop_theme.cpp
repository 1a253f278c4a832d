#include "framework/forms/desktop_theme.h"

#include <QFontDatabase>
#include <QApplication>

#include "framework/foundation/command_switches.h"
#include "platform/controls/look.h"

void ApplyDesktopTheme(QApplication& application) {
    if (HasCommandSwitch(u"NOTHEME"_s) || Look::ActiveStyle == GetThemeStyleName()) return;
    Look::Apply(application);
    Look::ActiveStyle = GetThemeStyleName();
    FormsUseDesktopFace = QFontDatabase::hasFamily(DesktopFace);
}
